/*
 * Asks questions through the dialogs, answers them by mouse or keys, and checks what each promise
 * settles with. A question mounts in a React root of its own, so the tests render nothing
 * themselves. They start it, keep the promise, wait for the dialog, act, and only then await the
 * answer; awaiting earlier would hang.
 */
import { screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it } from 'vitest';
import { orWriteOn } from '../window/leaving';
import { chooseDialog, confirmDialog, promptDialog } from './ask';

const user = userEvent.setup();
/**
 * An answer unmounts the question's root before its promise resolves, so this can look at once,
 * without waiting.
 */
const nothingLeft = () => expect(screen.queryByRole('alertdialog')).toBeNull();

it.each([
  { answer: true, how: () => user.click(screen.getByText('Leave')) },
  { answer: false, how: () => user.click(screen.getByText('Cancel')) },
  { answer: false, how: () => user.keyboard('{Escape}') },
])('answers a question with $answer', async ({ answer, how }) => {
  const asked = confirmDialog({ title: 'Leave the channel?', text: 'You can come back.', action: 'Leave' });
  await screen.findByRole('alertdialog', { name: 'Leave the channel?', description: 'You can come back.' });
  await how();
  expect(await asked).toBe(answer);
  nothingLeft();
});

it.each([
  { answer: 'action', name: 'Sign out' },
  { answer: 'other', name: 'Check out first' },
  { answer: null, name: 'Cancel' },
])('gives $answer of two actions for "$name"', async ({ answer, name }) => {
  const asked = chooseDialog({ title: 'Sign out?', action: 'Sign out', other: 'Check out first' });
  await user.click(await screen.findByRole('button', { name }));
  expect(await asked).toBe(answer);
  nothingLeft();
});

it.each([
  { typed: 'https://tarnfield.com{Enter}', answer: 'https://tarnfield.com' },
  { typed: '{Delete}{Enter}', answer: '' },
  { typed: 'x{Escape}', answer: null },
])('gives $answer for "$typed" over the text that was offered', async ({ typed, answer }) => {
  const asked = promptDialog({ title: 'Enter URL', value: 'https://' });
  await screen.findByRole('textbox', { name: 'Enter URL' });
  // The offered text is selected when the dialog opens: typing replaces it and Delete empties it.
  // Enter then gives an empty text, which is still an answer, while Escape gives null whatever was
  // typed.
  await user.keyboard(typed);
  expect(await asked).toBe(answer);
  nothingLeft();
});

it.each([
  { keys: ' ladder', leaves: false, text: 'Bring the ladder' },
  { keys: '{Tab} ', leaves: true, text: 'Bring the' },
])('a question in the middle of a sentence leaves $text after "$keys"', async ({ keys, leaves, text }) => {
  const field = document.body.appendChild(document.createElement('textarea'));
  document.execCommand = (_, __, added = '') => {
    field.value += added;
    return true;
  };
  await user.type(field, 'Bring the');
  const asked = orWriteOn(confirmDialog({ title: 'Discard it?', action: 'Discard' }));
  await screen.findByRole('alertdialog');
  // A blank that follows straight on belongs to the sentence, so the question gives false; once
  // Tab has moved the focus, the blank presses a button and the question gives true.
  await user.keyboard(keys);
  expect([await asked, field.value]).toEqual([leaves, text]);
  field.remove();
});
