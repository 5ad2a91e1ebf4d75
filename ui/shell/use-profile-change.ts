import { type ProfileChanges, updateProfileApi, useAuthContext } from '../core/session';

/** Changes the employee's profile at the server, then everywhere here. Fails with the reason in words. */
export function useProfileChange(): (changes: ProfileChanges) => Promise<void> {
  const { token, refreshProfile } = useAuthContext();
  return async (changes) => {
    if (!token) return;
    await updateProfileApi(token, changes);
    // The change is saved, whether or not the profile can be read again just now.
    await refreshProfile().catch(() => {});
  };
}
