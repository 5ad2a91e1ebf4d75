import { sleep } from '../../core/request';
import { assistantScope } from '../core/scope';
import type { ToolResult } from '../core/types';
import { cut } from '../core/words';
import { type KnowledgeDocument, listKnowledgeDocuments } from './documents';
import { chunkKnowledgeDocument, type KnowledgePassage, tokenizeForSearch } from './passages';

export interface KnowledgeIndex {
  /** Tells the documents that it was built from. */
  sig: string;
  passages: KnowledgePassage[];
  /** In how many passages a term stands. */
  df: Map<string, number>;
  /** Terms of a passage, on average. */
  avgLen: number;
}

let latest: KnowledgeIndex | undefined;

/** Takes the documents one after the other: all at once would hold up the window. */
export async function buildKnowledgeIndex(documents: readonly KnowledgeDocument[]): Promise<KnowledgeIndex> {
  const sig = documents.map(({ id, text }) => `${id}:${text.length}`).join('|');
  if (latest?.sig === sig) return latest;
  const passages: KnowledgePassage[] = [];
  for (const document of documents) {
    passages.push(...chunkKnowledgeDocument(document));
    await sleep(0);
  }
  const df = new Map<string, number>();
  for (const { terms } of passages) for (const term of terms.keys()) df.set(term, (df.get(term) ?? 0) + 1);
  const total = passages.reduce((sum, { length }) => sum + length, 0);
  latest = { sig, passages, df, avgLen: total / Math.max(1, passages.length) };
  return latest;
}

/** How soon a repeated term counts less, and how much a long passage does (BM25). */
const K1 = 1.2;
const B = 0.75;

const SHORTEST_PHRASE = 7;
const PHRASE_BONUS = 1.5;

export interface RankedPassage {
  title: string;
  text: string;
  score: number;
}

/** The passages that answer a question best. */
export async function rankKnowledgePassages(
  query: string,
  documents: readonly KnowledgeDocument[],
  k = 5,
): Promise<RankedPassage[]> {
  const wanted = [...new Set(tokenizeForSearch(query))];
  if (!documents.length || !wanted.length) return [];
  const { passages, df, avgLen } = await buildKnowledgeIndex(documents);
  const phrase = query.trim().toLowerCase();

  const scoreOf = ({ terms, length, text }: KnowledgePassage): number => {
    let score = 0;
    for (const term of wanted) {
      const count = terms.get(term) ?? 0;
      const holding = df.get(term) ?? 0;
      const rarity = Math.log(1 + (passages.length - holding + 0.5) / (holding + 0.5));
      if (count) score += (rarity * count * (K1 + 1)) / (count + K1 * (1 - B + (B * length) / avgLen));
    }
    const isQuoted = score > 0 && phrase.length >= SHORTEST_PHRASE && text.toLowerCase().includes(phrase);
    return isQuoted ? score * PHRASE_BONUS : score;
  };
  return passages
    .map((passage) => ({ title: passage.title, text: passage.text, score: scoreOf(passage) }))
    .filter(({ score }) => score > 0)
    .sort((a, b) => b.score - a.score)
    .slice(0, k);
}

const LONGEST_SHOWN = 1200;

/** Answers a question from the documents of the company. Never fails. */
export async function searchKnowledge(query: string, scope = assistantScope()): Promise<ToolResult> {
  const documents = listKnowledgeDocuments(scope);
  if (!documents.length)
    return {
      text: "No company documents have been added yet (Settings → AI Assistant → Company knowledge). Say you don't have that information, and don't guess company policy.",
      summary: 'No documents',
    };
  const found = await rankKnowledgePassages(query, documents);
  if (!found.length) {
    const titles = documents.map(({ title }) => `"${title}"`).join(', ');
    return {
      text: `Nothing in the company documents (${titles}) matches "${query}". Say the documents don't cover it; don't guess.`,
      summary: 'No match',
    };
  }
  const passages = found.map(
    ({ title, text }, n) => `[${n + 1}] From "${title}":\n${cut(text, LONGEST_SHOWN)}`,
  );
  const titles = [...new Set(found.map(({ title }) => title))].slice(0, 2).join(', ');
  return {
    text: [
      'Passages from the company documents, best match first. Answer only from these and name the document you used ("According to the Leave Policy…"). If they don\'t answer the question, say so.',
      ...passages,
    ].join('\n\n'),
    summary: `${found.length} passages · ${titles}`,
  };
}
