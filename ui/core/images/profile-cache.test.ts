/*
 * Checks which source wins when several tell of one person, and who is told when a picture
 * changes. Entries set one by one are pinned, so lists of contacts and groups cannot replace them,
 * while events go through updateProfileInCache and do. The cache is one module-wide store, so it
 * is cleared before a test, pins included.
 */
import { act, renderHook } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { fire, listen } from '../events';
import {
  initializeProfileCache,
  profileLookupCache,
  updateProfileInCache,
  useProfileCacheVersion,
  useProfileLookup,
} from './profile-cache';

beforeEach(() => {
  profileLookupCache.clear();
  vi.spyOn(console, 'log').mockImplementation(() => {});
});

test('contacts and members fill the cache, but never replace what is known better', () => {
  // This pins employee 1, so the older row for the same id below is passed over.
  updateProfileInCache(1, 'Ines Halvorsen', 'ines-new.png');
  const version = renderHook(useProfileCacheVersion).result;
  const before = version.current;
  act(() =>
    initializeProfileCache(
      [
        { id: 1, name: 'Ines', profile_image: 'ines-old.png' },
        { id: 2, name: 'Owen', profile_image: '', avatar: 'owen.png', designation: 'Hydrologist' },
        { name: 'Nobody' },
      ],
      [{}, { members: [{ employee_id: 3, user_name: 'Hana' }, { id: 4 }] }],
    ),
  );
  // A whole list counts as one change, however many people it brings.
  expect(version.current).toBe(before + 1);
  // The row without an id and the group without members are skipped. An empty profile_image falls
  // through to avatar, and a member without an id is known by employee_id.
  expect(profileLookupCache.entries()).toEqual([
    [1, { name: 'Ines Halvorsen', avatar: 'ines-new.png', tagline: undefined }],
    [2, { name: 'Owen', avatar: 'owen.png', tagline: 'Hydrologist' }],
    [3, { name: 'Hana', avatar: '', tagline: '' }],
    [4, { name: 'Unknown', avatar: '', tagline: '' }],
  ]);
  profileLookupCache.setIfAbsent(2, { name: 'Someone', avatar: '' });
  expect(profileLookupCache.get(2)?.name).toBe('Owen');
  fire('workspace:changed');
  expect(profileLookupCache.entries()).toEqual([]);
});

test('a changed picture makes everyone who shows it look again', () => {
  const gone: string[] = [];
  const stop = listen('imageCache:url-invalidated', ({ url }) => gone.push(url));
  const change = (employee: object) =>
    fire('pusher:employee_profile_updated', { employee_id: '2', employee });
  // Nothing was known of this person, so there is no former picture to invalidate.
  change({ name: 'Owen', profile_image: 'old.png', profile_tagline: 'By the weir' });
  expect(gone).toEqual([]);
  change({ profile_image: 'new.png' });
  expect(gone).toEqual(['old.png', 'new.png']);
  expect(profileLookupCache.get(2)).toEqual({ name: 'Owen', avatar: 'new.png', tagline: 'By the weir' });
  // The field is present without a value, so the picture is taken away; the tagline is left out
  // and stays.
  change({ profile_image: undefined });
  expect(profileLookupCache.get(2)).toMatchObject({ avatar: '', tagline: 'By the weir' });
  // An empty avatar counts as given and does not fall back to the known one.
  fire('profile-updated', { userId: 2, name: 'Owen T', avatar: '' });
  expect(profileLookupCache.get(2)).toMatchObject({ name: 'Owen T', avatar: '' });
  stop();
});

test('a person who is not known shows by what the caller knows, until the cache does', () => {
  const { result, rerender } = renderHook(({ name }) => useProfileLookup(7, name), {
    initialProps: { name: 'Ann' as string | undefined },
  });
  expect(result.current).toEqual({ name: 'Ann', avatar: '' });
  // With neither a name nor an avatar from the caller there is nothing to show, hence null and not
  // an entry named Unknown.
  rerender({ name: undefined });
  expect(result.current).toBeNull();
  act(() => profileLookupCache.set(7, { name: 'Ann Lee', avatar: 'ann.png' }));
  expect(result.current).toEqual({ name: 'Ann Lee', avatar: 'ann.png' });
});
