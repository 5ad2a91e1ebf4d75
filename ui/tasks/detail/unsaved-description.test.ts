/*
 * Tests how the text of a description is held and sent when the network is off, the server
 * refuses, a window has closed or somebody else has written meanwhile. A faked server answers
 * through `answer`, and `sent` lists what was written to which task. Tasks 1 and 2 are in the
 * store with the description 'Old'; task 3 is known to the server alone, so its text has to be
 * loaded first.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fire } from '../../core/events';
import { networkManager } from '../../core/network';
import { Refused, type SentRequest, serve } from '../../core/session/fixtures';
import { toast } from '../../core/toast';
import { taskTaken } from '../data/board/state';
import { applyChange, tasksStore } from '../data/board/store';
import type { Task } from '../data/records';
import { taskDescriptions } from './unsaved-description';

const { describe: describeTask, keep: keepDescription, saveKept: saveKeptDescription } = taskDescriptions;

let requests: SentRequest[];
const answer = vi.fn<() => unknown>();
/**
 * Gives one entry for each PUT, made of the end of the path and the text, such as '1 One'. Reads
 * are left out.
 */
const sent = () =>
  requests.flatMap(({ method, path, body }) =>
    method === 'PUT' ? `${path.at(-1)} ${(body as Partial<Task>).description}` : [],
  );
const settled = () => vi.advanceTimersByTimeAsync(0);
const descriptionOf = (id: number) => tasksStore.getState().tasks.get(id)?.description;

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  answer.mockReturnValue({ status: true });
  requests = serve({ '/tasks/1': answer, '/tasks/2': answer, '/tasks/3': answer });
  for (const id of [1, 2]) applyChange(taskTaken({ id, description: 'Old' }));
});
afterEach(() => {
  // Comes first because a test may end with the network off, and the next one expects it on.
  networkManager.state.setState(true);
  fire('workspace:changed');
  localStorage.clear();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

test('without a network a text waits, and goes to its own task once', async () => {
  networkManager.state.setState(false);
  describeTask(1, 'One', 'Old');
  // Only kept, not handed over for saving, so the return of the network doesn't send it and task 2
  // still says 'Old'.
  keepDescription(2, 'Tw', 'Old');
  await settled();
  expect(sent()).toEqual([]);
  networkManager.state.setState(true);
  await settled();
  expect(sent()).toEqual(['1 One']);
  expect([descriptionOf(1), descriptionOf(2)]).toEqual(['One', 'Old']);
  // Going off and on again sends nothing, since the text has already arrived.
  networkManager.state.setState(false);
  networkManager.state.setState(true);
  await settled();
  expect(sent()).toHaveLength(1);
});

test('a refused text is kept until the employee sends it again', async () => {
  const told = vi.spyOn(toast, 'error').mockImplementation(() => {});
  // Refuses once; the second attempt gets the default answer and succeeds.
  answer.mockReturnValueOnce(new Refused(500, { message: 'Not now' }));
  describeTask(1, 'One', 'Old');
  await settled();
  expect(told.mock.calls).toEqual([["Couldn't save", 'Not now']]);
  // The text was shown before the answer, and the refusal has put the old one back.
  expect(descriptionOf(1)).toBe('Old');
  saveKeptDescription(1);
  await settled();
  expect(sent()).toEqual(['1 One', '1 One']);
  expect(descriptionOf(1)).toBe('One');
});

test('what a window had not saved when it closed is saved when the task is opened again', async () => {
  keepDescription(1, 'On', 'Old');
  // Replaces the 'On' kept before it, so just the last state is sent.
  keepDescription(1, 'One', 'Old');
  // Equal to the text it started from, so there is nothing to save for task 2.
  keepDescription(2, 'Old', 'Old');
  saveKeptDescription(1);
  saveKeptDescription(2);
  await settled();
  expect(sent()).toEqual(['1 One']);
});

test('what was left in a window that closed is saved at the next start, after a look at what the task says now', async () => {
  const undo = vi.spyOn(toast, 'undo').mockImplementation(() => {});
  const left = { text: 'Mine', before: 'Old', state: 'writing' };
  // An earlier start of the application, which knew the same employee.
  localStorage.setItem('rivive_unsent_description_undefined_undefined_3', JSON.stringify(left));
  // Answers the look at task 3. 'Theirs' differs from the 'Old' that the writer began with, so
  // 'Mine' is sent, but with an offer to undo.
  answer.mockReturnValueOnce({ status: true, data: { id: 3, description: 'Theirs' } });
  await taskDescriptions.sendKept();
  await settled();
  expect(sent()).toEqual(['3 Mine']);
  expect(undo).toHaveBeenCalledTimes(1);
});

test('the words of somebody else that were replaced can be brought back', async () => {
  const undo = vi.spyOn(toast, 'undo').mockImplementation(() => {});
  applyChange(taskTaken({ id: 1, description: 'Theirs' }));
  describeTask(1, 'Mine', 'Old');
  // Task 2 still says 'Old', as its writer saw it. The single undo therefore belongs to task 1.
  describeTask(2, 'Mine', 'Old');
  await settled();
  expect(undo).toHaveBeenCalledTimes(1);
  // The third argument of `toast.undo` is what its button runs; here it writes 'Theirs' back.
  undo.mock.calls[0]?.[2]();
  await settled();
  expect(descriptionOf(1)).toBe('Theirs');
});
