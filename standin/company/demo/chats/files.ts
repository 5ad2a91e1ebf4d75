/** The files that stand in chats. They are made once; every reset lays them out anew. */
import { readdirSync, readFileSync } from 'node:fs';
import { extname } from 'node:path';
import { fileURLToPath } from 'node:url';
import { strToU8, zipSync } from 'fflate';
import { pdfOf } from '../../api/invoice-pdf';
import { type StoredObject, storedObject } from '../../server/object-store';
import type { Attachment } from '../messages';
import { bowl, soups } from './soups';
import { spokenNote, spokenNotes } from './spoken-note';
import { documents, tables, texts } from './texts';

/**
 * One row serves both sides: the mime type goes to the stored object, the kind to the attachment
 * in the message. Keys are lower case and carry their dot, as extname returns it.
 */
const TYPES: Record<string, [mime: string, kind: Attachment['type']]> = {
  '.svg': ['image/svg+xml', 'image'],
  '.jpg': ['image/jpeg', 'image'],
  '.png': ['image/png', 'image'],
  '.webm': ['video/webm', 'video'],
  '.mp4': ['video/mp4', 'video'],
  '.mov': ['video/quicktime', 'video'],
  '.wav': ['audio/wav', 'voice'],
  '.pdf': ['application/pdf', 'pdf'],
  '.csv': ['text/csv', 'file'],
  '.txt': ['text/plain; charset=utf-8', 'file'],
  '.md': ['text/markdown; charset=utf-8', 'file'],
  '.zip': ['application/zip', 'file'],
  '.docx': ['application/vnd.openxmlformats-officedocument.wordprocessingml.document', 'file'],
};
/**
 * Just the last extension counts, so gauge-4.2.0.zip is looked up as '.zip' despite its other
 * dots. The lookup minds upper and lower case: '.JPG' would end up as a plain file of unknown
 * bytes.
 */
const typeOf = (name: string) => TYPES[extname(name)] ?? ['application/octet-stream', 'file'];

/** A picture that takes long shows what a slow connection does to the chat. */
const SLOW_MS = 1500;

/**
 * A Word file is a zip of XML parts, and these three are enough for one: the content types, the
 * relation that points to the main part, and the text. Each line becomes a paragraph of its own.
 * Lines go into the XML as they stand, so they have to be valid XML text already.
 */
function wordDocument(lines: string[]): Uint8Array {
  const paragraphs = lines.map((line) => `<w:p><w:r><w:t>${line}</w:t></w:r></w:p>`).join('');
  // Readers compare these names letter by letter and do not fetch them, so the http form has to
  // stay.
  const schema = 'http://schemas.openxmlformats.org';
  // The declaration has to be the very first thing in a part, and strToU8 writes the UTF-8 that it
  // announces.
  const part = (xml: string) => strToU8(`<?xml version="1.0" encoding="UTF-8" standalone="yes"?>${xml}`);
  // The path word/document.xml stands in three places: as the entry, as the target of the relation
  // and, with a leading slash, in the content types. They have to agree, or Word finds no text.
  return zipSync({
    '[Content_Types].xml': part(
      `<Types xmlns="${schema}/package/2006/content-types"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/><Override PartName="/word/document.xml" ContentType="application/vnd.openxmlformats-officedocument.wordprocessingml.document.main+xml"/></Types>`,
    ),
    '_rels/.rels': part(
      `<Relationships xmlns="${schema}/package/2006/relationships"><Relationship Id="r1" Type="${schema}/officeDocument/2006/relationships/officeDocument" Target="word/document.xml"/></Relationships>`,
    ),
    'word/document.xml': part(
      `<w:document xmlns:w="${schema}/wordprocessingml/2006/main"><w:body>${paragraphs}</w:body></w:document>`,
    ),
  });
}

/**
 * Resolved from this module, so the directory the process was started in does not matter.
 */
const folder = fileURLToPath(new URL('../files', import.meta.url));
/**
 * The PDFs start here side by side and are still promises; they are awaited together further down.
 */
const pages = Object.entries(documents).map(
  async ([name, lines]) => [name, new Uint8Array(await pdfOf(lines).arrayBuffer())] as const,
);

/**
 * Keyed by file name, and on a duplicate the later source wins, so a generated file replaces one
 * from the folder. The folder may hold plain files but no subfolders, since reading one as a file
 * throws. The await at top level makes importers wait until the PDFs are done. Level 0 stores the
 * builds unpacked: 400 lines of 11 characters stay 4400 bytes plus headers, where packing would
 * leave next to nothing.
 */
const contents: Record<string, Uint8Array> = {
  ...Object.fromEntries(readdirSync(folder).map((name) => [name, readFileSync(`${folder}/${name}`)])),
  ...Object.fromEntries(await Promise.all(pages)),
  ...Object.fromEntries(Object.entries({ ...texts, ...tables }).map(([name, text]) => [name, strToU8(text)])),
  ...Object.fromEntries(
    Object.entries(spokenNotes).map(([name, { seconds }]) => [name, spokenNote(seconds)]),
  ),
  ...Object.fromEntries(soups.map(({ file, colour }) => [file, strToU8(bowl(colour))])),
  'chart-colours-second-round.docx': wordDocument(['Green for our river.', 'Blue for the river beside it.']),
  'gauge-4.2.0.zip': zipSync({ 'gauge-4.2.0.hex': strToU8(':1042000000'.repeat(400)) }, { level: 0 }),
  'gauge-4.2.1.zip': zipSync({ 'gauge-4.2.1.hex': strToU8(':1042010000'.repeat(400)) }, { level: 0 }),
};

/**
 * Hands out a copy, so a caller may change it without touching the stored bytes. An unknown name
 * gives an empty array.
 */
export const drawnFile = (name: string) => new Uint8Array(contents[name] ?? []);

const isSoup = (name: string) => soups.some(({ file }) => file === name);
/**
 * Shared by the store and the messages, so that file_url finds its object. The bucket is left out
 * here, and chatFiles puts it in front.
 */
const keyOf = (name: string) => `VAVIRORORO/demo/${name}`;

/**
 * Built once at load. The date of zero holds the place until chatFiles copies each object with the
 * current time. Pictures of soup get the delay; for other files the spread adds nothing.
 */
const stored = Object.entries(contents).map(([name, bytes]): [string, StoredObject] => [
  keyOf(name),
  { ...storedObject(bytes, typeOf(name)[0], new Date(0)), ...(isSoup(name) && { delayMs: SLOW_MS }) },
]);

/** As objects of this bucket. */
export const chatFiles = (bucket: string, now: Date): [string, StoredObject][] =>
  stored.map(([key, object]) => [`${bucket}/${key}`, { ...object, modified: now }]);

/** Some files are named in a message and gone from the store. */
export const attachmentOf = (name: string): Attachment => ({
  file_url: keyOf(name),
  file_name: name,
  type: typeOf(name)[1],
  ...(spokenNotes[name] && { duration: spokenNotes[name].seconds }),
  ...(contents[name] && { file_size: contents[name].length }),
});
