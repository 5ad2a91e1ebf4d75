import { act, render, screen } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DEFAULT_ASSISTANT_SETTINGS, saveAssistantSettings } from '../core/settings';
import type { ChatAgentRequest } from './run';
import { answerInChat } from './runs';

/**
 * vi.mock factories run before the imports, so what they use has to come from vi.hoisted.
 */
const { runs, accountIsKnown } = vi.hoisted(() => ({
  runs: [] as (ChatAgentRequest & { end(): void })[],
  accountIsKnown: vi.fn(async () => {}),
}));
vi.mock('../backend/sync', () => ({ accountIsKnown }));
vi.mock('./run', () => ({
  NotPosted: class extends Error {},
  runChatAgent: (request: ChatAgentRequest) =>
    new Promise<void>((end) => {
      // The promise's resolver is kept with the request, so a test can end each run by itself.
      runs.push({ ...request, end });
    }),
}));
vi.mock('../tools/entities', () => ({ loadAssistantEntities: async () => ({ employees: [], tasks: [] }) }));
vi.mock('../../core/session', async (load) => ({
  ...(await load<object>()),
  getSessionEmployee: () => ({ id: 7, name: 'Ines' }),
}));
let card: ReactNode;
vi.mock('../../chat', async (load) => ({
  ...(await load<object>()),
  showChatCard: (_: object, shown: ReactNode) => {
    card = shown;
  },
}));

const tag = async (messageId: number) => {
  // Not awaited, because it settles only after the run has ended. Advancing by 0 ms lets the
  // awaits before the run finish.
  void answerInChat({ groupId: 12 }, messageId, '@rivive help');
  await vi.advanceTimersByTimeAsync(0);
  // This is undefined as long as no run was ever started, which the first test relies on.
  return runs.at(-1) as (typeof runs)[number];
};
const shown = () => {
  const { unmount } = render(card);
  const texts = screen.queryAllByRole('status').map(({ textContent }) => textContent);
  act(unmount);
  return texts;
};

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('a tag stays unanswered where the employee has switched that off on another device', async () => {
  // The setting changes while the account is being awaited, so the check at the start has passed
  // already and the second one must stop the answer.
  accountIsKnown.mockImplementationOnce(async () => {
    saveAssistantSettings({ ...DEFAULT_ASSISTANT_SETTINGS, chatAgent: false }, { mirror: false });
  });
  expect(await tag(1)).toBeUndefined();
  // False is what the chat is given when no card is left.
  expect(card).toBe(false);
  localStorage.clear();
});

test('two tags are answered side by side, and one that waits for a decision makes way for the next', async () => {
  const first = await tag(1);
  const second = await tag(2);
  expect(shown()).toEqual(['Reading the conversation…', 'Reading the conversation…']);
  first.end();
  await vi.advanceTimersByTimeAsync(0);
  expect(shown()).toEqual(['Replied in the thread', 'Reading the conversation…']);
  // As long as POSTED_MS in runs.tsx, after which the finished card closes itself.
  await vi.advanceTimersByTimeAsync(5000);
  expect(shown()).toEqual(['Reading the conversation…']);

  const step = { id: 'a', name: 'create_task', input: {}, preview: 'Create task "Call"' };
  second.onEvent({ type: 'tool-approval', ...step });
  const decision = second.requestApproval(step);
  expect(shown()).toEqual(['Waiting for your approval']);
  // The second run waits for approval and so is idle: the third tag closes it, which aborts its
  // signal and settles the open decision as false.
  await tag(3);
  expect(await decision).toBe(false);
  expect(second.workspace.signal.aborted).toBe(true);
  expect(shown()).toEqual(['Reading the conversation…']);
});
