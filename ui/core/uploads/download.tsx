import { desktop } from '../desktop';
import { imageCache } from '../images';
import { type SavedFile, saveFile } from '../storage/save-file';
import { isolated } from '../text';
import { DEFAULT_TOAST_OPTIONS, raiseToast, ToastCard, toast } from '../toast';

/**
 * A name under which a file can be kept anywhere. Its sender chose it: it may lead into another folder, be hidden there
 * or look like another kind of file.
 */
export function cleanFileName(name: string | null | undefined, otherwise = 'download'): string {
  const [last = ''] = (name ?? '').split(/[\\/]/).slice(-1);
  return (
    last
      .replace(/[\p{Bidi_Control}[\]"<>:|?*]|(?!\s)\p{Cc}/gu, '')
      .replace(/^[\s.]+|\s+$/g, '')
      .replace(/\s+/g, '_') || otherwise
  );
}

/** Loads an answer until it has so many bytes, and leaves the rest where it is. */
async function beginningOf({ body }: Response, bytes: number): Promise<Blob> {
  const reader = body?.getReader();
  const pieces: Uint8Array<ArrayBuffer>[] = [];
  for (let left = bytes; reader && left > 0; ) {
    const { value, done } = await reader.read();
    if (done) break;
    pieces.push(value);
    left -= value.length;
  }
  await reader?.cancel();
  return new Blob(pieces).slice(0, bytes);
}

/**
 * The content of a stored file, or so many bytes of it, given its key or any of its addresses. Fails when the store does not
 * give it out.
 */
export async function fetchStoredFile(source: string, bytes?: number): Promise<Blob> {
  const address = (await imageCache.getImageUrl(source)) || source;
  // To anything else a browser's own server answers with the page.
  if (!/^(https?|blob|data):/.test(address)) throw new Error('Could not get file URL');
  const response = await fetch(address);
  if (!response.ok) throw new Error(`Failed to download file: ${response.status} ${response.statusText}`);
  return bytes === undefined ? response.blob() : beginningOf(response, bytes);
}

/** Tells that a file was saved, and shows it in its folder where there is one to show. */
function announce({ name, path }: SavedFile): void {
  if (!path) return;
  const showInFolder = () => void desktop()?.shell.showItemInFolder(path);
  raiseToast({
    ...DEFAULT_TOAST_OPTIONS,
    description: (
      <ToastCard
        type="success"
        title="Download complete"
        description={`Downloaded ${isolated(name)}`}
        actionLabel="Show in Folder"
        onAction={showInFolder}
      />
    ),
  });
}

/** Saves a stored file where the employee chooses, and tells what came of it. Never fails. */
export async function downloadWithSaveDialog(source: string, fileName: string | null): Promise<void> {
  const name = cleanFileName(fileName);
  try {
    const saved = await saveFile(await fetchStoredFile(source), name);
    if (saved) announce(saved);
  } catch (error) {
    console.error('Failed to download file:', error);
    toast.error('Download failed', `Could not save ${isolated(name)}. Please try again.`);
  }
}
