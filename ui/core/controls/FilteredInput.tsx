import type { ComponentProps } from 'react';
import { Input } from './Fields';

/**
 * Leaves the caret where it is: a value that React puts back by itself would have it at the end, and the next sign in the
 * wrong place.
 */
function filtered(field: HTMLInputElement, filter: (text: string) => string): string {
  const { value, selectionStart } = field;
  const text = filter(value);
  if (text === value) return text;
  const caret = filter(value.slice(0, selectionStart ?? value.length)).length;
  field.value = text;
  field.setSelectionRange(caret, caret);
  return text;
}

interface FilteredInputProps extends Omit<ComponentProps<typeof Input>, 'onChange' | 'value'> {
  value: string;
  /** The text without what does not belong there. */
  filter(text: string): string;
  onChange(text: string): void;
}

export const FilteredInput = ({ filter, onChange, ...rest }: FilteredInputProps) => (
  <Input
    {...rest}
    onChange={({ currentTarget, nativeEvent }) =>
      // A change while signs are composed, as on a Japanese keyboard, would have them written twice.
      onChange(
        (nativeEvent as InputEvent).isComposing ? currentTarget.value : filtered(currentTarget, filter),
      )
    }
    onCompositionEnd={({ currentTarget }) => onChange(filtered(currentTarget, filter))}
  />
);
