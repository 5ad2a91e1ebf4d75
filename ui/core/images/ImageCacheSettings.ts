import { useEffect } from 'react';
import { useAuthContext } from '../session';
import { imageCache } from './image-cache';

/** Lets the pictures be shown that lie in the company's object store. */
export function ImageCacheSettings(): null {
  const { profileData } = useAuthContext();
  useEffect(() => {
    if (!profileData) return;
    const { storageSettings } = profileData;
    const { key, secret } = storageSettings ?? {};
    if (!storageSettings) {
      console.warn('[APP] Cannot initialize imageCache - storageSettings not available');
    } else if (key && secret) {
      // A restored profile has neither until it is refreshed.
      imageCache.setStorageSettings({ ...storageSettings, key, secret });
    }
  }, [profileData]);
  return null;
}
