/*
 * Copies a picture to the system's clipboard, through the desktop bridge where there is one and
 * otherwise through the browser's clipboard. Both ways fetch the picture and, where needed, redraw
 * it on a canvas to get PNG data. The inner functions throw, and copyImageToClipboard turns each
 * outcome into a result and a notice, with describe choosing the words for an error.
 */
import { desktop } from '../../../core/desktop';

/** What came of a copy, as a toast tells it. */
export interface CopyNotice {
  type: 'success' | 'error';
  title: string;
  description: string;
}

/** They take 400 MB once they are drawn. A small file can hold many more. */
const MAX_PIXELS = 100_000_000;

/**
 * An address or the promise of one; fetchPicture awaits it and treats an empty one as a failure.
 */
type Source = string | Promise<string>;

/**
 * Gives back a function that throws, so it fits into catch as it is, and after ?? once it is
 * called.
 */
function failWith(message: string): () => never {
  return () => {
    throw new Error(message);
  };
}

async function fetchPicture(source: Source): Promise<Blob> {
  const url = await source;
  if (!url) throw new Error('Could not load image');
  const response = await fetch(url);
  // fetch resolves for answers such as 404 too, so the status has to be checked here.
  if (!response.ok) throw new Error(`Failed to fetch image: ${response.status}`);
  return response.blob();
}

async function drawPicture(picture: Blob, failure: string): Promise<HTMLCanvasElement> {
  const image = new Image();
  const isThere = new Promise((loaded, failed) => {
    image.onload = loaded;
    image.onerror = failed;
  });
  image.src = URL.createObjectURL(picture);
  try {
    await isThere.catch(failWith(failure));
    // The size is known once the picture has loaded, and is checked before the full decoding and
    // the canvas take their memory: 12,000 by 9,000 makes 108 million pixels and is refused.
    if (image.naturalWidth * image.naturalHeight > MAX_PIXELS) failWith('The picture is too large to copy')();
    await image.decode().catch(failWith(failure));
    const canvas = document.createElement('canvas');
    canvas.width = image.naturalWidth || image.width;
    canvas.height = image.naturalHeight || image.height;
    const pen = canvas.getContext('2d') ?? failWith('Failed to get canvas context')();
    pen.drawImage(image, 0, 0, canvas.width, canvas.height);
    return canvas;
  } finally {
    // Runs after success and failure alike; until it is revoked, the object URL keeps the
    // picture's data in memory.
    URL.revokeObjectURL(image.src);
  }
}

/** The system's clipboard takes pictures as PNG only. */
export async function imageToPngBlob(source: Source): Promise<Blob> {
  const picture = await fetchPicture(source);
  // A PNG goes through as it was fetched, without being drawn, so the limit on pixels does not
  // apply to it.
  if (picture.type === 'image/png') return picture;
  const canvas = await drawPicture(picture, 'Failed to decode image for clipboard copy');
  const png = await new Promise<Blob | null>((done) => canvas.toBlob(done, 'image/png'));
  return png ?? failWith('Failed to encode image as PNG')();
}

async function copyThroughDesktop(source: Source): Promise<void> {
  // The bridge is given a data URL, so even a PNG is drawn anew on this path.
  const canvas = await drawPicture(await fetchPicture(source), 'Failed to load image');
  const answer = await desktop()?.clipboard.writeImage(canvas.toDataURL('image/png'));
  if (!answer?.success) throw new Error(answer?.error || 'Failed to copy image');
}

async function copyThroughPage(source: Source): Promise<void> {
  if (typeof ClipboardItem === 'undefined' || !navigator.clipboard?.write)
    throw new Error('Clipboard image copy is not supported in this browser');
  // The writing has to begin with the press, before the picture is there.
  const png = imageToPngBlob(source);
  // Turns a failed fetch or conversion into a value that can be read later. It also handles the
  // rejection of png, should the clipboard refuse before it ever looks at the picture.
  const failure = png.then(
    () => null,
    (error) => error,
  );
  const write = (picture: Blob | Promise<Blob>) =>
    navigator.clipboard.write([new ClipboardItem({ 'image/png': picture })]);
  try {
    await write(png);
  } catch (error) {
    // The clipboard may report an error of its own when the picture fails, so the picture's error
    // is looked at first and preferred.
    const reason = await failure;
    if (reason) throw reason;
    // Some browsers want the picture itself.
    if (!(error instanceof TypeError)) throw error;
    // The second attempt passes the finished blob instead of a promise, and its failure goes to
    // the caller.
    await write(await png);
  }
}

function describe(error: unknown): string {
  if (!(error instanceof Error) || !error.message) return 'Could not copy image to clipboard';
  // A network failure in fetch is a TypeError. "Failed to fetch image: 404" from above is a plain
  // Error, so it skips this case and is shown as it stands.
  if (error instanceof TypeError && error.message.includes('fetch'))
    return 'Failed to load image — it may have expired or be unavailable';
  if (/not focused/i.test(error.message)) return 'Click inside the page and try again';
  return error.message;
}

/** Puts a picture on the system's clipboard. Never fails; `notify` hears what came of it. */
export async function copyImageToClipboard(
  source: Source,
  notify?: (notice: CopyNotice) => void,
): Promise<{ success: boolean; error?: string }> {
  try {
    await (desktop() ? copyThroughDesktop(source) : copyThroughPage(source));
    notify?.({
      type: 'success',
      title: 'Image copied',
      description: 'Image has been copied to clipboard',
    });
    return { success: true };
  } catch (error) {
    console.error('❌ Failed to copy image:', error);
    const description = describe(error);
    notify?.({ type: 'error', title: 'Failed to copy image', description });
    return { success: false, error: description };
  }
}
