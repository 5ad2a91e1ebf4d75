/*
 * Makes a file of a document and passes it to `saveFile` under a name taken from its title.
 * Markdown is put together here at once, while Word and PDF files are written in a worker, away
 * from the page's own thread.
 */
import { loadPart } from '../../core/on-demand';
import { saveFile } from '../../core/storage/save-file';
import type { AssistantDocument } from '../core/types';
import { cut, oneLine } from '../core/words';

type DocumentText = Omit<AssistantDocument, 'format'>;

const KINDS = { docx: 'Word document', pdf: 'PDF document', md: 'Markdown' };

export function buildMarkdownFile({ title, markdown }: DocumentText): Blob {
  const text = markdown.trim();
  // A `#` of whatever level counts as a beginning of its own; other text gets the title in front.
  const titled = text.startsWith('#') ? text : `# ${title}\n\n${text}`;
  return new Blob([`${titled}\n`], { type: 'text/markdown;charset=utf-8' });
}

function writeFile(document: AssistantDocument): Promise<Blob> {
  // Each file has its own worker, which ends after its first answer or an error.
  const writer = new Worker(new URL('./writer.ts', import.meta.url), { type: 'module' });
  const written = new Promise<Blob>((done, fail) => {
    writer.onmessage = ({ data }) => done(data);
    // The event may carry no message, as when the script can't be loaded.
    writer.onerror = ({ message }) => fail(new Error(message || 'Couldn’t load the writer'));
  });
  writer.postMessage(document);
  return written.finally(() => writer.terminate());
}

/**
 * Counts the name alone; the ending is added after the cut.
 */
const LONGEST_NAME = 80;

/** The letters and figures of a title, in whichever script. */
export const safeDocumentFileName = (title: string, otherwise = 'document'): string =>
  cut(oneLine(title.replace(/[^\p{L}\p{M}\p{N}\s_-]/gu, '')), LONGEST_NAME).trim() || otherwise;

/** Saves a document where the employee chooses. */
export async function downloadDocument(
  document: DocumentText,
  format: AssistantDocument['format'],
): Promise<void> {
  const file =
    format === 'md' ? buildMarkdownFile(document) : await loadPart(() => writeFile({ ...document, format }));
  await saveFile(file, `${safeDocumentFileName(document.title)}.${format}`, {
    name: KINDS[format],
    extensions: [format],
  });
}
