import { asSeen } from './typography';

/** Names that files have as well as sites. */
const FILE = /\.(md|txt|csv|json|pdf|docx?|xlsx?|pptx?|html?|png|jpe?g|gif|svg|zip|sh|py|js|ts)$/i;
/**
 * What a reader takes for an address in a text, with its beginning and its site. Behind a scheme, the site of
 * "bank.test@evil.test" is the first one.
 */
const ADDRESSES =
  /(?<![\p{L}\p{N}.@_-]|[^/]\/)(https?:\/\/(?:www\.)?|www\.|(?:mailto:)?[\p{L}\p{N}.%+_-]+@)?((?:[\p{L}\p{N}-]+\.)+\p{L}{2,})(?!\.?[\p{L}\p{N}_-])\S*/giu;

const MAIL = /^[^\s/?#:@]+@[^\s/?#:@]+$/;

/** An address as it is opened: people leave out how it begins. */
export const completeAddress = (address: string): string =>
  /^(https?:\/\/|mailto:)/i.test(address)
    ? address
    : `${MAIL.test(address) ? 'mailto:' : 'https://'}${address}`;

/** Letters of two alphabets in one word, or signs that no site has: the first "a" of "p\u0430ypal.test" is no Latin one. */
const LOOKS_LIKE_ANOTHER =
  /\p{sc=Latin}[^./]*(?!\p{sc=Latin})\p{L}|(?!\p{sc=Latin})\p{L}[^./]*\p{sc=Latin}|[^\p{L}\p{M}\p{N}.-]/u;

/** An address as the network has it: letters of other alphabets do not pass for Latin ones in the name of its site. */
export function plainAddress(address: string): string {
  const whole = completeAddress(address);
  return targetOf(whole).includes('xn--') ? new URL(whole).href : whole;
}

/** Where an address leads: the site, or for mail the whole address. Nothing where it is none. */
function targetOf(address: string): string {
  const whole = completeAddress(address);
  if (!URL.canParse(whole)) return '';
  const { protocol, hostname, pathname } = new URL(whole);
  return protocol === 'mailto:' ? pathname : hostname.replace(/^www\./, '');
}

/** The site that a link leads to although its text names another one. */
export function hiddenTarget(text: string, address: string): string | undefined {
  const target = targetOf(address);
  const named = asSeen(text).trim();
  // An address that was written out leads where it says, unless what seems to be its site is a name before an "@".
  const saysSo = target === named || (!named.includes('@') && targetOf(named) === target);
  const [, site = ''] = /^(?:https?:\/\/)?([^/?#:@]*)/i.exec(address) ?? [];
  if (target.includes('xn--') && LOOKS_LIKE_ANOTHER.test(site)) return target;
  if (!target || saysSo) return undefined;
  const isOther = ([, start, site = '']: RegExpExecArray) =>
    (start || !FILE.test(site)) && targetOf(site) !== target && !target.endsWith(`@${site}`);
  return [...named.matchAll(ADDRESSES)].some(isOther) ? target : undefined;
}

/** Whether a link that is written by hand leads anywhere. "handlers[0](event)" is a line of code. */
export const looksLikeTarget = (address: string): boolean =>
  /^(?:[a-z][\w+.-]*:|[/#]|[^\s/]+\.[a-z]{2,}(?:[/?#:]|$))/i.test(address);
