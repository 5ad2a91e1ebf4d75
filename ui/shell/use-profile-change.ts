import { type ProfileChanges, takeProfileChange, updateProfileApi, useAuthContext } from '../core/session';

/** Changes the employee's profile at the server, then everywhere here. Fails with the reason in words. */
export function useProfileChange(): (changes: ProfileChanges) => Promise<void> {
  const { token, refreshProfile } = useAuthContext();
  return async (changes) => {
    if (!token) return;
    const { data } = await updateProfileApi(token, changes);
    const { profile_tagline } = changes;
    takeProfileChange({
      name: data.name,
      ...('profile_image' in data && { profile_image: data.profile_image }),
      ...(profile_tagline !== undefined && { profile_tagline }),
    });
    // All else that the server made of it. What is saved shows, whether or not it can be read again just now.
    void refreshProfile(true).catch(() => {});
  };
}
