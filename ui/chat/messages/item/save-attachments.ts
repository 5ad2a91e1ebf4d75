/*
 * Fetches the stored files of a message and passes them on to be saved. The exported function
 * sends a single file through saveOne and several through saveAll, which packs whatever could be
 * fetched into one ZIP. Both end in save, which turns the outcome into a notice, or into nothing
 * when no file was saved. The helpers throw on failure, and the exported function alone catches,
 * so that its caller hears of errors through notify and not through a rejected promise.
 */
import { desktop } from '../../../core/desktop';
import { loadPart } from '../../../core/on-demand';
import { saveFile } from '../../../core/storage/save-file';
import { cleanFileName, fetchStoredFile } from '../../../core/uploads';
import type { MessageAttachment } from '../../data/records';
import type { Notice } from './notice';

type StoredFile = Pick<MessageAttachment, 'file_url' | 'file_name'>;

async function fetchFile({ file_url }: StoredFile): Promise<Blob> {
  const file = await fetchStoredFile(file_url);
  // An empty download counts as a failure, so saveAll leaves it out and counts it among the failed
  // ones.
  if (file.size === 0) throw new Error('Downloaded file has zero size');
  return file;
}

/** The names in an archive: of two that are alike the second one gets a number. */
function distinctNames(names: readonly string[]): string[] {
  // Names are compared in lower case, because "A.png" and "a.png" would overwrite each other when
  // unpacked where case does not count.
  const taken = new Set<string>();
  return names.map((name) => {
    const dot = name.lastIndexOf('.');
    // A dot at the very start opens no extension: ".env" is all base, while "a.tar.gz" splits into
    // "a.tar" and ".gz".
    const [base, extension] = dot > 0 ? [name.slice(0, dot), name.slice(dot)] : [name, ''];
    let distinct = name;
    // Counts up until the name is free. "a.png", "a.png", "a (2).png" become "a.png", "a (2).png",
    // "a (2) (2).png", as the third finds its own name taken by the second.
    for (let count = 2; taken.has(distinct.toLowerCase()); count++)
      distinct = `${base} (${count})${extension}`;
    taken.add(distinct.toLowerCase());
    return distinct;
  });
}

async function archive(files: { name: string; content: Blob }[]): Promise<Blob> {
  const { zip } = await loadPart(() => import('fflate'));
  // The entries become keys of one object below, where a repeated name would silently replace the
  // earlier file.
  const names = distinctNames(files.map(({ name }) => name));
  const contents = await Promise.all(files.map(({ content }) => content.arrayBuffer()));
  const entries = names.map((name, index) => [name, new Uint8Array(contents[index] as ArrayBuffer)]);
  return new Promise((done, fail) =>
    // Pictures and videos are as small as they can be.
    zip(Object.fromEntries(entries), { level: 0 }, (error, bytes) =>
      error ? fail(error) : done(new Blob([bytes as Uint8Array<ArrayBuffer>], { type: 'application/zip' })),
    ),
  );
}

/** Saves a file where the employee chooses. Returns nothing when they turned away from it. */
async function save(
  content: Blob,
  name: string,
  describe: (savedName: string) => string,
  kind?: Parameters<typeof saveFile>[2],
): Promise<Notice | undefined> {
  const saved = await saveFile(content, name, kind);
  const bridge = desktop();
  if (!saved) return undefined;
  const done = {
    type: 'success',
    title: 'Download complete',
    description: describe(saved.name),
  } as const;
  const { path } = saved;
  // Without the desktop bridge or a path there is nothing to show in a folder, so the notice goes
  // without its button.
  if (!bridge || !path) return done;
  void bridge.notification.showDownload({ fileName: saved.name, filePath: path });
  return {
    ...done,
    actionLabel: 'Show in Folder',
    onAction: () => void bridge.shell.showItemInFolder(path),
  };
}

async function saveOne(file: StoredFile): Promise<Notice | undefined> {
  const content = await fetchFile(file);
  const notice = await save(content, cleanFileName(file.file_name || 'file'), (name) => `Downloaded ${name}`);
  // A browser shows its downloads itself.
  return desktop() && notice;
}

async function saveAll(files: readonly StoredFile[]): Promise<Notice | undefined> {
  // Waits for every download whatever becomes of the others, so one failure does not cost the
  // rest.
  const results = await Promise.allSettled(files.map(fetchFile));
  const fetched = results.flatMap((result, index) => {
    // Results keep the order of the files, so the index finds the file of each; the second one
    // without a name becomes "file_2".
    const name = cleanFileName(files[index]?.file_name || `file_${index + 1}`);
    if (result.status === 'fulfilled') return { name, content: result.value };
    console.error('[MessageItem] Left out of the archive:', name, result.reason);
    return [];
  });
  const [first] = files;
  if (fetched.length === 0) throw new Error('Could not download any files. Please try again.');
  // Only the last extension goes: "plan.v2.pdf" gives "plan.v2". A name such as ".pdf" leaves
  // nothing and falls back to "attachments".
  const base = cleanFileName(first?.file_name.replace(/\.[^.]*$/, '') || 'attachments').slice(0, 50);
  // With three files and one failure the archive is still named "..._3files.zip", and the notice
  // says "Downloaded 2 files as ZIP (1 failed)".
  const failures = files.length - fetched.length;
  const count = `${fetched.length} file${fetched.length === 1 ? '' : 's'}`;
  return save(
    await archive(fetched),
    `${base}_${files.length}files.zip`,
    () => `Downloaded ${count} as ZIP${failures > 0 ? ` (${failures} failed)` : ''}`,
    { name: 'ZIP Files', extensions: ['zip'] },
  );
}

/** Saves the files of a message, several as one archive, and tells what came of it. */
export async function saveAttachments(
  files: readonly StoredFile[],
  notify: (notice: Notice) => void,
): Promise<void> {
  const [first, ...others] = files;
  try {
    if (!first) return notify({ type: 'info', title: 'No attachments', description: 'No files to download' });
    if (others.length > 0)
      notify({
        type: 'info',
        title: 'Creating ZIP...',
        description: `Preparing ${files.length} files for download`,
      });
    const notice = await (others.length > 0 ? saveAll(files) : saveOne(first));
    // No notice means that nothing was saved, or that a browser shows the single download itself.
    if (notice) notify(notice);
  } catch (error) {
    console.error('[MessageItem] Failed to save:', error);
    const reason = error instanceof Error ? error.message : '';
    notify({
      type: 'error',
      title: 'Download failed',
      description: reason || 'Could not download files. Please try again.',
    });
  }
}
