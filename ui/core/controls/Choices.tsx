import { Check } from 'lucide-react';
import { type ComponentProps, type ReactNode, useId } from 'react';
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

export interface Choice<V extends string> {
  value: V;
  label: ReactNode;
  disabled?: boolean;
}

interface RadioGroupProps<V extends string> {
  label: string;
  choices: readonly Choice<V>[];
  value: V;
  onChange(value: NoInfer<V>): void;
  className?: string;
}

export function RadioGroup<V extends string>({
  label,
  choices,
  value,
  onChange,
  className,
}: RadioGroupProps<V>) {
  const name = useId();
  return (
    <div role="radiogroup" aria-label={label} className={cn('space-y-2', className)}>
      {choices.map((choice) => (
        <label key={choice.value} className="flex items-center gap-2 text-sm has-disabled:text-mute">
          <input
            type="radio"
            name={name}
            checked={choice.value === value}
            disabled={choice.disabled}
            onChange={() => onChange(choice.value)}
            className="size-4 shrink-0 appearance-none rounded-full border border-edge transition-[border] checked:border-5 checked:border-brand hover:border-edge-hover disabled:border-line"
          />
          {choice.label}
        </label>
      ))}
    </div>
  );
}

/** A row of pills of which one is chosen: an ordering, a reason, a length of time. */
export function PillGroup<V extends string>({
  label,
  choices,
  value,
  onChange,
  className,
}: RadioGroupProps<V>) {
  return (
    <fieldset aria-label={label} className={cn('flex flex-wrap gap-1.5', className)}>
      {choices.map((choice) => (
        <button
          key={choice.value}
          type="button"
          aria-pressed={choice.value === value}
          disabled={choice.disabled}
          onClick={() => onChange(choice.value)}
          className="h-7 rounded-full border border-line px-3 text-sm text-quiet transition-colors hover:border-edge hover:text-ink disabled:text-mute aria-pressed:border-brand aria-pressed:bg-brand aria-pressed:font-medium aria-pressed:text-white"
        >
          {choice.label}
        </button>
      ))}
    </fieldset>
  );
}
