import { forgetOnWorkspaceChange } from '../data/workspace';

/** Names of chat groups by id, so that an incoming call can name its group at once. */
const groupNameCache = new Map<number, string>();

interface GroupRow {
  id?: number | string;
  group_id?: number | string;
  chat_group_id?: number | string;
  name?: string;
  group_name?: string;
}

export function rememberGroupNames(groups: unknown): void {
  if (!Array.isArray(groups)) return;
  for (const row of groups as (GroupRow | null | undefined)[]) {
    const id = Number(row?.id ?? row?.group_id ?? row?.chat_group_id);
    const name = row?.name || row?.group_name;
    if (name && Number.isFinite(id) && id > 0) groupNameCache.set(id, name);
  }
}

export const getCachedGroupName = (id: number | string | null | undefined): string | undefined =>
  groupNameCache.get(Number(id));

forgetOnWorkspaceChange(() => groupNameCache.clear());
