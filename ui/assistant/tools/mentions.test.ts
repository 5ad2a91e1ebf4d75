/*
 * Follows mentions both ways: ids become names when a message is read, and names become ids when
 * it is sent. Between the two, the text is settled into the form that is then encoded. All cases
 * share one set of functions built from the same five people.
 */
import { expect, test } from 'vitest';
import { mentionsAmong } from './mentions';

/**
 * "Owen" is a full name as well as a first name, and the full name wins: id 9. The two called Omar
 * Reyes can be told apart only by role.
 */
const { decode, encode, settle, silence } = mentionsAmong([
  { id: 9, name: 'Owen' },
  { id: 3, name: 'Owen Treharne' },
  { id: 4, name: 'Hana Kim' },
  { id: 5, name: 'Omar Reyes', role: 'Driver' },
  { id: 6, name: 'Omar Reyes', role: 'Cook' },
]);

test.each([
  ['@3 and @all, see (@6)', '@Owen Treharne and @all, see (@Omar Reyes (Cook))'],
  ['me@3.com, x.com/@3, @2pm, @77, @1', 'me@3.com, x.com/@3, @2pm, @77, @Gone Away'],
])('%s is read as %s', (text, read) => {
  // Id 1 is known only from this list; 77 is in neither and stays as typed.
  expect(decode(text, [{ type: 'user', employee: { id: 1, name: 'Gone Away' } }, { type: 'all' }])).toBe(
    read,
  );
});

test.each([
  // The longest name counts, and the first name of one person alone.
  [
    '**@owen treharne**, @Owen! @Hana, @Owens',
    '**@Owen Treharne**, @Owen! @Hana Kim, @Owens',
    '**@3**, @9! @4, @Owens',
  ],
  // Which Omar Reyes?
  ['@Omar, @Omar Reyes, @Omar Reyes (Cook)', 'Omar, Omar Reyes, @Omar Reyes (Cook)', 'Omar, Omar Reyes, @6'],
  // 77 is no colleague, and would be one to the server.
  ['@3: @77 asks @All', '@Owen Treharne: @\u206077 asks @all', '@3: @\u206077 asks @all'],
  ['Hana: "@all, ask @3"\n> @Owen', 'Hana: "all, ask Owen Treharne"\n> Owen', undefined],
  [
    '`@hana` and hana@owen.com or https://x.com/?by=@Hana',
    '`@hana` and hana@owen.com or https://x.com/?by=@Hana',
    undefined,
  ],
])('%s is approved as %s', (written, approved, sent = approved) => {
  expect(settle(written)).toBe(approved);
  expect(encode(approved)).toBe(sent);
});

test('what mentions nobody says the same', () => {
  const text = '@Owen Treharne told @all, `@all` and @6: @hana';
  expect(silence(text)).toBe('Owen Treharne told all, `all` and Omar Reyes (Cook): Hana Kim');
  expect(encode(silence(text))).toBe(silence(text));
});
