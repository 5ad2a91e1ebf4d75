/*
 * Checks the order in which people are offered for a query, and how much of a picked name already
 * stands behind it. The second test runs on a real editor, since the count is read from its
 * document.
 */
import { Editor } from '@tiptap/react';
import { StarterKit } from '@tiptap/starter-kit';
import { expect, test } from 'vitest';
import { offeredMentions } from '../text/MentionList';
import { typedNameRemainder } from './mention';

const OWEN = { id: 103, name: 'Owen van Treharne', avatar: '', email: '' };

test('who is offered first has a name that begins with what was typed', () => {
  const users = ['Owen Treharne', 'Mia Hart', 'Hana Sakamoto', 'Łucja Özgür'].map((name, id) => ({
    ...OWEN,
    id,
    name,
  }));
  const offered = (searchQuery: string) =>
    offeredMentions({ users, searchQuery, canMentionAll: true }).map(({ name }) => name);
  // "ha" begins a first name, then a second one, and lies only within "Treharne".
  expect(offered('ha')).toEqual(['Hana Sakamoto', 'Mia Hart', 'Owen Treharne']);
  expect(offered('a')[0]).toBe('All Members');
  // Not every keyboard has them.
  expect([...offered('lucja'), ...offered('ozg')]).toEqual(['Łucja Özgür', 'Łucja Özgür']);
  expect(offered('q')).toEqual([]);
});

test.each([
  ['@Ow', '', 0],
  ['@Owen', ' van Treharne, hello', 13],
  ['@owen', ' VAN Trehar', 4],
  ['@Owen', ' vanilla', 0],
  ['@Ow', 'en van', 6],
  ['@van', ' Treharne', 0],
])('behind %s, %j spells %i more characters of the name', (typed, after, count) => {
  // " VAN Trehar" gives 4: "owen van" has 8 characters, less the 4 of the query. " vanilla" gives
  // 0, as a letter follows "van".
  const editor = new Editor({ extensions: [StarterKit], content: `<p>${typed}${after}</p><p> van</p>` });
  const range = { from: 1, to: 1 + typed.length };
  expect(typedNameRemainder(editor, range, OWEN)).toBe(count);
  // An agent gets 0 whatever follows.
  expect(typedNameRemainder(editor, range, { ...OWEN, isAgent: true })).toBe(0);
  editor.destroy();
});
