/*
 * Wraps image bytes and measures them once, at creation; bytes without a measurable size make an
 * empty image instead of an error. An unreadable file is treated as zero bytes, like
 * `createEmpty`.
 */
import { readFileSync } from 'node:fs';
import { measure } from '../../desktop/utils/image-size';
import { strict } from './strict-object';

function makeImage(bytes: Buffer) {
  const size = measure(bytes);
  return strict('image', {
    isEmpty: () => size === undefined,
    getSize: () => size ?? { width: 0, height: 0 },
    /** The original bytes, not converted. */
    toPNG: () => bytes,
    toJSON: () => size,
  });
}

const readFile = (path: string) => {
  try {
    return readFileSync(path);
  } catch {
    return Buffer.alloc(0);
  }
};

export const nativeImage = strict('nativeImage', {
  createEmpty: () => makeImage(Buffer.alloc(0)),
  createFromBuffer: (bytes: Buffer) => makeImage(bytes),
  // Without a comma `indexOf` gives -1, so the whole string is decoded.
  createFromDataURL: (url: string) => makeImage(Buffer.from(url.slice(url.indexOf(',') + 1), 'base64')),
  createFromPath: (path: string) => makeImage(readFile(path)),
});
