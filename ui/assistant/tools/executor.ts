import type { WorkspaceScope } from '../core/scope';
import type { ToolInput, ToolResult } from '../core/types';
import type { ToolName } from './catalogue';

/** Does what one tool is for. It fails with one sentence for the model, and does nothing once `workspace.signal` has ended. */
export type ToolExecutor = (input: ToolInput, workspace: WorkspaceScope) => Promise<ToolResult>;

export type ToolExecutors = Partial<Record<ToolName, ToolExecutor>>;
