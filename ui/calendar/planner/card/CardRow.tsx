import type { ComponentProps, ReactNode } from 'react';
import { cn } from '../../../core/controls';

interface CardRowProps extends ComponentProps<'button'> {
  icon: ReactNode;
  /** It says what can be added. */
  isEmpty?: boolean;
}

/** A line of the card that is pressed as a whole. */
export function CardRow({ icon, isEmpty = false, className, children, ...rest }: CardRowProps) {
  return (
    <button
      type="button"
      {...rest}
      className={cn(
        'flex h-9 w-full items-center gap-3 rounded-md px-2 text-left text-sm transition-colors [:where(&>svg)]:text-faint hover:bg-hover aria-expanded:bg-hover',
        isEmpty && 'text-faint',
        className,
      )}
    >
      {icon}
      {typeof children === 'string' ? <span className="min-w-0 flex-1 truncate">{children}</span> : children}
    </button>
  );
}
