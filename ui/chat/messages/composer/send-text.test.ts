/*
 * Checks how typed text becomes the text that is sent, and who is offered for a mention. The cases
 * share one list of members, which goes through toMentionCandidates before names are replaced or
 * offered.
 */
import { expect, test } from 'vitest';
import { offerInEveryChat } from '../text/agents';
import { offeredMentions } from '../text/MentionList';
import { toMentionCandidates, withGuest } from './mentions';
import { numbersAsText, prepareSendText } from './send-text';

const MEMBERS = [
  { id: 7, name: 'Sam Lee' },
  { id: 9, name: 'Sam van Doorn' },
  { employee_id: 12, employee_name: 'Owen Treharne' },
  { id: 13, name: '2024' },
  { id: 'agent:5', name: 'Rivive Tasks', user_type: 'agent' },
];

test.each([
  ['@Sam Lee and @sam lee', '@7 and @7'],
  ['@Sam, @SAM VAN DOORN!', '@9, @9!'],
  ["@Sam Leeds, @Owen's van, @Owens", "@9 Leeds, @12's van, @Owens"],
  ['@owen.treharne, @sam-lee and @Owen.', '@owen.treharne, @sam-lee and @12.'],
  ['@all @GPT @2024 mail@Owen.com', '@all @GPT @2024 mail@Owen.com'],
  ['https://a.b/@Owen or https://a.b/?by=@Owen, @Owen', 'https://a.b/@Owen or https://a.b/?by=@Owen, @12'],
  ['`@Sam` @Sam\n```\n@owen.mark\nif (x <3 )\n``` :)', '`@Sam` @9\n```\n@owen.mark\nif (x <3 )\n``` 🙂'],
  ['“Done” :) <3 :siren: x:) :nobody: ', '“Done” 🙂 ❤️ 🚨 x:) :nobody:'],
  ['\u200B', ''],
  ['\n \n  if x:\n    y()\n\n', '  if x:\n    y()'],
  ['  one ', 'one'],
])('%s is sent as %s', (text, sent) => {
  const candidates = toMentionCandidates(MEMBERS, 1);
  expect(prepareSendText(text, [], candidates)).toBe(sent);
});

test('a number behind an "@" names nobody but those who were picked', () => {
  const isMeant = (id: string) => id === '7';
  expect(numbersAsText('@7: 2 clamps @12, @12:30 `@12` https://a.b/@12', isMeant)).toBe(
    '@7: 2 clamps @\u206312, @12:30 `@12` https://a.b/@12',
  );
});

test('who was picked is meant, whoever else bears the name', () => {
  const namesakes = toMentionCandidates(
    [
      { id: 3, name: 'Yusuf Demirel' },
      { id: 4, name: 'Yusuf Demirel' },
    ],
    1,
  );
  const picked = [{ userName: 'Yusuf Demirel', userId: 4 }];
  expect(prepareSendText('Ask @Yusuf Demirel', picked, namesakes)).toBe('Ask @4');
});

test('nobody mentions themselves, and no agent in the chat of a task', () => {
  // The own id is a text here and a number in the member, and Owen is still left out.
  const idsFor = (isTaskChat: boolean) => toMentionCandidates(MEMBERS, '12', isTaskChat).map(({ id }) => id);
  expect(idsFor(false)).toEqual([7, 9, 13, 'agent:5']);
  expect(idsFor(true)).toEqual([7, 9, 13]);
});

test('anyone who answers in every chat is offered, by either name, where no agent takes part', () => {
  offerInEveryChat(() => ({ id: 'guest', name: 'Rivive', avatar: '', email: '', isAgent: true }));
  const offered = (searchQuery: string, isTaskChat: boolean) =>
    offeredMentions({ users: withGuest(toMentionCandidates(MEMBERS, 1, isTaskChat)), searchQuery }).map(
      ({ id }) => id,
    );
  // In a task's chat the agent is dropped, which makes room for the guest. Elsewhere agent:5 keeps
  // the guest out.
  expect([offered('riv', true), offered('gpt', true), offered('gpt', false)]).toEqual([
    ['guest'],
    ['guest'],
    ['agent:5'],
  ]);
  // The offer outlives a test, so it is taken back here.
  offerInEveryChat(() => undefined);
  expect(offered('riv', true)).toEqual([]);
});
