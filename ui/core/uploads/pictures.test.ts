/*
 * Checks compression, the detection of moving pictures and the rules for profile pictures without
 * a real image decoder. `encodeTo` replaces the canvas and bitmap globals and records what the
 * code does with them, so that sizes, qualities and fills can be compared exactly. The files for
 * moving pictures are short strings that carry just the bytes that are read.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { compressImage, isMoving, validateProfilePicture } from './pictures';

const ORIGINAL = 1000;

// The replaced globals would otherwise reach the tests that follow.
afterEach(() => vi.unstubAllGlobals());

/** A machine whose pictures measure 4000 × 3000 and come out of the encoder in these sizes; 0 is a failure. */
function encodeTo(...sizes: number[]) {
  const canvases: { width: number; height: number }[] = [];
  const filled = vi.fn();
  const qualities: number[] = [];
  let alpha = 255;
  class Canvas {
    constructor(
      readonly width: number,
      readonly height: number,
    ) {
      canvases.push({ width, height });
    }
    getContext() {
      // 200 pixels of four values each. Every hundredth pixel is sampled, at index 3 and then 403,
      // so the see-through one is found by the second look.
      const getImageData = () => ({ data: Array.from({ length: 800 }, (_, n) => (n === 403 ? alpha : 255)) });
      return { canvas: this, drawImage() {}, fillRect: filled, getImageData };
    }
    async convertToBlob({ type, quality }: { type: string; quality: number }) {
      qualities.push(quality);
      // Each encoding takes the next size; a 0, or a list that has run out, makes it fail.
      const size = sizes.shift();
      if (!size) throw new Error('The encoder gave up');
      return new Blob(['x'.repeat(size)], { type });
    }
  }
  vi.stubGlobal('OffscreenCanvas', Canvas);
  vi.stubGlobal('createImageBitmap', async () => ({ width: 4000, height: 3000, close() {} }));
  // The canvas reads `alpha` anew each time, so this affects the pictures drawn afterwards.
  return { canvases, filled, qualities, makeTransparent: () => (alpha = 0) };
}

const picture = (type = 'image/jpeg') => new File(['x'.repeat(ORIGINAL)], 'me', { type });

// With 800 bytes the first pass fits and no second follows. At 950 it is over budget, so a second
// runs, and if that fails the 950 still beat the 1000 of the file. A tie at 1000 goes to the
// encoded picture.
test.each([
  [[800], 800],
  // Over the budget of 900 bytes.
  [[950, 700], 700],
  [[1200, 900], 900],
  [[1200, 1100], ORIGINAL],
  [[1200, 1000], 1000],
  [[950, 0], 950],
  [[1200, 0], ORIGINAL],
])('of passes with %j bytes the smallest is taken, never more than the file itself', async (sizes, size) => {
  const { qualities } = encodeTo(...sizes);
  const file = picture();
  const result = await compressImage(file, { maxSizeMB: 900 / 1_048_576, quality: 0.6 });
  expect(result.size).toBe(size);
  // The very same file comes back just when each pass failed or came out larger than it.
  expect(result === file).toBe(sizes.every((pass) => pass === 0 || pass > ORIGINAL));
  // A second pass uses half the quality, 0.3 after 0.6.
  expect(qualities).toEqual([0.6, 0.3].slice(0, sizes.length));
});

test('the longer side is brought down to the limit, and only a see-through PNG stays so', async () => {
  // One byte is within the budget, so each of the three pictures below uses up one size.
  const { canvases, filled, makeTransparent } = encodeTo(1, 1, 1);
  await compressImage(picture('image/png'));
  // The scale is 1920 / 4000 = 0.48, and 3000 × 0.48 = 1440.
  expect(canvases).toEqual([{ width: 1920, height: 1440 }]);
  expect(filled).toHaveBeenCalledTimes(1);
  makeTransparent();
  await compressImage(picture('image/webp'));
  // The WebP is filled with white although it is see-through; the PNG after it is not, so the
  // count stays at 2.
  expect(filled).toHaveBeenCalledTimes(2);
  await compressImage(picture('image/png'));
  expect(filled).toHaveBeenCalledTimes(2);
});

test('a file that is no picture is refused', async () => {
  encodeTo(0);
  await expect(compressImage(picture())).rejects.toThrow('Failed to compress image');
  vi.stubGlobal('createImageBitmap', () => Promise.reject(new Error('What is this?')));
  await expect(compressImage(picture())).rejects.toThrow('Failed to load image');
});

/**
 * Four bytes of length, four of kind, the content and four in place of the checksum: 12 bytes plus
 * the content, the step by which the reader moves on.
 */
const chunk = (kind: string, content = '') =>
  `${String.fromCharCode(0, 0, 0, content.length)}${kind}${content}sum.`;

// In the WebP rows the last character is byte 20, whose bit 2 marks movement: `\x02` has it,
// `\x10` does not. In the PNG rows `acTL` counts as the kind of a chunk before `IDAT`, not as
// content of another chunk or after the pixels.
test.each([
  ['image/gif', '', true],
  ['image/jpeg', '', false],
  ['image/webp', `RIFF....WEBPVP8X....\x02`, true],
  ['image/webp', `RIFF....WEBPVP8X....\x10`, false],
  ['image/webp', 'RIFF....WEBPVP8L....\x02', false],
  ['image/png', `.PNG....${chunk('IHDR', 'size')}${chunk('acTL', 'frames')}${chunk('IDAT')}`, true],
  ['image/png', `.PNG....${chunk('IHDR', 'acTL')}${chunk('IDAT')}${chunk('acTL')}`, false],
  ['image/png', '.PNG....', false],
])('whether a picture moves is read in it: %s %j', async (type, content, moves) => {
  expect(await isMoving(new Blob([content], { type }))).toBe(moves);
});

// Exactly 10 MB is still accepted, and the type is judged whatever the size.
test.each([
  ['image/webp', 10 * 1_048_576, undefined],
  ['image/gif', 10, 'Invalid file type. Only JPEG, PNG, and WebP images are allowed.'],
  ['image/jpeg', 11 * 1_048_576, 'Image is too large. Maximum size is 10MB.'],
])('a profile picture of type %s with %i bytes: %s', (type, size, error) => {
  expect(validateProfilePicture({ type, size })).toEqual(error ? { valid: false, error } : { valid: true });
});
