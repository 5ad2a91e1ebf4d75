import { loadPart } from '../../core/on-demand';
import type { ToolExecutor } from '../tools/executor';

export const knowledgeTools: Record<string, ToolExecutor> = {
  search_knowledge: async ({ query }, workspace) => {
    const { searchKnowledge } = await loadPart(() => import('./search'));
    workspace.signal.throwIfAborted();
    return searchKnowledge(String(query ?? '').trim(), workspace.scope);
  },
};
