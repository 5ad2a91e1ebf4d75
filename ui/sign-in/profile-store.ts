import { appConfig } from '../core/config';
import { type EmployeeProfile, getProfileApi, storeProfile } from '../core/session';
import { local } from '../core/storage/local';

/** The profile as the server gives it; the stored copy lacks the object store's credentials. */
export async function fetchAndStoreProfile(token: string): Promise<EmployeeProfile> {
  try {
    const { data: profile } = await getProfileApi(token);
    if (!profile?.employee || !profile.otherSettings) throw new Error('Invalid profile data received');
    storeProfile(profile);
    const { screenshot_interval, ss_image_quality, enable_activity_tracking } = profile.otherSettings;
    console.log('[LOGIN PROCESS] Profile of', profile.employee.name, {
      screenshot_interval,
      ss_image_quality,
      enable_activity_tracking,
    });
    return profile;
  } catch (error) {
    console.error('[LOGIN PROCESS] The profile could not be fetched:', error);
    throw error;
  }
}

export function clearStoredProfile(): void {
  const { profileData, storageSettings, otherSettings } = appConfig.storage;
  for (const key of [profileData, storageSettings, otherSettings]) local.remove(key);
}
