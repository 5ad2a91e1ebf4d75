/**
 * A browser goes on having on the disk, for as long as it likes, what was removed from local storage. In the desktop
 * application, what opens something at the company is therefore encrypted there, with a key that goes at the sign-out.
 * Local storage is read at once, which the browser's own encryption cannot do.
 */
import { xchacha20poly1305 } from '@noble/ciphers/chacha.js';
import { hexToBytes, managedNonce } from '@noble/ciphers/utils.js';
import { desktop } from '../desktop';

const SEALED = 'sealed:';
/** More letters at once are too many arguments for some browsers. */
const PART = 8192;

const cipherOf = (key: string) => managedNonce(xchacha20poly1305)(hexToBytes(key));

export function seal(text: string): string {
  const key = desktop()?.storageKey;
  if (!key) return text;
  const bytes = cipherOf(key).encrypt(new TextEncoder().encode(text));
  // A letter for each byte takes the least room.
  let kept = SEALED;
  for (let index = 0; index < bytes.length; index += PART)
    kept += String.fromCharCode(...bytes.subarray(index, index + PART));
  return kept;
}

/** Returns a text that was never sealed as it is, and nothing for one whose key is gone. */
export function unseal(kept: string): string | null {
  if (!kept.startsWith(SEALED)) return kept;
  const key = desktop()?.storageKey;
  if (!key) return null;
  const bytes = Uint8Array.from(kept.slice(SEALED.length), (letter) => letter.charCodeAt(0));
  try {
    return new TextDecoder().decode(cipherOf(key).decrypt(bytes));
  } catch {
    return null;
  }
}
