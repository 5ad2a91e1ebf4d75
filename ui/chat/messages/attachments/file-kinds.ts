import { extensionOf, fileIconKind } from '../../data/records/file-names';

/** Videos that the window cannot play: they are listed as files. */
export const LEGACY_VIDEO_EXTENSIONS = ['.avi', '.wmv', '.flv'];

export const isLegacyVideoFile = (name: string | undefined): boolean =>
  LEGACY_VIDEO_EXTENSIONS.includes(`.${extensionOf(name)}`);

/** Files whose text shows in the message. */
export const isTextFile = (name: string | undefined): boolean => /\.(txt|md)$/i.test(name ?? '');

export const isFileKind = (kind: string): boolean => kind !== 'image' && kind !== 'video';

/** The icon's kind in a list of files, which has none for sound and videos. */
export function fileKindFromName(name = ''): string {
  const kind = fileIconKind(name);
  return kind === 'audio' || kind === 'video' ? 'doc' : kind;
}

/** What stands under a file's name. */
export const fileTypeLabel = (name = ''): string => name.split('.').at(-1)?.toUpperCase() || 'FILE';
