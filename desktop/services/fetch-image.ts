import { type NativeImage, nativeImage } from 'electron';
import { getFromWeb } from './web-get';

/** Pictures are decoded in this process, which everything else depends on. */
const MAX_BYTES = 50_000_000;

/** GETs a picture. Returns an empty one if the answer is no picture. */
export async function fetchImage(url: string, signal?: AbortSignal): Promise<NativeImage> {
  const { status, statusText, body } = await getFromWeb(url, { signal, maxBytes: MAX_BYTES });
  if (status !== 200) throw new Error(`HTTP ${status}: ${statusText}`);
  if (body.length >= MAX_BYTES) throw new Error('The picture is too large');
  return nativeImage.createFromBuffer(body);
}
