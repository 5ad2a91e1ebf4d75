import { loadPart } from '../../core/on-demand';
import type { ToolExecutor } from '../tools/executor';

export const knowledgeTools: Record<string, ToolExecutor> = {
  search_knowledge: async ({ query }, stay) => {
    const { searchKnowledge } = await loadPart(() => import('./search'));
    stay.signal.throwIfAborted();
    return searchKnowledge(String(query ?? '').trim(), stay.scope);
  },
};
