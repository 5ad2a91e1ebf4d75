import { type ComponentProps, useState } from 'react';
import { plainDigits } from '../text/plain-digits';
import { isCalledAway, leftField } from '../window/layers';
import { Input } from './Fields';

/** A number with a currency or a unit around it. "(45.00)" and "45.00-" are negative, as in a balance sheet. */
const NUMBER =
  /^[^\p{N}.,(−-]*((?:[.,]?\d)(?:[\d.,\s'’]*\d)?)(?!\s*(?:min|mn?\b|[dkw]\b|days?\b|weeks?\b))[^\p{N}−-]*$/iu;
/** The line that stands for no cents, as in "1.250,-". */
const NO_CENTS = /(?<=\d[.,])[-–—−]+/;
/** Groups of digits, parted by the same sign: "1,250,000", and "12,50,000" in India. None begins with a 0. */
const GROUPED = /^[1-9]\d{0,2}([.,\s'’])(\d{2,3}\1)*\d{3}$/;

const plain = (text: string): string => text.replace(/\D/g, '').replace(/^0+(?=\d)/, '');

/**
 * The plain digits of a number as people write it: "1,250" is one thousand two hundred and fifty, and so is "1.250,00".
 * A comma with fewer or more than three digits behind it is a point: many keyboards have no other on their number block.
 * What is no number gives nothing: an hour and a half, written "1:30" or "90m", must not become 130 hours, or 90.
 */
export function readDecimal(typed: string): string {
  const [, text = ''] = NUMBER.exec(plainDigits(typed).replace(NO_CENTS, '00')) ?? [];
  const isWhole = (part: string) => /^\d*$/.test(part) || GROUPED.test(part);
  const [, whole = '', point = '', part = ''] = /^(.*)([.,])(\d+)$/.exec(text) ?? [];
  // A single point parts no thousands, in whatever country.
  if (isWhole(text) && !(point === '.' && /^\d+$/.test(whole))) return plain(text);
  return point && isWhole(whole) && !whole.includes(point) ? `${plain(whole) || 0}.${part}` : '';
}

/** What is no number stays as it is, to be seen and corrected. */
const takenFor = (typed: string): string => readDecimal(typed) || typed;

interface DecimalInputProps extends Omit<ComponentProps<'input'>, 'onChange' | 'value'> {
  /** Digits and at most one point, as `onChange` gives them, or what was typed where that is no number. */
  value: string;
  onChange(value: string): void;
}

/**
 * A number without a sign. Anyone who comes to it finds what is in it selected, so that typing replaces it. The browser's own
 * number field would also change under the wheel.
 */
export function DecimalInput({ value, onChange, ...rest }: DecimalInputProps) {
  /** For as long as the field has the focus. */
  const [typed, setTyped] = useState('');
  return (
    <Input
      dense
      inputMode="decimal"
      autoComplete="off"
      {...rest}
      // As it was typed, for as long as that is what it says.
      value={typed && takenFor(typed) === value ? typed : value}
      onChange={(event) => {
        const text = event.currentTarget.value;
        setTyped(text);
        onChange(takenFor(text));
      }}
      onFocus={({ currentTarget: field }) => {
        // Anyone who was called away in the middle of a number goes on with it.
        if (leftField() !== field) field.select();
      }}
      onMouseDown={(event) => {
        // A second press looks for a place between the digits. Beside a 0 alone there is none: "01.250,5" is no number.
        if (document.activeElement === event.currentTarget && value !== '0') return;
        // The press would put the caret into the selection.
        event.preventDefault();
        event.currentTarget.focus();
        event.currentTarget.select();
      }}
      // Half a number, as "0.", would go on as another one.
      onBlur={(event) => isCalledAway(event) || setTyped('')}
    />
  );
}
