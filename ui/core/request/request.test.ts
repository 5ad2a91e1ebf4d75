/*
 * Checks `request` and PresenceAPI from the outside, with `fetch` and the toast replaced and the
 * events and the storage real. Each test sets what the server answers, then looks at the address
 * and options sent, the result or failure, and the notices shown. The setup before each test
 * restores a plain success and a signed-in employee, and the cleanup puts back the globals, the
 * clock and the storage. State that the modules keep between calls outlives a test, so the
 * presence tests clear it through the workspace event.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { fire, listen } from '../events';
import { NetworkError } from './network-error';
import { PresenceAPI } from './presence';
import { request, UnexpectedForm } from './request';

/**
 * vi.mock is moved above the imports, so the function it uses has to be created just as early.
 */
const { toastError } = vi.hoisted(() => ({ toastError: vi.fn() }));
vi.mock('../toast', () => ({ toast: { error: toastError } }));

const fetchMock = vi.fn<typeof fetch>();
/**
 * The body of a Response can be read only once. Tests that send several requests therefore build a
 * new answer for each through mockImplementation.
 */
const answer = (body: unknown, status = 200) =>
  new Response(typeof body === 'string' ? body : JSON.stringify(body), { status });

beforeEach(() => {
  vi.stubGlobal('fetch', fetchMock);
  toastError.mockReset();
  fetchMock.mockReset().mockImplementation(async () => answer({ success: true }));
  localStorage.setItem('authToken', '7|abc');
});

afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
  localStorage.clear();
});

describe('request', () => {
  it('sends JSON with the token of the session', async () => {
    // The undefined entry must vanish from the address, and the list must repeat its name once for
    // each value.
    const query = { page: 2, status: undefined, 'types[]': ['a', 'b'] };
    await request('/tasks', { method: 'POST', query, body: { a: 1 } });
    const [address, options] = fetchMock.mock.calls[0] ?? [];
    expect(address).toBe(`${location.origin}/api/v1/tasks?page=2&types%5B%5D=a&types%5B%5D=b`);
    expect(options).toMatchObject({
      method: 'POST',
      headers: { 'Content-Type': 'application/json', Authorization: 'Bearer 7|abc' },
      body: '{"a":1}',
    });
  });

  // The last four come with status 200 and still fail. Where the server gives no words, the
  // caller's text is followed by the status in brackets.
  it.each([
    ['a status', answer({ message: 'No' }, 403), 'No', 403],
    ['a false status field', answer({ status: false, message: 'Taken' }), 'Taken', 200],
    ['a false success field', answer({ success: false }), 'Not saved (200)', 200],
    ['a page in place of what was asked for', answer('<html>'), 'Not saved (200)', 200],
    ['no answer to a question', answer(''), 'Not saved (200)', 200],
  ])('fails by %s', async (_, response, message, status) => {
    fetchMock.mockResolvedValue(response);
    await expect(request('/x', { refusal: 'Not saved' })).rejects.toMatchObject({
      message,
      response: { status },
    });
  });

  it('tells of a failure in the words of the caller, and of a server that answers nothing once', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    fetchMock.mockImplementation(async () => answer({ message: 'Deadlock found' }, 500));
    // The first two only read, the third acts. After the first notice the second reader's 500
    // stays silent, while the action's is told all the same. The 404 that follows is no outage, so
    // the second reader's notice appears then.
    const [one, other] = [{ notice: 'Failed to load tasks' }, { notice: 'Failed to load comments' }];
    const action = { method: 'POST', notice: 'Failed to check in' } as const;
    for (const options of [one, other, action])
      await expect(request('/x', options)).rejects.toThrow('Deadlock');
    fetchMock.mockImplementation(async () => answer({ message: 'No such task' }, 404));
    await expect(request('/x', other)).rejects.toThrow();
    const told = ['Failed to load tasks', 'Failed to check in', 'Failed to load comments'];
    expect(toastError.mock.calls.flat()).toEqual(told);
  });

  it('tells nobody of a failure that comes after the session', async () => {
    // The workspace changes while the request is under way, so its 401 belongs to a session that
    // is already gone.
    fetchMock.mockImplementation(async () => {
      fire('workspace:changed');
      return answer('', 401);
    });
    await expect(request('/x', { notice: 'Failed to load tasks' })).rejects.toThrow();
    expect(toastError).not.toHaveBeenCalled();
  });

  it('takes null for a value that is missing: a field keeps its key, a list loses the entry', async () => {
    fetchMock.mockResolvedValue(answer({ data: [null, { name: null, tags: [1, null] }] }));
    const { data } = await request<{ data: object[] }>('/x');
    // The strict comparison tells a key with the value undefined from a missing key; toEqual would
    // accept both.
    expect(data).toStrictEqual([{ name: undefined, tags: [1] }]);
  });

  it('takes ids, counts and pages for numbers, also where they come as text', async () => {
    // The name of a field decides, then its text: `code` is no id or count and stays as it is, 'b'
    // is no number, and '007' would lose its zeros.
    const texts = {
      id: '7',
      task_ids: ['1', 'b'],
      last_page: '10',
      unread_count: '0',
      code: '12',
      call_id: '007',
    };
    fetchMock.mockResolvedValue(answer(texts));
    expect(await request('/x')).toEqual({
      id: 7,
      task_ids: [1, 'b'],
      last_page: 10,
      unread_count: 0,
      code: '12',
      call_id: '007',
    });
  });

  it('fails by an answer that its reader does not know, which the log names without its values', async () => {
    const log = vi.spyOn(console, 'error').mockReturnValue();
    fetchMock.mockResolvedValue(answer({ data: { rows: [1], note: 'Secret' } }));
    const read = (body: unknown) => {
      throw new UnexpectedForm(body);
    };
    // The notice is expected although `_noToast` is set. An unknown form is also not asked for
    // again, hence the single fetch.
    const asked = request('/x', { read, service: 'Tasks', _noToast: true, notice: 'Failed to load labels' });
    await expect(asked).rejects.toBeInstanceOf(UnexpectedForm);
    expect(fetchMock).toHaveBeenCalledOnce();
    expect(toastError).toHaveBeenCalledWith('Failed to load labels');
    const told = JSON.stringify(log.mock.calls);
    // The log gives the shape of the answer: names of fields, kinds of values and lengths of
    // lists.
    expect(told).toContain('{data: {rows: list of 1,note: string}}');
    expect(told).not.toContain('Secret');
  });

  it('gives a document as it came', async () => {
    fetchMock.mockResolvedValue(answer('%PDF-1.4'));
    const document = await request<Blob>('/x', { binary: true });
    expect(await document.text()).toBe('%PDF-1.4');
  });

  it.each([
    ['an empty answer', new Response(null, { status: 204 })],
    ['an answer that is not JSON', answer('OK')],
  ])('takes %s to an action for a success without a record', async (_, response) => {
    fetchMock.mockResolvedValue(response);
    // The same empty answer fails a request that reads, as the table further up shows; an action
    // needs no record to have succeeded.
    await expect(request('/x', { method: 'DELETE' })).resolves.toEqual({});
  });

  it('ends the session on 401, unless it is told not to', async () => {
    const unauthorized = vi.fn();
    const stopListening = listen('auth:unauthorized', unauthorized);
    fetchMock.mockImplementation(async () => answer({ message: 'No' }, 401));
    await expect(request('/x', { endsSession: false })).rejects.toMatchObject({ status: 401 });
    expect(unauthorized).not.toHaveBeenCalled();
    await expect(request('/x')).rejects.toMatchObject({ status: 401 });
    expect(unauthorized).toHaveBeenCalledOnce();
    stopListening();
  });

  it('names a broken connection and its own time limit, and leaves a cancellation alone', async () => {
    // A TypeError is how fetch reports a connection that failed.
    fetchMock.mockRejectedValueOnce(new TypeError('Failed to fetch'));
    await expect(request('/x')).rejects.toBeInstanceOf(NetworkError);

    vi.useFakeTimers();
    // Never answers and ends only by its signal, with the signal's own reason, as the real fetch
    // does.
    fetchMock.mockImplementation(
      (_, options) =>
        new Promise((_, reject) => {
          options?.signal?.addEventListener('abort', () => reject(options.signal?.reason));
        }),
    );
    // The expectation is attached before the clock moves, so the rejection already has a handler
    // when it comes.
    const slow = expect(request('/x', { timeout: 30_000 })).rejects.toThrow(
      'Request timeout - Please check your connection',
    );
    await vi.advanceTimersByTimeAsync(30_000);
    await slow;

    // The caller's own abort must arrive unchanged, not renamed to a time-out or a broken
    // connection.
    const cancel = new AbortController();
    const cancelled = expect(request('/x', { signal: cancel.signal })).rejects.toMatchObject({
      name: 'AbortError',
    });
    cancel.abort();
    await cancelled;
  });
});

describe('PresenceAPI', () => {
  // The kept list and the last mark live in the module; this event makes it forget them, so no
  // test starts with those of another.
  beforeEach(() => fire('workspace:changed'));

  it('marks online once in two minutes, in each workspace anew', async () => {
    // The fake clock also drives Date.now, by which the age of a mark is measured: 60 seconds is
    // within the 120 it holds.
    vi.useFakeTimers();
    await PresenceAPI.goOnline();
    vi.advanceTimersByTime(60_000);
    await PresenceAPI.goOnline();
    expect(fetchMock).toHaveBeenCalledTimes(1);
    fire('workspace:changed');
    await PresenceAPI.goOnline();
    expect(fetchMock).toHaveBeenCalledTimes(2);
  });

  it('keeps the list for two minutes and never a failed one', async () => {
    // Three requests in all: the failed one, the one that fills the list, and the fresh one, which
    // asks even though a recent list is kept. The read between them returns the very same object.
    fetchMock.mockResolvedValueOnce(answer({}, 500));
    await expect(PresenceAPI.getPresence()).rejects.toThrow();
    const list = await PresenceAPI.getPresence();
    expect(await PresenceAPI.getPresence()).toBe(list);
    await PresenceAPI.getPresenceFresh();
    expect(fetchMock).toHaveBeenCalledTimes(3);
  });

  it('never shows the colleagues of the workspace that was left', async () => {
    const late = PresenceAPI.getPresence();
    fire('workspace:changed');
    // The late answer is refused and not kept, so the next read has to send a second request.
    await expect(late).rejects.toThrow('The workspace changed');
    await PresenceAPI.getPresence();
    expect(fetchMock).toHaveBeenCalledTimes(2);
  });

  it('sends the closing beacon only for someone signed in', () => {
    localStorage.clear();
    PresenceAPI.sendOfflineBeacon();
    expect(fetchMock).not.toHaveBeenCalled();
    localStorage.setItem('authToken', '7|abc');
    PresenceAPI.sendOfflineBeacon();
    // Checked without waiting: the request must have left before the call returns, since a closing
    // page may run nothing afterwards.
    expect(fetchMock).toHaveBeenCalledWith(
      `${location.origin}/api/v1/employee/presence/offline`,
      expect.objectContaining({
        keepalive: true,
        headers: expect.objectContaining({ Authorization: 'Bearer 7|abc' }),
      }),
    );
  });
});
