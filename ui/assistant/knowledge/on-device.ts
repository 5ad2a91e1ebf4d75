import { ASSISTANT_PREFIX } from '../../core/storage/keys';
import { local } from '../../core/storage/local';
import { isOwnScope } from '../core/scope';

/** The scope follows. */
export const KNOWLEDGE_KEY = `${ASSISTANT_PREFIX}knowledge.v1`;

/** What the employee has given at all their companies: signing out takes it from this device, and it is nowhere else. */
export const countKnowledgeDocuments = (): number =>
  Object.keys(localStorage)
    .filter((key) => key.startsWith(`${KNOWLEDGE_KEY}:`) && isOwnScope(key.slice(KNOWLEDGE_KEY.length + 1)))
    .reduce((count, key) => count + (local.getJson<unknown[]>(key)?.length ?? 0), 0);
