import { afterEach, expect, test, vi } from 'vitest';
import { fire } from '../events';
import { dropMediaBlob, storeMediaBlob } from './media-blobs';
import { getCachedSmallPicture, resolveSmallPicture } from './small-pictures';

const COPY = 'copy';

/** A machine on which every picture measures so many pixels. */
function measure(width: number, height: number): void {
  class Canvas {
    getContext = () => ({ canvas: this, drawImage() {} });
    convertToBlob = async () => new Blob([COPY], { type: 'image/webp' });
  }
  vi.stubGlobal('OffscreenCanvas', Canvas);
  vi.stubGlobal('createImageBitmap', async () => ({ width, height, close() {} }));
}

const webp = (flags: number) =>
  new Blob(['RIFF....WEBPVP8X....', new Uint8Array([flags])], { type: 'image/webp' });

afterEach(() => {
  fire('workspace:changed');
  vi.unstubAllGlobals();
});

test.each([
  ['a photograph', new Blob(['x'], { type: 'image/jpeg' }), 4000, true],
  ['a small picture', new Blob(['x'], { type: 'image/png' }), 640, false],
  ['a GIF', new Blob(['x'], { type: 'image/gif' }), 4000, false],
  ['a WebP that moves', webp(2), 4000, false],
  ['a WebP that stands still', webp(0), 4000, true],
])('a tile shows %s: as a copy?', async (_, picture, width, isCopied) => {
  measure(width, 100);
  const full = storeMediaBlob('a.jpg', picture);
  vi.stubGlobal('fetch', async () => ({ blob: async () => picture }));
  const [small, same] = await Promise.all([resolveSmallPicture('a.jpg'), resolveSmallPicture('a.jpg')]);
  expect(small !== full).toBe(isCopied);
  expect([same, getCachedSmallPicture('a.jpg')]).toEqual([small, small]);
  dropMediaBlob('a.jpg');
  expect(getCachedSmallPicture('a.jpg')).toBeNull();
});
