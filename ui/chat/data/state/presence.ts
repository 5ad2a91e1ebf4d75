/** Who is here: what the channel of the company, the server's list and the colleagues' own signs make of it. */
import type { Id } from '../../../../bridge';

export type PresenceStatus = 'online' | 'away' | 'offline';

export interface PresenceEntry {
  userId: number;
  userName: string;
  avatar?: string;
  status: PresenceStatus;
  lastSeen?: string;
}

export type Presences = ReadonlyMap<number, PresenceEntry>;

/** A colleague on the presence channel, "employee_7". */
export interface Member {
  id?: Id;
  info?: { name?: string; avatar?: string; presence_status?: PresenceStatus };
}

const memberId = ({ id }: Member): number => Number(/^employee_(\d+)$/.exec(String(id))?.[1]);

/** Changes what is known of a colleague. The map stays the same where nothing changes. */
export function withPresence(known: Presences, userId: number, fields: Partial<PresenceEntry>): Presences {
  if (!userId) return known;
  const before = known.get(userId);
  const given = Object.entries(fields).filter(([, value]) => value !== undefined);
  const entry: PresenceEntry = {
    ...(before ?? { userId, userName: 'User', status: 'offline' }),
    ...Object.fromEntries(given),
  };
  const isSame = before && given.every(([field, value]) => before[field as keyof PresenceEntry] === value);
  return isSame ? known : new Map(known).set(userId, entry);
}

export const joined = (known: Presences, member: Member, status?: PresenceStatus): Presences =>
  withPresence(known, memberId(member), {
    userName: member.info?.name,
    avatar: member.info?.avatar,
    status: status ?? member.info?.presence_status ?? 'online',
  });

export function left(known: Presences, member: Member, now: string): Presences {
  const id = memberId(member);
  return known.has(id) ? withPresence(known, id, { status: 'offline', lastSeen: now }) : known;
}

/** Somebody has shown a sign of life. */
export function active(known: Presences, userId: number, userName?: string, avatar?: string): Presences {
  const entry = known.get(userId);
  if (entry && entry.status !== 'offline') return known;
  return withPresence(known, userId, {
    userName: entry?.userName ?? userName,
    avatar: entry?.avatar ?? avatar,
    status: 'online',
  });
}

/** A row of the server's list. */
export interface PresenceRow {
  employee_id: number;
  name?: string;
  profile_image?: string | null;
  presence_status?: PresenceStatus;
  last_seen_at?: string | null;
}

/** The server's list may be older than what the channel has told: `canEnd` says whose presence it may end. */
export function listed(
  known: Presences,
  rows: readonly PresenceRow[],
  canEnd: (row: PresenceRow, entry: PresenceEntry) => boolean,
): Presences {
  return rows.reduce((now, row) => {
    const entry = now.get(row.employee_id);
    const status = row.presence_status ?? 'offline';
    if (status === 'offline' && entry && !canEnd(row, entry)) return now;
    return withPresence(now, row.employee_id, {
      userName: row.name,
      avatar: row.profile_image ?? undefined,
      status,
      lastSeen: row.last_seen_at ?? undefined,
    });
  }, known);
}
