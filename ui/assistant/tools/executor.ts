import type { WorkspaceScope } from '../core/scope';
import type { ToolInput, ToolResult } from '../core/types';
import type { ToolName } from './catalogue';

/**
 * Does what one tool is for. It fails with one sentence for the model. Whatever it reads and writes belongs to the stay: its
 * requests carry `stay.signal`.
 */
export type ToolExecutor = (input: ToolInput, workspace: WorkspaceScope) => Promise<ToolResult>;

export type ToolExecutors = Partial<Record<ToolName, ToolExecutor>>;
