import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { forgetOnWorkspaceChange } from '../data/workspace';
import { fire, listen } from '../events';
import { imageCache } from './image-cache';

export interface ProfileEntry {
  name: string;
  /** Key or address of the picture; the empty text when there is none. */
  avatar: string;
  tagline?: string;
}

/** A person as the lists of contacts and of group members give one. */
interface PersonRow {
  id?: number;
  employee_id?: number;
  name?: string;
  user_name?: string;
  employee_name?: string;
  profile_image?: string;
  profile_img_url?: string;
  avatar?: string;
  profile_tagline?: string;
  tagline?: string;
  role?: string;
  designation?: string;
}

interface GroupRow {
  members?: unknown;
}

const entryOf = (row: PersonRow, name: string | undefined): ProfileEntry => ({
  name: name || 'Unknown',
  avatar: row.profile_image || row.profile_img_url || row.avatar || '',
  tagline: row.profile_tagline || row.tagline || row.role || row.designation || '',
});

interface Profiles {
  entries: ReadonlyMap<number, ProfileEntry>;
  /** Whose entry is newer than any list of contacts. */
  pinned: ReadonlySet<number>;
  /** Rises with every change. */
  version: number;
}

const profiles = createStore<Profiles>(() => ({ entries: new Map(), pinned: new Set(), version: 0 }));

const change = (entries: Profiles['entries'], pinned = profiles.getState().pinned): void =>
  profiles.setState(({ version }) => ({ entries, pinned, version: version + 1 }));

/** Name, picture and tagline of the colleagues, by employee id. */
export const profileLookupCache = {
  get: (id: number): ProfileEntry | undefined => profiles.getState().entries.get(id),
  entries: (): [number, ProfileEntry][] => [...profiles.getState().entries],

  set(id: number, entry: ProfileEntry): void {
    const { entries, pinned } = profiles.getState();
    change(new Map(entries).set(id, entry), new Set(pinned).add(id));
  },

  setIfAbsent(id: number, entry: ProfileEntry): void {
    const { entries } = profiles.getState();
    if (!entries.has(id)) change(new Map(entries).set(id, entry));
  },

  updateFromContacts(contacts: readonly PersonRow[], groups: readonly GroupRow[]): void {
    const { entries, pinned } = profiles.getState();
    const next = new Map(entries);
    const take = (id: number | undefined, entry: ProfileEntry) => {
      if (id && !pinned.has(id)) next.set(id, entry);
    };
    for (const contact of contacts) take(contact.id, entryOf(contact, contact.name));
    for (const { members } of groups) {
      if (!Array.isArray(members)) continue;
      for (const member of members as PersonRow[])
        take(
          member.id || member.employee_id,
          entryOf(member, member.name || member.user_name || member.employee_name),
        );
    }
    change(next);
  },

  clear: (): void => change(new Map(), new Set()),
};

forgetOnWorkspaceChange(profileLookupCache.clear);

export function initializeProfileCache(contacts: readonly PersonRow[], groups: readonly GroupRow[]): void {
  profileLookupCache.updateFromContacts(contacts, groups);
}

/** Takes what is newest of one person. A view that shows the former picture looks for an address again. */
export function updateProfileInCache(id: number, name: string, avatar: string, tagline?: string): void {
  const former = profileLookupCache.get(id)?.avatar;
  profileLookupCache.set(id, { name, avatar, tagline });
  if (!former?.trim() || !avatar.trim() || former === avatar) return;
  console.log(`[PROFILE CACHE] The picture of employee ${id} changed`);
  for (const url of [former, avatar]) {
    imageCache.clearUrl(url);
    fire('imageCache:url-invalidated', { url });
  }
}

listen('profile-updated', ({ userId, name, avatar }) => {
  if (!userId) return;
  console.log('[PROFILE CACHE] Profile updated from event:', userId);
  updateProfileInCache(userId, name, avatar ?? profileLookupCache.get(userId)?.avatar ?? '');
});

listen('pusher:employee_profile_updated', ({ employee_id, employee }) => {
  if (!employee_id || !employee) return;
  const id = Number(employee_id);
  const known = profileLookupCache.get(id);
  // A field that was left out stays as it was; one without a value was taken away.
  const changed = (field: 'profile_image' | 'profile_tagline', former = '') =>
    field in employee ? (employee[field] ?? '') : former;
  const avatar = changed('profile_image', known?.avatar);
  const tagline = changed('profile_tagline', known?.tagline);
  updateProfileInCache(id, employee.name || known?.name || 'Unknown', avatar, tagline);
  if (avatar && avatar !== known?.avatar) void imageCache.getImageUrl(avatar, true);
});

/** The number of changes so far; draws its user again at each. */
export const useProfileCacheVersion = (): number => useStore(profiles, ({ version }) => version);

/** What is known of an employee, else what the caller knows; draws its user again when that changes. */
export function useProfileLookup(
  id: number | null | undefined,
  fallbackName?: string,
  fallbackAvatar?: string,
): ProfileEntry | null {
  const entry = useStore(profiles, ({ entries }) => entries.get(id ?? 0));
  if (entry) return entry;
  if (!id || !(fallbackName || fallbackAvatar)) return null;
  return { name: fallbackName || 'Unknown', avatar: fallbackAvatar || '' };
}
