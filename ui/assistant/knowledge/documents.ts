import { assistantScope } from '../core/scope';
import { newId, readScopedJson, writeScopedJson } from '../core/storage';
import { cut } from '../core/words';
import { KNOWLEDGE_KEY } from './on-device';

/** A document of the company that the employee gave the assistant. It is kept on this device only. */
export interface KnowledgeDocument {
  id: string;
  title: string;
  text: string;
  addedAt: string;
  /** Pasted text has none. */
  fileName?: string;
}

/** In characters of the cleaned text. */
export const MAX_KNOWLEDGE_DOCUMENT_CHARS = 300_000;
export const MAX_KNOWLEDGE_TOTAL_CHARS = 1_200_000;
export const LONGEST_TITLE = 120;
/** Cleaning a longer text would hold up the window, and leave too much of it anyway. */
const LONGEST_CLEANED = 10 * MAX_KNOWLEDGE_DOCUMENT_CHARS;

export function listKnowledgeDocuments(scope = assistantScope()): KnowledgeDocument[] {
  const stored = readScopedJson<unknown>(KNOWLEDGE_KEY, [], scope);
  return Array.isArray(stored) ? stored : [];
}

export const knowledgeCharacterTotal = (documents = listKnowledgeDocuments()): number =>
  documents.reduce((total, { text }) => total + text.length, 0);

export const cleanKnowledgeText = (text: string): string =>
  text
    .replace(/\r\n?/g, '\n')
    .replace(/(?![\t\n])[^\u{20}-\u{10FFFF}]/gu, '')
    .replace(/[ \t]+$/gm, '')
    .replace(/\n{3,}/g, '\n\n')
    .trim();

const inThousands = (characters: number): number => Math.round(characters / 1000);

/** Fails with a sentence for the employee. Anyone who read a file first names the scope in which that began. */
export function addKnowledgeDocument(
  title: string,
  text: string,
  fileName?: string,
  scope = assistantScope(),
): KnowledgeDocument {
  const cleaned = text.length > LONGEST_CLEANED ? text : cleanKnowledgeText(text);
  if (!cleaned) throw new Error('That document has no readable text.');
  if (cleaned.length > MAX_KNOWLEDGE_DOCUMENT_CHARS)
    throw new Error(
      `That document is too long (${inThousands(cleaned.length)}k characters; the limit is ${inThousands(MAX_KNOWLEDGE_DOCUMENT_CHARS)}k). Split it into smaller parts.`,
    );
  const documents = listKnowledgeDocuments(scope);
  if (knowledgeCharacterTotal(documents) + cleaned.length > MAX_KNOWLEDGE_TOTAL_CHARS)
    throw new Error('Company knowledge is full on this device. Remove a document first.');

  const name = cut(title.trim(), LONGEST_TITLE) || fileName || 'Untitled';
  // The employee has to tell a new edition from the old one, and the assistant to name the right one.
  let distinct = name;
  for (let n = 2; documents.some((other) => other.title === distinct); n++) distinct = `${name} (${n})`;
  const document: KnowledgeDocument = {
    id: `k${newId(36)}`,
    title: distinct,
    text: cleaned,
    addedAt: new Date().toISOString(),
    fileName,
  };
  if (!writeScopedJson(KNOWLEDGE_KEY, [...documents, document], scope))
    throw new Error(
      "There isn't enough storage on this device for that document. Remove an older one and try again.",
    );
  return document;
}

export function removeKnowledgeDocument(id: string): void {
  writeScopedJson(
    KNOWLEDGE_KEY,
    listKnowledgeDocuments().filter((document) => document.id !== id),
  );
}
