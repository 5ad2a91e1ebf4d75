/*
 * Runs texts through findMentions and compares the result with a drawing that puts each mention in
 * brackets. A table covers three contexts: a chat of two, a group, and a group whose message
 * carries its own list of mentions. Two further tests change state that lies outside the contexts,
 * the guest offered in every chat and the profile cache, and "workspace:changed" is fired after
 * each test.
 */
import { afterEach, expect, test } from 'vitest';
import { fire } from '../../../core/events';
import { profileLookupCache } from '../../../core/images';
import { offerInEveryChat } from './agents';
import { findMentions } from './mentions';
import type { GroupMember, MentionContext } from './people';

const OWEN = { id: 5, name: 'Owen Treharne', email: 'owen@tarnfield.com' };
const HANA = { id: 12, name: 'Hana Sakamoto' };
const AGENT: GroupMember = { id: 'agent:3', name: 'Rivive Tasks AI', is_agent: true };

/**
 * A single member is what lets a name or the beginning of a first name count without a list; a
 * second member would turn both off.
 */
const TWO: MentionContext = { groupMembers: [OWEN] };
const GROUP: MentionContext = { groupMembers: [OWEN, HANA, AGENT], currentUserId: 12 };
const LISTED: MentionContext = { ...GROUP, mentions: [{ type: 'user', employee: OWEN }, { type: 'all' }] };

/** The text with every mention in brackets, as it is drawn. */
function drawn(text: string, context: MentionContext): string {
  let end = 0;
  const pieces = findMentions(text, context).map((mention) => {
    const before = text.slice(end, mention.start);
    end = mention.end;
    return `${before}[${mention.label}${mention.target ? `:${mention.target.id}` : ''}]`;
  });
  return pieces.join('') + text.slice(end);
}

afterEach(() => fire('workspace:changed'));

test.each([
  // The message lists whom it mentions.
  ['@5, see @all', LISTED, '[@Owen Treharne:5], see [@all]'],
  ['(@owen treharne) and @Owen', LISTED, '([@Owen Treharne:5]) and [@Owen Treharne:5]'],
  ['@5@5-', LISTED, '[@Owen Treharne:5][@Owen Treharne:5]-'],
  ['@55, @12, @Owens, @5pm, @12:30', LISTED, '@55, [@Hana Sakamoto:12], @Owens, @5pm, @12:30'],
  ['name@163.com, me@owen.com, tarn.com/@Owen', LISTED, 'name@163.com, me@owen.com, tarn.com/@Owen'],
  ['@all', { mentions: [{ type: 'user', employee: OWEN }] }, '@all'],
  // It lists nobody.
  ['@12 and @99 and @5th', GROUP, '[@Hana Sakamoto:12] and @99 and @5th'],
  ['@all but not @All', GROUP, '[@all] but not @All'],
  ['@Owen is one of many', GROUP, '@Owen is one of many'],
  ['@ow, @Owen Treharne, @Hana', TWO, '[@Owen Treharne:5], [@Owen Treharne:5], @Hana'],
  // The agent, by its product name, its slug or the name it has in chat.
  ['@gpt @rivive-tasks @GPT-4 @GPTs', GROUP, '[@GPT:agent:3] [@GPT:agent:3] @GPT-4 @GPTs'],
  ['@GPT', TWO, '@GPT'],
  // As older messages name people.
  ['@user Owen Treharne and @user Sakamoto', GROUP, '[@Owen Treharne:5] and [@Hana Sakamoto:12]'],
  ['@user Gone Away left', GROUP, '[@Gone Away] left'],
  ['the @user annotation', GROUP, 'the @user annotation'],
])('%s', (text, context, expected) => {
  expect(drawn(text, context)).toBe(expected);
});

test('whoever answers in every chat can be mentioned there', () => {
  offerInEveryChat(() => ({ id: 'rivive', name: 'Rivive', avatar: '', email: '', isAgent: true }));
  expect(drawn('@rivive, ask @Rivived', TWO)).toBe('[@Rivive], ask @Rivived');
  // Once the offer gives nobody, the same text holds no mention.
  offerInEveryChat(() => undefined);
  expect(drawn('@rivive', TWO)).toBe('@rivive');
});

test('the company’s own list of people has the last word, and tells who reads', () => {
  // The key is a number because personOf turns the typed "5" into one before it looks here.
  profileLookupCache.set(5, { name: 'Owen P. Treharne', avatar: 'people/owen.svg' });
  const [owen, hana] = findMentions('@5 @12', GROUP);
  expect(owen).toMatchObject({
    label: '@Owen P. Treharne',
    target: { id: '5', avatar: 'people/owen.svg', email: 'owen@tarnfield.com' },
    isForReader: false,
  });
  expect(hana?.isForReader).toBe(true);
  // No member has the id 7, so the label comes from currentUserName, and the mention has no
  // target.
  const self = { groupMembers: [], currentUserId: 7, currentUserName: 'Ines Halvorsen' };
  expect(findMentions('@7', self)).toMatchObject([{ label: '@Ines Halvorsen', isForReader: true }]);
});
