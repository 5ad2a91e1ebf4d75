import { cn } from '../../core/controls';
import type { TaskLabel } from '../data/records';

export function LabelDot({ color, className }: { color: string; className?: string }) {
  return <span className={cn('size-2 shrink-0 rounded-full', className)} style={{ background: color }} />;
}

interface TaskLabelChipProps {
  label: Pick<TaskLabel, 'name' | 'color'>;
  /** For dense rows. */
  small?: boolean;
}

export function TaskLabelChip({ label: { name, color }, small = false }: TaskLabelChipProps) {
  return (
    <span
      title={name}
      className={cn(
        'inline-flex max-w-40 min-w-0 items-center rounded-full border border-line bg-surface text-quiet',
        small ? 'h-5 gap-1 px-1.5 text-2xs' : 'h-6 gap-1.5 px-2 text-xs',
      )}
    >
      <LabelDot color={color} />
      <span className="truncate">{name}</span>
    </span>
  );
}
