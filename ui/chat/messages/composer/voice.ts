import { DEFAULT_FILE_SIZE_LIMITS, getFileSizeLimits } from '../../../core/config';
import { toast } from '../../../core/toast';
import { storageUploadService } from '../../../core/uploads';
import type { SendMessageOptions } from '../../data/records';
import type { Upload } from '../../data/records/pending-message';
import { keepVoiceNote, type Place } from './attachments';
import { type ComposerAttachment, changeDraft } from './drafts';

/** The largest recording, in bytes, that both the company and the store take. */
export const largestRecording = (): number =>
  Math.min(getFileSizeLimits().MAX_VOICE, DEFAULT_FILE_SIZE_LIMITS.MAX_VOICE);

/** What a composer's host does for a recording that is sent by itself. */
export interface VoiceHost {
  onSendMessage?(text: string, options: SendMessageOptions): unknown;
  /** Shows a row for the recording until it is stored, and answers the row's id. */
  onAddUploadingMessage?(upload: Upload): string;
  onRemoveUploadingMessage?(id: string): void;
  /** Takes the recording on itself. */
  onVoiceUpload?(recording: File, seconds: number): unknown;
}

/** Sends a recording as a message of its own. One that cannot be stored stays in the draft. */
export async function deliverVoiceRecording(
  place: Place,
  file: File,
  durationSeconds: number,
  host: VoiceHost,
): Promise<void> {
  if (host.onVoiceUpload) return void host.onVoiceUpload(file, durationSeconds);
  const previewUrl = URL.createObjectURL(file);
  const row = host.onAddUploadingMessage?.({ kind: 'audio', previewUrl, durationSeconds });
  const recording: ComposerAttachment = {
    id: crypto.randomUUID(),
    name: file.name,
    type: 'voice',
    uploadStatus: 'uploading',
    durationSeconds,
    file,
  };
  // Nobody waits for it before they close the page.
  changeDraft(place.key, ({ leaving = [] }) => ({ leaving: [...leaving, recording] }));
  const options = { fileName: file.name, type: 'voice', fileSize: file.size, durationSeconds } as const;
  try {
    const { keyPath } = await storageUploadService.uploadFile(file, place.receiverId, place.groupId);
    host.onSendMessage?.('', { keyPath, ...options });
  } catch (error) {
    console.warn('[ChatInput] The recording was not stored:', error);
    keepVoiceNote(place.key, file, durationSeconds);
    toast.error('Voice message failed', 'Could not upload voice message. It is kept below your text.');
  }
  changeDraft(place.key, ({ leaving = [] }) => ({ leaving: leaving.filter((one) => one !== recording) }));
  if (row) host.onRemoveUploadingMessage?.(row);
  URL.revokeObjectURL(previewUrl);
}
