/*
 * Builds the bridge on a plain event emitter with a mocked `invoke` and checks both directions.
 * Requests are judged by what reaches `invoke` and what comes back; events are sent in with `send`
 * and judged by what the listeners receive. Emitter and bridge are new for each test, because the
 * bridge remembers early replies and subscriptions between calls.
 */
import { EventEmitter } from 'node:events';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { DesktopBridge, EventChannel, InvokeChannel, SubscribableEvent } from '../../bridge';
import { makeBridge } from './bridge-object';
import { fromArguments, toArgument } from './page-setup';

const setup = {
  home: 'rivive://app/',
  servers: { api: 'https://api.test' },
  cpuCores: 8,
  storageKey: '0f',
};

let ipc: EventEmitter & { invoke: ReturnType<typeof vi.fn> };
let bridge: DesktopBridge;

beforeEach(() => {
  ipc = Object.assign(new EventEmitter(), { invoke: vi.fn() });
  // No callback crosses between two worlds here, so plain identity is enough to compare them.
  bridge = makeBridge(ipc as unknown as Parameters<typeof makeBridge>[0], setup, Object.is);
});

/**
 * Electron passes its event object before the payload; the first argument takes that place, and
 * the bridge has to drop it.
 */
const send = (channel: EventChannel, ...payload: unknown[]) => ipc.emit(channel, { sender: ipc }, ...payload);

describe('requests', () => {
  it('carry their arguments to the channel and bring back the answer unchanged', async () => {
    const answer = { success: false, error: 'Disk full' };
    ipc.invoke.mockResolvedValue(answer);
    // `toBe` asks for the very same object: an answer that reports a failure is handed on, not
    // thrown.
    expect(await bridge.auth.saveCredentials('ines@tarnfield.com', 'kessock')).toBe(answer);
    expect(ipc.invoke).toHaveBeenCalledWith('auth:saveCredentials', 'ines@tarnfield.com', 'kessock');
  });

  it.each([
    [{ success: true, version: '2.4.0' }, '2.4.0'],
    [{ success: true, version: '' }, '1.0.0'],
    [undefined, '1.0.0'],
  ])('for the version answer %o give %s', async (answer, version) => {
    ipc.invoke.mockResolvedValue(answer);
    expect(await bridge.app.getVersion()).toBe(version);
  });

  it('on channels outside the generic list fail in the page and name the channel', async () => {
    await expect(bridge.invoke('path:join' as InvokeChannel, 'a')).rejects.toThrow('path:join');
    // The refusal comes before any message leaves the page.
    expect(ipc.invoke).not.toHaveBeenCalled();
    await bridge.invoke('path:basename', '/tmp/report.pdf');
    expect(ipc.invoke).toHaveBeenCalledWith('path:basename', '/tmp/report.pdf');
  });
});

describe('events', () => {
  it('reach a listener with the payload alone, and "show about" with nothing', () => {
    const [reply, about] = [vi.fn(), vi.fn()];
    bridge.notification.onReply(reply);
    bridge.app.onShowAbout(about);
    send('notification:reply', { message: 'On my way' });
    send('app:show-about');
    expect(reply.mock.calls).toEqual([[{ message: 'On my way' }]]);
    expect(about.mock.calls).toEqual([[]]);
  });

  it('wait for the first listener where they bring what was written into a notice', () => {
    // Sent while nobody listens, so the bridge has to hold it.
    send('notification:reply', { message: 'On my way' });
    const [first, second] = [vi.fn(), vi.fn()];
    bridge.events.on('notification:reply', first);
    bridge.events.on('notification:reply', second);
    expect(first.mock.calls).toEqual([[expect.any(Object), { message: 'On my way' }]]);
    send('notification:reply', { message: 'With the ladder' });
    // The first listener has the held reply and the live one, the second only the live one: held
    // replies are given out once.
    expect([first, second].map(({ mock }) => mock.calls.length)).toEqual([2, 1]);
  });

  it('end for one subscriber alone', () => {
    const [first, second] = [vi.fn(), vi.fn()];
    const end = bridge.app.onRingAction(first);
    bridge.app.onRingAction(second);
    end();
    // Ending a second time must change nothing, least of all for the other subscriber.
    end();
    send('call:ringAction', { action: 'accept', callId: 7 });
    expect(first).not.toHaveBeenCalled();
    expect(second).toHaveBeenCalledOnce();
  });

  it('come with a descriptor to generic subscribers, and only from the list', () => {
    const heard = vi.fn();
    const [end, removed] = [bridge.events.on('update-error', heard), vi.fn()];
    bridge.events.on('update-error', removed);
    bridge.events.removeListener('update-error', removed);
    // By now there is no such subscription left, and removing it again must not throw.
    bridge.events.removeListener('update-error', removed);
    // The cast gets a channel past the types that is not on the list. Nothing is subscribed, so
    // the message sent on it below is not heard.
    bridge.events.on('update-log' as SubscribableEvent, heard);
    send('update-log', { message: 'secret' });
    send('update-error', { message: 'No feed' });
    end();
    send('update-error', { message: 'Again' });
    // One call remains: `update-log` was refused, and "Again" came after `end()`.
    expect(heard.mock.calls).toEqual([[expect.any(Object), { message: 'No feed' }]]);
    expect(removed).not.toHaveBeenCalled();
  });
});

it.each(['/assets/file_icons/PDF.png', 'assets/file_icons/PDF.png', '/file_icons/PDF.png'])(
  'finds the asset %s beside the interface',
  (path) => {
    expect(bridge.getAssetPath(path)).toBe('/assets/file_icons/PDF.png');
  },
);

it('hands the set-up to the preload script as one argument', () => {
  const given = {
    ...setup,
    servers: { api: 'https://api.test', website: 'https://tarnfield.com/"Zoë" & co' },
  };
  const argument = toArgument(given);
  // Quotes, spaces, `&` and `ë` are not among these characters, so they have to arrive
  // percent-encoded.
  expect(argument).toMatch(/^--[\w%.!~*'()=-]+$/);
  expect(fromArguments(['electron', '--lang=en', argument])).toEqual(given);
});
