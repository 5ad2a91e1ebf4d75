export { AvatarWithFallback } from './AvatarWithFallback';
export { imageCache } from './image-cache';
export {
  dropMediaBlob,
  getCachedMediaBlob,
  resolveMediaBlobUrl,
  seedMediaBlob,
} from './media-blobs';
export {
  initializeProfileCache,
  type ProfileEntry,
  profileLookupCache,
  updateProfileInCache,
  useProfileCacheVersion,
  useProfileLookup,
} from './profile-cache';
export { useImageUrl } from './use-image-url';
