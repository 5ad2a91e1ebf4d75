export { cleanFileName, downloadWithSaveDialog, fetchStoredFile } from './download';
export { blobToFile, compressImage, PROFILE_PICTURE_TYPES, validateProfilePicture } from './pictures';
export { storageUploadService } from './service';
export { useFileDrop } from './use-file-drop';
