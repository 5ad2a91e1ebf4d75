/*
 * Checks the heartbeat with a fake clock and a fake `fetch`, counting the calls as time is moved
 * on. Each test gets a new service that is already started, so one beat has gone out before its
 * first line. The token sits in a variable that the service asks for through a function, which
 * lets a test change it midway.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { HeartbeatService } from './heartbeat';

const PERIOD = 120_000;
const fetchMock = vi.fn<typeof fetch>();
let heartbeat: HeartbeatService;
let token: string | null;

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', fetchMock);
  fetchMock.mockReset().mockImplementation(async () => new Response());
  token = '1|x';
  heartbeat = new HeartbeatService();
  heartbeat.start(() => token);
});

afterEach(() => {
  heartbeat.stop();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it('beats at once and then every two minutes, however often it is started', async () => {
  heartbeat.start(() => token);
  expect(fetchMock).toHaveBeenCalledTimes(1);
  // One beat at the start and one for each of two periods make three. The second fails for want of
  // a network, and the third still comes.
  fetchMock.mockRejectedValueOnce(new TypeError('Failed to fetch'));
  await vi.advanceTimersByTimeAsync(2 * PERIOD);
  expect(fetchMock).toHaveBeenCalledTimes(3);
  heartbeat.stop();
  await vi.advanceTimersByTimeAsync(PERIOD);
  expect(fetchMock).toHaveBeenCalledTimes(3);
});

it('skips the beats that come due while one is under way', async () => {
  // Lets the first beat finish; while it is under way, no other would be sent.
  await vi.advanceTimersByTimeAsync(0);
  // This beat never ends, so of the three that come due only the first reaches `fetch`: two calls
  // in all.
  fetchMock.mockReturnValueOnce(new Promise(() => {}));
  await vi.advanceTimersByTimeAsync(3 * PERIOD);
  expect(fetchMock).toHaveBeenCalledTimes(2);
});

it('stops without a token, and when the server refuses the present one', async () => {
  await vi.advanceTimersByTimeAsync(0);
  fetchMock.mockImplementation(async () => new Response(null, { status: 401 }));
  // `send` reads the token before it first waits, so this beat carries `1|x`. Its refusal arrives
  // when `2|y` is in use and must not stop the loop; the next one, sent with `2|y`, does.
  const late = heartbeat.send();
  token = '2|y';
  await late;
  expect(heartbeat.isRunning()).toBe(true);
  await heartbeat.send();
  expect(heartbeat.isRunning()).toBe(false);

  token = null;
  fetchMock.mockClear();
  heartbeat.start(() => token);
  expect(fetchMock).not.toHaveBeenCalled();
  expect(heartbeat.isRunning()).toBe(false);
});
