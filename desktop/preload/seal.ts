import { xchacha20poly1305 } from '@noble/ciphers/chacha.js';
import { hexToBytes, managedNonce } from '@noble/ciphers/utils.js';
import type { StorageBridge } from '../../bridge';

const SEALED = 'sealed:';
/** More letters at once are too many arguments. */
const PART = 8192;

/**
 * Encrypts what a page keeps in local storage. A page reads that at once, which the browser's own encryption cannot do, and
 * never learns the key.
 */
export function sealWith(key: string): StorageBridge {
  const cipher = managedNonce(xchacha20poly1305)(hexToBytes(key));
  return {
    seal(text) {
      const bytes = cipher.encrypt(new TextEncoder().encode(text));
      // A letter for each byte takes the least room.
      let sealed = SEALED;
      for (let index = 0; index < bytes.length; index += PART)
        sealed += String.fromCharCode(...bytes.subarray(index, index + PART));
      return sealed;
    },
    unseal(text) {
      if (!text.startsWith(SEALED)) return text;
      const bytes = Uint8Array.from(text.slice(SEALED.length), (letter) => letter.charCodeAt(0));
      try {
        return new TextDecoder().decode(cipher.decrypt(bytes));
      } catch {
        return null;
      }
    },
  };
}
