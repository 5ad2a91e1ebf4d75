import type { ComponentProps, CSSProperties } from 'react';
import { cn } from '../core/controls';

interface MeetingChipProps extends Omit<ComponentProps<'button'>, 'onClick'> {
  meeting: { id: number; title?: string };
  /** Told the meeting's id. Neither a click nor a double click reaches the day on which the chip lies. */
  onView(id: number): void;
  /** The meeting is open beside it. */
  isActive?: boolean;
  isPast?: boolean;
  /** A higher chip has room for more of a long title. */
  lines?: number;
}

/** A meeting or event as one line in the cell of a calendar. */
export function MeetingChip({
  meeting: { id, title = '' },
  onView,
  isActive = false,
  isPast = false,
  lines = 1,
  className,
  ...rest
}: MeetingChipProps) {
  return (
    <button
      type="button"
      data-meeting-indicator
      title={title}
      {...rest}
      onClick={(event) => {
        event.stopPropagation();
        onView(id);
      }}
      onDoubleClick={(event) => event.stopPropagation()}
      className={cn(
        'group/chip flex h-6 w-full min-w-0 items-center gap-1.5 rounded-sm px-1.5 text-left text-xs transition-colors',
        isActive ? 'bg-brand font-medium text-white' : 'bg-brand-tint hover:bg-brand hover:text-white',
        isPast && !isActive && 'text-quiet',
        className,
      )}
    >
      <span
        className={cn(
          'h-3.5 w-0.5 shrink-0 rounded-full',
          isActive ? 'bg-white/50' : 'group-hover/chip:bg-white/50',
          !isActive && (isPast ? 'bg-brand-line' : 'bg-brand'),
        )}
      />
      <span
        className={lines > 1 ? 'line-clamp-(--lines) wrap-break-word' : 'truncate'}
        style={{ '--lines': lines } as CSSProperties}
      >
        {title}
      </span>
    </button>
  );
}
