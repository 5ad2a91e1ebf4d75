import type { Id } from '../../../../bridge';
import { seedMediaBlob } from '../../../core/images';
import { loadPart } from '../../../core/on-demand';
import { keptFiles } from '../../../core/storage/written-on-disk';
import { toast } from '../../../core/toast';
import { blobToFile, compressImage, isMoving, smallCopy, storageUploadService } from '../../../core/uploads';
import { isUnshownPicture } from '../../data/records/file-names';
import { uploadCategoryOf, validateFile } from '../../data/uploads';
import { type ComposerAttachment, changeDraft, PAGE, placeOf, readDraft, type WaitingFile } from './drafts';

export const MAX_COMPOSER_ATTACHMENTS = 10;
const COMPOSER_IMAGE_COMPRESSION = { maxSizeMB: 0.3, maxWidthOrHeight: 1200, quality: 0.6 };

/** Films that browsers cannot play. */
const VIDEO_AS_FILE = /\.(avi|wmv|flv)$/i;

/** The draft that takes a file, and the chat for which it is stored. */
export interface Place {
  key: string;
  receiverId?: Id | null;
  groupId?: Id | null;
}

function kindOf({ type, name }: File): ComposerAttachment['type'] {
  const [kind] = type.toLowerCase().split('/');
  if (kind === 'video' && VIDEO_AS_FILE.test(name)) return 'file';
  if (isUnshownPicture(name)) return 'file';
  return kind === 'image' || kind === 'video' || kind === 'audio' ? kind : 'file';
}

const find = (key: string, id: string): ComposerAttachment | undefined =>
  readDraft(key).attachments.find((attachment) => attachment.id === id);

const change = (key: string, id: string, fields: Partial<ComposerAttachment>): void =>
  changeDraft(key, ({ attachments }) => ({
    attachments: attachments.map((one) => (one.id === id ? { ...one, ...fields } : one)),
  }));

const forget = (keyPath: string): void =>
  void storageUploadService
    .deleteFile(keyPath)
    .catch((error) => console.warn('[ChatInput] Not deleted:', error));

/** Takes an attachment out of a draft, and its file out of the store. */
export function removeAttachment(key: string, { id, keyPath, previewUrl }: ComposerAttachment): void {
  changeDraft(key, ({ attachments }) => ({ attachments: attachments.filter((one) => one.id !== id) }));
  if (previewUrl) URL.revokeObjectURL(previewUrl);
  if (keyPath) forget(keyPath);
}

async function upload({ key, receiverId, groupId }: Place, id: string, file: File): Promise<void> {
  try {
    const { keyPath } = await storageUploadService.uploadFile(file, receiverId, groupId);
    // Anyone who draws the message next need not fetch it.
    if (file.type.startsWith('image/')) seedMediaBlob(keyPath, file);
    if (find(key, id)) change(key, id, { uploadStatus: 'uploaded', keyPath, file });
    else forget(keyPath);
  } catch (error) {
    if (!find(key, id)) return;
    change(key, id, { uploadStatus: 'error', file });
    toast.error('Upload failed', (error as Error).message || 'Failed to upload file');
  }
}

/** Uploads a file again that did not get through. */
export function retryUpload(place: Place, { id, file }: ComposerAttachment): void {
  if (!file) return;
  change(place.key, id, { uploadStatus: 'uploading' });
  void upload(place, id, file);
}

/** Shows a picture before it is sent. */
async function preview(key: string, id: string, file: File): Promise<void> {
  const picture = await smallCopy(file).catch(() => file);
  if (find(key, id)) change(key, id, { previewUrl: URL.createObjectURL(picture) });
}

function add(key: string, file: File, given: Partial<ComposerAttachment> = {}): string {
  const type = given.type ?? kindOf(file);
  const attachment: ComposerAttachment = {
    id: crypto.randomUUID(),
    name: file.name,
    type,
    uploadStatus: 'uploading',
    file,
    ...(type === 'voice' && { previewUrl: URL.createObjectURL(file) }),
    ...given,
  };
  changeDraft(key, ({ attachments }) => ({ attachments: [...attachments, attachment] }));
  if (type === 'image') void preview(key, attachment.id, file);
  return attachment.id;
}

const EXTENSIONS: Record<string, string> = { 'image/webp': '.webp', 'image/png': '.png' };

/** A smaller copy of a picture, if there is one. */
async function compressed(file: File): Promise<File> {
  try {
    if (await isMoving(file)) return file;
    const smaller = await compressImage(file, COMPOSER_IMAGE_COMPRESSION);
    if (smaller.size >= file.size) return file;
    return blobToFile(smaller, file.name.replace(/\.[^.]*$/, '') + (EXTENSIONS[smaller.type] ?? '.jpg'));
  } catch {
    return file;
  }
}

async function converted(file: File): Promise<File> {
  const { convertMovToMp4, needsConversion } = await loadPart(() => import('./video-converter'));
  return needsConversion(file) ? convertMovToMp4(file) : file;
}

/** Whether the draft has no room for another file. The employee is told why. */
export function refusesFiles(key: string): boolean {
  const { attachments } = readDraft(key);
  if (attachments.some(({ type }) => type === 'voice')) {
    const reason = 'A voice note is sent on its own. Send or remove it before adding files.';
    toast.error('Voice note attached', reason);
    return true;
  }
  if (attachments.length < MAX_COMPOSER_ATTACHMENTS) return false;
  toast.error('Too many attachments', `Maximum ${MAX_COMPOSER_ATTACHMENTS} attachments allowed per message.`);
  return true;
}

/** Adds a file to a draft, prepares it and uploads it. Pictures are made smaller where the sender did not ask for more. */
export async function attachFile(
  place: Place,
  file: File,
  { compress, isAllowed }: { compress: boolean; isAllowed?(prepared: File): boolean },
): Promise<void> {
  const { key } = place;
  const category = uploadCategoryOf(file);
  // It is there at once: anyone who sends now waits for it.
  const id = add(key, file);
  const { type } = find(key, id) as ComposerAttachment;
  let prepared = file;
  if (type === 'image' && compress) prepared = await compressed(file);
  if (type === 'video') prepared = await converted(file);
  if (prepared !== file) change(key, id, { name: prepared.name, file: prepared });
  const attachment = find(key, id);
  if (!attachment) return;
  if (isAllowed?.(prepared) ?? validateFile(prepared, { category })) await upload(place, id, prepared);
  else removeAttachment(key, attachment);
}

/** Adds what the employee has chosen, as far as there is room. */
export function attachFiles(place: Place, files: Iterable<File>): void {
  for (const file of files) {
    if (!validateFile(file)) continue;
    if (refusesFiles(place.key)) return;
    void attachFile(place, file, { compress: true });
  }
}

/** Adds a recording, to be sent with the text. */
export function attachVoiceNote(place: Place, file: File, durationSeconds: number): void {
  const id = add(place.key, file, { type: 'voice', durationSeconds });
  void upload(place, id, file);
}

/** Keeps a recording that could not be sent by itself. It can be heard, and uploaded again. */
export function keepVoiceNote(key: string, file: File, durationSeconds: number): void {
  add(key, file, { type: 'voice', durationSeconds, uploadStatus: 'error' });
}

/** Uploads what a page has left that was closed or loaded anew before its files were in the store. */
async function uploadLeft(place: Place, page: string): Promise<void> {
  const { key } = place;
  const files = await keptFiles(placeOf(key));
  const { waiting = [] } = readDraft(key);
  for (const { id, name, type, durationSeconds } of waiting.filter((one) => one.page === page)) {
    const file = files.find((one) => one.name === name);
    if (!file || find(key, id)) continue;
    files.splice(files.indexOf(file), 1);
    add(key, file, { id, type, durationSeconds });
    void upload(place, id, file);
  }
  changeDraft(key, () => ({ waiting: waiting.filter((one) => one.page !== page) }));
}

/** Goes on with the files of other pages as soon as those are gone. Returns the operation that gives it up. */
export function followWaiting(place: Place, waiting: readonly WaitingFile[]): () => void {
  const ended = new AbortController();
  for (const page of new Set(waiting.map((one) => one.page))) {
    const goOn = () => uploadLeft(place, page);
    if (page === PAGE || !navigator.locks) void goOn();
    else navigator.locks.request(page, { signal: ended.signal }, goOn).catch(() => {});
  }
  return () => ended.abort();
}
