/*
 * Checks when a message counts as the answer to the assistant's question and is joined to the
 * earlier request, and when it stands alone. Small builders make the history; the table varies the
 * last reply and the new message, and a final test follows a chain of several answers.
 */
import { expect, test } from 'vitest';
import type { HistoryMessage } from '../prompt';
import type { ToolStep } from '../types';
import { askedFor } from './asked';

const you = (content: string): HistoryMessage => ({ role: 'user', content });
/**
 * Without a status the reply has no tools at all, so only its wording decides.
 */
const rivive = (content: string, status?: ToolStep['status']): HistoryMessage => ({
  role: 'assistant',
  content,
  ...(status && { tools: [{ id: 'one', name: 'create_task', input: {}, status }] }),
});
const ADD = you('Add a task to call the bank');
/**
 * The quoted name is left out when questions are looked for, yet still counts as a proposal. That
 * is why "Update the manual" continues the request although it begins like a new one.
 */
const WHICH = 'Which project should it go into: Gauge firmware, Harbour or "Update the manual"?';

test.each<[message: string, reply: HistoryMessage, continues: boolean]>([
  ['Gauge firmware', rivive(WHICH), true],
  ['the second one', rivive(WHICH), true],
  ['Put it into Harbour.', rivive(WHICH), true],
  ['No project', rivive(WHICH), true],
  ['Update the manual', rivive(WHICH), true],
  ['Send Omar the report', rivive('Sure. What should it say?'), true],
  ['Cancel the old order', rivive('What is the task?'), true],
  ['Gauge firmware', rivive(WHICH, 'error'), true],
  ['No', rivive(WHICH), false],
  ['Actually no, leave it', rivive(WHICH), false],
  ['Don’t', rivive(WHICH), false],
  ['Cancel it', rivive('What is the task?'), false],
  ['Cancel my meeting with Hana', rivive(WHICH), false],
  ['What is on my calendar', rivive(WHICH), false],
  ['Any news from Hana?', rivive(WHICH), false],
  ['Show me the chat with Hana', rivive(WHICH), false],
  ['Gauge firmware', rivive(WHICH, 'done'), false],
  ['Gauge firmware', rivive(WHICH, 'denied'), false],
  ['Gauge firmware', rivive('I could not add it.'), false],
  ['Gauge firmware', rivive('Hana wrote "Which project?"'), false],
  ['Gauge firmware', you(WHICH), false],
])('"%s" after %j continues the request: %s', (message, reply, continues) => {
  // When the request continues, the earlier message comes first, on a line of its own.
  const { request } = askedFor([ADD, reply], message);
  expect(request).toBe(continues ? `${ADD.content}\n${message}` : message);
});

test('a request is completed answer by answer, and begins where something was decided', () => {
  const history = [
    ADD,
    rivive('Done. Anything else?', 'done'),
    you('Another one'),
    rivive('What is it called?'),
  ];
  // Walks back in pairs: "Harbour" answers WHICH, "Pay the bill" answers "What is it called?", and
  // "Another one" meets the finished create_task, which ends the walk before ADD.
  expect(askedFor([...history, you('Pay the bill'), rivive(WHICH)], 'Harbour').request).toBe(
    'Another one\nPay the bill\nHarbour',
  );
});
