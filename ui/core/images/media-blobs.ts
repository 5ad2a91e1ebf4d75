import { forgetOnWorkspaceChange, holdWorkspace } from '../data/workspace';
import { listen } from '../events';
import { imageCache, isLocalMediaUrl } from './image-cache';

const MIB = 1_048_576;
const MEDIA_BLOB_MAX_ENTRIES = 200;
/** Larger files stay with the browser, which can drop them again. */
const MEDIA_BLOB_MAX_BYTES = 10 * MIB;
const MEDIA_BLOB_TOTAL_BYTES = 150 * MIB;

/** Pictures and films that were shown or sent lately, by their keys; the one used longest ago comes first. */
const blobs = new Map<string, { url: string; size: number }>();
let total = 0;

const normalizeMediaKey = (source: string): string => imageCache.normalizeKey(source);

/** The key under which memory holds the small copy of a picture. */
export const smallKeyOf = (source: string): string => `small:${normalizeMediaKey(source)}`;

/** What is being fetched or made smaller, by its key. */
const mediaBlobInflight = new Map<string, Promise<string>>();

/** Begins what brings a file into memory, unless it is under way for somebody else. */
export function shareMediaBlob(key: string, begin: () => Promise<string>): Promise<string> {
  const underWay = mediaBlobInflight.get(key);
  if (underWay) return underWay;
  const begun = begin().finally(() => {
    if (mediaBlobInflight.get(key) === begun) mediaBlobInflight.delete(key);
  });
  mediaBlobInflight.set(key, begun);
  return begun;
}

function evictMediaBlob(key: string): void {
  const blob = blobs.get(key);
  if (!blob) return;
  blobs.delete(key);
  total -= blob.size;
  URL.revokeObjectURL(blob.url);
}

function makeRoomForMediaBlob(size: number): void {
  for (const oldest of blobs.keys()) {
    if (blobs.size < MEDIA_BLOB_MAX_ENTRIES && total + size <= MEDIA_BLOB_TOTAL_BYTES) return;
    evictMediaBlob(oldest);
  }
}

/** The key under which memory holds a file, given its key or any of its addresses. */
export function findMediaBlobKey(source: string): string | undefined {
  const key = normalizeMediaKey(source);
  return blobs.has(key) ? key : undefined;
}

/** The address in memory of a file that is there already. */
export function getCachedMediaBlob(source: string | null | undefined): string | null {
  if (!source) return null;
  if (isLocalMediaUrl(source)) return source;
  const key = normalizeMediaKey(source);
  const blob = blobs.get(key);
  if (!blob) return null;
  blobs.delete(key);
  blobs.set(key, blob);
  return blob.url;
}

/** Keeps a file that was fetched and answers its address in memory. */
export function storeMediaBlob(source: string, blob: Blob): string {
  const key = normalizeMediaKey(source);
  evictMediaBlob(key);
  makeRoomForMediaBlob(blob.size);
  const url = URL.createObjectURL(blob);
  blobs.set(key, { url, size: blob.size });
  total += blob.size;
  return url;
}

/** Keeps a file that was just uploaded, so that nobody here has to fetch it. */
export function seedMediaBlob(key: string, file: Blob): void {
  if (!key || isLocalMediaUrl(key) || findMediaBlobKey(key)) return;
  if (file.size > 0 && file.size <= MEDIA_BLOB_MAX_BYTES) storeMediaBlob(key, file);
}

export function dropMediaBlob(source: string | null | undefined): void {
  if (!source) return;
  evictMediaBlob(normalizeMediaKey(source));
  evictMediaBlob(smallKeyOf(source));
}

async function fetchMedia(source: string): Promise<string> {
  const assertSameWorkspace = holdWorkspace();
  const address = await imageCache.getImageUrl(source);
  if (!address.startsWith('http')) return '';
  const response = await fetch(address);
  if (!response.ok || Number(response.headers.get('content-length')) > MEDIA_BLOB_MAX_BYTES) {
    void response.body?.cancel();
    return address;
  }
  const blob = await response.blob();
  assertSameWorkspace();
  return blob.size > MEDIA_BLOB_MAX_BYTES ? address : storeMediaBlob(source, blob);
}

/**
 * An address to show a file by, which is fetched once for all who ask: that in memory, or the signed one of a large file.
 * The empty text when there is none. Never fails.
 */
export async function resolveMediaBlobUrl(source: string | null | undefined): Promise<string> {
  if (!source) return '';
  const cached = getCachedMediaBlob(source);
  if (cached) return cached;
  return shareMediaBlob(normalizeMediaKey(source), () => fetchMedia(source).catch(() => ''));
}

// Another company may have other files of the same keys.
forgetOnWorkspaceChange(() => {
  for (const key of blobs.keys()) evictMediaBlob(key);
  mediaBlobInflight.clear();
});

listen('pusher:message_deleted', ({ file_url, attachments }) => {
  dropMediaBlob(file_url);
  for (const attachment of attachments ?? []) {
    dropMediaBlob(attachment.file_url);
    dropMediaBlob(attachment.key_path);
  }
});
