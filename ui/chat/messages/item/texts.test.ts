import { expect, test } from 'vitest';
import { ASSISTANT_HEAD } from '../text/agents';
import { wordsOf } from '../text/markdown';
import { contentOf } from './content';
import { mentionIdsToNames, mentionNamesToIds, mentionQueryAt } from './edit-mentions';
import { writeEdit } from './edited-text';
import { linksIn, messageLink } from './links';
import { copiedText } from './menu-entries';

// The rows cover closing punctuation that is no part of a link, brackets inside an address, an
// address that occurs twice but is listed once, a local path that is no link, and asterisks beside
// an address.
test.each([
  ['see https://a.test/b. And www.c.test!', ['https://a.test/b', 'www.c.test']],
  ['[map](https://a.test/x_(y)) (https://b.test)', ['https://a.test/x_(y)', 'https://b.test']],
  ['[one](<https://a.test> "title") https://a.test', ['https://a.test']],
  ['[local](/path) and plain.words', []],
  ['https://a.test/* or **at https://b.test**', ['https://a.test/*', 'https://b.test']],
])('the links in %s', (text, links) => {
  expect(linksIn(text)).toEqual(links);
});
test('a link without its protocol is complete when it is copied', () => {
  expect(messageLink('at www.c.test, say')).toBe('https://www.c.test');
});

test('the address that the assistant names is opened for nobody, not even for a card', () => {
  const opensLinks = (message: string) =>
    contentOf({ id: 1, message } as Parameters<typeof contentOf>[0]).opensLinks;
  // The same words three times: plain, under the assistant's head, and under a bold name written
  // out by hand. Only the plain one may open links.
  const messages = ['See a.test', `${ASSISTANT_HEAD}\n\nSee a.test`, '**Rivive**\n\nSee a.test'];
  expect(messages.map(opensLinks)).toEqual([true, false, false]);
});

// A text that merely repeats the length of its voice note is hidden: 0:42 is 42 seconds, and a
// recorded 41 still matches, while 9:30 against 12 seconds is a text of its own. A forward
// likewise hides a text equal to the original or to its caption.
test.each([
  ['0:42', { voiceNote: { audioUrl: 'a.webm' } }, false],
  ['0:42', { voiceNote: { audioUrl: 'a.webm', durationSeconds: 41 } }, false],
  ['9:30', { voiceNote: { audioUrl: 'a.webm', durationSeconds: 12 } }, true],
  ['0:42', {}, true],
  ['Look', { isForwarded: true, forwardedFrom: { originalMessage: 'Look' } }, false],
  ['Look', { isForwarded: true, forwardedCaption: 'Look' }, false],
  ['Look', { isForwarded: true, forwardedCaption: 'For you' }, true],
])('whether "%s" shows as a text with %j', (message, rest, shows) => {
  expect(contentOf({ id: 1, message, ...rest } as Parameters<typeof contentOf>[0]).showsText).toBe(shows);
});

// Columns are the text before the edit, the text after it, and what readers see. Formatting that
// was there before keeps working, as *a* does in the first row, while signs that the edit adds,
// such as the underscores of __init__.py, are to be read literally.
test.each([
  ['See *a*', 'See *a*, __init__.py, src/*.ts and dist/*.js', 'See a, __init__.py, src/*.ts and dist/*.js'],
  ['See', 'See *this*, `a*b*` and https://a.test/_b_', 'See this, a*b* and https://a.test/_b_'],
  ['```\na*b*\n```', '```\na*b*\n``` or now', 'a*b* or now'],
  ['£30', '£30\n+ £4.50 for the post', '£30\n+ £4.50 for the post'],
  ['Two vans', 'Two vans\n>5 tonnes each', 'Two vans\n>5 tonnes each'],
  ['> Which?', '> Which?\n# 4\n> 20 kg', 'Which? # 4\n> 20 kg'],
  ['Run \u2060_a\u2060_ at 2', 'Please run \u2060_a\u2060_ at 3', 'Please run _a_ at 3'],
  ['Run \u2060_a\u2060_ at 2', 'Please run \u2060_ab\u2060_ at 3', 'Please run _ab_ at 3'],
  ['**Dear all,** at 2', 'Now: **Dear all,** at 3', 'Now: Dear all, at 3'],
])('what was added to %j in %j reaches readers', (before, text, read) => {
  expect(wordsOf(writeEdit(text, before))).toBe(read);
});

test('a second "1." that somebody adds is not counted, and one that readers count still is', () => {
  expect(writeEdit('1. May\n1. June', '1. May')).toBe('1. May\n1.  June');
  // Both numbered lines stood there before the edit, so the list already counts and the third line
  // is left as typed.
  expect(writeEdit('1. a\n1. b\n1. c', '1. a\n1. b')).toBe('1. a\n1. b\n1. c');
});

/**
 * One name begins another ("Owen" and "Owen Treharne"), two people share a name, and one name ends
 * in brackets. Id 99, used in the tests, belongs to nobody here.
 */
const PEOPLE = {
  groupMembers: [
    { id: 5, name: 'Owen Treharne' },
    { id: 6, name: 'Owen' },
    { id: 7, name: 'Owen' },
    { id: 12, name: 'Hana (water)' },
  ],
};

test.each([
  ['@5, ask @12 or @99', '@Owen Treharne, ask @Hana (water) or @99'],
  // An unseen sign tells namesakes apart.
  ['@6, @7 and @6', '@Owen, @Owen\u2064 and @Owen'],
  ['@all me@5.test', '@all me@5.test'],
])('%s is edited as %s, and stored as it was', (stored, edited) => {
  const { text, ids } = mentionIdsToNames(stored, PEOPLE);
  expect(text).toBe(edited);
  // The way back needs the ids from the first step: the text alone could not tell for certain
  // which Owen is meant.
  expect(mentionNamesToIds(text, ids, PEOPLE)).toBe(stored);
});

test('a name that goes on as another word mentions nobody, one typed by hand does', () => {
  const store = (text: string) => mentionNamesToIds(text, new Map(), PEOPLE);
  expect(store('@Owens, @Owen Treharne! a@Owen, @hana `@hana`')).toBe('Owens, @5! a@Owen, @12 `@hana`');
  const picked = new Map([['Owen Treharne', 5]]);
  expect(mentionNamesToIds('@Owen Treharnes vakt', picked, PEOPLE)).toBe('@5\u2063s vakt');
});

test.each([
  ['hello @ow|', { start: 6, text: 'ow' }],
  ['@|', { start: 0, text: '' }],
  ['me@ow|', null],
  ['@Owen|', null],
  ['@all|', null],
])('what is searched for at %s', (typed, query) => {
  // The bar marks the caret and is removed before the call, so its index is the caret's position:
  // 9 in the first row, with the "@" at 6.
  expect(mentionQueryAt(typed.replace('|', ''), typed.indexOf('|'), new Map([['Owen', 6]]))).toEqual(query);
});

test.each([
  ['**Total:** 5\n- a `b`\n> [c](https://d.test)', 'Total: 5 - a b c'],
  ['3. Call *Owen*\n4. \\\\server\\_new', '3. Call Owen 4. \\\\server\\_new'],
  ['2\u2060*3\u2060*4\n| a |\n| - |\n| b |', '2*3*4 a b'],
])('the words of %j are %s', (text, words) => {
  // Runs of white space are folded into one space, so these rows check the words and not the line
  // breaks.
  expect(wordsOf(text).replace(/\s+/g, ' ')).toBe(words);
});

test('a copied message has names in place of ids', () => {
  expect(copiedText('@5 @99 5@5x 2\u2060*3', PEOPLE)).toBe('@Owen Treharne @99 5@5x 2*3');
});
