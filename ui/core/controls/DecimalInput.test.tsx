/*
 * Checks how typed numbers are read, first as plain text in and out, then in a field whose owner
 * shows the value it was given. The field's text and that value are compared apart, since they may
 * differ while somebody types.
 */
import { act, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, it } from 'vitest';
import { DecimalInput, readDecimal } from './DecimalInput';

// A lone comma before three digits parts thousands, a lone point does not: "1,250" gives 1250,
// "1.250" stays. "0,250" is a fraction, as no group begins with 0.
it.each([
  ['1,250', '1250'],
  ['1,250,000', '1250000'],
  ['1,250.5', '1250.5'],
  ['1.250,50', '1250.50'],
  ['1.250', '1.250'],
  ['€ 1.250,-', '1250.00'],
  ['1,250.−', '1250.00'],
  ['1,250.–', '1250.00'],
  ['1.250.000', '1250000'],
  ['1,5', '1.5'],
  ['1,25', '1.25'],
  ['12,50,000', '1250000'],
  ['1 250', '1250'],
  ['1 250,5', '1250.5'],
  ['0,250', '0.250'],
  ['0 250', ''],
  ['1,25,5', ''],
  ['$ 12.', '12'],
  ['8 h', '8'],
  ['1:30', ''],
  ['90min', ''],
  ['90 min', ''],
  ['90 Minutes', ''],
  ['30m', ''],
  ['2 days', ''],
  ['1.5k', ''],
  ['14 miles', '14'],
  ['8h 30m', ''],
  ['1e3', ''],
  ['1½', ''],
  ['１２.５', '12.5'],
  ['١٬٢٥٠٫٥', '1250.5'],
  ['१२,५०,०००', '1250000'],
  ['-3', ''],
  ['(45.00)', ''],
  ['$ 45.00-', ''],
  ['08', '8'],
  ['0', '0'],
  ['.5', '0.5'],
  [',', ''],
  ['', ''],
])('reads %j as %j', (typed, value) => {
  expect(readDecimal(typed)).toBe(value);
});

// Four signs in up to six places make 5460 texts, each of them checked.
it('loses no digit of any short text, moves none, and takes no part for thousands that begins with 0', () => {
  let texts = [''];
  for (let length = 1; length <= 6; length++) {
    texts = texts.flatMap((text) => [...'05,.'].map((sign) => text + sign));
    for (const text of texts) {
      const value = readDecimal(text);
      // A separator at the very end is not counted: it parts nothing, as in "5,".
      const signs = text.replace(/[.,]$/, '').match(/[.,]/g)?.length ?? 0;
      if (value === '') expect(signs > 1 || !/\d/.test(text), text).toBe(true);
      else {
        // Leading zeros are left out on both sides, because reading drops them: "05" becomes "5".
        const digits = (given: string) => given.replace(/\D/g, '').replace(/^0+/, '');
        expect(digits(value), text).toBe(digits(text));
        if (/^0+[.,]/.test(text)) expect(Number(value), text).toBeLessThan(1);
      }
    }
  }
});

/**
 * An `output` has the role `status`, by which the tests find the value that the owner holds.
 */
function Hours() {
  const [hours, setHours] = useState('0');
  return (
    <>
      <DecimalInput aria-label="Hours" value={hours} onChange={setHours} />
      <output>{hours}</output>
    </>
  );
}

it('is replaced by what is typed into it, and says at the end what it was taken for', async () => {
  const user = userEvent.setup();
  render(<Hours />);
  const field = screen.getByRole<HTMLInputElement>('textbox', { name: 'Hours' });
  const value = () => screen.getByRole('status').textContent;
  await user.tab();
  await user.keyboard('8');
  expect([field.value, value()]).toEqual(['8', '8']);
  await user.tab();
  await user.tab();
  await user.keyboard('1,250');
  expect([field.value, value()]).toEqual(['1,250', '1250']);
  await user.tab();
  // Leaving the field drops the typed text, so the owner's value shows. "1:30" below is no number
  // and was handed on unchanged, so it remains.
  expect(field.value).toBe('1250');
  await user.tab();
  await user.keyboard('1:30');
  await user.tab();
  expect([field.value, value()]).toEqual(['1:30', '1:30']);
});

it('lets a 0 be typed over also by whoever presses the field that they have come to already', async () => {
  render(<Hours />);
  const field = screen.getByRole('textbox', { name: 'Hours' });
  await userEvent.tab();
  // The field has the focus already, yet this press must select the 0 again. Otherwise "01.250,5"
  // could come out, which is no number.
  await userEvent.click(field);
  await userEvent.keyboard('1.250,5');
  expect(screen.getByRole('status').textContent).toBe('1250.5');
});

it.each([
  ['a call', 'dialog'],
  ['a question', 'alertdialog'],
])('goes on with half a number after %s', async (_, role) => {
  render(
    <>
      <Hours />
      <div role={role} tabIndex={-1} />
    </>,
  );
  const field = screen.getByRole('textbox', { name: 'Hours' });
  await userEvent.click(field);
  // "0." is handed on as 0 while the field still shows the point. Were the text dropped or
  // selected on the way back, 25 would not complete it to 0.25.
  await userEvent.keyboard('0.');
  act(() => screen.getByRole(role).focus());
  act(() => field.focus());
  await userEvent.keyboard('25');
  expect(screen.getByRole('status').textContent).toBe('0.25');
});
