/*
 * Draws a label as a rounded chip with a coloured dot and its name; the dot is also used alone in
 * the rows of LabelPicker.
 */
import { cn } from '../../core/controls';
import type { TaskLabel } from '../data/records';

export function LabelDot({ color, className }: { color: string; className?: string }) {
  // The colour is data of the label, so it is set as a style rather than a class.
  return <span className={cn('size-2 shrink-0 rounded-full', className)} style={{ background: color }} />;
}

interface TaskLabelChipProps {
  label: Pick<TaskLabel, 'name' | 'color'>;
  /** For the rows of a list: a narrow window shows its colour alone. */
  small?: boolean;
}

/**
 * The title keeps the name within reach where the chip cuts it short or, when small, hides it.
 */
export function TaskLabelChip({ label: { name, color }, small = false }: TaskLabelChipProps) {
  return (
    <span
      title={name}
      className={cn(
        'inline-flex max-w-40 min-w-0 items-center gap-1.5 rounded-full border border-line bg-surface px-2 text-xs text-quiet',
        small ? 'h-5.5 max-xl:h-auto max-xl:border-0 max-xl:px-0' : 'h-6',
      )}
    >
      <LabelDot color={color} />
      <span className={cn('truncate', small && 'max-xl:hidden')}>{name}</span>
    </span>
  );
}
