import { type NativeImage, nativeImage } from 'electron';
import { getFromWeb } from './web-get';

/** GETs a picture. Returns an empty one if the answer is no picture. */
export async function fetchImage(url: string, signal?: AbortSignal): Promise<NativeImage> {
  const { status, statusText, body } = await getFromWeb(url, { signal });
  if (status !== 200) throw new Error(`HTTP ${status}: ${statusText}`);
  return nativeImage.createFromBuffer(body);
}
