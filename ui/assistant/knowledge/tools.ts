import { loadPart } from '../../core/on-demand';
import type { ToolExecutors } from '../tools/executor';

export const knowledgeTools = {
  search_knowledge: async ({ query }, workspace) => {
    const { searchKnowledge } = await loadPart(() => import('./search'));
    workspace.signal.throwIfAborted();
    return searchKnowledge(String(query ?? '').trim(), workspace.scope);
  },
} satisfies ToolExecutors;
