import { loadPart } from '../../core/on-demand';
import { textOfFile } from '../core/file-text';
import { currentScope } from '../core/scope';
import { addKnowledgeDocument, type KnowledgeDocument } from './documents';

export const KNOWLEDGE_FILE_TYPES = [
  '.txt',
  '.md',
  '.markdown',
  '.csv',
  '.json',
  '.html',
  '.htm',
  '.docx',
  '.pdf',
];

/** Decodes entities once: "&amp;lt;" is the text "&lt;". */
const decodeEntities = (text: string): string =>
  new DOMParser().parseFromString(text.replace(/</g, '&lt;'), 'text/html').body.textContent ?? '';

export const htmlToKnowledgeText = (html: string): string =>
  decodeEntities(
    html
      .replace(/<(script|style)\b[^>]*>.*?<\/\1\s*>/gis, ' ')
      .replace(/<br\s*\/?>|<\/(p|div|li|h[1-6]|tr)\s*>/gi, '\n')
      .replace(/<[^>]*>/g, ' '),
  ).replace(/\xA0/g, ' ');

/** Reading more than this would hold up the window, and none of it would fit. */
const MOST_BYTES = 20 * 1024 * 1024;
const WORD_TEXT = 'word/document.xml';

export async function readDocxText(file: ArrayBuffer): Promise<string> {
  const { strFromU8, unzipSync } = await loadPart(() => import('fflate'));
  let part: Uint8Array | undefined;
  try {
    part = unzipSync(new Uint8Array(file), {
      filter: ({ name, originalSize }) => name === WORD_TEXT && originalSize <= MOST_BYTES,
    })[WORD_TEXT];
  } catch {
    // It is broken, or protected by a password.
  }
  if (!part) throw new Error("That Word file couldn't be read.");
  return decodeEntities(
    strFromU8(part)
      // What was deleted while changes were tracked, and the orders behind page numbers and links, nobody sees.
      .replace(/<w:(delText|instrText)\b[^>]*>[^<]*<\/w:\1>/g, '')
      .replace(/<w:noBreakHyphen\/>/g, '-')
      // A row of a table is a line.
      .replace(/<w:tab\/>|(<\/w:p>\s*)?<\/w:tc>/g, '\t')
      .replace(/<w:br\b[^>]*>|<\/w:p>|<\/w:tr>/g, '\n')
      .replace(/<[^>]*>/g, ''),
  );
}

/** The text of a file. Fails with a sentence for the employee. */
export async function readKnowledgeFile(
  file: File,
  readPdf?: (file: File) => Promise<string>,
): Promise<string> {
  const ending = /\.[^.]*$/.exec(file.name)?.[0].toLowerCase() ?? '';
  if (!KNOWLEDGE_FILE_TYPES.includes(ending))
    throw new Error(`${file.name}: add a ${KNOWLEDGE_FILE_TYPES.join(', ')} file.`);
  if (ending === '.docx') return readDocxText(await file.arrayBuffer());
  if (ending === '.pdf') {
    if (!readPdf) throw new Error("PDFs can't be read here.");
    return readPdf(file);
  }
  if (file.size > MOST_BYTES) throw new Error(`${file.name} is larger than 20 MB.`);
  const text = await textOfFile(file);
  return ending.startsWith('.htm') ? htmlToKnowledgeText(text) : text;
}

/** Reads a file and keeps it for the company in which that began, or not at all. */
export async function addKnowledgeFile(
  file: File,
  readPdf?: (file: File) => Promise<string>,
): Promise<KnowledgeDocument> {
  const workspace = currentScope();
  const text = await readKnowledgeFile(file, readPdf);
  workspace.signal.throwIfAborted();
  return addKnowledgeDocument(file.name.replace(/\.[^.]*$/, ''), text, file.name, workspace.scope);
}
