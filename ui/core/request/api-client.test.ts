import { AxiosError, type AxiosRequestConfig, CanceledError } from 'axios';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { fire, listen } from '../events';
import { createApiClient } from './api-client';
import { setWorkspaceSelectionInProgress } from './guards';

const { toastError } = vi.hoisted(() => ({ toastError: vi.fn() }));
vi.mock('../toast', () => ({ toast: { error: toastError } }));

type Outcome = number | 'unreachable' | 'timeout';

/** A client whose requests meet these outcomes in turn, the last one for good. */
function clientMeeting(...outcomes: Outcome[]) {
  const sent: (string | undefined)[] = [];
  const client = createApiClient('Test');
  client.defaults.adapter = async (config) => {
    sent.push(config.headers.get('Authorization')?.toString());
    const outcome = outcomes.length > 1 ? outcomes.shift() : outcomes[0];
    if (outcome === 'unreachable') throw new AxiosError('Network Error', 'ERR_NETWORK', config);
    if (outcome === 'timeout') throw new AxiosError('timeout of 30000ms exceeded', 'ECONNABORTED', config);
    const status = Number(outcome);
    const response = { status, statusText: '', data: { message: `Text ${status}` }, headers: {}, config };
    if (status >= 300) throw new AxiosError('Refused', 'ERR_BAD_RESPONSE', config, undefined, response);
    return response;
  };
  return { client, sent };
}

const unauthorized = vi.fn();
let stopListening: () => void;

beforeEach(() => {
  // Later than every text shown in the test before.
  vi.useFakeTimers({ now: Date.now() + 60_000 });
  stopListening = listen('auth:unauthorized', unauthorized);
  localStorage.setItem('authToken', '7|first');
});

afterEach(() => {
  stopListening();
  setWorkspaceSelectionInProgress(false);
  vi.restoreAllMocks();
  vi.clearAllMocks();
  vi.useRealTimers();
  localStorage.clear();
});

/** Sends a request and lets all its waiting pass. */
async function outcomeOf(client: ReturnType<typeof createApiClient>, options?: AxiosRequestConfig) {
  const request = client.get('https://api.test/things', options).then(
    ({ status }) => status,
    (error: Error) => error.message,
  );
  await vi.advanceTimersByTimeAsync(10_000);
  await vi.dynamicImportSettled();
  return request;
}

const OFFLINE = 'No internet connection. Please check your network and try again.';
const UNREACHABLE = 'Unable to reach the server. Please try again in a moment.';

describe('a service client', () => {
  it.each<[string, Outcome[], AxiosRequestConfig, { attempts: number; toast?: string; result: unknown }]>([
    ['a server error', [500], {}, { attempts: 4, result: 'Refused' }],
    ['a server error that passes', [500, 200], {}, { attempts: 2, result: 200 }],
    ['a refusal after a server error', [500, 404], {}, { attempts: 2, result: 'Refused' }],
    ['a time-out', ['timeout'], {}, { attempts: 4, result: 'timeout of 30000ms exceeded' }],
    [
      'a request that must not repeat',
      [503],
      { _noRetry: true },
      { attempts: 1, toast: UNREACHABLE, result: 'Refused' },
    ],
    ['a refusal', [400], {}, { attempts: 1, toast: 'Text 400', result: 'Refused' }],
    ['a refusal asked to be quiet', [400], { _noToast: true }, { attempts: 1, result: 'Refused' }],
    ['an expected status', [404], { _silentStatuses: [404] }, { attempts: 1, result: 'Refused' }],
    ['too many requests', [429], {}, { attempts: 1, result: 'Refused' }],
    [
      'a broken connection',
      ['unreachable'],
      {},
      { attempts: 1, result: 'Network error. Please check your connection.' },
    ],
  ])('meets %s', async (_, outcomes, options, expected) => {
    const { client, sent } = clientMeeting(...outcomes);
    expect(await outcomeOf(client, options)).toBe(expected.result);
    expect(sent).toHaveLength(expected.attempts);
    expect(toastError.mock.calls).toEqual(expected.toast ? [[expected.toast]] : []);
    expect(unauthorized).not.toHaveBeenCalled();
  });

  it('sends nothing while offline, and says so even for a quiet request', async () => {
    vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
    const { client, sent } = clientMeeting(200);
    expect(await outcomeOf(client, { _noToast: true })).toBe(OFFLINE);
    expect(sent).toEqual([]);
    expect(toastError).toHaveBeenCalledWith(OFFLINE);
  });

  it('does not repeat a cancelled request', async () => {
    const { client, sent } = clientMeeting(500);
    const cancel = new AbortController();
    const request = client.get('/x', { signal: cancel.signal }).catch((error) => error);
    await vi.advanceTimersByTimeAsync(500);
    cancel.abort();
    await vi.advanceTimersByTimeAsync(10_000);
    expect(await request).toBeInstanceOf(CanceledError);
    expect(sent).toHaveLength(1);
    expect(toastError).not.toHaveBeenCalled();
  });

  it('sends each attempt with the token of the moment', async () => {
    const { client, sent } = clientMeeting(500, 200);
    const request = client.get('/x');
    localStorage.setItem('authToken', '7|second');
    await vi.advanceTimersByTimeAsync(1000);
    await request;
    expect(sent).toEqual(['Bearer 7|first', 'Bearer 7|second']);
  });

  it('does not repeat in one workspace what was asked in another', async () => {
    const { client, sent } = clientMeeting(500, 200);
    const request = client.post('/x').catch((error: Error) => error.name);
    await vi.advanceTimersByTimeAsync(500);
    localStorage.setItem('authToken', '7|second');
    fire('workspace:changed');
    await vi.advanceTimersByTimeAsync(10_000);
    expect(await request).toBe('StaleAnswer');
    expect(sent).toEqual(['Bearer 7|first']);
  });

  it('sends a form as a form', async () => {
    const client = createApiClient('Test');
    const adapter = vi.fn(async (config) => ({ status: 200, statusText: '', data: {}, headers: {}, config }));
    client.defaults.adapter = adapter;
    const form = new FormData();
    await client.post('/x', form);
    expect(adapter.mock.calls[0]?.[0].data).toBe(form);
  });

  it('ends the session on 401, but not while a workspace is chosen nor for a former token', async () => {
    const { client } = clientMeeting(401);
    setWorkspaceSelectionInProgress(true);
    await outcomeOf(client);
    setWorkspaceSelectionInProgress(false);
    const late = client.get('/x').catch(() => {});
    localStorage.setItem('authToken', '7|second');
    await late;
    expect(unauthorized).not.toHaveBeenCalled();

    await outcomeOf(client);
    expect(unauthorized).toHaveBeenCalledExactlyOnceWith({
      url: 'https://api.test/things',
      timestamp: expect.any(Number),
    });
    expect(toastError).not.toHaveBeenCalled();
  });
});
