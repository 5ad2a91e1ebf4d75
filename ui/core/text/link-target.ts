/** Names that files have as well as sites. */
const FILE = /\.(md|txt|csv|json|pdf|docx?|xlsx?|pptx?|html?|png|jpe?g|gif|svg|zip|sh|py|js|ts)$/i;
/** What a reader takes for the site: in "bank.test@evil.test" behind a scheme it is the first one. */
const HOST =
  /^(?:https?:\/\/(?:www\.)?|www\.|(?:mailto:)?[^\s/@:]+@)?((?:[\p{L}\p{N}-]+\.)+\p{L}{2,})(?=[\s/:?#@]|$)/iu;

/** An address as it is opened: people leave out how it begins. */
export const completeAddress = (address: string): string =>
  /^(https?:\/\/|mailto:)/i.test(address) ? address : `https://${address}`;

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
  const named = text.trim();
  const [, host] = (!FILE.test(named) && HOST.exec(named)) || [];
  if (!host || !target) return undefined;
  const isSame = targetOf(host) === target || target.endsWith(`@${host}`) || target === named;
  return isSame ? undefined : target;
}

/** Whether a link that is written by hand leads anywhere. "handlers[0](event)" is a line of code. */
export const isLinkTarget = (address: string): boolean =>
  /^(?:[a-z][\w+.-]*:|[/#]|[^\s/]+\.[a-z]{2,}(?:[/?#:]|$))/i.test(address);
