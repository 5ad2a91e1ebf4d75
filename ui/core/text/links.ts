/** Web addresses, and mail addresses where a run of characters begins. */
const linkPattern =
  /(?:https?:\/\/|www\.)[^\s<>"')\]]+|(?<![^\s<>"'()[\]])[^\s<>"'()[\]]+@[^\s<>"'()[\]]+\.[a-z]{2,}/gi;

function linkTarget(link: string): string {
  if (/^https?:\/\//i.test(link)) return link;
  return /^www\./i.test(link) ? `https://${link}` : `mailto:${link}`;
}

export interface TextPiece {
  text: string;
  /** Where the text leads, if it is a link. */
  href?: string;
}

/** Finds the web and mail addresses that are written out in a text. The stop that ends a sentence is no part of them. */
export function splitLinks(text: string): TextPiece[] {
  const pieces: TextPiece[] = [];
  let end = 0;
  for (const { 0: match, index } of text.matchAll(linkPattern)) {
    const link = match.replace(/[.,;:!?]+$/, '');
    if (index > end) pieces.push({ text: text.slice(end, index) });
    pieces.push({ text: link, href: linkTarget(link) });
    end = index + link.length;
  }
  if (end < text.length) pieces.push({ text: text.slice(end) });
  return pieces;
}
