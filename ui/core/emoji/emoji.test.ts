/*
 * Checks the emoji functions that need no rendering: finding custom emoji, rewriting shortcodes
 * and emoticons, addressing standard pictures and remembering recent emoji. The rewriting is tried
 * on whole sentences, because what stands around a match decides whether it counts. The recent
 * list lives in localStorage, which is emptied before every test.
 */
import { beforeEach, expect, test } from 'vitest';
import {
  customEmojiTable,
  customEmojiUrlForAlias,
  encodeCustomEmojiShortcodes,
  findCustomEmoji,
  pushRecentEmoji,
  readRecentEmoji,
  replaceEmoticons,
  shortcodesToAliases,
  standardEmojiUrl,
} from '.';

test('a custom emoji is found by its name, with and without the prefix, and by what travels for it', () => {
  const [siren] = customEmojiTable;
  for (const name of ['rivive_siren', 'siren', 'SIREN']) expect(findCustomEmoji(name)).toBe(siren);
  // The file of "goodtogo" is rivive_done.jpg, but names are looked up, not files.
  expect(findCustomEmoji('rivive_done')).toBeUndefined();
  for (const alias of ['🐿️', '🐿'])
    expect(customEmojiUrlForAlias(alias)).toBe('/custom-emojis/rivive_squirrel.png');
  expect(customEmojiUrlForAlias('🐢')).toBeUndefined();
});

test.each([
  ['Stop :rivive:siren: :Siren: now', 'Stop :rivive_siren: :rivive_siren: now'],
  ['Done ✅ 🎉 🐢', 'Done ✅ 🎉 🐢'],
  ['at 10:30:15 :nobody:', 'at 10:30:15 :nobody:'],
])('in letters %s is %s', (text, letters) => {
  expect(encodeCustomEmojiShortcodes(text)).toBe(letters);
});

test.each([
  [':) :)', '🙂 🙂'],
  ['well:) fine :).', 'well:) fine :).'],
  ['no >:(', 'no 😠'],
  ['A) soup B) fish\nnice B)\nB-) yes', 'A) soup B) fish\nnice 😎\n😎 yes'],
  ['A) or B)', 'A) or B)'],
  ['We walk (plan B)\n(in the sun) B)', 'We walk (plan B)\n(in the sun) 😎'],
  ['Flight XD 204 was late XD\n2 hours', 'Flight XD 204 was late 😆\n2 hours'],
  ['Thanks <3\n<3 :3', 'Thanks ❤️\n❤️ 😺'],
  ['order <3 kolli when we <3 it', 'order <3 kolli when we ❤️ it'],
  ['I <3 my team, <3 weeks, <3 kg or <3 %', 'I ❤️ my team, <3 weeks, <3 kg or <3 %'],
  ['at <3 bar, <3 mA or <3 kHz', 'at <3 bar, <3 mA or <3 kHz'],
  ['<3 minutes, <3 € or <3 metres', '<3 minutes, <3 € or <3 metres'],
  ['<3 Minuten, <3 Tage, <3 días, <3 godziny', '<3 Minuten, <3 Tage, <3 días, <3 godziny'],
  ['<3 stk, <3 paller, <3 boxes, I <3 this', '<3 stk, <3 paller, <3 boxes, I ❤️ this'],
  ['go :siren: now :siren:!', 'go 🚨 now :siren:!'],
  [':nobody:', ':nobody:'],
])('%j is sent as %j', (written, sent) => {
  // A shortcode needs white space or an end of the text on both sides, so ":siren:!" stays.
  expect(shortcodesToAliases(replaceEmoticons(written))).toBe(sent);
});

// The address takes the first code point in hex: ❤️ is U+2764 and U+FE0F, which gives 2764.svg.
test.each([
  ['😀', '/assets/emoji/1f600.svg'],
  ['❤️', '/assets/emoji/2764.svg'],
  ...['©', '™️', '🇩', '🇩🇪', '🏽', '👍🏽', '👨‍👩‍👧', 'a', ''].map((text) => [text, undefined]),
])('the standard picture of %j is %s', (emoji, url) => {
  expect(standardEmojiUrl(emoji ?? '')).toBe(url);
});

beforeEach(() => localStorage.clear());

test('ten emoji are remembered, the latest first and each once', () => {
  pushRecentEmoji('🚨', 'SIREN');
  // The ten digits push the siren out of the ten places. The second 5 then moves to the front
  // instead of being added: 9876543210 becomes 5987643210.
  for (const emoji of '0123456789') pushRecentEmoji(emoji);
  pushRecentEmoji('5');
  expect(readRecentEmoji().join('')).toBe('5987643210');
  pushRecentEmoji('🚨', 'siren');
  pushRecentEmoji(':nobody:');
  expect(readRecentEmoji().slice(0, 2)).toEqual([':rivive_siren:', '5']);
});

// Text that does not parse and an object both give an empty list. In the array 1 is no string, ""
// is empty, ":nobody:" is unknown, and ":rivive:siren:" has a colon inside, unlike the stored form
// ":rivive_siren:".
test.each(['{', '{}', '[1, "", ":nobody:", ":rivive:siren:", "👍"]'])(
  'of %s only emoji are read',
  (stored) => {
    localStorage.setItem('emoji_picker_recent', stored);
    expect(readRecentEmoji().join('')).toBe(stored.includes('👍') ? '👍' : '');
  },
);
