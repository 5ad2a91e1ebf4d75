/*
 * Checks what the attendance client sends, how it words a refusal and when it shows a notice.
 * `serve` answers by path and returns the list of requests, which fills as the calls are made. The
 * error toast is silenced before each test and restored after it, so its calls are counted per
 * test.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { networkManager } from '../../core/network';
import { Refused, serve } from '../../core/session/fixtures';
import { toast } from '../../core/toast';
import { attendanceApi } from './client';

const OFFLINE = 'No internet connection. Please check your network and try again.';

beforeEach(() => {
  vi.spyOn(toast, 'error').mockImplementation(() => {});
});
afterEach(() => {
  vi.restoreAllMocks();
});

it('asks as the server expects', async () => {
  const sent = serve({ '/announcements': { data: { data: [] } } });
  await attendanceApi.getAnnouncements();
  await attendanceApi.writeSummary(12, '<p>Done & "dusted"</p>');
  // Page 1 of 15 comes from the defaults. The shift's number arrives as text, as form data carries
  // it, and the HTML unescaped.
  expect(sent).toEqual([
    { method: 'GET', path: '/announcements?page=1&per_page=15' },
    {
      method: 'POST',
      path: '/write-summary',
      body: { shift_id: '12', summary_text: '<p>Done & "dusted"</p>' },
    },
  ]);
});

describe('a refusal', () => {
  // The server's `message` or `error` is used where there is one, otherwise the client's own
  // wording with the status.
  it.each([
    [{ message: 'Your shift has not begun' }, 'Your shift has not begun'],
    [{ error: 'Locked' }, 'Locked'],
    [['no object'], 'Check-in failed (422)'],
  ])('of an action with %j says "%s" and leaves the notice to the caller', async (body, text) => {
    serve({ '/check-in': new Refused(422, body) });
    await expect(attendanceApi.checkIn()).rejects.toThrow(text);
    expect(toast.error).not.toHaveBeenCalled();
  });

  it('of a load is shown once in its own words', async () => {
    serve({ '/current-summary': new Refused(500) });
    // Three failures in a row, yet one notice; each caller still gets its error.
    for (const _ of [1, 2, 3]) {
      await expect(attendanceApi.getCurrentSummary()).rejects.toThrow('Request failed (500)');
    }
    expect(toast.error).toHaveBeenCalledExactlyOnceWith('Failed to load attendance summary');
  });
});

it('sends nothing and shows nothing while offline', async () => {
  vi.spyOn(networkManager, 'isOnline', 'get').mockReturnValue(false);
  const sent = serve({});
  await expect(attendanceApi.getCurrentSummary()).rejects.toThrow(OFFLINE);
  await expect(attendanceApi.checkIn()).rejects.toThrow(OFFLINE);
  // Neither the load nor the action got as far as a request.
  expect(sent).toEqual([]);
  expect(toast.error).not.toHaveBeenCalled();
});
