/*
 * Sorts files by MIME type into categories and decides whether one may be uploaded. The category
 * picks the size limit from the configuration unless the caller gives a limit. Type, upper size
 * and emptiness are checked in this order, and the first failure shows its toast and ends the
 * check.
 */
import { type FileSizeLimits, getFileSizeLimits } from '../../core/config';
import { formatFileSize, toast } from '../../core/toast';

/** What a file counts as, by its MIME type; anything else is a file. */
const uploadCategoryMimeTypes = {
  IMAGE: 'image/jpeg image/jpg image/png image/gif image/webp',
  VIDEO: 'video/mp4 video/webm video/mov video/avi video/quicktime video/x-msvideo video/x-matroska',
  VOICE: 'audio/mp4 audio/x-m4a audio/aac audio/webm audio/wav audio/mp3 audio/mpeg audio/ogg',
  PDF: 'application/pdf',
};

export type UploadCategory = keyof typeof uploadCategoryMimeTypes | 'FILE';

export function uploadCategoryOf({ type }: Pick<File, 'type'>): UploadCategory {
  const mimeType = type.toLowerCase();
  // Without a match the empty array leaves the category undefined, so image/svg+xml ends as FILE.
  const [category] =
    Object.entries(uploadCategoryMimeTypes).find(([, types]) => types.split(' ').includes(mimeType)) ?? [];
  return (category as UploadCategory | undefined) ?? 'FILE';
}

interface UploadRules {
  /** MIME types. */
  allowedTypes?: readonly string[];
  category?: UploadCategory;
  /** Bytes. */
  maxSize?: number;
}

/** Whether a file may be uploaded. The employee is told why not. */
export function validateFile(file: File, { allowedTypes, category, maxSize }: UploadRules = {}): boolean {
  // Only the file's own type is lowered, so the allowed types have to be given in lower case.
  if (allowedTypes && !allowedTypes.includes(file.type.toLowerCase())) {
    const types = allowedTypes.join(', ');
    toast.error('Invalid file type', `This file type is not allowed. Allowed types: ${types}`);
    return false;
  }
  // The caller's category wins over the type: a PDF given as FILE is measured by MAX_FILE, not
  // MAX_PDF.
  const limit =
    maxSize ??
    getFileSizeLimits()[`MAX_${category ?? uploadCategoryOf(file)}` satisfies keyof FileSizeLimits];
  if (file.size > limit) {
    const [most, size] = [limit, file.size].map((bytes) => formatFileSize(bytes));
    toast.error('File size exceeds limit', `Maximum allowed size is ${most}. Your file is ${size}.`);
    return false;
  }
  if (file.size > 0) return true;
  toast.error('Invalid file', 'The selected file is empty or corrupted.');
  return false;
}
