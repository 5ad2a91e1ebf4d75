import { type ComponentProps, useId } from 'react';
import { Switch } from './Checkbox';

interface SwitchRowProps extends Pick<ComponentProps<typeof Switch>, 'checked' | 'disabled'> {
  label: string;
  /** What it means that the switch is on. */
  text: string;
  onChange(on: boolean): void;
}

/** One of several settings in a frame that are on or off. */
export function SwitchRow({ label, text, onChange, ...rest }: SwitchRowProps) {
  const id = useId();
  return (
    <Switch
      {...rest}
      aria-label={label}
      aria-describedby={id}
      onChange={(event) => onChange(event.currentTarget.checked)}
      className="flex-row-reverse justify-between gap-6 px-4 py-3"
    >
      <span>
        <span className="block font-medium">{label}</span>
        <span id={id} className="block text-xs text-faint">
          {text}
        </span>
      </span>
    </Switch>
  );
}
