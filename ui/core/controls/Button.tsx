import type { ComponentProps, MouseEvent } from 'react';
import { cn } from './cn';
import { Dots } from './Spinners';

const VARIANTS = {
  primary:
    'bg-brand text-white hover:bg-brand-pressed active:bg-brand-pressed disabled:bg-track disabled:text-faint',
  outline:
    'border border-edge bg-surface text-ink hover:border-edge-hover hover:bg-sunken active:bg-hover disabled:border-line disabled:bg-sunken disabled:text-mute',
  quiet: 'text-quiet hover:bg-black/5 hover:text-ink active:bg-black/8 disabled:text-mute',
  danger:
    'bg-danger-ink text-white hover:bg-danger-pressed active:bg-danger-pressed disabled:bg-track disabled:text-faint',
};

const SIZES = { sm: 'h-7 px-2.5', md: 'h-8 px-3', lg: 'h-10 px-4 text-base' };

interface Look {
  variant?: keyof typeof VARIANTS;
  size?: keyof typeof SIZES;
}

/** For a link that looks like a button. */
export const buttonClasses = ({ variant = 'primary', size = 'md' }: Look = {}): string =>
  cn(
    'inline-flex shrink-0 items-center justify-center gap-1.5 rounded-md text-sm font-medium whitespace-nowrap select-none transition-colors disabled:pointer-events-none',
    VARIANTS[variant],
    // Where the system's own colours take the place of its fill, it still has to look like a button.
    variant !== 'quiet' && 'forced-colors:border',
    SIZES[size],
  );

interface ButtonProps extends ComponentProps<'button'>, Look {
  /** Shows a spinner in place of the icon and takes no press, but keeps its colour and the focus. */
  working?: boolean;
}

export function Button({
  variant,
  size,
  working = false,
  className,
  children,
  onClick,
  ...rest
}: ButtonProps) {
  const refuse = (event: MouseEvent) => event.preventDefault();
  return (
    <button
      type="button"
      aria-disabled={working || undefined}
      onClick={working ? refuse : onClick}
      {...rest}
      className={cn(
        buttonClasses({ variant, size }),
        working && 'pointer-events-none [&>svg]:hidden',
        className,
      )}
    >
      {working && <Dots className="size-4" />}
      {children}
    </button>
  );
}

interface IconButtonProps extends ComponentProps<'button'> {
  /** What the button does, for a screen reader and under the pointer. */
  label: string;
  size?: 'sm' | 'md';
}

export function IconButton({ label, size = 'md', className, ...rest }: IconButtonProps) {
  return (
    <button
      type="button"
      aria-label={label}
      title={label}
      {...rest}
      className={cn(
        'inline-grid shrink-0 place-items-center rounded-md text-quiet transition-colors hover:bg-black/5 hover:text-ink disabled:pointer-events-none disabled:text-mute aria-expanded:bg-black/5 aria-expanded:text-ink',
        size === 'sm' ? 'size-7' : 'size-8',
        className,
      )}
    />
  );
}

interface PillProps extends ComponentProps<'button'> {
  /** Nothing is chosen yet: it shows what can be. */
  empty?: boolean;
}

/** A small value that opens the choice of another one: the status, the date or the people of a task. */
export function Pill({ empty = false, className, children, ...rest }: PillProps) {
  return (
    <button
      type="button"
      {...rest}
      className={cn(
        'inline-flex h-7 max-w-64 min-w-0 items-center gap-1.5 rounded-full border border-line bg-surface px-2.5 text-sm whitespace-nowrap transition-colors hover:border-edge disabled:pointer-events-none disabled:text-mute aria-expanded:border-edge aria-expanded:bg-hover',
        empty && 'text-faint',
        className,
      )}
    >
      {typeof children === 'string' ? <span className="truncate">{children}</span> : children}
    </button>
  );
}
