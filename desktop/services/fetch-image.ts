import { type NativeImage, nativeImage } from 'electron';

/** GETs a picture without following redirects. Returns an empty one if the answer is no picture. */
export async function fetchImage(url: string, signal?: AbortSignal): Promise<NativeImage> {
  const response = await fetch(url, { redirect: 'manual', signal });
  if (response.status !== 200) {
    await response.body?.cancel();
    throw new Error(`HTTP ${response.status}: ${response.statusText}`);
  }
  // The format is read from the picture's first bytes.
  return nativeImage.createFromBuffer(Buffer.from(await response.arrayBuffer()));
}
