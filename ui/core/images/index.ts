export { AvatarWithFallback } from './AvatarWithFallback';
export { imageCache } from './image-cache';
export { getCachedBlobUrl, getStorageBlobUrl } from './object-urls';
export {
  initializeProfileCache,
  type ProfileEntry,
  profileLookupCache,
  updateProfileInCache,
  useProfileCacheVersion,
  useProfileLookup,
} from './profile-cache';
export { useImageUrl } from './use-image-url';
