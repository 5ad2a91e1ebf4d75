import { keyInAddress } from '../../../core/uploads/store';

/** What the names and addresses of files tell. */

const kinds = (table: Record<string, string>): Map<string, string> =>
  new Map(Object.entries(table).flatMap(([kind, list]) => list.split(' ').map((name) => [name, kind])));

export const VIDEO_EXTENSIONS: ReadonlySet<string> = new Set(
  (
    'mp4 avi mov wmv flv mkv webm mpeg mpg m4v 3gp 3g2 ogv mts m2ts ts vob asf rm rmvb divx xvid f4v mxf qt ' +
    'swf'
  ).split(' '),
);

const ICON_KINDS = new Map([
  ...[...VIDEO_EXTENSIONS].map((extension) => [extension, 'video'] as const),
  ...kinds({
    zip: 'zip',
    archive: 'rar 7z tar gz bz2 xz lz tgz',
    pdf: 'pdf',
    doc: 'doc docx rtf md markdown',
    xls: 'xls xlsx csv',
    txt: 'txt log',
    code: 'js jsx ts tsx py java cpp c h cs php rb go rs swift kt json xml yaml yml sql html css scss less',
    exe: 'exe msi app dmg bat sh',
    link: 'url webloc lnk',
    audio: 'mp3 wav ogg m4a aac flac opus weba',
  }),
]);

/**
 * The name without the brackets and quotes that some servers leave around it, and without what turns its letters unseen:
 * "exe.fdp" would be read as "pdf.exe".
 */
export const cleanFileName = (name: string | null | undefined): string =>
  (name ?? '').replace(/[[\]"]|\p{Bidi_Control}/gu, '');

/** An address without its query. */
const pathOf = (address: string): string => address.split('?', 1)[0] ?? '';

/** What follows the last full stop of a name or an address, in lower case; the empty text when there is none. */
export function extensionOf(name: string | null | undefined): string {
  const path = pathOf(name ?? '');
  return path.includes('.') ? path.slice(path.lastIndexOf('.') + 1).toLowerCase() : '';
}

/** The name that an address ends with. Uploads put the moment before it. */
export const nameInAddress = (address: string): string => pathOf(address).split('/').pop() || 'file';

export const uploadedName = (address: string): string => nameInAddress(address).replace(/^\d+_/, '');

const UNSHOWN_PICTURE = /^(heic|heif|tiff?|psd|jp2|dng|cr2|nef|arw|orf|rw2|dwg|dxf|djvu?)$/;

/** Whether a name is that of a picture which no window can show. It is a file to be saved, whatever its type says. */
export const isUnshownPicture = (name: string | null | undefined): boolean =>
  UNSHOWN_PICTURE.test(extensionOf(cleanFileName(name)));

/** The icon's kind for a file. */
export const fileIconKind = (name: string): string =>
  ICON_KINDS.get(extensionOf(cleanFileName(name))) ?? 'doc';

/** Whether an address is of a file that is only on this device. */
export const isOfDevice = (address: string | undefined): boolean => /^(blob|data):/.test(address ?? '');

const SOUND = /^(webm|weba|m4a|mp4|ogg|opus|mp3|wav|aac|flac)?$/;

/** Whether a name is that of a recording. Nothing but sound can be one, whatever it is called. */
export const isVoiceName = (name: string | null | undefined): boolean =>
  /^voice[_-]/i.test(name ?? '') && SOUND.test(extensionOf(name));

/** Whether a text is the object key or the address of a file in the object store, no words. A key may hold blanks. */
export const isStoredFile = (text: string): boolean =>
  /^(Rivive|VAVIRORORO)(\S*\/\S*|\/.*)$/.test(text) ||
  (/^https?:\S+$/.test(text) && keyInAddress(text) !== undefined);
