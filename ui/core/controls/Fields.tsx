import { Check } from 'lucide-react';
import type { ComponentProps } from 'react';
import { cn } from './cn';

interface InputProps extends ComponentProps<'input'> {
  /** 32 px high, for fields that stand among other controls. */
  dense?: boolean;
}

export function Input({ dense = false, className, ...rest }: InputProps) {
  return (
    <input
      {...rest}
      className={cn(
        'w-full rounded-md border border-edge bg-surface transition-colors hover:border-edge-hover focus:border-brand aria-invalid:border-danger',
        dense
          ? 'h-8 px-2.5 text-sm focus:outline-2 focus:-outline-offset-1 focus:outline-brand disabled:border-line disabled:bg-sunken disabled:text-mute'
          : 'h-10 px-3 py-2 text-base disabled:cursor-not-allowed disabled:opacity-50',
        className,
      )}
    />
  );
}

/** Pales with the control that it holds or that stands right beside it. */
export function Label({ className, ...rest }: ComponentProps<'label'>) {
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the caller names the control or puts it inside
    <label
      {...rest}
      className={cn(
        'block text-sm leading-none font-medium select-none has-[:disabled,+:disabled]:cursor-not-allowed has-[:disabled,+:disabled]:opacity-70 peer-disabled:cursor-not-allowed peer-disabled:opacity-70',
        className,
      )}
    />
  );
}

/** A box with its words beside it. The attributes go to the box, the classes to the whole. */
export function Checkbox({ className, children, ...rest }: Omit<ComponentProps<'input'>, 'type'>) {
  return (
    <label className={cn('flex items-center gap-2 text-sm has-disabled:text-mute', className)}>
      <span className="relative grid size-4 shrink-0">
        <input
          {...rest}
          type="checkbox"
          className="peer size-4 appearance-none rounded-sm border border-edge transition-colors checked:border-brand checked:bg-brand hover:border-edge-hover disabled:border-line disabled:bg-sunken"
        />
        <Check
          size={12}
          strokeWidth={1.8}
          absoluteStrokeWidth
          className="pointer-events-none absolute inset-0.5 text-white opacity-0 peer-checked:opacity-100 peer-disabled:text-mute"
        />
      </span>
      {children}
    </label>
  );
}
