/** Typographic characters with what a plain keyboard gives for them. Written as code points: many look alike. */
const TYPOGRAPHY_MAP: Record<string, string> = {
  '\u2010': '-', // hyphen
  '\u2011': '-', // non-breaking hyphen
  '\u2012': '-', // figure dash
  '\u2013': '-', // en dash
  '\u2014': '-', // em dash
  '\u2015': '-', // horizontal bar
  '\u2212': '-', // minus sign
  '\u2018': "'", // left single quotation mark
  '\u2019': "'", // right single quotation mark
  '\u201a': "'", // single low-9 quotation mark
  '\u201b': "'", // single high-reversed-9 quotation mark
  '\u201c': '"', // left double quotation mark
  '\u201d': '"', // right double quotation mark
  '\u201e': '"', // double low-9 quotation mark
  '\u201f': '"', // double high-reversed-9 quotation mark
  '\u2032': "'", // prime
  '\u2033': '"', // double prime
  '\u2190': '<-',
  '\u2191': '^',
  '\u2192': '->',
  '\u2193': 'v',
  '\u2194': '<->',
  '\u21d2': '=>',
  '\u2026': '...', // horizontal ellipsis
  '\u2022': '-', // bullet
  '\u00b7': '-', // middle dot
  '\u00a0': ' ', // no-break space
  '\u2007': ' ', // figure space
  '\u2009': ' ', // thin space
  '\u200a': ' ', // hair space
  '\u202f': ' ', // narrow no-break space
  '\u2044': '/', // fraction slash
  // Zero-width marks go; the joiner (U+200D) holds emoji together and stays.
  '\u200b': '',
  '\u200c': '',
  '\ufeff': '',
};

const TYPOGRAPHIC = new RegExp(`[${Object.keys(TYPOGRAPHY_MAP).join('')}]`, 'g');

/** Reduces what a person sends to the characters of a plain keyboard. Anything but a text gives the empty text. */
export function normalizeTypography(text: unknown): string {
  if (typeof text !== 'string') return '';
  return text.replace(TYPOGRAPHIC, (character) => TYPOGRAPHY_MAP[character] ?? character);
}
