export { cleanFileName, downloadWithSaveDialog, fetchStoredFile } from './download';
export { IMAGE_LINK_PATTERN, pastedFiles } from './pasted-files';
export {
  blobToFile,
  compressImage,
  isMoving,
  PROFILE_PICTURE_TYPES,
  smallCopy,
  validateProfilePicture,
} from './pictures';
export { storageUploadService } from './service';
export { useFileDrop } from './use-file-drop';
