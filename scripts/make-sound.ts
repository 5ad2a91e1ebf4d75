/** `tsx scripts/make-sound.ts` makes the sound of a notice anew: two soft notes, a fifth apart. */
import { writeFileSync } from 'node:fs';

const RATE = 12_000;
const SECONDS = 0.34;
const PEAK = 0.2;
const ATTACK = 0.008;

/** A struck note: it swells at once and fades, its overtone sooner than itself. */
function note(frequency: number, since: number): number {
  if (since < 0) return 0;
  const wave = (multiple: number) => Math.sin(2 * Math.PI * frequency * multiple * since);
  const swell = Math.min(1, since / ATTACK);
  return swell * (wave(1) * Math.exp(-since * 14) + 0.25 * wave(2) * Math.exp(-since * 28));
}

const samples = Array.from({ length: RATE * SECONDS }, (_, index) => {
  const time = index / RATE;
  // The end is drawn down to silence, else it would click.
  const fade = Math.min(1, (SECONDS - time) / 0.05);
  return fade * PEAK * (note(587.33, time) + note(880, time - 0.09));
});

/** One channel of 16-bit samples behind the usual head of 44 bytes. */
const wav = Buffer.alloc(44 + samples.length * 2);
wav.write('RIFF', 0);
wav.writeUInt32LE(wav.length - 8, 4);
wav.write('WAVEfmt ', 8);
wav.writeUInt32LE(16, 16);
wav.writeUInt16LE(1, 20);
wav.writeUInt16LE(1, 22);
wav.writeUInt32LE(RATE, 24);
wav.writeUInt32LE(RATE * 2, 28);
wav.writeUInt16LE(2, 32);
wav.writeUInt16LE(16, 34);
wav.write('data', 36);
wav.writeUInt32LE(samples.length * 2, 40);
samples.forEach((sample, index) => {
  wav.writeInt16LE(Math.round(sample * 32_767), 44 + index * 2);
});
writeFileSync('public/assets/notification.wav', wav);
