import sharp from 'sharp';
import { animals } from './animals.ts';
import { figure } from './figure.ts';
import type { Drawing } from './parts.ts';
import { things } from './things.ts';

const DRAWINGS: Record<string, Drawing> = { ...figure, ...animals, ...things };

/** How many seconds a loop takes, and the moment with which it begins: it also stands where nothing moves. */
const LOOPS: Record<string, [seconds: number, first?: number]> = {
  bored: [4],
  dealwithit: [3, 0.6],
  fake_happy: [3, 0.5],
  gojo: [3, 0.4],
  headbang: [1.5, 0.4],
  loading: [2.5, 0.3],
  partyparrot: [1.5, 0.45],
  peek: [3, 0.35],
  sad_slam: [3, 0.5],
  sheep_jump: [2, 0.5],
  smart: [2.5, 0.5],
  verified: [2.5, 0.5],
  welcome: [3, 0.4],
  working: [3, 0.9],
};

/** Pixels: twice the size at which an emoji stands alone in a message. */
const SIZE = 96;
/** Milliseconds. */
const FRAME = 80;
/** Seconds after which a picture comes to rest: a conversation stays open all day. */
const MOVING = 10;

const pictureAt = (drawing: Drawing, time: number): Buffer =>
  Buffer.from(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${SIZE}" height="${SIZE}" viewBox="0 0 20 20">${drawing(time)}</svg>`,
  );

/** The file of a custom emoji, as its name ends. */
export async function drawCustomEmoji(name: string, extension: string): Promise<Buffer> {
  const drawing = DRAWINGS[name];
  if (!drawing) throw new Error(`Nobody has drawn the emoji ${name}`);
  const [seconds, first = 0] = LOOPS[name] ?? [1.6];
  if (extension === 'png') return sharp(pictureAt(drawing, first)).png({ palette: true }).toBuffer();
  if (extension === 'jpg')
    return sharp(pictureAt(drawing, 0)).flatten({ background: '#fff' }).jpeg({ quality: 90 }).toBuffer();
  const count = Math.round((seconds * 1000) / FRAME);
  const frames = Array.from({ length: count }, (_, n) => pictureAt(drawing, (first + n / count) % 1));
  return sharp(frames, { join: { animated: true } })
    .gif({ delay: FRAME, loop: Math.ceil(MOVING / seconds), dither: 0 })
    .toBuffer();
}
