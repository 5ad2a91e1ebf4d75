const KINDS: Record<string, string> = {
  image: 'photo',
  video: 'video',
  voice: 'voice message',
  audio: 'voice message',
};

/** One line for a message: what was written, else what was sent, by the kind of the file. */
export const messageText = (text: string | undefined, type = 'file', files = 1): string =>
  text?.trim() || (files > 1 ? `Sent ${files} files` : `Sent a ${KINDS[type] ?? 'file'}`);
