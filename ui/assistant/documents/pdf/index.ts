/*
 * Turns a title and markdown into the bytes of a PDF: fonts are chosen for the text, the blocks
 * are laid out into pages, and the objects are joined in the order of their numbers. The layout
 * has to run before the fonts give their objects, since it decides which glyphs are taken.
 */
import type { AssistantDocument } from '../../core/types';
import { parseMarkdownBlocks } from '../markdown';
import { joinPdfObjects, toBytes } from './file';
import { Fonts } from './fonts';
import { layOut } from './layout';
import { standardFontObjects } from './standard-fonts';

/** The catalogue, the list of pages and the standard fonts come first, then two objects for each page. */
const BEFORE_PAGES = 2 + standardFontObjects.length;

export async function buildPdf({ title, markdown }: Omit<AssistantDocument, 'format'>): Promise<Blob> {
  const fonts = await Fonts.forText(title + markdown);
  const pages = layOut(parseMarkdownBlocks(markdown), title, fonts);
  const taken = fonts.objects(BEFORE_PAGES + 2 * pages.length + 1);
  // Five objects come first, so page n has its content in object 6 + 2n and itself in 7 + 2n.
  const numbers = pages.map((_, n) => BEFORE_PAGES + 2 * n + 2);
  const resources = `<< /Font << /F1 3 0 R /F2 4 0 R /F3 5 0 R${taken.names} >> >>`;
  return joinPdfObjects([
    '<< /Type /Catalog /Pages 2 0 R >>',
    `<< /Type /Pages /Kids [${numbers.map((number) => `${number} 0 R`).join(' ')}] /Count ${pages.length} >>`,
    ...standardFontObjects,
    ...pages.flatMap((commands, n) => [
      { content: toBytes(commands.join('\n')) },
      `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595.28 841.89] /Resources ${resources} /Contents ${(numbers[n] as number) - 1} 0 R >>`,
    ]),
    ...taken.objects,
  ]);
}
