/*
 * Makes one edit in a throwaway editor that holds at most eight characters, and compares the HTML
 * that is left. The limit works while the edit is applied, so the result can be read at once, and
 * no row sees the editor of another.
 */
import { Editor } from '@tiptap/react';
import { StarterKit } from '@tiptap/starter-kit';
import { expect, it } from 'vitest';
import { characterLimit } from './character-limit';

const LIMIT = 8;

function changed(html: string, change: (editor: Editor) => void): string {
  const extensions = [StarterKit.configure({ trailingNode: false }), characterLimit(LIMIT)];
  const editor = new Editor({ extensions, content: html });
  change(editor);
  const after = editor.getHTML();
  editor.destroy();
  return after;
}

/**
 * Position 1 lies before the first letter, as the paragraph's own opening takes up one place: 4 is
 * behind "one".
 */
const insert = (position: number, content: string) => (editor: Editor) =>
  editor.commands.insertContentAt(position, content);

// Where "XYZ" comes into "one 456", ten characters are two too many. The caret is behind six, so
// the text between the fourth and the caret goes: "oneX 456".
it.each([
  ['room is left', '<p>one</p>', insert(4, ' two'), '<p>one two</p>'],
  [
    'the text is full',
    '<p>one <strong>two</strong>3</p>',
    insert(2, 'X'),
    '<p>one <strong>two</strong>3</p>',
  ],
  ['only a part fits', '<p>one 456</p>', insert(4, 'XYZ'), '<p>oneX 456</p>'],
  [
    'it takes the place of all',
    '<p>one</p>',
    (editor: Editor) => editor.chain().selectAll().insertContent('<p>1234</p><p><b>56</b>7890</p>').run(),
    '<p>1234</p><p><strong>56</strong>78</p>',
  ],
  ['an emoji is one too many', '<p>1234567👍</p>', insert(1, '👋'), '<p>1234567👍</p>'],
  [
    'a text that is too long becomes shorter',
    '<p>one two three</p>',
    (editor: Editor) => editor.commands.deleteRange({ from: 1, to: 2 }),
    '<p>ne two three</p>',
  ],
  ['a text that is too long would grow', '<p>one two three</p>', insert(1, 'X'), '<p>one two three</p>'],
])('takes back only what was added over the limit: %s', (_, html, change, after) => {
  expect(changed(html, change)).toBe(after);
});
