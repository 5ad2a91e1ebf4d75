import { type NativeImage, nativeImage } from 'electron';

/** GETs a picture from exactly this address. It is empty if the answer is no picture. */
export async function fetchImage(url: string, signal?: AbortSignal): Promise<NativeImage> {
  const response = await fetch(url, { redirect: 'manual', signal });
  if (response.status !== 200) {
    await response.body?.cancel();
    throw new Error(`HTTP ${response.status}: ${response.statusText}`);
  }
  // What kind of picture it is, its first bytes tell, not its name or its server.
  return nativeImage.createFromBuffer(Buffer.from(await response.arrayBuffer()));
}
