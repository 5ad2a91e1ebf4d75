import { toast } from '../../../core/toast';
import type { SendMessageOptions } from '../../data/records';
import type { ComposerAttachment, Draft } from './drafts';
import type { PickedPerson } from './send-text';

export const DEFAULT_MAX_MESSAGE_LENGTH = 5000;

type Attachments = readonly ComposerAttachment[];

export const isUploading = (attachments: Attachments): boolean =>
  attachments.some(({ uploadStatus }) => uploadStatus === 'uploading');

export const hasFailedUpload = (attachments: Attachments): boolean =>
  attachments.some(({ uploadStatus }) => uploadStatus === 'error');

/** Anyone who gets a voice note sees no other file of its message. */
export function tellVoiceIsAlone(): void {
  toast.error(
    'Remove attachments first',
    'A voice note is sent on its own. Send or remove the attached files, or use Send to post the voice note now.',
  );
}

/** Whether a text is too long for a message, and says so. */
export function refusesLength(text: string, maxLength = DEFAULT_MAX_MESSAGE_LENGTH): boolean {
  const excess = text.length - maxLength;
  if (excess <= 0) return false;
  const characters = excess === 1 ? '1 character' : `${excess} characters`;
  toast.error('Message too long', `Reduce by ${characters} (limit ${maxLength}).`);
  return true;
}

/** Whether a draft can go out as it is. The employee is told of what they can change. */
export function canSend({ text, attachments }: Draft, maxLength: number): boolean {
  if (refusesLength(text, maxLength)) return false;
  if (isUploading(attachments)) {
    toast.info('Still uploading', 'The message can be sent as soon as its files are there.');
    return false;
  }
  if (attachments.length > 1 && attachments.some(({ type }) => type === 'voice')) {
    tellVoiceIsAlone();
    return false;
  }
  if (!hasFailedUpload(attachments)) return true;
  toast.error('Upload failed', 'Some attachments failed to upload. Please remove them and try again.');
  return false;
}

/** What goes along with the text. */
export function sendOptions(attachments: Attachments, mentions: PickedPerson[]): SendMessageOptions {
  const files = attachments.map(({ keyPath = '', name, type, file }) => ({
    keyPath,
    fileName: name,
    type,
    fileSize: file?.size,
  }));
  const [only, ...others] = files;
  if (!only) return { mentions };
  if (others.length > 0) return { attachments: files, type: 'attachment', mentions };
  return { ...only, durationSeconds: attachments[0]?.durationSeconds, mentions };
}
