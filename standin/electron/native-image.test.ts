/*
 * Checks that `nativeImage` measures PNG and JPEG data and treats what it cannot measure as an
 * empty image of 0 × 0. Each case gives its expected size, or undefined for an empty image.
 */
import sharp from 'sharp';
import { expect, test } from 'vitest';
import { nativeImage } from './native-image';

const drawn = sharp({ create: { width: 30, height: 20, channels: 3, background: 'green' } });

test.each([
  ['PNG', () => drawn.clone().png().toBuffer(), { width: 30, height: 20 }],
  ['JPEG', () => drawn.clone().jpeg().toBuffer(), { width: 30, height: 20 }],
  ['WebP, which Electron does not decode', () => drawn.clone().webp().toBuffer(), undefined],
  ['a JPEG image cut short', async () => (await drawn.clone().jpeg().toBuffer()).subarray(0, 40), undefined],
])('%s', async (_kind, draw, size) => {
  const image = nativeImage.createFromBuffer(await draw());
  expect(image.isEmpty()).toBe(!size);
  expect(image.getSize()).toEqual(size ?? { width: 0, height: 0 });
});
