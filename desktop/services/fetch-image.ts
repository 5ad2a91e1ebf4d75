import type { NativeImage } from 'electron';
import { decodeImage } from '../utils/decode-image';
import { getFromWeb } from './web-get';

/** Longer than any picture that people send each other. */
const MAX_BYTES = 50_000_000;

/** GETs a picture. Returns an empty one if the answer is no picture. */
export async function fetchImage(url: string, signal?: AbortSignal): Promise<NativeImage> {
  const { status, statusText, body } = await getFromWeb(url, { signal, maxBytes: MAX_BYTES });
  if (status !== 200) throw new Error(`HTTP ${status}: ${statusText}`);
  if (body.length >= MAX_BYTES) throw new Error('The picture is too large');
  return decodeImage(body);
}
