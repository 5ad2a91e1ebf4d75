import { toast } from '../../../core/toast';
import { IMAGE_LINK_PATTERN, pastedFiles } from '../../../core/uploads';
import { hasFormattedHtml, htmlToMarkdown } from '../rich-input/pasted-html';
import { attachFile, type Place, refusesFiles } from './attachments';

const MIB = 1_048_576;
const PASTED_IMAGE_MAX_BYTES = 10 * MIB;

/** Adds a picture that came by the clipboard. `what` begins the sentence that says how large it is. */
async function attachImage(place: Place, picture: File, what: string): Promise<void> {
  const isAllowed = ({ size }: File): boolean => {
    if (size <= PASTED_IMAGE_MAX_BYTES) return true;
    const text = `Image size must be less than 10MB. ${what} is ${(size / MIB).toFixed(2)}MB`;
    toast.error('Image too large', text);
    return false;
  };
  if (!refusesFiles(place.key)) await attachFile(place, picture, { compress: true, isAllowed });
}

/** Takes the first picture of a paste as an attachment. */
export function pasteImage(place: Place, event: ClipboardEvent): void {
  const picture = pastedFiles(event.clipboardData).find(({ type }) => type.startsWith('image/'));
  if (!picture) return;
  event.preventDefault();
  void attachImage(place, picture, 'Pasted image');
}

/** Attaches the picture that a pasted link leads to. Returns false when the link is to stay a text. */
async function attachLinkedImage(place: Place, link: string): Promise<boolean> {
  const answer = await fetch(link).catch(() => null);
  const picture = answer?.ok && (await answer.blob().catch(() => null));
  if (!picture) {
    const reason =
      "That link couldn't be loaded as an image, so it was pasted as text instead. To attach a file, use the + button.";
    toast.error("Couldn't attach image", reason);
    return false;
  }
  if (!picture.type.startsWith('image/'))
    toast.error('Invalid image', 'The URL does not point to a valid image');
  else {
    const name = link.split('/').at(-1) || 'pasted-image.png';
    await attachImage(place, new File([picture], name, { type: picture.type }), 'Image');
  }
  return true;
}

/** What the plain input does with text: formatting becomes ChatMarkdown, and a link to a picture the picture. */
export async function pastePlain(
  place: Place,
  event: ClipboardEvent,
  insert: (text: string) => void,
): Promise<void> {
  const text = event.clipboardData?.getData('text/plain') ?? '';
  const html = event.clipboardData?.getData('text/html') ?? '';
  const link = text.trim();
  if (IMAGE_LINK_PATTERN.test(link)) {
    event.preventDefault();
    if (!(await attachLinkedImage(place, link))) insert(text);
    return;
  }
  const markdown = hasFormattedHtml(html) && htmlToMarkdown(html);
  if (!markdown) return;
  event.preventDefault();
  insert(markdown);
}
