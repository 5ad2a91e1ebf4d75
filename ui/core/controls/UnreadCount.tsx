import { cn } from './cn';

/** Something is new here; how much does not matter. */
export const UnreadDot = ({ className }: { className: string }) => (
  <span className={cn('absolute size-2 rounded-full bg-brand', className)} />
);

/** How much is unread; nothing while that is nothing. */
export function UnreadCount({ count, className }: { count: number; className?: string }) {
  if (count === 0) return null;
  return (
    <span
      className={cn(
        'grid h-4.5 min-w-4.5 shrink-0 place-items-center rounded-full bg-brand px-1.5 text-2xs font-medium text-white',
        className,
      )}
    >
      <span className="sr-only">Unread: </span>
      {count > 99 ? '99+' : count}
    </span>
  );
}
