import { forgetOnWorkspaceChange } from '../data/workspace';
import { drawWithin, isMoving } from '../uploads/pictures';
import { isLocalMediaUrl } from './image-cache';
import {
  getCachedMediaBlob,
  resolveMediaBlobUrl,
  shareMediaBlob,
  smallKeyOf,
  storeMediaBlob,
} from './media-blobs';

/** Pixels of the longer side: twice those of the largest tile, for dense screens. */
const LONGEST = 640;

/** The small keys of pictures that tiles show themselves: they are small enough, or move. */
const shownThemselves = new Set<string>();
forgetOnWorkspaceChange(() => shownThemselves.clear());

async function shrink(source: string, url: string): Promise<string> {
  const blob = await (await fetch(url)).blob();
  const picture =
    /^image\/(jpeg|png|webp)$/.test(blob.type) && !(await isMoving(blob)) && (await createImageBitmap(blob));
  if (!picture || Math.max(picture.width, picture.height) <= LONGEST) {
    if (picture) picture.close();
    shownThemselves.add(smallKeyOf(source));
    return url;
  }
  const { canvas } = drawWithin(picture, LONGEST);
  return storeMediaBlob(
    smallKeyOf(source),
    await canvas.convertToBlob({ type: 'image/webp', quality: 0.85 }),
  );
}

/** The address in memory of a picture for a tile, if it is there already. */
export function getCachedSmallPicture(source: string): string | null {
  if (isLocalMediaUrl(source)) return source;
  const key = smallKeyOf(source);
  return getCachedMediaBlob(shownThemselves.has(key) ? source : key);
}

/**
 * An address to show a picture by in a tile: that of a small copy, as the browser holds every picture that it shows with all
 * its pixels. Never fails.
 */
export async function resolveSmallPicture(source: string): Promise<string> {
  const cached = getCachedSmallPicture(source);
  if (cached) return cached;
  // Each copy takes the place of the one before it, which other tiles may be showing.
  return shareMediaBlob(smallKeyOf(source), async () => {
    const url = await resolveMediaBlobUrl(source);
    return url.startsWith('blob:') ? shrink(source, url).catch(() => url) : url;
  });
}
