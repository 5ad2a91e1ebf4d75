import { type ComponentProps, useState } from 'react';
import { Input } from './Fields';

/** Groups of three digits, parted by the same sign. */
const GROUPED = /^\d{1,3}([.,])\d{3}(\1\d{3})*$/;

/**
 * The plain digits of a number as people write it: "1,250" is one thousand two hundred and fifty, and so is "1.250,00".
 * A comma with fewer or more than three digits behind it is a point: many keyboards have no other on their number block.
 */
export function readDecimal(typed: string): string {
  const text = typed.replace(/[^\d.,]/g, '');
  const point = Math.max(text.lastIndexOf('.'), text.lastIndexOf(','));
  const isGrouped = GROUPED.test(text) && (text[point] === ',' || text.indexOf('.') !== point);
  const digits = (part: string) => part.replace(/\D/g, '');
  if (point < 0 || isGrouped) return digits(text).replace(/^0+(?=\d)/, '');
  const whole = digits(text.slice(0, point)).replace(/^0+(?=\d)/, '');
  const part = digits(text.slice(point));
  return part ? `${whole || 0}.${part}` : whole;
}

interface DecimalInputProps extends Omit<ComponentProps<'input'>, 'onChange' | 'value'> {
  /** Digits and at most one point, as `onChange` gives them. */
  value: string;
  onChange(value: string): void;
}

/**
 * A number without a sign. Whoever comes to it finds what is in it selected, so that typing replaces it. The browser's own
 * number field would also change under the wheel.
 */
export function DecimalInput({ value, onChange, ...rest }: DecimalInputProps) {
  const [typed, setTyped] = useState('');
  return (
    <Input
      dense
      inputMode="decimal"
      autoComplete="off"
      {...rest}
      // As it was typed, for as long as that is what it says.
      value={typed && readDecimal(typed) === value ? typed : value}
      onChange={(event) => {
        const text = event.currentTarget.value.replace(/[^\d.,]/g, '');
        setTyped(text);
        onChange(readDecimal(text));
      }}
      onFocus={(event) => event.currentTarget.select()}
      onMouseDown={(event) => {
        if (document.activeElement === event.currentTarget) return;
        // The press would put the caret into the selection.
        event.preventDefault();
        event.currentTarget.focus();
      }}
      onBlur={() => setTyped('')}
    />
  );
}
