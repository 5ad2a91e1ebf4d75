import { ModuleCache } from '../module-cache';
import { forgetOnWorkspaceChange } from '../workspace';
import { imageCache, isLocalAddress } from './image-cache';

/** Bytes. Larger pictures stay with the browser, which can drop them again. */
const LARGEST_HELD = 5_242_880;

const objectUrls = new ModuleCache<string, string>();
const held: string[] = [];

forgetOnWorkspaceChange(() => {
  for (const url of held.splice(0)) URL.revokeObjectURL(url);
});

async function fetchPicture(source: string): Promise<string> {
  const address = await imageCache.getImageUrl(source);
  if (!address.startsWith('http')) return '';
  const response = await fetch(address);
  if (!response.ok) return '';
  const picture = await response.blob();
  if (picture.size > LARGEST_HELD) return address;
  const url = URL.createObjectURL(picture);
  held.push(url);
  return url;
}

/** The picture's own address in memory, if it is there already. */
export function getCachedBlobUrl(source: string | null | undefined): string | null {
  if (!source) return null;
  return isLocalAddress(source) ? source : (objectUrls.get(source) ?? null);
}

/**
 * Fetches a picture once for the page and answers the address at which memory holds it; the signed address of a large
 * picture, the empty text when it cannot be had.
 */
export async function getStorageBlobUrl(source: string | null | undefined): Promise<string> {
  if (!source) return '';
  if (isLocalAddress(source)) return source;
  try {
    const url = await objectUrls.load(source, () => fetchPicture(source));
    // Only what memory holds is worth keeping: a signed address ends, and a failure may pass.
    if (!isLocalAddress(url)) objectUrls.delete(source);
    return url;
  } catch {
    return '';
  }
}
