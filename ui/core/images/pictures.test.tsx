/*
 * Checks what a user sees while the address of a picture is signed, ends, fails or never loads,
 * through the useImageUrl hook and the avatar component. Signing is replaced by an address that
 * carries the time, and the clock is fake, so a renewed address can be told from the former one by
 * comparing texts. Tests move time with pass, which also lets pending promises finish. The
 * imageCache instance is shared, so a workspace change clears it after a test.
 */
import { act, fireEvent, render, renderHook, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fire } from '../events';
import { AvatarWithFallback } from './AvatarWithFallback';
import { imageCache } from './image-cache';
import { useImageUrl } from './use-image-url';

/** Real signing works on other threads, whose end no fake clock can tell. */
vi.mock('../uploads/store', async (original) => ({
  ...(await original<object>()),
  openStore: () => ({
    hasSigned: () => true,
    // Two signings of one key in the same millisecond give the same address, so a test must let
    // time pass before it expects a new one.
    sign: async (key: string, now: number) => `https://files.test/${key}?at=${now}`,
  }),
}));

const MINUTE = 60_000;
const WEEK = 7 * 24 * 60 * MINUTE;
const SETTINGS = { type: 'do', key: 'key', secret: 'water', bucket: 'files', region: 'fra1', endpoint: '' };

const fetched = vi.fn<(address: string) => Promise<Response>>();

/** Lets what is under way come to its end. */
const settle = () =>
  act(async () => {
    // setImmediate is left out of the faked timers below, so these turns really run and let chains
    // of promises end while the clock stands still.
    for (let turn = 0; turn < 20; turn++) await new Promise((next) => setImmediate(next));
  });
async function pass(ms: number): Promise<void> {
  act(() => vi.advanceTimersByTime(ms));
  await settle();
}

beforeEach(() => {
  // Date is faked along with the timers, so an address grows old by the same steps that set off
  // the timers.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] });
  vi.stubGlobal('fetch', fetched);
  fetched.mockImplementation(async () => new Response('picture'));
  imageCache.setStorageSettings(SETTINGS);
  for (const level of ['log', 'warn', 'error'] as const)
    vi.spyOn(console, level).mockImplementation(() => {});
});

afterEach(() => {
  fire('workspace:changed');
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  fetched.mockReset();
});

test('an address appears when the store’s settings do, and is renewed before it ends or when it is of no use', async () => {
  // Takes away the store that beforeEach has set, so that the hook starts with no address to show.
  fire('workspace:changed');
  const { result, rerender } = renderHook(({ source }) => useImageUrl(source), {
    initialProps: { source: 'a.png' },
  });
  await settle();
  expect(result.current).toBe('');
  imageCache.setStorageSettings(SETTINGS);
  await settle();
  const first = result.current;
  expect(first).toContain('/a.png?');
  // The cache stops giving out an address five minutes before it ends. Six minutes before the end
  // the first one still serves; five minutes later, with one minute left, it must have been
  // replaced.
  await pass(WEEK - 6 * MINUTE);
  expect(result.current).toBe(first);
  await pass(5 * MINUTE);
  const second = result.current;
  expect(second).not.toBe(first);
  await pass(1000);
  // ImageCache does not itself drop an entry on the event, so the entry is cleared first. The
  // event names the picture by a full address although the hook was given its key.
  imageCache.clearUrl('a.png');
  act(() => fire('imageCache:url-invalidated', { url: 'https://api.tarnfield.test/storage/a.png' }));
  expect(result.current).toBe('');
  await settle();
  expect(result.current).not.toBe(second);
  // An address outside the store needs no signing, so it is there at once, without settling.
  rerender({ source: 'https://www.gravatar.test/b.png' });
  expect(result.current).toBe('https://www.gravatar.test/b.png');
});

const picture = () => screen.queryByAltText<HTMLImageElement>('Owen Treharne');
const initials = () => document.querySelector('[data-initials=OT]');

test('an avatar shows its picture from memory once that has loaded', async () => {
  render(<AvatarWithFallback src="owen.png" name="Owen Treharne" />);
  await settle();
  expect(picture()?.src).toMatch(/^blob:/);
  expect(picture()?.className).toContain('invisible');
  // The load event is fired by hand, and the picture stays invisible until then.
  fireEvent.load(picture() as HTMLImageElement);
  expect(picture()?.className).not.toContain('invisible');
  expect(initials()).toBeNull();
});

test('an avatar whose address has ended renews it, and gives up after the second retry', async () => {
  fetched.mockResolvedValue(new Response('', { status: 403 }));
  render(<AvatarWithFallback src="owen.png" name="Owen Treharne" />);
  await settle();
  const addresses = [];
  for (let n = 0; n < 3; n++) {
    // A second between rounds gives each signing another time. The first address and two retries
    // make three different ones, and the third error ends it.
    await pass(1000);
    addresses.push(picture()?.src);
    expect(initials()).toBeNull();
    fireEvent.error(picture() as HTMLImageElement);
    await settle();
  }
  expect(new Set(addresses).size).toBe(3);
  expect(picture()).toBeNull();
  expect(initials()).not.toBeNull();
});

test('an avatar that cannot renew its address waits for the store and begins anew', async () => {
  fire('workspace:changed');
  render(<AvatarWithFallback src="https://www.gravatar.test/owen.png" name="Owen Treharne" />);
  await settle();
  fireEvent.error(picture() as HTMLImageElement);
  await settle();
  expect([picture(), initials()]).toEqual([null, expect.anything()]);
  // Without a store getImageUrl answers the empty text even for an outside address. With one it
  // gives that address back as it is, and the picture can be fetched into memory.
  imageCache.setStorageSettings(SETTINGS);
  await settle();
  expect(picture()?.src).toMatch(/^blob:/);
});

test('a picture that never comes gives way to the initials, twice for a second and then for good', async () => {
  fetched.mockReturnValue(new Promise(() => {}));
  render(<AvatarWithFallback src="owen.png" name="Owen Treharne" />);
  await settle();
  for (let n = 0; n < 2; n++) {
    expect(initials()).toBeNull();
    // A try lasts 30 seconds; then the initials show for one second before the next try hides
    // them. The third time they stay, even a minute later.
    await pass(30_000);
    expect(initials()).not.toBeNull();
    await pass(1000);
  }
  expect(initials()).toBeNull();
  await pass(30_000);
  await pass(MINUTE);
  expect(initials()).not.toBeNull();
  // The picture element is still there behind the initials, so a late load wins after the last
  // try.
  fireEvent.load(picture() as HTMLImageElement);
  expect(initials()).toBeNull();
});
