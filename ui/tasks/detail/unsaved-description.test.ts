import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fire } from '../../core/events';
import { networkManager } from '../../core/network';
import { toast } from '../../core/toast';
import { taskTaken } from '../data/board/state';
import { happen, tasksStore } from '../data/board/store';
import { describeTask, keepDescription, saveKeptDescription } from './unsaved-description';

const sent: string[] = [];
const answer = vi.fn<() => Response>();
const settled = () => vi.advanceTimersByTimeAsync(0);
const descriptionOf = (id: number) => tasksStore.getState().tasks.get(id)?.description;

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  answer.mockImplementation(() => Response.json({ status: true }));
  vi.stubGlobal('fetch', async (address: string, { method, body }: RequestInit) => {
    if (method !== 'PUT') return Response.json({ status: true });
    sent.push(`${address.split('/').at(-1)} ${JSON.parse(`${body}`).description}`);
    return answer();
  });
  for (const id of [1, 2]) happen(taskTaken({ id, description: 'Old' }));
});
afterEach(() => {
  networkManager.state.setState(true);
  fire('workspace:changed');
  localStorage.clear();
  sent.length = 0;
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

test('without a network a text waits, and goes to its own task once', async () => {
  networkManager.state.setState(false);
  describeTask(1, 'One', 'Old');
  keepDescription(2, 'Tw', 'Old');
  await settled();
  expect(sent).toEqual([]);
  networkManager.state.setState(true);
  await settled();
  expect(sent).toEqual(['1 One']);
  expect([descriptionOf(1), descriptionOf(2)]).toEqual(['One', 'Old']);
  networkManager.state.setState(false);
  networkManager.state.setState(true);
  await settled();
  expect(sent).toHaveLength(1);
});

test('a refused text is kept until the employee sends it again', async () => {
  const told = vi.spyOn(toast, 'error').mockImplementation(() => {});
  answer.mockImplementationOnce(() => Response.json({ message: 'Not now' }, { status: 500 }));
  describeTask(1, 'One', 'Old');
  await settled();
  expect(told.mock.calls).toEqual([["Couldn't save", 'Not now']]);
  expect(descriptionOf(1)).toBe('Old');
  saveKeptDescription(1);
  await settled();
  expect(sent).toEqual(['1 One', '1 One']);
  expect(descriptionOf(1)).toBe('One');
});

test('what a window had not saved when it closed is saved when the task is opened again', async () => {
  keepDescription(1, 'On', 'Old');
  keepDescription(1, 'One', 'Old');
  keepDescription(2, 'Old', 'Old');
  saveKeptDescription(1);
  saveKeptDescription(2);
  await settled();
  expect(sent).toEqual(['1 One']);
});

test('the words of somebody else that were replaced can be brought back', async () => {
  const undo = vi.spyOn(toast, 'undo').mockImplementation(() => {});
  happen(taskTaken({ id: 1, description: 'Theirs' }));
  describeTask(1, 'Mine', 'Old');
  describeTask(2, 'Mine', 'Old');
  await settled();
  expect(undo).toHaveBeenCalledTimes(1);
  undo.mock.calls[0]?.[2]();
  await settled();
  expect(descriptionOf(1)).toBe('Theirs');
});
