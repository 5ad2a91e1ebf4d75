/*
 * Puts texts into the description editor by typing or pasting, takes the Markdown that would be
 * saved, and compares it with what went in. Some tests load the saved Markdown into a second
 * editor, so a loss on either the way out or the way back shows. Each call of `inField` mounts an
 * editor of its own and removes it again.
 */
import { act, render } from '@testing-library/react';
import type { Editor } from '@tiptap/react';
import { createRef } from 'react';
import { expect, it } from 'vitest';
import { randomPlainText, randomText, seen, WRITING } from '../../core/rich-text/written-and-seen';
import { randomFrom } from '../../core/text/random';
import { type DescriptionEditorHandle, RichDescriptionEditor } from './RichDescriptionEditor';

/** Writes in a description that begins with a text, and tells what it shows and what is saved of it. */
function inField(value: string, write?: (editor: Editor) => void) {
  const handle = createRef<DescriptionEditorHandle>();
  const { container, unmount } = render(<RichDescriptionEditor ref={handle} value={value} />);
  const field = container.querySelector('[role=textbox]') as HTMLElement & { editor: Editor };
  act(() => write?.(field.editor));
  // Both the Markdown and the shown lines are taken before `unmount`, because React empties the
  // ref and removes the field with it.
  const saved = handle.current?.getMarkdown() ?? '';
  // Markdown has no blanks, and no empty line, at the start of a text.
  const lines = seen(field).map((line) => line.replace(/^•?\s*/, ''));
  unmount();
  return { saved, lines };
}

it.each(['typed', 'pasted'] as const)('a description shows later what was %s in it', (way) => {
  for (let seed = 1; seed <= 100; seed += 1) {
    const text = randomText(randomFrom(seed * 7919));
    const { saved, lines } = inField('', (editor) => WRITING[way](editor, text));
    // `text` and `saved` stand on both sides only so that a failure prints them; what is compared
    // is `lines`.
    expect({ text, saved, lines: inField(saved).lines }).toEqual({ text, saved, lines });
  }
});

it.each(['typed', 'pasted'] as const)('signs that format nothing stay where they were %s', (way) => {
  for (let seed = 1; seed <= 40; seed += 1) {
    const text = randomPlainText(randomFrom(seed * 7919));
    expect(inField('', (editor) => WRITING[way](editor, text)).lines).toEqual([text]);
  }
});

it.each(['---', '------', '—-', '***'])('"%s" draws a line once nothing follows it', (signs) => {
  expect(inField('', (editor) => WRITING.typed(editor, `${signs}\nSunday`)).saved).toBe('---\n\nSunday');
});

it.each(['-', '*', '12.'])('"%s" alone in its line is no entry of a list', (signs) => {
  const { saved } = inField('', (editor) => WRITING.typed(editor, `${signs}\nDiet`));
  // Reading the saved text and saving it again must change nothing, so opening a description
  // cannot alter it.
  expect(inField(saved).saved).toBe(saved);
  // Escapes are left out of the comparison. The two blanks before the line break are Markdown's
  // hard break, so "-" and "Diet" stay two lines of one paragraph.
  expect(saved.replaceAll('\\', '')).toBe(`${signs}  \nDiet`);
});
