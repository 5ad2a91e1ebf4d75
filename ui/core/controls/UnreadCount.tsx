import { cn } from './cn';

/** Something is new here; how much does not matter. */
export const UnreadDot = ({ className }: { className: string }) => (
  <span className={cn('absolute size-2 rounded-full bg-brand', className)} />
);

interface UnreadCountProps {
  /** What is counted, for those who hear it. */
  label?: string;
  count: number;
  /** Above it there is no more to see than that it is more. */
  most?: number;
  className?: string;
}

/** How much is unread; nothing while that is nothing. */
export function UnreadCount({ count, most = 99, label = 'Unread', className }: UnreadCountProps) {
  if (count === 0) return null;
  return (
    <span
      className={cn(
        'grid h-4.5 min-w-4.5 shrink-0 place-items-center rounded-full bg-brand px-1.5 text-2xs font-medium text-white',
        className,
      )}
    >
      <span className="sr-only">{label}: </span>
      {count > most ? `${most}+` : count}
    </span>
  );
}
