/*
 * Drives `SearchSelect` as a user would, through clicks and keys, and reads the result from roles
 * and accessible names. The chosen value shows in the name of the button, so a choice counts only
 * once it has gone through `onChange` and come back as `value`.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, test } from 'vitest';
import { SearchSelect } from './SearchSelect';

/**
 * Only the entry for Mumbai has `words`: typing “kolkata” can find it by these alone, since its
 * label doesn't contain them.
 */
const ZONES = [
  { value: 'auto', label: 'Automatic' },
  { value: 'America/Sao_Paulo', label: 'São Paulo, Brazil (GMT-3)' },
  { value: 'Asia/Kolkata', label: 'Mumbai / Delhi, India (GMT+5:30)', words: 'Asia/Kolkata' },
  { value: 'Asia/Tokyo', label: 'Tokyo, Japan (GMT+9)' },
];

function Chooser() {
  const [zone, setZone] = useState('Asia/Tokyo');
  return (
    <SearchSelect label="Time zone" value={zone} onChange={setZone} choices={() => ZONES}>
      {zone}
    </SearchSelect>
  );
}

const shown = () => screen.getAllByRole('option').map((row) => row.textContent);
/**
 * `getByRole` throws unless exactly one option is selected, so this also checks that there is no
 * second.
 */
const reached = () => screen.getByRole('option', { selected: true }).textContent;

test('typing narrows the list, whatever the accents and the order of the words, and Enter chooses', async () => {
  render(<Chooser />);
  await userEvent.click(screen.getByRole('button', { name: 'Time zone: Asia/Tokyo' }));
  expect(screen.getByRole('dialog', { name: 'Time zone' })).toBeTruthy();
  expect(reached()).toContain('Tokyo');
  await userEvent.keyboard('brazil sao');
  expect(shown()).toEqual(['São Paulo, Brazil (GMT-3)']);
  await userEvent.clear(screen.getByRole('combobox'));
  await userEvent.keyboard('nowhere');
  expect(screen.getByText('Nothing matches “nowhere”.')).toBeTruthy();
  await userEvent.clear(screen.getByRole('combobox'));
  await userEvent.keyboard('kolkata{Enter}');
  expect(screen.getByRole('button', { name: 'Time zone: Asia/Kolkata' })).toBeTruthy();
});

test('the arrow keys lead from the chosen entry, no further than the ends', async () => {
  render(<Chooser />);
  await userEvent.click(screen.getByRole('button'));
  await userEvent.keyboard('{ArrowDown}');
  expect(reached()).toContain('Tokyo');
  // From Tokyo, the last of four, three steps up reach “Automatic”; the fourst must stay there and
  // not wrap round to the end.
  await userEvent.keyboard('{ArrowUp}{ArrowUp}{ArrowUp}{ArrowUp}{Enter}');
  expect(screen.getByRole('button', { name: 'Time zone: auto' })).toBeTruthy();
  expect(screen.queryByRole('option')).toBeNull();
});
