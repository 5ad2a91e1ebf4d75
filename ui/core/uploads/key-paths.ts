/** The system files objects under these prefixes; stored messages and profiles name them. */
const CHAT_FILES = 'VAVIRORORO';
const PROFILE_PICTURES = 'Rizedi_Rezo_ZodUzurIV';

/**
 * Splits at the last dot. If nothing stands before it, or there is none, the whole name serves as
 * the base; `otherwise` is the extension, with its dot, for a name without one.
 */
function nameParts(fileName: string, otherwise: string): { base: string; extension: string } {
  const dot = fileName.lastIndexOf('.');
  const base = fileName.slice(0, Math.max(dot, 0)) || fileName;
  return {
    base: base.replace(/[^A-Za-z0-9]/g, '_'),
    extension: dot < 0 ? otherwise : fileName.slice(dot),
  };
}

export function generateChatFileKeyPath(
  fileName: string,
  sentAt: Date,
  receiverId?: number | string | null,
  groupId?: number | string | null,
): string {
  const { base, extension } = nameParts(fileName, '.jpg');
  const day = [sentAt.getFullYear(), sentAt.getMonth() + 1, sentAt.getDate()];
  // `||` also passes over 0 and an empty id, and a group wins over a receiver.
  const folder = groupId || receiverId || 'general';
  // The base is cut before the extension is added, so a long name keeps its ending.
  const name = `${sentAt.getTime()}_${base.slice(0, 100)}${extension}`;
  return [CHAT_FILES, ...day.map((part) => String(part).padStart(2, '0')), folder, name].join('/');
}

/**
 * The random part is new on each call, so uploading the same file name again gives a different key
 * and does not replace the earlier picture.
 */
export function generateProfilePictureKeyPath(userId: number | string, fileName: string): string {
  const { base, extension } = nameParts(fileName, '.png');
  return `${PROFILE_PICTURES}/${crypto.randomUUID()}/${userId}/${base}${extension}`;
}
