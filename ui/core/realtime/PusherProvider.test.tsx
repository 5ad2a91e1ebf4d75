/*
 * Drives the real provider and pusher-js client against a FakeService, on fake timers, so that
 * delays of up to a minute are stepped through exactly. `open` renders a page and gives back the
 * context value of its latest render, with `change` to alter the session. Tests then steer the
 * service by its `authorize`, `down` and `drop`, move time on with `pass`, and read what was
 * subscribed and which 'pusher:resumed' events came. The service, the list of those events and the
 * hidden flag are shared by the whole file, and set up or reset around each test.
 */
import { act, cleanup, render, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { listen } from '../events';
import { networkManager } from '../network';
import { FakeService } from './fake-service';
import { type PusherContextValue, PusherProvider, type Resumed, useChannel, usePusher } from './index';

// The package's entry for Node speaks through Node's own sockets.
vi.mock('pusher-js', () => import('pusher-js/dist/web/pusher.js' as string));

/**
 * What the connection keeps for employee 7 of company 3. All but 'company.3' are private and need
 * an authorisation.
 */
const DEFAULTS = [
  'private-user_7',
  'private-message_reaction.7',
  'private-message_mention.7',
  'private-employee-notifications.7',
  'private-activity.7',
  'private-company_3',
  'company.3',
  'private-task-assigned.3',
];

let service: FakeService;
let resumed: Resumed[];
/**
 * Read by the mocked `document.hidden`; it must be set before a visibilitychange is dispatched.
 */
let hidden = false;
let stopListening: () => void;

/**
 * The provider loads its client through dynamic imports, which the fake clock does not drive, so
 * these are awaited before the time moves on.
 */
const pass = (ms: number) =>
  act(async () => {
    await vi.dynamicImportSettled();
    await vi.advanceTimersByTimeAsync(ms);
  });

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(document, 'hidden', 'get').mockImplementation(() => hidden);
  for (const level of ['log', 'warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
  service = new FakeService();
  service.install();
  resumed = [];
  stopListening = listen('pusher:resumed', (detail) => resumed.push(detail));
});
// Unmounting comes first, as it closes the connection while the fake clock still runs. Clearing
// the storage removes a pusher_config that would give the next test another key and cluster.
afterEach(async () => {
  cleanup();
  stopListening();
  hidden = false;
  await vi.advanceTimersByTimeAsync(0);
  localStorage.clear();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  vi.useRealTimers();
});

const session = { user: { id: 7, company_id: 3 }, token: 'first', loginCompleted: true };

interface ScreenProps {
  useScreen(): void;
  show(value: PusherContextValue): void;
}

function Screen({ useScreen, show }: ScreenProps) {
  useScreen();
  show(usePusher());
  return null;
}

/** Opens a page for a session, with a screen that runs `useScreen` below the provider. */
async function open(inputs: Partial<typeof session> = {}, useScreen = () => {}) {
  // `show` writes each new value into this one object, and `open` returns the same object, so
  // `page.pusher` is current after every render. A destructured `pusher` stays the value of that
  // moment.
  const shown = {} as { pusher: PusherContextValue };
  const show = (value: PusherContextValue) => {
    shown.pusher = value;
  };
  const page = (given: Partial<typeof session>) => (
    <PusherProvider {...session} {...given}>
      <Screen useScreen={useScreen} show={show} />
    </PusherProvider>
  );
  // Effects run when a pass ends: the screen's, which subscribe, need the next one.
  const settle = async () => {
    await pass(1000);
    await pass(100);
    await pass(100);
  };
  const { rerender } = render(page(inputs));
  await settle();
  const change = async (given: Partial<typeof session>) => {
    rerender(page(given));
    await settle();
  };
  return Object.assign(shown, { change });
}

describe('the connection', () => {
  it('opens with the complete session and subscribes the channels of the employee and the company', async () => {
    // With an incomplete login the effect returns before anything is loaded: no address is called
    // and a subscription gives null.
    const page = await open({ loginCompleted: false });
    expect([page.pusher.pusher, service.addresses]).toEqual([null, []]);
    expect(page.pusher.subscribeToChannel('private-group_1')).toBeNull();

    // The stored configuration is read when the client is made, so it has to be there before the
    // login completes.
    localStorage.setItem('pusher_config', JSON.stringify({ app_key: 'abc', app_cluster: 'eu' }));
    await page.change({});
    expect(page.pusher).toMatchObject({ isConnected: true, socketId: '1.1' });
    expect(service.channels.sort()).toEqual([...DEFAULTS].sort());
    expect(service.addresses).toEqual([expect.stringMatching(/^wss:\/\/ws-eu\.[^/]+\/app\/abc\?/)]);

    // The screen was there before it.
    expect(resumed).toEqual([{ reason: 'reconnect' }]);

    await page.change({ loginCompleted: false });
    expect(page.pusher).toMatchObject({ pusher: null, isConnected: false, socketId: null });
    expect(resumed).toHaveLength(1);
  });

  it('is replaced with the token, and anyone who holds a channel holds it again', async () => {
    const heard: unknown[] = [];
    // The screen stays mounted while the token changes, so nothing but the change of connection
    // can make it take its channel again.
    const page = await open({}, () =>
      useChannel('private-group_5', { typing_event: (payload: unknown) => heard.push(payload) }),
    );
    const { subscribeToGroup } = page.pusher;

    await page.change({ token: 'second' });
    // The functions are memoised by connection. Their new identity reruns the effects that depend
    // on them.
    expect(page.pusher.subscribeToGroup).not.toBe(subscribeToGroup);
    expect(service.channels).toContain('private-group_5');
    service.send('typing_event', { by: 9 }, 'private-group_5');
    expect(heard).toEqual([{ by: 9 }]);
    // Two connections have been opened and each was announced once; the ten quiet seconds would
    // show a surplus notice.
    await pass(10_000);
    expect(resumed).toHaveLength(2);
  });

  it('asks for a few authorisations at a time, and again when the API was busy', async () => {
    let [underWay, most] = [0, 0];
    service.authorize = async (channel) => {
      most = Math.max(most, ++underWay);
      await new Promise((resolve) => setTimeout(resolve, 50));
      underWay--;
      // 403 is an answer, so group 1 is refused for good. Groups 2 to 4 get 503, which is retried,
      // until they have been asked for four times.
      if (channel === 'private-group_1') return 403;
      const isBroken = ['private-group_2', 'private-group_3', 'private-group_4'].includes(channel);
      return isBroken && service.asked.filter((name) => name === channel).length < 4 ? 503 : 200;
    };
    const page = await open();
    act(() => {
      for (let id = 1; id <= 200; id++) page.pusher.subscribeToGroup(id);
    });
    // 200 requests, three at a time and 50 ms each, take 67 rounds or 3350 ms. By then 196 groups
    // are heard: the refused one and the three still being retried are missing. The next 5 s bring
    // those three, hence 199.
    await pass(5000);
    expect(most).toBe(3);
    expect(service.channels).toHaveLength(DEFAULTS.length + 196);
    await pass(5000);
    expect(service.channels).toHaveLength(DEFAULTS.length + 199);
    expect(console.error).toHaveBeenCalledWith('[Pusher] Subscription failed for private-group_1:', '403');
  });

  it('has the open chat authorised before all the others, also after a drop', async () => {
    const page = await open();
    service.authorize = () => new Promise((resolve) => setTimeout(resolve, 50, 200));
    act(() => {
      for (let id = 1; id <= 200; id++) page.pusher.subscribeToGroup(id);
      // A second holder puts group 150 ahead of those with one. In order of arrival it would be in
      // the fiftieth round of three, done after 2500 ms; here it must be heard within 150.
      page.pusher.subscribeToGroup(150);
    });
    await pass(150);
    expect(service.channels).toContain('private-group_150');
    service.drop();
    await pass(1500);
    // The last request for the employee's own channel marks where the new socket's round begins.
    // The eight names from there have room for the seven private defaults and one more, which has
    // to be group 150.
    const again = service.asked.lastIndexOf('private-user_7');
    expect(service.asked.slice(again, again + DEFAULTS.length)).toContain('private-group_150');
  });

  it('belongs to the provider', () => {
    expect(() => renderHook(usePusher)).toThrow('usePusher must be used within a PusherProvider');
  });
});

describe('a channel', () => {
  it('stays subscribed until its last holder releases it', async () => {
    const { pusher } = await open();
    // Both calls lead to the same channel name and so count as two holders; the first release
    // leaves one.
    const first = pusher.subscribeToThread(4);
    expect(pusher.subscribeToChannel('private-thread_4')).toBe(first);
    await pass(100);
    pusher.unsubscribeFromThread(4);
    await pass(100);
    expect(service.channels).toContain('private-thread_4');
    pusher.unsubscribeFromThread(4);
    await pass(100);
    expect(service.channels).not.toContain('private-thread_4');
    expect(pusher.getChannel('private-thread_4')).toBeNull();
  });

  it('that is dropped is heard by nobody, and anew by the next one to take it', async () => {
    const { pusher } = await open();
    for (let holders = 0; holders < 2; holders++) pusher.subscribeToGroup(4);
    await pass(100);
    pusher.dropChannel('private-group_4');
    await pass(100);
    expect(service.channels).not.toContain('private-group_4');
    pusher.subscribeToGroup(4);
    // Two holders were there before the drop. One release after the new subscription must not end
    // it, since it may come late from one of them.
    pusher.unsubscribeFromGroup(4);
    await pass(100);
    expect(service.channels).toContain('private-group_4');
  });

  it('of the defaults outlives whoever takes and releases it', async () => {
    const { pusher } = await open();
    expect(pusher.subscribeToChannel('private-user_7')).toBe(pusher.getChannel('private-user_7'));
    // More releases than takes: the connection's own hold on a default channel is not counted down
    // by them.
    pusher.unsubscribeFromChannel('private-user_7');
    pusher.unsubscribeFromChannel('private-user_7');
    await pass(100);
    expect(service.channels).toContain('private-user_7');
  });

  it('released while it was being subscribed does not come back after a drop', async () => {
    const { pusher } = await open();
    // An authorisation that never ends keeps the channel pending while it is released. The service
    // has to answer again before the drop, or the defaults could not return either.
    service.authorize = () => new Promise(() => {});
    pusher.subscribeToGroup(1);
    pusher.unsubscribeFromGroup(1);
    service.authorize = async () => 200;
    service.drop();
    await pass(5000);
    expect(service.channels.sort()).toEqual([...DEFAULTS].sort());
  });
});

describe('everyone is told once what they may have missed', () => {
  /** Opens a page and lets a minute pass in which nothing happens. */
  async function openAndWait() {
    const page = await open();
    await pass(60_000);
    // The start brings a notice of its own, which is discarded so that each test counts from zero.
    resumed.length = 0;
    return page;
  }
  const hide = (now: boolean) => {
    hidden = now;
    document.dispatchEvent(new Event('visibilitychange'));
  };

  it('after a drop, when the employee’s channel is heard again', async () => {
    const page = await openAndWait();
    service.drop();
    // Just over a second after the drop the socket is still missing, and nobody may be told yet.
    await pass(1005);
    expect(page.pusher.isConnected).toBe(false);
    expect(resumed).toEqual([]);
    await pass(60_000);
    expect(page.pusher.isConnected).toBe(true);
    expect(resumed).toEqual([{ reason: 'reconnect' }]);
  });

  // Each row gives the delay of one default channel's authorisation and the times of the expected
  // notices. At 2 s everyone waits for it; at 20 s the others are announced after 5 s, and the
  // late one brings a second notice.
  it.each([
    ['the last of the channels is heard', 2000, [2000]],
    ['the others are heard, and again with one that came late', 20_000, [5000, 20_000]],
  ])('after a start, when %s', async (_, late, expected) => {
    let begun = 0;
    const told: number[] = [];
    // Rounded down to whole seconds from the first authorisation request, so that a few
    // milliseconds of connecting do not count.
    const stop = listen('pusher:resumed', () => told.push(Math.floor((Date.now() - begun) / 1000) * 1000));
    service.authorize = async (channel) => {
      begun ||= Date.now();
      await new Promise((resolve) => setTimeout(resolve, channel === 'private-activity.7' ? late : 0));
      return 200;
    };
    await open();
    await pass(60_000);
    stop();
    expect(told).toEqual(expected);
  });

  it('after a restart of the service that the person saw the end of', async () => {
    await openAndWait();
    hide(true);
    service.down = true;
    service.drop();
    // Long enough for pusher-js to call the service unavailable, which it does after 10 s by
    // default. The return reports the state found before it reconnects.
    await pass(12_000);
    service.down = false;
    hide(false);
    // Both the visibility and the focus announce the same return, which may give one notice, and
    // the later reconnection none.
    window.dispatchEvent(new Event('focus'));
    await pass(200);
    const told = [{ reason: 'visibility-unhealthy', state: 'unavailable', awayMs: 12_000 }];
    expect(resumed).toEqual(told);
    await pass(60_000);
    expect(resumed).toEqual(told);
  });

  it('and 5 s apart, however often the connection drops', async () => {
    await openAndWait();
    const told: number[] = [];
    const stop = listen('pusher:resumed', () => told.push(Date.now()));
    // Four drops 1.5 s apart fill 6 s. The first return is told at once, the others are gathered
    // into one notice 5 s after it.
    for (let drops = 0; drops < 4; drops++) {
      service.drop();
      await pass(1500);
    }
    await pass(60_000);
    stop();
    const [first = 0, second = 0] = told;
    expect([told.length, second - first]).toEqual([2, 5000]);
  });

  it('only once there is a network, of which the connection is proof', async () => {
    await openAndWait();
    const order: string[] = [];
    // Both listeners write to one list, so it shows that the network is confirmed before anyone is
    // told to fetch.
    const ends = [
      networkManager.subscribe((isOnline) => order.push(isOnline ? 'online' : 'offline')),
      listen('pusher:resumed', () => order.push(`told ${networkManager.isOnline ? 'online' : 'offline'}`)),
    ];
    service.down = true;
    service.drop();
    act(() => networkManager.state.setState(false));
    await pass(5000);
    service.down = false;
    await pass(60_000);
    for (const end of ends) end();
    expect(order).toEqual(['offline', 'online', 'told online']);
  });

  it('after the network was gone, also where the connection has outlived it or stays away', async () => {
    await openAndWait();
    const lose = async (isServiceDown: boolean) => {
      service.down = isServiceDown;
      if (isServiceDown) service.drop();
      act(() => networkManager.state.setState(false));
      await pass(20_000);
      act(() => networkManager.state.setState(true));
    };
    // The socket never closed, so the network's return is itself the occasion for the notice,
    // without any wait.
    await lose(false);
    expect(resumed).toEqual([{ reason: 'reconnect' }]);
    // The service stays down from here on: the notice is held back for a connection at first, and
    // comes within 5 s without one.
    await lose(true);
    expect(resumed).toHaveLength(1);
    await pass(5000);
    expect(resumed).toHaveLength(2);
  });

  it('even where the realtime service stays away', async () => {
    await openAndWait();
    service.down = true;
    service.drop();
    window.dispatchEvent(new Event('blur'));
    await pass(20_000);
    window.dispatchEvent(new Event('focus'));
    await pass(5000);
    expect(resumed).toEqual([{ reason: 'visibility-unhealthy', state: 'unavailable', awayMs: 20_000 }]);
  });

  it.each([
    ['was hidden', () => hide(true)],
    // As the windows of the desktop application are left: they never count as hidden.
    ['stood behind others', () => window.dispatchEvent(new Event('blur'))],
  ])('after a while in which the window %s', async (_, leave) => {
    await openAndWait();
    leave();
    await pass(40_000);
    // In the second case the window was never hidden, so this event changes nothing; still one
    // notice is expected, and at once, with no time passed.
    hide(false);
    window.dispatchEvent(new Event('focus'));
    expect(resumed).toEqual([{ reason: 'visibility-away', state: 'connected', awayMs: 40_000 }]);
  });

  it('after a page was frozen, however long that was', async () => {
    await openAndWait();
    // No time passes before this event, yet it counts as an absence of 30 s.
    document.dispatchEvent(new Event('resume'));
    expect(resumed).toEqual([{ reason: 'visibility-away', state: 'connected', awayMs: 30_000 }]);
  });

  it('but not after a short look elsewhere', async () => {
    await openAndWait();
    hide(true);
    // Ten seconds with a connection that held are too short to have missed anything.
    await pass(10_000);
    hide(false);
    expect(resumed).toEqual([]);
  });
});
