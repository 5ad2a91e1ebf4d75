/*
 * Drives a real editor through the ways a link comes about or changes: the dialog, a pasted
 * address and a correction by hand. Most cases then insert " now" at the selection, which shows in
 * one go where the caret ended and whether the link still holds on to new words. The HTML is
 * compared whole, so a wrong target fails as well as a wrong text.
 */
import { renderHook, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { applyFormat } from './formats';
import { useEditorBase } from './use-editor-base';

const LINK = '<a target="_blank" rel="noopener noreferrer nofollow" href="https://a.test">guide</a>';

// "Read the " has nine characters, so "guide" runs from 10 to 15, and 12 is inside it. From 6 to 8
// there is only the end of one paragraph and the start of the next: no text to link, so the
// address itself is written.
it.each([
  ['selected words', 'Read the guide', { from: 10, to: 15 }, 'https://a.test', `Read the ${LINK} now`],
  [
    'words that lead to a short address',
    'Read the guide',
    { from: 10, to: 15 },
    'a.test',
    `Read the ${LINK} now`,
  ],
  [
    'words that lead to a mail address',
    'Read the guide',
    { from: 10, to: 15 },
    'office@a.test',
    `Read the ${LINK.replace('https://', 'mailto:office@')} now`,
  ],
  ['the link that somebody is in', `Read the ${LINK}`, 12, 'https://a.test', `Read the ${LINK} now`],
  ['a link that is taken away', `Read the ${LINK}`, 12, '{Delete}', 'Read the guide now'],
  ['no words', 'Read:', 6, 'https://a.test', `Read:${LINK.replace('guide', 'https://a.test')} now`],
  [
    'the end of a line',
    'Read:</p><p>',
    { from: 6, to: 8 },
    'https://a.test',
    `Read:${LINK.replace('guide', 'https://a.test')} now</p><p>`,
  ],
])('goes on behind %s once the address is entered', async (_, text, selection, typed, left) => {
  const { result } = renderHook(() => useEditorBase({ label: 'Text', content: `<p>${text}</p>` }));
  const editor = result.current;
  editor.commands.setTextSelection(selection);
  applyFormat(editor, 'link');
  await screen.findByRole('textbox', { name: 'Enter URL' });
  await userEvent.keyboard(`${typed}{Enter}`);
  // The link is set only after the dialog has given its answer. Text that was inserted earlier
  // would meet the old selection.
  await vi.waitFor(() => expect(screen.queryByRole('alertdialog')).toBeNull());
  // Without positions, insertText replaces what is selected and takes on the marks there. A
  // selection left on "guide" would lose the word, and a link mark still in force would take in "
  // now".
  editor.view.dispatch(editor.state.tr.insertText(' now'));
  expect(editor.getHTML()).toBe(`<p>${left}</p>`);
});

it('goes on behind the words over which an address was pasted', () => {
  const { result } = renderHook(() => useEditorBase({ label: 'Text', content: '<p>Read the guide</p>' }));
  const editor = result.current;
  editor.commands.setTextSelection({ from: 10, to: 15 });
  editor.view.pasteText('https://a.test');
  editor.view.dispatch(editor.state.tr.insertText(' now'));
  expect(editor.getHTML()).toBe(`<p>Read the ${LINK} now</p>`);
});

it.each([
  ['https://a.tset/x', 12, 'https://a.test/x', 'https://a.test/x'],
  ['www.a.tset', 8, 'www.a.test', 'http://www.a.test'],
  // A name for the link.
  ['Tset', 2, 'Test', 'http://Tset'],
])('leads to the address that "%s" is corrected to', (text, at, corrected, target) => {
  const href = text.startsWith('https') ? text : `http://${text}`;
  const content = `<p><a href="${href}">${text}</a> and on</p>`;
  const { result } = renderHook(() => useEditorBase({ label: 'Text', content }));
  const editor = result.current;
  editor.commands.setTextSelection(at);
  editor.view.dispatch(editor.state.tr.delete(at, at + 2));
  editor.view.dispatch(editor.state.tr.insertText('es'));
  const link = editor.view.dom.querySelector('a');
  expect([link?.textContent, link?.getAttribute('href')]).toEqual([corrected, target]);
  // One undo has to bring back the text and its target together.
  editor.commands.undo();
  expect(editor.getHTML()).toContain(`href="${href}">${text}</a>`);
});

it('puts an address that is pasted over another in its place', () => {
  const content = `<p>See ${LINK.replace('guide', 'https://a.test')}</p>`;
  const { result } = renderHook(() => useEditorBase({ label: 'Text', content }));
  const editor = result.current;
  // "See " takes up 1 to 4, and the address with its 14 characters 5 to 18, so this selects
  // exactly the link's text.
  editor.commands.setTextSelection({ from: 5, to: 19 });
  editor.view.pasteText('https://b.test');
  expect(editor.getHTML()).toBe(content.replaceAll('a.test', 'b.test'));
});
