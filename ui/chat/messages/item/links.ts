import { URL_PATTERN } from '../text/MentionText';

const MARKDOWN_LINK = /\[[^\]]*\]\(\s*(?:<([^>]+)>|((?:[^\s()]|\([^\s()]*\))+))[^)]*\)/g;
const ADDRESS = /^(https?:\/\/|www\.)/i;

/** A link without the punctuation of the sentence around it. */
function trimLink(link: string): string {
  let trimmed = link.trim().replace(/[.,;:!?'"]+$/, '');
  while (trimmed.endsWith(')') && trimmed.split(')').length > trimmed.split('(').length)
    trimmed = trimmed.slice(0, -1).replace(/[.,;:!?'"]+$/, '');
  return trimmed;
}

/** The web addresses of a text, each once: those of its Markdown links, then those written out. */
export function linksIn(text: string): string[] {
  const targets: string[] = [];
  const rest = text.replace(MARKDOWN_LINK, (link, bracketed, plain) => {
    const target = bracketed ?? plain;
    if (!ADDRESS.test(target)) return link;
    targets.push(target);
    return ' ';
  });
  return [...new Set([...targets, ...(rest.match(URL_PATTERN) ?? [])].map(trimLink))].filter((link) =>
    ADDRESS.test(link),
  );
}

/** The link of a message, complete. */
export function messageLink(text: string): string | undefined {
  const [link] = linksIn(text);
  return link && (/^https?:/i.test(link) ? link : `https://${link}`);
}
