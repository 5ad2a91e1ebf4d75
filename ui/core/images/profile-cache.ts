import { useSyncExternalStore } from 'react';
import { fire, listen } from '../events';
import { forgetOnWorkspaceChange } from '../workspace';
import { imageCache } from './image-cache';

export interface ProfileEntry {
  name: string;
  /** Key or address of the picture; the empty text when there is none. */
  avatar: string;
  tagline?: string;
}

type Text = string | null;

/** A person as the lists of contacts and of group members give one. */
interface PersonRow {
  id?: number;
  employee_id?: number;
  name?: Text;
  user_name?: Text;
  employee_name?: Text;
  profile_image?: Text;
  profile_img_url?: Text;
  avatar?: Text;
  profile_tagline?: Text;
  tagline?: Text;
  role?: Text;
  designation?: Text;
}

interface GroupRow {
  members?: unknown;
}

const entryOf = (row: PersonRow, name: Text | undefined): ProfileEntry => ({
  name: name || 'Unknown',
  avatar: row.profile_image || row.profile_img_url || row.avatar || '',
  tagline: row.profile_tagline || row.tagline || row.role || row.designation || '',
});

/** Name, picture and tagline of the colleagues, by employee id. */
export class ProfileLookupCache {
  readonly #profiles = new Map<number, ProfileEntry>();
  /** Whose entry is newer than any list of contacts. */
  readonly #pinned = new Set<number>();
  readonly #listeners = new Set<() => void>();
  #version = 0;

  /** Rises with every change. */
  get version(): number {
    return this.#version;
  }

  get(id: number): ProfileEntry | undefined {
    return this.#profiles.get(id);
  }

  entries(): [number, ProfileEntry][] {
    return [...this.#profiles];
  }

  set(id: number, entry: ProfileEntry): void {
    this.#profiles.set(id, entry);
    this.#pinned.add(id);
    this.#notify();
  }

  setIfAbsent(id: number, entry: ProfileEntry): void {
    if (this.#profiles.has(id)) return;
    this.#profiles.set(id, entry);
    this.#notify();
  }

  updateFromContacts(contacts: readonly PersonRow[], groups: readonly GroupRow[]): void {
    const take = (id: number | undefined, entry: ProfileEntry) => {
      if (id && !this.#pinned.has(id)) this.#profiles.set(id, entry);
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
    this.#notify();
  }

  clear(): void {
    this.#profiles.clear();
    this.#pinned.clear();
    this.#notify();
  }

  readonly subscribe = (listener: () => void): (() => void) => {
    this.#listeners.add(listener);
    return () => {
      this.#listeners.delete(listener);
    };
  };

  #notify(): void {
    this.#version++;
    for (const listener of this.#listeners) listener();
  }
}

export const profileLookupCache = new ProfileLookupCache();

forgetOnWorkspaceChange(() => profileLookupCache.clear());

export function initializeProfileCache(contacts: readonly PersonRow[], groups: readonly GroupRow[]): void {
  profileLookupCache.updateFromContacts(contacts, groups);
}

/** Takes what is newest of one person. Whoever shows the former picture looks for an address again. */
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

/** A field that was left out stays as it was; null takes it away. */
const changed = (given: Text | undefined, known = ''): string =>
  given === undefined ? known : (given ?? '');

listen('profile-updated', ({ userId, name, avatar }) => {
  if (!userId) return;
  console.log('[PROFILE CACHE] Profile updated from event:', userId);
  const known = profileLookupCache.get(userId);
  updateProfileInCache(userId, changed(name, known?.name), changed(avatar, known?.avatar));
});

listen('pusher:employee_profile_updated', ({ employee_id, employee }) => {
  if (!employee_id || !employee) return;
  const id = Number(employee_id);
  const known = profileLookupCache.get(id);
  const name = employee.name || known?.name || 'Unknown';
  const avatar = changed(employee.profile_image, known?.avatar);
  updateProfileInCache(id, name, avatar, changed(employee.profile_tagline, known?.tagline));
  if (avatar && avatar !== known?.avatar) void imageCache.getImageUrl(avatar, true);
});

/** The number of changes so far; draws its user again at each. */
export const useProfileCacheVersion = (): number =>
  useSyncExternalStore(profileLookupCache.subscribe, () => profileLookupCache.version);

/** What is known of an employee, else what the caller knows; draws its user again when that changes. */
export function useProfileLookup(
  id: number | null | undefined,
  fallbackName?: Text,
  fallbackAvatar?: Text,
): ProfileEntry | null {
  const entry = useSyncExternalStore(profileLookupCache.subscribe, () => profileLookupCache.get(id ?? 0));
  if (entry) return entry;
  if (!id || !(fallbackName || fallbackAvatar)) return null;
  return { name: fallbackName || 'Unknown', avatar: fallbackAvatar || '' };
}
