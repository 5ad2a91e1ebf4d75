/*
 * Checks the way a stored picture comes onto the screen, fails and comes back, and beside it the
 * copying of pictures, the zoom arithmetic and the naming of files. The rendering tests drive the
 * real image cache over a stubbed store and a stubbed `fetch`. Time is faked, so a test moves the
 * clock by hand and then lets pending promises run before it looks at the screen.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { DesktopBridge } from '../../../../bridge';
import { fire } from '../../../core/events';
import { imageCache } from '../../../core/images';
import { networkManager } from '../../../core/network';
import { copyImageToClipboard } from './copy-image';
import { displayFileName } from './file-name';
import { ImageAttachment } from './ImageAttachment';
import { rotate, WHOLE, zoomTo } from './viewer/zoom';

// The rest of the module stays real. The signed address carries the time, so signing one key at
// two times gives two different addresses.
vi.mock('../../../core/uploads/store', async (original) => ({
  ...(await original<object>()),
  openStore: () => ({
    hasSigned: () => true,
    sign: async (key: string, now: number) => `https://files.test/${key}?at=${now}`,
  }),
}));

const SETTINGS = { type: 'do', key: 'key', secret: 'water', bucket: 'files', region: 'fra1', endpoint: '' };
const fetched = vi.fn<(address: string) => Promise<Response>>();

/**
 * `setImmediate` is not among the faked timers, so these turns pass while the clock stands still.
 * Twenty of them let a chain of awaits run out; a much longer chain would need more.
 */
const settle = () =>
  act(async () => {
    for (let turn = 0; turn < 20; turn++) await new Promise((next) => setImmediate(next));
  });
async function pass(ms: number): Promise<void> {
  act(() => vi.advanceTimersByTime(ms));
  await settle();
}

// `setImmediate` must stay out of this list, or `settle` would wait for a turn that does not come.
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] });
  vi.stubGlobal('fetch', fetched);
  // A new response for every call, since a body can be read only once.
  fetched.mockImplementation(async () => new Response('picture'));
  for (const level of ['log', 'warn', 'error'] as const)
    vi.spyOn(console, level).mockImplementation(() => {});
});
afterEach(() => {
  fire('workspace:changed');
  delete window.rivive;
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  // The mock is made once for the whole module, so its calls and answers would otherwise reach
  // into the next test.
  fetched.mockReset();
});

/**
 * Answers null instead of throwing while a placeholder stands where the picture will be.
 */
const picture = () => screen.queryByRole('img') as HTMLImageElement | null;

test('a picture without an address fails after a while, and still comes when the store is known', async () => {
  render(<ImageAttachment src="weir.jpg" />);
  await settle();
  expect(screen.getByLabelText('Loading image')).toBeTruthy();
  await pass(10_000);
  expect(screen.getByLabelText('Image failed to load')).toBeTruthy();
  // Being late does not end the search: the address is still empty, so a further request raises
  // `attempt` and the lookup runs again.
  imageCache.setStorageSettings(SETTINGS);
  await settle();
  expect(picture()?.src).toMatch(/^blob:/);
});

test('a picture that does not load is asked for anew twice, and once there is a network again', async () => {
  imageCache.setStorageSettings(SETTINGS);
  render(<ImageAttachment src="ford.jpg" />);
  await settle();
  const addresses = new Set<string>();
  // The first two errors find 0 and 1 earlier failures, which leaves a renewal open. The third
  // finds 2 and breaks the picture. The address is noted before each error, so three different
  // ones show that no renewal reused an old address.
  for (let n = 0; n < 3; n++) {
    addresses.add(picture()?.src ?? '');
    fireEvent.error(picture() as HTMLImageElement);
    await settle();
  }
  expect(addresses.size).toBe(3);
  expect(screen.getByLabelText('Image failed to load')).toBeTruthy();
  // Only the change to true revives the picture: it empties the address, sets the failures back to
  // 0 and starts a new attempt.
  for (const isOnline of [false, true]) act(() => networkManager.state.setState(isOnline));
  await settle();
  expect(picture()?.src).toMatch(/^blob:/);
});

test.each([
  ['is already a PNG', { status: 200, headers: { 'content-type': 'image/png' } }, { success: true }],
  ['is gone', { status: 404 }, { success: false, error: 'Failed to fetch image: 404' }],
])('copying a picture that %s', async (_, answer, outcome) => {
  fetched.mockResolvedValue(new Response('png', answer));
  // Waits for the promise inside the clipboard item, so that a fetch failing in there comes out as
  // a rejected write.
  const write = vi.fn(async ([item]: { parts: { 'image/png': Promise<Blob> } }[]) => {
    await item?.parts['image/png'];
  });
  vi.stubGlobal(
    'ClipboardItem',
    class {
      constructor(readonly parts: object) {}
    },
  );
  vi.stubGlobal('navigator', { clipboard: { write } });
  const notify = vi.fn();
  expect(await copyImageToClipboard('https://files.test/1.png', notify)).toEqual(outcome);
  // Exactly one notice is expected, of the type that fits the outcome.
  expect(notify.mock.calls.map(([{ type }]) => type)).toEqual([outcome.success ? 'success' : 'error']);
});

test('the desktop application refuses a copy aloud', async () => {
  window.rivive = { clipboard: { writeImage: vi.fn() } } as unknown as DesktopBridge;
  fetched.mockResolvedValue(new Response('', { status: 403 }));
  // The address comes as a promise here and no `notify` is given. The refusal still arrives as a
  // result, not as a rejection.
  expect(await copyImageToClipboard(Promise.resolve('https://files.test/1.png'))).toEqual({
    success: false,
    error: 'Failed to fetch image: 403',
  });
});

// 1.26 is rounded to a tenth, 7 is held at the upper end of 3, and 0.2 at the lower end of 1,
// where the shift of 40 goes back to 0. The quarter turn outlasts all three.
test.each([
  [1.26, 1.3, 40],
  [7, 3, 40],
  [0.2, 1, 0],
])('zooming to %d gives %d, and a whole picture stands in its middle', (zoom, held, x) => {
  const view = { ...rotate(WHOLE), x: 40, y: 40 };
  expect(zoomTo(view, zoom)).toEqual({ zoom: held, rotation: 90, x, y: x });
});

// In the second row the query goes first, as its slash would otherwise cut the name to "b". Then
// "%25" becomes "%" and the leading digits fall away. In the third row decoding throws, and the
// name stays as given.
test.each([
  ['1712345678901_staff board.jpg', '', 'staff board.jpg'],
  [undefined, 'https://files.test/chat/1712345678901_100%25.png?sign=a/b', '100%.png'],
  ['100%.png', '', '100%.png'],
  [undefined, '', ''],
])('the file %j at %j is called %j', (name, address, shown) => {
  expect(displayFileName(name, address)).toBe(shown);
});
