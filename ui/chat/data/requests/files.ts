/*
 * Stores files and sends them as messages. An upload yields a key, the key goes into the message,
 * and if the server refuses that message the stored file is deleted again. Each public method runs
 * its work through `withReport`, which tells the employee of a failure and still passes it to the
 * caller. Files and pictures share one kind of request, while recordings are sent as ordinary
 * messages with an attachment.
 */
import type { Id } from '../../../../bridge';
import { reportApiError } from '../../../core/request';
import { storageUploadService } from '../../../core/uploads';
import { isVoiceName, nameInAddress } from '../records/file-names';
import type { ServerChatMessage } from '../records/server';
import { wholeSeconds } from '../records/times';
import { chatClient } from './client';
import { CHAT_ENDPOINTS } from './endpoints';
import { type Answer, ONCE } from './messages';

type Receiver = Id | null | undefined;
type Sent = Promise<Answer<ServerChatMessage>>;

interface UploadOptions {
  onUploadProgress?(progress: { loaded: number; total: number }): void;
}

/**
 * Leaves out whichever side is missing, so the body never carries an empty receiver or group.
 */
const to = (receiver: Receiver, group: Receiver) => ({
  ...(receiver && { receiver_id: receiver }),
  ...(group && { group_id: group }),
});

/** How the server files what is sent. A song is a file like others. */
function typeOf({ type, name }: File): string {
  // For "image/png" the kind is "image". A file without a type gives an empty kind and ends up as
  // "file".
  const [kind] = type.split('/');
  if (kind === 'image' || kind === 'video') return kind;
  return kind === 'audio' && isVoiceName(name) ? 'audio' : 'file';
}

/** The employee is told of a failure, which goes on to the caller. */
async function withReport<T>(notice: string, work: Promise<T>): Promise<T> {
  try {
    // The await matters: without it a rejection would pass by the catch below and go unreported.
    return await work;
  } catch (error) {
    reportApiError(error, notice);
    throw error;
  }
}

/**
 * The store tells its progress in percent, which is turned back into bytes: 50 percent of 3000
 * bytes is reported as 1500 loaded.
 */
const upload = (file: File, receiver: Receiver, group: Receiver, { onUploadProgress }: UploadOptions = {}) =>
  storageUploadService.uploadFile(file, receiver, group, (percent) =>
    onUploadProgress?.({ loaded: Math.round((percent / 100) * file.size), total: file.size }),
  );

/** Whether the server has said that it does not take the message: only then nothing needs its file. */
const isRefused = (error: unknown): boolean => {
  // An error without a response, such as a broken connection, gets status 0 and is no refusal,
  // since the message may have arrived all the same.
  const { status = 0 } = (error as { response?: { status?: number } }).response ?? {};
  // A 408 is a timeout and leaves the outcome open, as do the errors from 500 on, so the file is
  // kept in both cases.
  return status >= 400 && status < 500 && status !== 408;
};

/** Stores a file and sends it. One whose message was refused goes again. */
async function uploadAndSend(
  file: File,
  receiver: Receiver,
  group: Receiver,
  options: UploadOptions | undefined,
  send: (keyPath: string) => Sent,
): Sent {
  const { keyPath } = await upload(file, receiver, group, options);
  try {
    return await send(keyPath);
  } catch (error) {
    // The deletion is not waited for, and its own failure is only logged, so the caller gets the
    // error of the message without delay.
    if (isRefused(error))
      storageUploadService
        .deleteFile(keyPath)
        .catch((failure) => console.warn('[chatService] A file without a message is left:', failure));
    throw error;
  }
}

async function sendFileMessage(
  keyPath: string,
  file_type: string,
  receiver: Receiver,
  group: Receiver,
  fileName?: string,
  fileSize = 0,
): Sent {
  const file_url = storageUploadService.addressOf(keyPath);
  const file_name = fileName || nameInAddress(keyPath);
  // A size of 0 means that it is not known, and is left out.
  const size = fileSize > 0 ? { file_size: fileSize } : {};
  const body = { file_url, file_type, file_name, ...size, ...to(receiver, group) };
  const answer: Answer<ServerChatMessage> = await chatClient.post(CHAT_ENDPOINTS.SEND_FILE, body, ONCE);
  // The address and name only fill gaps: what the server sent is spread last and wins. An answer
  // without data stays without it.
  return { ...answer, data: answer.data && { file_url, file_name: nameInAddress(keyPath), ...answer.data } };
}

export const fileRequests = {
  /** Stores a file that a message will name by its key. */
  uploadToDigitalOcean: (file: File, receiver?: Receiver, group?: Receiver, options?: UploadOptions) =>
    withReport('Failed to upload file', upload(file, receiver, group, options)),

  sendFileMessage: (...given: Parameters<typeof sendFileMessage>): Sent =>
    withReport('Failed to send file message', sendFileMessage(...given)),

  uploadFile: (file: File, receiver?: Receiver, group?: Receiver, options?: UploadOptions): Sent =>
    withReport(
      'Failed to upload file',
      uploadAndSend(file, receiver, group, options, (keyPath) =>
        sendFileMessage(keyPath, typeOf(file), receiver, group, file.name, file.size),
      ),
    ),

  // The type is fixed as "image", whatever the file says of itself, whereas `uploadFile` works it
  // out.
  uploadImage: (file: File, receiver?: Receiver, group?: Receiver, options?: UploadOptions): Sent =>
    withReport(
      'Failed to upload image',
      uploadAndSend(file, receiver, group, options, (keyPath) =>
        sendFileMessage(keyPath, 'image', receiver, group, file.name, file.size),
      ),
    ),

  async sendVoiceMessage(
    file: File,
    receiver?: Receiver,
    group?: Receiver,
    options?: UploadOptions,
    durationSeconds?: number,
  ): Sent {
    // Checked before the upload, so that no recording is stored which could not be addressed. This
    // error goes to the caller without a report.
    if (!receiver && !group)
      throw new Error('Either receiverId or groupId must be provided for voice message');
    const seconds = wholeSeconds(durationSeconds);
    // Only an undefined length is left out; the same object goes into the attachment and into the
    // message itself.
    const duration = seconds === undefined ? {} : { duration: seconds };
    return withReport(
      'Failed to send voice message',
      uploadAndSend(file, receiver, group, options, (keyPath) =>
        chatClient.post(
          group ? CHAT_ENDPOINTS.SEND_GROUP_MESSAGE : CHAT_ENDPOINTS.SEND_MESSAGE,
          {
            message: '',
            attachments: [{ file_url: keyPath, file_name: file.name, type: 'voice', ...duration }],
            ...(file.size > 0 && { file_size: file.size }),
            ...duration,
            ...to(receiver, group),
          },
          ONCE,
        ),
      ),
    );
  },
};
