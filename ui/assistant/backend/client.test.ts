import { afterEach, expect, test, vi } from 'vitest';
import { fire } from '../../core/events';
import { type SentRequest, serve } from '../../core/session/fixtures';
import { openAssistantWithPrompt, takeHandOver } from '../../core/window/assistant-hand-over';
import { createChatModel } from '../core/model';
import { listUsageDays } from '../core/usage';
import { closeTurn, getBackendState, isServerMode, newTurnId } from './client';

let sent: SentRequest[];
const enter = (token: string) => {
  localStorage.setItem('authToken', token);
  fire('workspace:changed');
};

afterEach(() => {
  enter('');
  localStorage.clear();
  vi.unstubAllGlobals();
});

test('a turn is closed at the company where it began', async () => {
  sent = serve({});
  enter('1|first');
  const turnId = newTurnId();
  enter('2|second');
  await closeTurn(turnId, true);
  expect(sent).toMatchObject([{ path: `/ai/turns/${turnId}/close`, token: '1|first' }]);
});

test('what one company says late of its model is not taken for what the next one says', async () => {
  enter('1|first');
  const models = ['first', 'second'];
  const answers: (() => void)[] = [];
  serve({
    '/ai/state': () => {
      const answer = { status: true, data: { model: models.shift() } };
      return new Promise((resolve) => answers.push(() => resolve(answer)));
    },
  });
  const late = isServerMode();
  enter('2|second');
  const now = isServerMode();
  answers[1]?.();
  expect(await now).toBe(true);
  answers[0]?.();
  expect([await late, getBackendState()]).toEqual([false, { model: 'second' }]);
});

test('an answer of the model ends with the stay at the company, and is counted nowhere else', async () => {
  enter('1|first');
  serve({ '/ai/state': { status: true, data: {} } });
  await isServerMode();
  vi.stubGlobal('fetch', async (_: string, { signal }: RequestInit) => {
    enter('2|second');
    signal?.throwIfAborted();
    return new Response('data: {"type":"response.completed","response":{"usage":{"input_tokens":9}}}\n\n');
  });
  await expect(createChatModel('low').answer([])).rejects.toThrow('The workspace has changed');
  expect(listUsageDays()).toEqual([]);
});

test('a question that was handed over goes to no other company', () => {
  openAssistantWithPrompt(() => {}, 'Sum up the meeting');
  enter('2|second');
  expect(takeHandOver()).toEqual({ prompt: undefined });
});
