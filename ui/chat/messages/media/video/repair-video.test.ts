/*
 * Checks which way `repairVideo` takes for a refused video: a new type in the store for QuickTime
 * files, fetching and converting for others, and null where neither helps. The conversion code
 * runs for real on top of a fake transmuxer, while the store and the network are stubbed.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { imageCache } from '../../../../core/images';
import { storageUploadService } from '../../../../core/uploads';
import { repairVideo } from './repair-video';

/**
 * Hoisted, because `vi.mock` is lifted above the other declarations and its factory reads this.
 */
const transmuxed = vi.hoisted(() => ({ pieces: 1 }));
vi.mock('mux.js/dist/mux-mp4.min.js', () => ({
  default: {
    Transmuxer: class {
      hear = (_: object) => {};
      on(_: string, hear: (piece: object) => void) {
        this.hear = hear;
      }
      push() {}
      /**
       * Hands out its pieces before it returns, as `videoRemux` counts them right after this call.
       */
      flush() {
        for (let n = 0; n < transmuxed.pieces; n++)
          this.hear({ initSegment: new Uint8Array(1), data: new Uint8Array(2) });
      }
    },
  },
}));

const UNSUPPORTED = 4;
const fetched = vi.fn<() => Promise<Response>>();

beforeEach(() => {
  vi.stubGlobal('fetch', fetched);
  // `repairVideo` reads the constant from the global `MediaError`, so it must exist outside a
  // browser too.
  vi.stubGlobal('MediaError', { MEDIA_ERR_SRC_NOT_SUPPORTED: UNSUPPORTED });
  vi.spyOn(imageCache, 'getImageUrl').mockResolvedValue('https://files.test/fresh');
  vi.spyOn(storageUploadService, 'fixMovContentType').mockResolvedValue(true);
  for (const level of ['log', 'warn'] as const) vi.spyOn(console, level).mockImplementation(() => {});
  // 20,000 bytes lie above the 10,000 below which an answer does not count as a video.
  fetched.mockImplementation(async () => new Response(new Uint8Array(20_000)));
  transmuxed.pieces = 1;
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  fetched.mockReset();
});

const repair = (fileName: string, errorCode = UNSUPPORTED) =>
  repairVideo({ src: `chat/${fileName}`, played: 'https://files.test/old', fileName, errorCode });

test('a QuickTime file gets the type that players take, which helps no other fault', async () => {
  expect(await repair('weir.MOV')).toBe('https://files.test/fresh');
  expect(fetched).not.toHaveBeenCalled();
  // Code 3 is not the one for an unsupported source, so the type is left alone and the answer is
  // null.
  expect(await repair('weir.MOV', 3)).toBeNull();
});

test('other videos are fetched, by a fresh address if the old one has ended, and converted', async () => {
  // Answers the first call alone; the second, to the fresh address, gets the long body from the
  // setup.
  fetched.mockResolvedValueOnce(new Response('<Error/>', { status: 403 }));
  expect(await repair('weir.mp4')).toMatch(/^blob:/);
  expect(fetched.mock.calls).toEqual([['https://files.test/old'], ['https://files.test/fresh']]);
});

// The page comes with status 200 and fails by its 6 bytes. The failed network is caught at both
// addresses, and the error that follows ends as null.
test.each([
  ['the store gives out a page', () => fetched.mockImplementation(async () => new Response('<html>'))],
  [
    'nothing comes out',
    () => {
      transmuxed.pieces = 0;
    },
  ],
  ['there is no network', () => fetched.mockRejectedValue(new TypeError('Failed to fetch'))],
])('no video where %s', async (_, prepare) => {
  prepare();
  expect(await repair('weir.mp4')).toBeNull();
});
