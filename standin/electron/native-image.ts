import { readFileSync } from 'node:fs';
import type * as Electron from 'electron';
import { strict } from './strict-object';

/** Width and height of a PNG or JPEG image, the two kinds that Electron decodes; nothing for anything else. */
export function measure(image: Buffer): Electron.Size | undefined {
  if (image.subarray(0, 4).toString('latin1') === '\x89PNG' && image.length >= 24)
    return { width: image.readUInt32BE(16), height: image.readUInt32BE(20) };
  if (image.subarray(0, 2).toString('hex') !== 'ffd8') return undefined;
  // A JPEG image is a chain of segments, each with its length; the one that starts a frame holds the size.
  for (let at = 2; at + 9 <= image.length; at += 2 + image.readUInt16BE(at + 2)) {
    const kind = image.readUInt8(at + 1);
    const startsFrame = kind >= 0xc0 && kind <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(kind);
    if (startsFrame) return { width: image.readUInt16BE(at + 7), height: image.readUInt16BE(at + 5) };
  }
  return undefined;
}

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
  createFromDataURL: (url: string) => makeImage(Buffer.from(url.slice(url.indexOf(',') + 1), 'base64')),
  createFromPath: (path: string) => makeImage(readFile(path)),
});
