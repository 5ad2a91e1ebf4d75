import { drawWithin, isMoving } from '../uploads/pictures';
import { getCachedMediaBlob, resolveMediaBlobUrl, smallKeyOf, storeMediaBlob } from './media-blobs';

/** Pixels of the longer side: twice those of the largest tile, for dense screens. */
const LONGEST = 640;

async function shrink(source: string, url: string): Promise<string> {
  const blob = await (await fetch(url)).blob();
  if (!/^image\/(jpeg|png|webp)$/.test(blob.type) || (await isMoving(blob))) return url;
  const picture = await createImageBitmap(blob);
  if (Math.max(picture.width, picture.height) <= LONGEST) {
    picture.close();
    return url;
  }
  const { canvas } = drawWithin(picture, LONGEST);
  return storeMediaBlob(
    smallKeyOf(source),
    await canvas.convertToBlob({ type: 'image/webp', quality: 0.85 }),
  );
}

/** The address in memory of a picture for a tile, if it is there already. */
export const getCachedSmallPicture = (source: string): string | null =>
  /^(blob|data):/.test(source) ? source : getCachedMediaBlob(smallKeyOf(source));

/**
 * An address to show a picture by in a tile: that of a small copy, as the browser holds every picture that it shows with all
 * its pixels. Never fails.
 */
export async function resolveSmallPicture(source: string): Promise<string> {
  const cached = getCachedSmallPicture(source);
  if (cached) return cached;
  const url = await resolveMediaBlobUrl(source);
  return url.startsWith('blob:') ? shrink(source, url).catch(() => url) : url;
}
