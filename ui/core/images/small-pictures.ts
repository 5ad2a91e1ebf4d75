import { forgetOnWorkspaceChange } from '../data/workspace';
import { smallCopy } from '../uploads/pictures';
import { isLocalMediaUrl } from './image-cache';
import {
  getCachedMediaBlob,
  resolveMediaBlobUrl,
  shareMediaBlob,
  smallKeyOf,
  storeMediaBlob,
} from './media-blobs';

/** The small keys of pictures that tiles show themselves: they are small enough, or move. */
const shownThemselves = new Set<string>();
forgetOnWorkspaceChange(() => shownThemselves.clear());

async function shrink(source: string, url: string): Promise<string> {
  const picture = await (await fetch(url)).blob();
  const copy = await smallCopy(picture);
  if (copy !== picture) return storeMediaBlob(smallKeyOf(source), copy);
  shownThemselves.add(smallKeyOf(source));
  return url;
}

/** The address in memory of a picture for a tile, if it is there already. */
export function getCachedSmallPicture(source: string): string | null {
  if (isLocalMediaUrl(source)) return source;
  const key = smallKeyOf(source);
  return getCachedMediaBlob(shownThemselves.has(key) ? source : key);
}

/** An address to show a picture by in a tile: that of a small copy. Never fails. */
export async function resolveSmallPicture(source: string): Promise<string> {
  const cached = getCachedSmallPicture(source);
  if (cached) return cached;
  // Each copy takes the place of the one before it, which other tiles may be showing.
  return shareMediaBlob(smallKeyOf(source), async () => {
    const url = await resolveMediaBlobUrl(source);
    return url.startsWith('blob:') ? shrink(source, url).catch(() => url) : url;
  });
}
