/** Answers that come after the employee has gone on: to another chat, or to another company. */
import { act, cleanup, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fire } from '../../core/events';
import { PusherContext, type PusherContextValue } from '../../core/realtime/context';
import { INES as EMPLOYEE, type SentRequest, serve, signedIn } from '../../core/session/fixtures';
import { createSession } from '../../core/session/session';
import { getChatbotAgent, loadChatbotAgents } from './requests/chatbot';
import { INES, OWEN, serverMessage } from './state/fixtures';
import { useConversations } from './use-conversations';
import { useMessages } from './use-messages';

/**
 * The number matches the `/chat/messages/104` route below, so a rendered chat with this partner
 * gets its own page.
 */
const HANA = 104;

/** Requests whose answers the test gives, in the order in which they were sent. */
let held: { path: string; answer(data: object): void }[] = [];
let sent: SentRequest[] = [];
/**
 * Read anew at each request: while it is true the answers wait in `held`, otherwise they are given
 * at once.
 */
let isHolding = false;

/**
 * Rows go in as 30, 29, 28 and are expected on the screen as 28, 29, 30. The partner's number in
 * each text tells which chat a row came from, and page 1 of 3 leaves older ones to ask for.
 */
const pageOf = (partner: number) => {
  const data = [30, 29, 28].map((id) => serverMessage(id, { message: `${partner} wrote ${id}` }));
  return { messages: { data, current_page: 1, last_page: 3 }, system_messages: [], pinned_messages: [] };
};

const answered = (data: object) => () => {
  if (!isHolding) return { status: true, data };
  // Takes the request being answered to be the last one recorded in `sent`.
  const path = sent.at(-1)?.path ?? '';
  return new Promise((resolve) =>
    held.push({ path, answer: (late) => resolve({ status: true, data: late }) }),
  );
};

const pusher = {
  pusher: {},
  subscribeToChannel: () => ({ bind_global() {}, unbind_global() {} }),
  unsubscribeFromChannel() {},
} as unknown as PusherContextValue;
const wrapper = ({ children }: { children: ReactNode }) => (
  <PusherContext value={pusher}>{children}</PusherContext>
);

/**
 * One second lets answers and short timers through, yet stays below the 5000 ms pause after which
 * a busy or failed chat is asked for again.
 */
const settle = () => act(() => vi.advanceTimersByTimeAsync(1000));
/**
 * The session is set before the event, so that whatever hears of the change already finds the new
 * company.
 */
const enter = (company_id: number) => {
  createSession().setAuth(signedIn(company_id, { employee: { ...EMPLOYEE, id: INES, company_id } }));
  fire('workspace:changed');
};

beforeEach(() => {
  vi.useFakeTimers();
  for (const level of ['log', 'warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
  localStorage.clear();
  [held, isHolding] = [[], false];
  sent = serve({
    '/chat/messages/103': answered(pageOf(OWEN)),
    '/chat/messages/104': answered(pageOf(HANA)),
    '/chat/contacts': answered({ contacts: [{ id: OWEN, name: 'Owen' }], groups: [] }),
    '/chatbot/agents': answered([{ agent_id: 1, name: 'Ours' }]),
  });
  enter(1);
});
// The hooks are unmounted first, then ten seconds let pauses of 5000 ms run out while the fake
// clock still stands.
afterEach(async () => {
  cleanup();
  await vi.advanceTimersByTimeAsync(10_000);
  vi.useRealTimers();
});

const inputs = (partner: number) => ({ userId: INES, conversationId: `dm_${INES}_${partner}` });

/**
 * Its id is the one that the jump asks for, and lies outside the 28 to 30 of the first page.
 */
const LATE = serverMessage(12, { message: 'Late' });

test.each([
  ['a jump', (chat: ReturnType<typeof useMessages>) => chat.jumpToMessage(12)],
  ['older messages', (chat: ReturnType<typeof useMessages>) => chat.loadMoreMessages()],
  ['the catch-up after a gap', async () => fire('pusher:resumed', { reason: 'reconnect' })],
])('the answer to %s stays in the chat that it was asked for', async (_, ask) => {
  const view = renderHook((given) => useMessages(given), { wrapper, initialProps: inputs(OWEN) });
  await settle();
  const texts = () => view.result.current.messages.map(({ message }) => message);
  // Holding begins only after the first page has come, so `held` has just what `ask` sets off.
  isHolding = true;
  // The promise is not awaited: it may depend on an answer that the test gives only further down.
  act(() => void ask(view.result.current));
  await settle();
  // Without an open request to the former chat the rest would pass while proving nothing.
  expect(held.map(({ path }) => path)).toContainEqual(expect.stringContaining('/chat/messages/103'));
  isHolding = false;
  view.rerender(inputs(HANA));
  await settle();
  const shown = texts();
  expect(shown).toEqual(['104 wrote 28', '104 wrote 29', '104 wrote 30']);
  for (const { answer } of held)
    answer({ messages: { data: [LATE], last_page: 1 }, target_message_id: 12, has_more: false });
  await settle();
  expect([texts(), view.result.current.isInJumpMode]).toEqual([shown, false]);
});

test('what was asked of one company brings nothing to the next, and keeps nothing back there', async () => {
  isHolding = true;
  const list = renderHook(() => useConversations(), { wrapper });
  void loadChatbotAgents();
  renderHook(() => useMessages(inputs(OWEN)), { wrapper });
  await settle();
  // `held` gets a new array below instead of being emptied, so `former` keeps the three open
  // requests.
  const former = held;
  expect(former).toHaveLength(3);
  [held, isHolding] = [[], false];
  await act(async () => enter(2));
  void loadChatbotAgents();
  await settle();
  // Both companies have an agent 1, so only the name tells whose answer was kept.
  expect([list.result.current.conversations.map(({ name }) => name), getChatbotAgent(1)?.name]).toEqual([
    ['Owen'],
    'Ours',
  ]);
  // The former answers come last, when the second company's own are in place and could be
  // overwritten.
  for (const { path, answer } of former)
    answer(
      path.includes('agents')
        ? [{ agent_id: 1, name: 'Theirs' }]
        : { contacts: [{ id: 9, name: 'A stranger' }], groups: [], messages: { data: [LATE] } },
    );
  await settle();
  expect([list.result.current.conversations.map(({ name }) => name), getChatbotAgent(1)?.name]).toEqual([
    ['Owen'],
    'Ours',
  ]);
});
