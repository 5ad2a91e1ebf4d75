import { getCurrentUserIdentity } from '../../../core/scope';
import type { ToolInput } from '../../../core/types';
import type { ActionTool } from '../../catalogue';
import { liveLookups } from '../lookups';
import { isUnnamed, nameByIds } from '../names';
import type { Check } from './check';
import { dayChecks } from './day';
import { projectChecks } from './projects';
import { taskChecks } from './tasks';

const CHECKS: Partial<Record<ActionTool, Check[]>> = { ...taskChecks, ...projectChecks, ...dayChecks };

/** Nobody can decide on what the card cannot name. */
const UNNAMED =
  "Whom or what this is about doesn't exist, or couldn't be looked up. Tell the user, and offer to try again.";

/**
 * Names in the arguments what their ids say, and answers why the action would be pointless or impossible, if it would. What
 * else cannot be looked up does not hold it back: the employee still decides.
 */
export async function preflightAction(
  tool: string,
  args: ToolInput,
  signal?: AbortSignal,
  message = '',
): Promise<string | undefined> {
  const look = liveLookups(signal);
  const context = { look, signal, message, me: getCurrentUserIdentity().employeeId };
  await nameByIds(tool, args, look);
  for (const check of CHECKS[tool as ActionTool] ?? []) {
    const reason = await check(args, context).catch(() => undefined);
    if (reason) return reason;
  }
  if (isUnnamed(tool, args)) return UNNAMED;
}
