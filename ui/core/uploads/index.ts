export { blobToFile, compressImage, PROFILE_PICTURE_TYPES, validateProfilePicture } from './pictures';
export { storageUploadService } from './service';
