/*
 * Gives each test a NetworkManager of its own, with fake timers as its clock and a fake fetch as
 * its servers. The flags in up decide which probe succeeds, while probes and heard record who was
 * asked and what a subscriber was told. A probe ends asynchronously, so the timers are advanced
 * with await, even by zero, before its verdict is checked.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { NetworkManager } from './network-manager';

/** Which of the two answers at the moment. */
const up = { backend: true, internet: true };
const probes: string[] = [];
const heard: boolean[] = [];
let manager: NetworkManager;

/**
 * Tells the two apart by method alone: the manager asks the backend with HEAD and the internet
 * with GET.
 */
const answer: typeof fetch = async (_address, options) => {
  const to = options?.method === 'HEAD' ? 'backend' : 'internet';
  probes.push(to);
  if (!up[to]) throw new TypeError('Failed to fetch');
  return new Response();
};

const neverAnswer: typeof fetch = (_address, options) =>
  new Promise((_, reject) => {
    options?.signal?.addEventListener('abort', () => reject(new Error('aborted')));
  });

const settle = () => vi.advanceTimersByTimeAsync(0);

function system(online: boolean): void {
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(online);
  window.dispatchEvent(new Event(online ? 'online' : 'offline'));
}

async function start(fetch = answer): Promise<void> {
  manager = new NetworkManager(fetch);
  // Comes before the first probe can end, so heard includes a verdict reached at the start.
  manager.subscribe((online) => heard.push(online));
  await settle();
}

beforeEach(() => {
  vi.useFakeTimers();
  Object.assign(up, { backend: true, internet: true });
  probes.length = heard.length = 0;
});

afterEach(() => {
  // Must precede the return of the real timers, since the pending timeout is a fake one.
  manager.destroy();
  vi.restoreAllMocks();
  vi.useRealTimers();
});

describe('NetworkManager', () => {
  it('probes the backend every 20 seconds and tells nobody while all is well', async () => {
    await start();
    await vi.advanceTimersByTimeAsync(40_000);
    expect(probes).toEqual(['backend', 'backend', 'backend']);
    expect([manager.isOnline, heard]).toEqual([true, []]);
  });

  it('stays online when only the backend is down', async () => {
    up.backend = false;
    await start();
    await vi.advanceTimersByTimeAsync(20_000);
    // A round tries the backend twice, then the internet. One internet entry per round holds for a
    // single probe address.
    expect(probes).toEqual(['backend', 'backend', 'internet', 'backend', 'backend', 'internet']);
    expect([manager.isOnline, heard]).toEqual([true, []]);
  });

  it('goes offline when the internet is gone too, and comes back with the backend', async () => {
    await start();
    Object.assign(up, { backend: false, internet: false });
    await vi.advanceTimersByTimeAsync(20_000);
    expect(manager.isOnline).toBe(false);

    // The internet alone does not end it.
    up.internet = true;
    // While offline, the timed round comes after 10 seconds and asks the backend once, never the
    // internet.
    await vi.advanceTimersByTimeAsync(10_000);
    expect(manager.isOnline).toBe(false);

    up.backend = true;
    await vi.advanceTimersByTimeAsync(10_000);
    expect(manager.isOnline).toBe(true);
    expect(heard).toEqual([false, true]);
  });

  it.each([
    ['"offline" while the backend answers', true, false],
    ['"online" while nobody answers', false, true],
  ])('does not believe a system that says %s', async (_, isUp, claim) => {
    await start();
    Object.assign(up, { backend: isUp, internet: isUp });
    // The opposite report goes first, so the second case is already offline when "online" is
    // claimed.
    system(!claim);
    await settle();
    system(claim);
    await settle();
    expect(manager.isOnline).toBe(isUp);
  });

  it('comes back as soon as the system says so and anybody answers', async () => {
    Object.assign(up, { backend: false, internet: false });
    await start();
    up.internet = true;
    system(true);
    await settle();
    expect(heard).toEqual([false, true]);
  });

  it('takes the word of the one who has reached a server over a probe that has not ended', async () => {
    Object.assign(up, { backend: false, internet: false });
    await start(neverAnswer);
    await vi.advanceTimersByTimeAsync(24_000);
    expect(heard).toEqual([false]);
    // Starts the next probe, which is still open when confirm decides synchronously.
    await vi.advanceTimersByTimeAsync(10_000);
    manager.confirm();
    expect(heard).toEqual([false, true]);
    await vi.advanceTimersByTimeAsync(10_000);
    expect(manager.isOnline).toBe(true);
  });

  it('gives up a probe that never answers', async () => {
    await start(neverAnswer);
    // Two tries at the backend and one at the internet take 8 seconds each: 3 × 8000 = 24000.
    await vi.advanceTimersByTimeAsync(23_999);
    expect(manager.isOnline).toBe(true);
    await vi.advanceTimersByTimeAsync(1);
    expect(manager.isOnline).toBe(false);
  });

  it('tells every listener, whatever one of them does', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    await start();
    manager.subscribe(() => {
      throw new Error('broken');
    });
    // Subscribed after the broken one, so an error that got through would keep the call from it.
    const late = vi.fn();
    manager.subscribe(late);
    Object.assign(up, { backend: false, internet: false });
    system(false);
    await settle();
    expect(late).toHaveBeenCalledExactlyOnceWith(false);
  });
});
