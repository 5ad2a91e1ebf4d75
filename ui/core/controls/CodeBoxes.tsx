import type { ClipboardEvent, KeyboardEvent, Ref } from 'react';
import { plainDigits } from '../text/plain-digits';

const LENGTH = 6;
export const EMPTY_CODE: readonly string[] = Array(LENGTH).fill('');

const focusBox = (from: HTMLInputElement, n: number) =>
  (from.parentElement?.children[n] as HTMLInputElement | undefined)?.focus();

interface CodeBoxesProps {
  /** One digit, or nothing, for each of the six boxes. */
  value: readonly string[];
  onChange(value: string[]): void;
  label: string;
  disabled?: boolean;
  /** Whether a whole code can be pasted into any box or into the first one only. */
  pasteInto?: 'any' | 'first';
  /** The first box. */
  ref?: Ref<HTMLInputElement>;
}

export function CodeBoxes({ value, onChange, label, disabled, pasteInto = 'any', ref }: CodeBoxesProps) {
  function type(box: HTMLInputElement, n: number) {
    const digit = plainDigits(box.value.slice(-1));
    if (digit && !/[0-9]/.test(digit)) return;
    onChange(value.with(n, digit));
    if (digit && n < LENGTH - 1) focusBox(box, n + 1);
  }

  function paste(event: ClipboardEvent<HTMLInputElement>, n: number) {
    if (pasteInto === 'first' && n > 0) return;
    event.preventDefault();
    const text = event.clipboardData.getData('text');
    const digits = plainDigits(text)
      .replace(/[^0-9]/g, '')
      .slice(0, LENGTH);
    if (digits.length < LENGTH) return;
    onChange([...digits]);
    focusBox(event.currentTarget, LENGTH - 1);
  }

  function stepBack(event: KeyboardEvent<HTMLInputElement>, n: number) {
    if (event.key !== 'Backspace' || value[n] || n === 0) return;
    // Else the key would still delete the digit of the box that has the focus by then.
    event.preventDefault();
    focusBox(event.currentTarget, n - 1);
  }

  return (
    <fieldset className="flex gap-2" aria-label={label} disabled={disabled}>
      {value.map((digit, n) => (
        <input
          // biome-ignore lint/suspicious/noArrayIndexKey: a box is its place
          key={n}
          ref={n === 0 ? ref : undefined}
          value={digit}
          // A change would stay unheard where a digit takes the place of the same one.
          onInput={(event) => type(event.currentTarget, n)}
          onPaste={(event) => paste(event, n)}
          onKeyDown={(event) => stepBack(event, n)}
          // A digit typed into a filled box takes its place.
          onSelect={(event) => event.currentTarget.select()}
          inputMode="numeric"
          maxLength={1}
          aria-label={`Digit ${n + 1}`}
          className="h-11 w-10 min-w-0 rounded-md border border-edge text-center text-lg font-medium tabular-nums focus:border-brand focus:outline-2 focus:-outline-offset-1 focus:outline-brand disabled:bg-sunken disabled:text-mute"
        />
      ))}
    </fieldset>
  );
}
