import type { ToolInput } from '../../../core/types';
import type { Lookups } from '../lookups';

export interface CheckContext {
  look: Lookups;
  signal?: AbortSignal;
  /** What the employee wrote. */
  message: string;
  /** The employee's own id, where it is known. */
  me?: number;
}

/** Why the action would be pointless or impossible, if it would. A check that fails stands in nobody's way. */
export type Check = (args: ToolInput, context: CheckContext) => Promise<string | undefined>;

const REPEATED_MS = 600_000;

export const isRecent = (at: number): boolean => Date.now() - at < REPEATED_MS;
