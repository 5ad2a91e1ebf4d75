import type { ComponentProps, KeyboardEvent, ReactNode } from 'react';
import { cn } from '../../../core/controls';
import { isWriting } from '../../../core/window/WriteOn';

interface CardRowProps extends ComponentProps<'button'> {
  icon: ReactNode;
  /** It says what can be added. */
  isEmpty?: boolean;
  /** A text takes its place when it is pressed. */
  isText?: boolean;
}

/** A line of the card that is pressed as a whole. */
export function CardRow({
  icon,
  isEmpty = false,
  isText = false,
  className,
  children,
  ...rest
}: CardRowProps) {
  // Whoever has come here by Tab writes at once. The text has the focus before the letter arrives.
  function writeThere({ nativeEvent, currentTarget }: KeyboardEvent<HTMLButtonElement>): void {
    if (isWriting(nativeEvent) && nativeEvent.key !== ' ') currentTarget.click();
  }
  return (
    <button
      type="button"
      onKeyDown={isText ? writeThere : undefined}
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
