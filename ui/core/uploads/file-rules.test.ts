/*
 * Checks the size limit for each kind of file and the content type under which a file is stored.
 * Sizes are only claimed by `fileOf`, so no test has to allocate a hundred megabytes.
 */
import { expect, test } from 'vitest';
import { getContentType, validateFileSize } from './file-rules';

const MIB = 1_048_576;

/** A file that says it is this large. */
const fileOf = (type: string, size: number) =>
  Object.defineProperty(new File([], 'a', { type }), 'size', { value: size });

// The limit itself is still allowed. One byte more is refused, yet rounds to the same two
// decimals, hence "10.00MB exceeds 10MB".
test.each([
  ['image/png', 10, 'Image'],
  ['video/mp4', 100, 'Video'],
  ['audio/webm', 10, 'Audio'],
  ['', 50, 'File'],
])('a file of type "%s" may have %i MB', (type, limit, label) => {
  expect(() => validateFileSize(fileOf(type, limit * MIB))).not.toThrow();
  expect(() => validateFileSize(fileOf(type, limit * MIB + 1))).toThrow(
    `${label} size (${limit}.00MB) exceeds maximum allowed size of ${limit}MB`,
  );
});

// A name without a dot, such as `mp3`, counts as its own extension. `constructor` must not find an
// inherited property.
test.each([
  ['clip.mov', 'video/quicktime', 'video/mp4'],
  ['CLIP.MOV', '', 'video/mp4'],
  ['photo.png', 'image/webp', 'image/webp'],
  ['voice-123.webm', '', 'audio/webm'],
  ['screen.webm', '', 'video/webm'],
  ['letter.DOCX', '', 'application/vnd.openxmlformats-officedocument.wordprocessingml.document'],
  ['mp3', '', 'audio/mpeg'],
  ['data.constructor', '', 'application/octet-stream'],
])('%s of type "%s" is stored as %s', (name, type, stored) => {
  expect(getContentType(new File([], name, { type }))).toBe(stored);
});
