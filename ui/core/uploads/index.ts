export { storageUploadService } from './service';
