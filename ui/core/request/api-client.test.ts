/*
 * Runs the client against a stubbed `fetch` and fake timers, and checks how often a request is
 * sent, with which token, what the caller gets and what the employee is told. `serverMeets` sets
 * the outcomes and starts a new list of sent tokens, so it comes before the request. `outcomeOf`
 * then plays a request to its end, with all waits between attempts. Toasts and the
 * `auth:unauthorized` event are caught by mocks that are cleared after each test.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { fire, listen } from '../events';
import { networkManager } from '../network';
import { createApiClient } from './api-client';
import { setWorkspaceSelectionInProgress } from './guards';
import type { RequestOptions } from './request';

/**
 * `vi.mock` is moved above the imports, so the function its factory uses has to be hoisted with
 * it.
 */
const { toastError } = vi.hoisted(() => ({ toastError: vi.fn() }));
vi.mock('../toast', () => ({ toast: { error: toastError } }));

type Outcome = number | 'unreachable' | 'no answer';

/** The tokens that requests were sent with. */
let sent: (string | undefined)[];

/** The server's outcomes in turn, the last one for good. */
function serverMeets(...outcomes: Outcome[]): void {
  sent = [];
  vi.stubGlobal('fetch', async (_: string, { headers, signal }: RequestInit) => {
    sent.push((headers as Record<string, string>).Authorization);
    // With 500 and 200, the first attempt meets 500 and every later one 200. A single outcome
    // repeats without end.
    const outcome = outcomes.length > 1 ? outcomes.shift() : outcomes[0];
    // The real `fetch` also rejects with a TypeError when it gets no connection.
    if (outcome === 'unreachable') throw new TypeError('Failed to fetch');
    if (outcome === 'no answer')
      return new Promise((_, reject) => {
        // Settles only when the request is aborted, so this outcome ends by the client's own time
        // limit or not at all.
        signal?.addEventListener('abort', () => reject(signal.reason));
      });
    return Response.json({ message: `Text ${outcome}` }, { status: Number(outcome) });
  });
}

const client = createApiClient('Test');
const unauthorized = vi.fn();
let stopListening: () => void;

beforeEach(() => {
  // Later than every text shown in the test before.
  vi.useFakeTimers({ now: Date.now() + 600_000 });
  stopListening = listen('auth:unauthorized', unauthorized);
  localStorage.setItem('authToken', '7|first');
});

afterEach(() => {
  stopListening();
  // A test that fails halfway would otherwise leave the flag set, and the following ones would see
  // no end of session on 401.
  setWorkspaceSelectionInProgress(false);
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  vi.clearAllMocks();
  vi.useRealTimers();
  localStorage.clear();
});

/** The text of the answer or of the failure, once all waiting has passed. */
async function outcomeOf(options?: RequestOptions): Promise<string> {
  // The failure is caught before the clock moves. It would otherwise reject with nobody listening
  // while the timers run. An answer and an error both have a `message`, so one text serves for
  // either.
  const request = client.get<{ message: string }>('/things', options).catch((error: Error) => error);
  // Must outlast the slowest case: four attempts that each run into the time limit, and the waits
  // between them.
  await vi.advanceTimersByTimeAsync(200_000);
  return (await request).message;
}

const OFFLINE = 'No internet connection. Please check your network and try again.';
const UNREACHABLE = 'Unable to reach the server. Please try again in a moment.';

describe('the requests of a service', () => {
  // `attempts` includes the first one, so 4 means three repetitions. A row without `toast` demands
  // that none is shown, which holds also for failures that were repeated in vain.
  it.each<[string, Outcome[], RequestOptions, { attempts: number; toast?: string; result: string }]>([
    ['a server error', [500], {}, { attempts: 4, result: 'Text 500' }],
    ['a server error that passes', [500, 200], {}, { attempts: 2, result: 'Text 200' }],
    ['a refusal after a server error', [500, 404], {}, { attempts: 2, result: 'Text 404' }],
    [
      'a time-out',
      ['no answer'],
      {},
      { attempts: 4, result: 'Request timeout - Please check your connection' },
    ],
    [
      'a failure that must not be repeated',
      [503],
      { _noRetry: true },
      { attempts: 1, toast: UNREACHABLE, result: 'Text 503' },
    ],
    ['a refusal', [400], {}, { attempts: 1, toast: 'Text 400', result: 'Text 400' }],
    ['a refusal asked to be quiet', [400], { _noToast: true }, { attempts: 1, result: 'Text 400' }],
    [
      'an expected status',
      [404],
      { _silentStatuses: [404], notice: 'Not removed' },
      { attempts: 1, result: 'Text 404' },
    ],
    ['too many requests', [429], {}, { attempts: 1, result: 'Text 429' }],
    [
      'a broken connection',
      ['unreachable'],
      {},
      { attempts: 1, result: 'Network error. Please check your connection.' },
    ],
  ])('meet %s', async (_, outcomes, options, expected) => {
    serverMeets(...outcomes);
    expect(await outcomeOf(options)).toBe(expected.result);
    expect(sent).toHaveLength(expected.attempts);
    expect(toastError.mock.calls).toEqual(expected.toast ? [[expected.toast]] : []);
    expect(unauthorized).not.toHaveBeenCalled();
  });

  it('stay here while offline, and say so even where they are quiet', async () => {
    vi.spyOn(networkManager, 'isOnline', 'get').mockReturnValue(false);
    serverMeets(200);
    expect(await outcomeOf({ _noToast: true })).toBe(OFFLINE);
    expect(sent).toEqual([]);
    expect(toastError).toHaveBeenCalledExactlyOnceWith(OFFLINE);
  });

  it('are not repeated once they are cancelled', async () => {
    serverMeets(500);
    const cancel = new AbortController();
    const request = client.get('/x', { signal: cancel.signal }).catch(() => 'cancelled');
    // Ends within the wait before the second attempt, so the cancelling meets a request that is
    // between two attempts. The 10 s after it would be enough for a repetition to show.
    await vi.advanceTimersByTimeAsync(500);
    cancel.abort();
    await vi.advanceTimersByTimeAsync(10_000);
    expect(await request).toBe('cancelled');
    expect(sent).toHaveLength(1);
    expect(toastError).not.toHaveBeenCalled();
  });

  it('go with the token of the moment, and never to another workspace', async () => {
    // The first two outcomes are for the `get` and its repetition, the third for the `post`.
    serverMeets(500, 200, 500);
    const request = client.get('/x');
    // The first attempt has left with the old token by now, so only the repetition can pick up
    // this one.
    localStorage.setItem('authToken', '7|second');
    await vi.advanceTimersByTimeAsync(1000);
    await request;
    expect(sent).toEqual(['Bearer 7|first', 'Bearer 7|second']);

    const late = client.post('/x').catch((error: Error) => error.name);
    // The `post` meets 500 and would be repeated. The change of workspace comes first, so it ends
    // as `StaleAnswer` and the count stays at 3.
    fire('workspace:changed');
    await vi.advanceTimersByTimeAsync(10_000);
    expect(await late).toBe('StaleAnswer');
    expect(sent).toHaveLength(3);
  });

  it('end the session on 401, but not while a workspace is chosen nor for a former token', async () => {
    serverMeets(401);
    setWorkspaceSelectionInProgress(true);
    await outcomeOf();
    setWorkspaceSelectionInProgress(false);
    const late = client.get('/x').catch(() => {});
    // The request is under way with the first token, so its 401 says nothing about the session
    // that has begun since.
    localStorage.setItem('authToken', '7|second');
    await late;
    expect(unauthorized).not.toHaveBeenCalled();

    // Now the token sent is still the current one, and the same 401 ends the session.
    await outcomeOf();
    expect(unauthorized).toHaveBeenCalledOnce();
    expect(toastError).not.toHaveBeenCalled();
  });

  it('carry what their owner adds at that moment', async () => {
    const fetch = vi.fn(async () => Response.json({}));
    vi.stubGlobal('fetch', fetch);
    let zone = 'UTC';
    const owned = createApiClient('Owned', () => ({ headers: { 'X-Zone': zone } }));
    // Changed after the client was made: options read only once would still send `UTC`.
    zone = 'Europe/Oslo';
    await owned.delete('/x', { emoji: '👍' });
    expect(fetch).toHaveBeenCalledWith(
      expect.any(String),
      expect.objectContaining({
        method: 'DELETE',
        body: '{"emoji":"👍"}',
        headers: expect.objectContaining({ 'X-Zone': 'Europe/Oslo' }),
      }),
    );
  });
});
