/** Copies pictures to the system's clipboard. A failure leaves the clipboard as it was. */
import { ClipboardItem, clipboard, type NativeImage } from 'electron';
import type { BridgeResult } from '../../bridge';
import { toBytes } from '../utils/bytes';
import { decodeImage } from '../utils/decode-image';
import { fetchImage } from './fetch-image';

/**
 * Takes an unchecked value from its caller. A wrong type or prefix comes back as a failed result,
 * whereas an empty picture makes `copy` throw, so callers must handle a rejection as well.
 */
export async function copyDataUrl(dataUrl: unknown): Promise<BridgeResult> {
  if (typeof dataUrl !== 'string' || !dataUrl) {
    console.error('❌ [CLIPBOARD] Invalid data URL: not a string');
    return { success: false, error: 'Invalid data URL: not a string' };
  }
  console.log('📋 [CLIPBOARD] Copying image to clipboard...', dataUrl.length, dataUrl.slice(0, 50));
  if (!dataUrl.startsWith('data:image/')) {
    console.error('❌ [CLIPBOARD] Invalid data URL: does not start with data:image/');
    return { success: false, error: 'Invalid data URL format' };
  }
  // The data starts after the first comma: of `data:image/png;base64,AAAA` only `AAAA` is decoded.
  // `Buffer.from` skips characters outside base64 instead of throwing, so bad data is not reported
  // here.
  const bytes = Buffer.from(dataUrl.slice(dataUrl.indexOf(',') + 1), 'base64');
  await copy(decodeImage(bytes), 'Failed to create image from data URL');
  console.log('✅ [CLIPBOARD] Image copied to clipboard successfully');
  return { success: true };
}

export async function copyBytes(image: unknown): Promise<BridgeResult> {
  if (!image) return { success: false, error: 'No image buffer provided' };
  const bytes = toBytes(image);
  if (!bytes) {
    console.error('❌ [CLIPBOARD-BUFFER] Invalid buffer type:', typeof image);
    return { success: false, error: 'Invalid image buffer type' };
  }
  await copy(decodeImage(bytes), 'Failed to create image from buffer');
  console.log('✅ [CLIPBOARD-BUFFER] Image copied to clipboard successfully');
  return { success: true };
}

/**
 * Returns no result object: a status other than 200, too large a picture and an empty one all
 * reject.
 */
export async function copyFromAddress(url: string): Promise<void> {
  // The query holds the signature of the picture's address.
  const [shown = ''] = url.split('?');
  console.log('📋 [CLIPBOARD-URL] Fetching image from URL...', `${shown.slice(0, 100)}...`);
  const image = await fetchImage(url);
  await copy(image, 'Failed to create image from data URL - image is empty');
  console.log('✅ [CLIPBOARD-URL] Image copied to clipboard successfully');
}

/**
 * Checks for emptiness before writing, because the write would replace what the clipboard holds.
 * The picture is encoded as PNG, whatever format it came in. `failure` becomes the message of the
 * error.
 */
async function copy(image: NativeImage, failure: string): Promise<void> {
  if (image.isEmpty()) throw new Error(failure);
  await clipboard.write([new ClipboardItem({ 'image/png': new Blob([new Uint8Array(image.toPNG())]) })]);
}
