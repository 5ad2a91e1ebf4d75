/*
 * Checks typing, deleting and pasting in the row of code boxes through real key and clipboard
 * events. A small owner keeps the code, and each check compares the digits on show together with
 * the box that has the focus.
 */
import { cleanup, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { afterEach, expect, it } from 'vitest';
import { CodeBoxes, EMPTY_CODE } from './CodeBoxes';

afterEach(cleanup);

function Row({ pasteInto }: { pasteInto?: 'any' | 'first' }) {
  const [code, setCode] = useState(EMPTY_CODE);
  return <CodeBoxes label="Code" value={code} onChange={setCode} pasteInto={pasteInto} />;
}

const boxes = () => screen.getAllByRole<HTMLInputElement>('textbox');
const digits = () =>
  boxes()
    .map((box) => box.value || '_')
    .join('');
const focused = () => boxes().indexOf(document.activeElement as HTMLInputElement);

it('leads from box to box and takes digits only', async () => {
  const user = userEvent.setup();
  render(<Row />);
  await user.click(boxes()[0] as HTMLInputElement);
  await user.keyboard('4x19');
  expect([digits(), focused()]).toEqual(['419___', 3]);
  // Box 3 is empty, so the key only moves back. The next one finds a 9 in box 2 and deletes it
  // there.
  await user.keyboard('{Backspace}');
  expect([digits(), focused()]).toEqual(['419___', 2]);
  await user.keyboard('{Backspace}');
  expect([digits(), focused()]).toEqual(['41____', 2]);
  await user.click(boxes()[0] as HTMLInputElement);
  await user.keyboard('7');
  expect([digits(), focused()]).toEqual(['71____', 1]);
  // The 1 replaces an equal 1 and must still lead on, or the 9 would land in box 1.
  await user.keyboard('19');
  expect([digits(), focused()]).toEqual(['719___', 3]);
});

// Five digits change nothing, and a seventh is cut off. In the last row the browser itself pastes
// the 9, which then counts as typed.
it.each([
  { row: 'any', into: 3, text: 'Your code: 12-34 56', leaves: ['123456', 5] },
  { row: 'any', into: 0, text: '12345', leaves: ['______', 0] },
  { row: 'first', into: 0, text: '1234567', leaves: ['123456', 5] },
  { row: 'first', into: 2, text: '9', leaves: ['__9___', 3] },
] as const)('pastes "$text" into box $into of a row that takes codes in $row', async (c) => {
  const user = userEvent.setup();
  render(<Row pasteInto={c.row} />);
  await user.click(boxes()[c.into] as HTMLInputElement);
  await user.paste(c.text);
  expect([digits(), focused()]).toEqual(c.leaves);
});
