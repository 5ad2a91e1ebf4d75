/*
 * Joins the groups of tools into the one list that the model is given. The titles decide which
 * tools are in it and in what order; the groups supply description and schema. Other code gets the
 * action set and the titles from here too.
 */
import type { ToolDefinition } from '../../core/model';
import { CHAT_TOOLS } from './chat-tools';
import { DAY_TOOLS } from './day-tools';
import { PROJECT_TOOLS } from './project-tools';
import type { ToolEntry } from './schema';
import { TASK_TOOLS } from './task-tools';
import { TOOL_TITLES, type ToolName } from './titles';

/**
 * The Record type makes a titled tool without an entry a compile error. The reverse compiles,
 * because spreads are not checked for extra keys: an entry without a title stays out of the list
 * below. If two groups share a name, the later spread wins.
 */
const ENTRIES: Record<ToolName, ToolEntry> = { ...TASK_TOOLS, ...PROJECT_TOOLS, ...DAY_TOOLS, ...CHAT_TOOLS };

/** All that the model may call. */
export const ASSISTANT_TOOLS: readonly ToolDefinition[] = (Object.keys(TOOL_TITLES) as ToolName[]).map(
  (name) => ({ name, ...ENTRIES[name] }),
);

export { ACTION_TOOLS, type ActionTool } from './action-tools';
export { TOOL_TITLES, type ToolName } from './titles';
