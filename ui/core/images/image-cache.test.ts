/*
 * Checks how ImageCache turns picture sources into signed addresses, and when it gives them out
 * again, renews or drops them. Its clock reads now, so a test lets time pass by adding to it,
 * while vi.runAllTimers() lets the delayed write to localStorage happen. A second cache can know
 * the first one's addresses from that storage. Signing is real but watched, unless a test replaces
 * it.
 */
import { AwsClient } from 'aws4fetch';
import { afterEach, beforeEach, expect, type MockInstance, test, vi } from 'vitest';
import type { StorageSettings } from '../../../bridge';
import { fire } from '../events';
import { ImageCache } from './image-cache';

const STORE = 'digitaloceanspaces.com';
const MINUTE = 60_000;
const WEEK = 7 * 24 * 60 * MINUTE;

const settings = (bucket = 'tarnfield', more: Partial<StorageSettings> = {}): StorageSettings => ({
  type: 'do',
  key: `${bucket}-key`,
  secret: 'water',
  bucket,
  region: 'fra1',
  endpoint: '',
  ...more,
});

let now: number;
let signing: MockInstance<AwsClient['sign']>;

function openCache(given = settings()): ImageCache {
  const cache = new ImageCache(() => now);
  cache.setStorageSettings(given);
  return cache;
}

/** Where an address leads, without its signature. */
const place = (address: string) => address.split('?')[0];

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  now = Date.UTC(2025, 0, 5, 10);
  signing = vi.spyOn(AwsClient.prototype, 'sign');
});

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  localStorage.clear();
});

// Sources are reduced to a path in the store: host, "/storage/" and an old signature fall away. In
// an address %20 is encoded already and stays; in a bare key %, + and ? become %25, %2B and %3F.
test.each([
  ['people/owen.svg', 'people/owen.svg'],
  ['https://api.tarnfield.test/storage/people/owen.svg', 'people/owen.svg'],
  ['/storage/people/owen.svg', 'people/owen.svg'],
  [`https://tarnfield.fra1.cdn.${STORE}/chat/a%20b%C3%A9.png?X-Amz-Signature=0f`, 'chat/a%20b%C3%A9.png'],
  ['chat/100%+?.png', 'chat/100%25%2B%3F.png'],
])('%s is signed', async (source, path) => {
  const cache = openCache();
  const address = await cache.getImageUrl(source);
  expect(place(address)).toBe(`https://tarnfield.fra1.${STORE}/${path}`);
  // 604800 seconds are the seven days of WEEK, and the date is the one set in beforeEach.
  expect(address).toMatch(/X-Amz-Expires=604800&X-Amz-Date=20250105T100000Z.*X-Amz-Signature=[0-9a-f]{64}/);
  expect(cache.getCachedUrl(source)).toBe(address);
});

test.each(['https://www.gravatar.test/owen.png', 'blob:null/1', 'data:image/png;base64,AA'])(
  '%s is shown as it is',
  async (source) => {
    const cache = openCache();
    expect([cache.getCachedUrl(source), await cache.getImageUrl(source)]).toEqual([source, source]);
  },
);

test('an address is given out until five minutes before it ends, also after a restart', async () => {
  const address = await openCache().getImageUrl('a.png');
  vi.runAllTimers();
  // One millisecond before the limit. The restarted cache shows the stored address, but
  // getImageUrl answers with the empty text until it has settings.
  now += WEEK - 5 * MINUTE - 1;
  const restarted = new ImageCache(() => now);
  expect([restarted.getCachedUrl('a.png'), await restarted.getImageUrl('a.png')]).toEqual([address, '']);
  restarted.setStorageSettings(settings());
  expect(await restarted.getImageUrl('a.png')).toBe(address);
  now += 1;
  expect(restarted.getCachedUrl('a.png')).toBeNull();
  expect(await restarted.getImageUrl('a.png')).not.toBe(address);
});

test('eight pictures are signed at a time, and callers for one picture share its signing', async () => {
  const cache = openCache();
  let release = () => {};
  const held = new Promise<void>((resolve) => {
    release = resolve;
  });
  signing.mockImplementation(async (address) => {
    await held;
    return new Request(String(address));
  });
  const keys = Array.from({ length: 10 }, (_, n) => `${n}.png`);
  // These 22 entries name ten pictures. The held signings keep their places, so the count stops at
  // eight until release.
  const all = cache.preloadImages([...keys, ...keys, '', null]);
  await vi.waitFor(() => expect(signing).toHaveBeenCalledTimes(8));
  release();
  await all;
  expect(signing).toHaveBeenCalledTimes(10);
  // With true a new signature is made although an address is kept. Two such calls at once add one
  // signing, from 10 to 11.
  await Promise.all([cache.getImageUrl('0.png', true), cache.getImageUrl('0.png', true)]);
  expect(signing).toHaveBeenCalledTimes(11);
});

test('another company’s store takes all former addresses away, here and in storage', async () => {
  const cache = openCache();
  const address = await cache.getImageUrl('a.png');
  cache.setStorageSettings(settings());
  expect(cache.getCachedUrl('a.png')).toBe(address);
  // Puts the address into storage; the later run shows that no delayed write brings it back.
  vi.runAllTimers();
  cache.setStorageSettings(settings('godavari'));
  expect(cache.getCachedUrl('a.png')).toBeNull();
  vi.runAllTimers();
  expect(localStorage.getItem('image_cache')).toBeNull();
});

test('a question from before the workspace changed is not answered with the former company’s file', async () => {
  const cache = openCache();
  // Asked for the first store, but not yet answered when the event comes. It stays open until the
  // next settings arrive and is answered from those, while a question asked in between gets the
  // empty text.
  const late = cache.getImageUrl('a.png');
  fire('workspace:changed');
  expect(await cache.getImageUrl('a.png')).toBe('');
  cache.setStorageSettings(settings('godavari'));
  expect(place(await late)).toBe(`https://godavari.fra1.${STORE}/a.png`);
  fire('workspace:changed');
  expect(cache.getCachedUrl('a.png')).toBeNull();
});

test('when signing fails the key comes back, and nobody keeps it for an address', async () => {
  const cache = openCache();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // Fails once. The next call reaches the real signing, because the returned key was not kept.
  signing.mockRejectedValueOnce(new Error('no signature'));
  expect(await cache.getImageUrl('a.png')).toBe('a.png');
  expect(cache.getCachedUrl('a.png')).toBeNull();
  expect(place(await cache.getImageUrl('a.png'))).toBe(`https://tarnfield.fra1.${STORE}/a.png`);
});

test('a preview is never given out or kept', async () => {
  const cache = openCache();
  cache.seedBlobUrl('a.png', 'blob:null/1');
  expect(cache.getCachedUrl('a.png')).toBeNull();
  // A real address gives the cache something to write, so the absence of a.png in storage proves
  // something.
  await cache.getImageUrl('b.png');
  vi.runAllTimers();
  expect(Object.keys(JSON.parse(localStorage.getItem('image_cache') ?? ''))).toEqual(['b.png']);
});

test('an address can be renewed, and forgotten by any text that names its picture', async () => {
  const cache = openCache();
  const first = await cache.getImageUrl('a b.png');
  // The signature contains the time: without this minute the renewed address could equal the
  // first.
  now += MINUTE;
  const renewed = await cache.refreshUrl('https://api.tarnfield.test/storage/a%20b.png');
  expect(renewed).not.toBe(first);
  expect(cache.getCachedUrl('a b.png')).toBe(renewed);
  // This address has been replaced already, but its path still names the picture.
  cache.clearUrl(first);
  expect(cache.getCachedUrl('a b.png')).toBeNull();
});

test('a store on AWS and one on this machine have addresses of their own', async () => {
  const onAws = openCache(settings('tarnfield', { type: 'aws', region: 'eu-west-2' }));
  expect(place(await onAws.getImageUrl('a.png'))).toBe('https://tarnfield.s3.eu-west-2.amazonaws.com/a.png');
  const here = openCache(settings('tarnfield', { type: 's3', endpoint: 'http://127.0.0.1:4280' }));
  const address = await here.getImageUrl('a.png');
  // Here the bucket stands in the path instead of the host name.
  expect(place(address)).toBe('http://127.0.0.1:4280/tarnfield/a.png');
  expect(await here.getImageUrl(address)).toBe(address);
});
