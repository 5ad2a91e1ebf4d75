import { ASSISTANT_PREFIX } from '../../core/storage/keys';
import { local } from '../../core/storage/local';

/** The scope follows. */
export const KNOWLEDGE_KEY = `${ASSISTANT_PREFIX}knowledge.v1`;

/** The documents of all companies: signing out takes every one of them from this device, and they are nowhere else. */
export const countKnowledgeDocuments = (): number =>
  Object.keys(localStorage)
    .filter((key) => key.startsWith(`${KNOWLEDGE_KEY}:`))
    .reduce((count, key) => count + (local.getJson<unknown[]>(key)?.length ?? 0), 0);
