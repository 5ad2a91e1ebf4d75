import { createHash } from 'node:crypto';

/** Two numbers from 0 to 1 that look random and are the same for the same seed. */
export function chances(seed: string): [number, number] {
  const digest = createHash('sha256').update(seed).digest();
  return [digest.readUInt32BE(0) / 2 ** 32, digest.readUInt32BE(4) / 2 ** 32];
}

/** One of these, always the same for the same seed. */
export const pick = <Item>(items: Item[], seed: string): Item | undefined =>
  items[Math.floor(chances(seed)[0] * items.length)];
