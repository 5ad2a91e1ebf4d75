/** With this begins what the assistant writes in the name of the one who tagged it. */
export const ASSISTANT_HEAD = '**Rivive**';

/** The name that the workspace's task agent has in chat. */
export const AGENT_DISPLAY_NAME = 'GPT';

/** The task agent's messages may carry the product's name for it. */
export const normalizeAgentName = (name: string): string =>
  /^\s*rivive\s+tasks(\s+ai)?\s*$/i.test(name) ? AGENT_DISPLAY_NAME : name;
