/*
 * Checks which words the employee gets when work fails, and that a change of workspace silences
 * the notice but not the failure. The toast is replaced by a spy, while errors and the workspace
 * event are the real ones.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { fire } from '../events';
import { RequestError } from './request';
import { attempt, withErrorToast } from './with-error-toast';

/**
 * `vi.mock` is moved above the imports, so the spy its factory uses must be hoisted too.
 */
const { toastError } = vi.hoisted(() => ({ toastError: vi.fn() }));
vi.mock('../toast', () => ({ toast: { error: toastError } }));
afterEach(() => void vi.clearAllMocks());

const refused = (message: string | undefined, data?: unknown) =>
  new RequestError(message, { status: 500, data });

it.each([
  ['the server’s words', refused('Taken', { message: 'Taken' }), 'Taken'],
  ['the caller’s, where the server gives none', refused(undefined), 'Please try again.'],
  ['those of the request', refused('Check-in failed (500)'), 'Check-in failed (500)'],
  ['those of a failure without an answer', new Error('No microphone'), 'No microphone'],
])('tells of a failure in %s', async (_, failure, reason) => {
  expect(await attempt('Not done', Promise.reject(failure), 'Please try again.')).toBe(false);
  // Comparing the whole list of calls also proves that there was one notice, without a duration.
  expect(toastError.mock.calls).toEqual([['Not done', reason]]);
});

it('fails for the caller as well, and tells nobody who has left the workspace', async () => {
  // The watch starts synchronously within this call, so the event below comes after it and before
  // the rejection is handled.
  const work = withErrorToast('Not done', Promise.reject(new Error('Late')));
  fire('workspace:changed');
  await expect(work).rejects.toThrow('Late');
  expect(toastError).not.toHaveBeenCalled();
});
