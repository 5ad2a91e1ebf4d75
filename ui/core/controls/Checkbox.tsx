import { Check } from 'lucide-react';
import type { ComponentProps } from 'react';
import { cn } from './cn';

/** The attributes of these controls go to the box itself, the classes to the box and its words together. */
type BoxProps = Omit<ComponentProps<'input'>, 'type'>;

const TickInBox = ({ className }: { className?: string }) => (
  <Check className={cn('pointer-events-none size-3 stroke-[1.8px] text-white', className)} />
);

export function Checkbox({ className, children, ...rest }: BoxProps) {
  return (
    <label className={cn('flex items-center gap-2 text-sm has-disabled:text-mute', className)}>
      <span className="relative grid size-4 shrink-0">
        <input
          {...rest}
          type="checkbox"
          className="peer size-4 appearance-none rounded-sm border border-edge transition-colors checked:border-brand checked:bg-brand hover:border-edge-hover disabled:border-line disabled:bg-sunken"
        />
        <TickInBox className="absolute inset-0.5 opacity-0 peer-checked:opacity-100 peer-disabled:text-mute" />
      </span>
      {children}
    </label>
  );
}

/** A checkbox that only shows: for rows that are pressed as a whole. */
export function CheckMark({ checked }: { checked: boolean }) {
  return (
    <span
      aria-hidden
      className={cn(
        'grid size-4 shrink-0 place-items-center rounded-sm',
        checked ? 'bg-brand' : 'border border-edge',
      )}
    >
      {checked && <TickInBox />}
    </span>
  );
}

export function Switch({ className, children, ...rest }: BoxProps) {
  return (
    <label className={cn('flex items-center gap-2.5 text-sm has-disabled:text-mute', className)}>
      <input
        {...rest}
        type="checkbox"
        // biome-ignore lint/a11y/useAriaPropsForRole: the checkbox itself says whether it is on
        role="switch"
        className="relative h-4.5 w-7.5 shrink-0 appearance-none rounded-full bg-edge-hover transition-colors duration-base before:absolute before:top-0.5 before:left-0.5 before:size-3.5 before:rounded-full before:bg-white before:transition-transform before:duration-base checked:bg-brand checked:before:translate-x-3 disabled:opacity-50"
      />
      {children}
    </label>
  );
}
