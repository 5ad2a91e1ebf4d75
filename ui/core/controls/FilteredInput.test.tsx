/*
 * Types into a small controlled field and checks that filtering waits until composition ends.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { expect, it } from 'vitest';
import { FilteredInput } from './FilteredInput';

function Code() {
  const [code, setCode] = useState('');
  // The full-width digit must be exchanged first: `\D` matches it too and would drop it.
  const filter = (text: string) => text.replace('１', '1').replace(/\D/g, '');
  return <FilteredInput aria-label="Code" value={code} filter={filter} onChange={setCode} />;
}

it('takes out what does not belong there, and from what is composed only at its end', () => {
  render(<Code />);
  const field = screen.getByRole<HTMLInputElement>('textbox');
  fireEvent.input(field, { target: { value: '4a' } });
  expect(field.value).toBe('4');
  // While composing, the text must pass through unfiltered.
  fireEvent.input(field, { target: { value: '4１' }, isComposing: true });
  expect(field.value).toBe('4１');
  fireEvent.compositionEnd(field);
  expect(field.value).toBe('41');
});
