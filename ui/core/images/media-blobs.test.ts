/*
 * Checks when a fetched or uploaded file is held in memory under a blob address, and when it is
 * let go. The held files, their total size and the signing store are module state that the tests
 * share, so the store is set before a test and a workspace change empties everything after it.
 * Only fetch is replaced; addresses are signed by the real store code.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fire } from '../events';
import { imageCache } from './image-cache';
import { dropMediaBlob, getCachedMediaBlob, resolveMediaBlobUrl, seedMediaBlob } from './media-blobs';

const STORE = 'digitaloceanspaces.com';
const MIB = 1_048_576;

const fetched = vi.fn<(address: string) => Promise<Response>>();

beforeEach(() => {
  vi.stubGlobal('fetch', fetched);
  // A body can be read once, so a call gets a Response of its own.
  fetched.mockImplementation(async () => new Response('picture'));
  imageCache.setStorageSettings({
    type: 'do',
    key: 'key',
    secret: 'water',
    bucket: 'files',
    region: 'fra1',
    endpoint: '',
  });
});

afterEach(() => {
  fire('workspace:changed');
  vi.unstubAllGlobals();
  fetched.mockReset();
});

/** A file that says it is this large. */
const fileOf = (size: number): File =>
  Object.defineProperty(new File(['x'], 'a.png'), 'size', { value: size });
/**
 * Asking for a held file also makes it the latest used, so these checks change what is evicted
 * next.
 */
const isHeld = (...sources: string[]) => sources.map((source) => getCachedMediaBlob(source) !== null);

test('a file is fetched once for all who ask, and what cannot be had is asked for again', async () => {
  const [one, same] = await Promise.all([resolveMediaBlobUrl('a.png'), resolveMediaBlobUrl('a.png')]);
  expect(one).toMatch(/^blob:/);
  expect([same, getCachedMediaBlob('a.png')]).toEqual([one, one]);
  expect(fetched).toHaveBeenCalledTimes(1);

  fetched.mockRejectedValueOnce(new TypeError('Failed to fetch'));
  expect(await resolveMediaBlobUrl('b.png')).toBe('');
  // A refused answer hands back the signed address and stores nothing, which is why the third call
  // fetches again.
  fetched.mockResolvedValueOnce(new Response('<Error/>', { status: 403 }));
  expect(await resolveMediaBlobUrl('b.png')).toMatch(/^https:.*b\.png/);
  expect(await resolveMediaBlobUrl('b.png')).toMatch(/^blob:/);
});

test('a large film is left to the browser before all of it is here', async () => {
  // The header claims one byte more than the limit while the body has four, so the header alone
  // decides here.
  const film = new Response('film', { headers: { 'content-length': `${10 * MIB + 1}` } });
  fetched.mockResolvedValueOnce(film);
  expect(await resolveMediaBlobUrl('a.mp4')).toMatch(/^https:.*a\.mp4/);
  expect([film.bodyUsed, ...isHeld('a.mp4')]).toEqual([false, false]);
});

test('a file that was just sent is found by its key and all its addresses, until its message is deleted', () => {
  seedMediaBlob('chat/a b.png', fileOf(10 * MIB));
  const held = getCachedMediaBlob('chat/a b.png');
  for (const source of [
    'https://api.tarnfield.test/storage/chat//a%20b.png?v=2',
    `https://files.fra1.${STORE}/chat/a%20b.png?X-Amz-Signature=0f`,
  ])
    expect(getCachedMediaBlob(source)).toBe(held);
  fire('pusher:message_deleted', {
    attachments: [{ file_url: `https://files.fra1.${STORE}/chat/a%20b.png` }],
  });
  expect(isHeld('chat/a b.png')).toEqual([false]);
});

test('the files used longest ago make room, and nobody keeps empty or larger ones', () => {
  for (let n = 0; n < 15; n++) seedMediaBlob(`${n}.png`, fileOf(9 * MIB));
  for (const size of [0, 10 * MIB + 1]) seedMediaBlob('no.png', fileOf(size));
  expect(isHeld('no.png', '0.png')).toEqual([false, true]);
  // 135 MiB are held, and 150 at most.
  for (const name of ['x.png', 'y.png']) seedMediaBlob(name, fileOf(10 * MIB));
  // The check of 0.png above made it the latest used. With x.png 145 MiB are held; y.png would
  // make 155, so 1.png goes and 146 remain.
  expect(isHeld('0.png', '1.png', '2.png', 'x.png', 'y.png')).toEqual([true, false, true, true, true]);
  // Sixteen files are held, so 184 small ones reach the limit of 200 and the last 15 push out one
  // each: 3 to 14, then 0, 2 and x.png, in the order the checks above left them.
  for (let n = 0; n < 199; n++) seedMediaBlob(`small/${n}.png`, fileOf(1));
  expect(isHeld('x.png', 'y.png', 'small/0.png')).toEqual([false, true, true]);
  dropMediaBlob('y.png');
  expect(isHeld('y.png')).toEqual([false]);
});

test('nothing of a former workspace is held, nor what was still on its way', async () => {
  await resolveMediaBlobUrl('a.png');
  // The workspace changes before signing ends, so the store is gone, the address comes back empty
  // and b.png is not fetched.
  const late = resolveMediaBlobUrl('b.png');
  fire('workspace:changed');
  expect([await late, ...isHeld('a.png', 'b.png')]).toEqual(['', false, false]);
});
