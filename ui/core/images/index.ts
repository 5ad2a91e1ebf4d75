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
export { getCachedSmallPicture, resolveSmallPicture } from './small-pictures';
export { useImageUrl } from './use-image-url';
