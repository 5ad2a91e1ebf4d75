import { imageCache } from '../../../../core/images';
import { storageUploadService } from '../../../../core/uploads';
import { videoRemux } from './video-remux';

/** Bytes. The store may answer with a page of its own in place of a video, but with a short one. */
const SHORTEST_VIDEO = 10_000;

async function fetchVideo(address: string): Promise<Blob | null> {
  try {
    const response = await fetch(address);
    const body = await response.arrayBuffer();
    console.log('[VideoGallery] fetched', address.slice(0, 150), response.status, body.byteLength);
    if (response.status === 200 && body.byteLength >= SHORTEST_VIDEO)
      return new Blob([body], { type: 'video/mp4' });
    console.warn('[VideoGallery] That is no video:', new TextDecoder().decode(body.slice(0, 200)));
  } catch (error) {
    console.warn('[VideoGallery] The video could not be fetched:', error);
  }
  return null;
}

async function convert(src: string, played: string, fileName: string): Promise<string> {
  let video = await fetchVideo(played);
  if (!video) {
    const fresh = await imageCache.getImageUrl(src, true);
    if (fresh && fresh !== played) video = await fetchVideo(fresh);
  }
  if (!video) throw new Error('Storage access denied or presigned URL expired');
  const converted = await videoRemux(video, fileName);
  if (!converted) throw new Error('Conversion produced no output');
  return converted;
}

interface RefusedVideo {
  /** Key or address. */
  src: string;
  /** The address that it was played from. */
  played: string;
  fileName: string;
  errorCode?: number;
}

/**
 * Finds an address from which a video plays that the player has refused; null when there is none. A QuickTime file is
 * given the right type in the store. All others are fetched and converted in memory.
 */
export async function repairVideo({
  src,
  played,
  fileName,
  errorCode,
}: RefusedVideo): Promise<string | null> {
  try {
    if (!/\.mov$/i.test(fileName)) return await convert(src, played, fileName);
    // What it refuses for another reason, as for its codec, no other type makes playable.
    const isRetyped =
      errorCode === MediaError.MEDIA_ERR_SRC_NOT_SUPPORTED &&
      (await storageUploadService.fixMovContentType(src));
    return isRetyped ? (await imageCache.getImageUrl(src, true)) || null : null;
  } catch (error) {
    console.warn('[VideoGallery]', error);
    return null;
  }
}
