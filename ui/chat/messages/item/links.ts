import { trimAddress, WEB_ADDRESSES } from '../../../core/text';

const MARKDOWN_LINK = /\[[^\]]*\]\(\s*(?:<([^>]+)>|((?:[^\s()]|\([^\s()]*\))+))[^)]*\)/g;
const ADDRESS = /^(https?:\/\/|www\.)/i;

/** An address without the marks that end behind it. */
const unmarked = (address: string, before: string): string =>
  address.replace(/([*_~]+)([.,;:!?')\]]*)$/, (end, marks) => (before.includes(marks) ? '' : end));

/** The web addresses of a text, each once: those of its Markdown links, then those written out. */
export function linksIn(text: string): string[] {
  const targets: string[] = [];
  const rest = text.replace(MARKDOWN_LINK, (link, bracketed, plain) => {
    const target = bracketed ?? plain;
    if (!ADDRESS.test(target)) return link;
    targets.push(target);
    return ' ';
  });
  for (const { 0: found, index } of rest.matchAll(WEB_ADDRESSES))
    targets.push(unmarked(found, rest.slice(0, index)));
  return [...new Set(targets.map(trimAddress))].filter((link) => ADDRESS.test(link));
}

/** The link of a message, complete. */
export function messageLink(text: string): string | undefined {
  const [link] = linksIn(text);
  return link && (/^https?:/i.test(link) ? link : `https://${link}`);
}
