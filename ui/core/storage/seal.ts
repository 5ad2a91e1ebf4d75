/**
 * A browser goes on having on the disk, for as long as it likes, what was removed from local storage. In the desktop
 * application, what opens something at the company is therefore encrypted there, with a key that goes at the sign-out.
 */
import { desktop } from '../desktop';

/** Tells a sealed text from a plain one, and a text that was opened from what another key makes of it. */
const [SEALED, OPENED] = ['sealed:', 'opened:'];

/** "expand 32-byte k": the constants of ChaCha20. */
const CONSTANTS = [0x61707865, 0x3320646e, 0x79622d32, 0x6b206574];
const NONCE_WORDS = 3;
/** More letters at once are too many arguments for some browsers. */
const PART = 8192;

/** Stirs four of the words of a block. */
function stir(words: Uint32Array, first: number, second: number, third: number, fourth: number): void {
  let a = words[first] as number;
  let b = words[second] as number;
  let c = words[third] as number;
  let d = words[fourth] as number;
  a = (a + b) | 0;
  d = ((d ^ a) << 16) | ((d ^ a) >>> 16);
  c = (c + d) | 0;
  b = ((b ^ c) << 12) | ((b ^ c) >>> 20);
  a = (a + b) | 0;
  d = ((d ^ a) << 8) | ((d ^ a) >>> 24);
  c = (c + d) | 0;
  b = ((b ^ c) << 7) | ((b ^ c) >>> 25);
  words[first] = a;
  words[second] = b;
  words[third] = c;
  words[fourth] = d;
}

/** The stream of ChaCha20 (RFC 8439) from its first block on, in blocks of 16 words. */
export function keyStream(key: ArrayLike<number>, nonce: ArrayLike<number>, blocks: number): Uint32Array {
  const stream = new Uint32Array(16 * blocks);
  const start = Uint32Array.from([...CONSTANTS, ...Array.from(key), 0, ...Array.from(nonce)]);
  const words = new Uint32Array(16);
  for (let block = 0; block < blocks; block++) {
    start[12] = block;
    words.set(start);
    for (let round = 0; round < 10; round++) {
      for (let column = 0; column < 4; column++) stir(words, column, column + 4, column + 8, column + 12);
      stir(words, 0, 5, 10, 15);
      stir(words, 1, 6, 11, 12);
      stir(words, 2, 7, 8, 13);
      stir(words, 3, 4, 9, 14);
    }
    for (let index = 0; index < 16; index++)
      stream[16 * block + index] = (words[index] as number) + (start[index] as number);
  }
  return stream;
}

const wordsIn = (hex: string): number[] =>
  (hex.match(/.{8}/g) ?? []).map((word) => Number.parseInt(word, 16));
const toHex = (words: Uint32Array): string =>
  [...words].map((word) => word.toString(16).padStart(8, '0')).join('');

/** Turns bytes into their cipher, and back. */
function cipher(bytes: Uint8Array, key: string, nonce: string): void {
  const mask = new Uint8Array(keyStream(wordsIn(key), wordsIn(nonce), Math.ceil(bytes.length / 64)).buffer);
  for (let index = 0; index < bytes.length; index++)
    bytes[index] = (bytes[index] as number) ^ (mask[index] as number);
}

export function seal(text: string): string {
  const key = desktop()?.storageKey;
  if (!key) return text;
  const nonce = toHex(crypto.getRandomValues(new Uint32Array(NONCE_WORDS)));
  const bytes = new TextEncoder().encode(OPENED + text);
  cipher(bytes, key, nonce);
  // A letter for each byte takes the least room.
  let kept = SEALED + nonce;
  for (let index = 0; index < bytes.length; index += PART)
    kept += String.fromCharCode.apply(null, bytes.subarray(index, index + PART) as unknown as number[]);
  return kept;
}

/** A text that was never sealed is given back as it is, and nothing for one whose key is gone. */
export function unseal(kept: string): string | null {
  if (!kept.startsWith(SEALED)) return kept;
  const start = SEALED.length + 8 * NONCE_WORDS;
  const bytes = new Uint8Array(kept.length - start);
  for (let index = 0; index < bytes.length; index++) bytes[index] = kept.charCodeAt(start + index);
  cipher(bytes, desktop()?.storageKey ?? '', kept.slice(SEALED.length, start));
  const text = new TextDecoder().decode(bytes);
  return text.startsWith(OPENED) ? text.slice(OPENED.length) : null;
}
