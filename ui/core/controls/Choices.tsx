/*
 * Two looks for one choice out of several: native radio buttons below each other, and toggle
 * buttons in a wrapping row. Neither keeps what is chosen: the owner passes `value`, the entry
 * equal to it shows as chosen, and a press only reports that entry's value through `onChange`.
 */
import { type ReactNode, useId } from 'react';
import { cn } from './cn';

export interface Choice<V extends string> {
  /**
   * Serves as the React key too, so two choices of one group must not share it.
   */
  value: V;
  label: ReactNode;
  disabled?: boolean;
}

interface RadioGroupProps<V extends string> {
  label: string;
  choices: readonly Choice<V>[];
  value: V;
  /**
   * `NoInfer` keeps the handler out of the inference of V, which the choices and the value settle.
   */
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
  // Radio buttons of one name exclude each other in the browser, so two groups on a page need
  // different names.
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
  // Unlike a radio button, a pill that is chosen already reports its value again when pressed.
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
