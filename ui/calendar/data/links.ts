/** Where meetings are joined. Other people have typed it. */
const WITHOUT_SCHEME = /^[^\s/:@]+\.[a-z]{2,}(:\d+)?([/?#]|$)/i;

/** Where a text leads: only a web address may become a link, also one without "https://". */
export function webAddressOf(typed = ''): string | undefined {
  const text = typed.trim();
  const address = WITHOUT_SCHEME.test(text) ? `https://${text}` : text;
  return URL.canParse(address) && /^https?:/i.test(address) ? address : undefined;
}

/** The first that leads somewhere, else the first that says something. */
export const linkOf = (...typed: (string | undefined)[]): string | undefined =>
  typed.find(webAddressOf) ?? typed.find(Boolean);

export const joinAddress = ({ link }: { link?: string }): string | undefined => webAddressOf(link);
