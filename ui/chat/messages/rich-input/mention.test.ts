import { Editor } from '@tiptap/react';
import { StarterKit } from '@tiptap/starter-kit';
import { expect, test } from 'vitest';
import { typedNameRemainder } from './mention';

const OWEN = { id: 103, name: 'Owen van Treharne', avatar: '', email: '' };

test.each([
  ['@Ow', '', 0],
  ['@Owen', ' van Treharne, hello', 13],
  ['@owen', ' VAN Trehar', 4],
  ['@Owen', ' vanilla', 0],
  ['@Ow', 'en van', 6],
  ['@van', ' Treharne', 0],
])('behind %s, %j spells %i more characters of the name', (typed, after, count) => {
  const editor = new Editor({ extensions: [StarterKit], content: `<p>${typed}${after}</p><p> van</p>` });
  const range = { from: 1, to: 1 + typed.length };
  expect(typedNameRemainder(editor, range, OWEN)).toBe(count);
  expect(typedNameRemainder(editor, range, { ...OWEN, isAgent: true })).toBe(0);
  editor.destroy();
});
