import type { ComponentProps, CSSProperties } from 'react';
import { cn } from '../core/controls';
import { formatTimeOfDay } from '../core/time';

interface MeetingChipProps extends Omit<ComponentProps<'button'>, 'onClick'> {
  meeting: { id: number; title: string; start?: number; isAllDay?: boolean };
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
  meeting: { id, title, start, isAllDay },
  onView,
  isActive = false,
  isPast = false,
  lines = 1,
  className,
  ...rest
}: MeetingChipProps) {
  const time = isAllDay ? 'All day' : start && formatTimeOfDay(start);
  return (
    <button
      type="button"
      data-meeting-indicator={id}
      title={time ? `${title}, ${time}` : title}
      aria-description={time || undefined}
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
