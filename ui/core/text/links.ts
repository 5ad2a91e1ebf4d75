/** Web addresses, up to what no sentence has in one. */
const WEB = '(?:https?:\\/\\/|www\\.)[^\\s<>"“”「」『』【】《》（）。，、；：！？]+';
/** Mail addresses where a run of characters begins. */
const MAIL = '(?<![^\\s<>"\'()[\\]])[^\\s<>"\'()[\\]]+@[^\\s<>"\'()[\\]]+\\.[a-z]{2,}';

export const WEB_ADDRESSES = new RegExp(WEB, 'gi');
const ADDRESSES = new RegExp(`${WEB}|${MAIL}`, 'gi');

/** An address without what belongs to the sentence around it: its stops, and brackets that were opened before it. */
export function trimAddress(address: string): string {
  const count = (sign: string) => address.split(sign).length;
  const excess = { ')': count(')') - count('('), ']': count(']') - count('[') };
  let end = address.length;
  for (; end > 0; end -= 1) {
    const last = address[end - 1] as string;
    if (last === ')' || last === ']') {
      if (excess[last] <= 0) break;
      excess[last] -= 1;
    } else if (/[*~]/.test(last) && address[end - 2] === last) {
      // Two stars are a mark that somebody has typed around it. One may be its own, as in "/logs/*".
      while (address[end - 2] === last) end -= 1;
    } else if (!/[.,;:!?']/.test(last)) break;
  }
  return address.slice(0, end);
}

function linkTarget(link: string): string {
  if (/^https?:\/\//i.test(link)) return link;
  return /^www\./i.test(link) ? `https://${link}` : `mailto:${link}`;
}

export interface TextPiece {
  text: string;
  /** Where the text leads, if it is a link. */
  href?: string;
}

/** Finds the addresses that are written out in a text: on the web and, unless told otherwise, for mail. */
export function splitLinks(text: string, addresses = ADDRESSES): TextPiece[] {
  const pieces: TextPiece[] = [];
  let end = 0;
  for (const { 0: match, index } of text.matchAll(addresses)) {
    const link = trimAddress(match);
    if (index > end) pieces.push({ text: text.slice(end, index) });
    pieces.push({ text: link, href: linkTarget(link) });
    end = index + link.length;
  }
  if (end < text.length) pieces.push({ text: text.slice(end) });
  return pieces;
}
