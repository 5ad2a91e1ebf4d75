const EMOTICON_TABLE: Record<string, string> = {
  '🙂': ':) :-)',
  '🙁': ':( :-(',
  '😄': ':D :-D',
  '😉': ';) ;-)',
  '😛': ':P :-P :p :-p',
  '😢': ":'(",
  '😮': ':O :-O :o :-o',
  '😐': ':| :-|',
  '❤️': '<3',
  '😕': ':/ :-/',
  '😘': ':* :-*',
  '😎': 'B) B-)',
  '😆': 'xD XD',
  '😠': '>:( >:-(',
  '😺': ':3',
};

const emojiOf = new Map(
  Object.entries(EMOTICON_TABLE).flatMap(([emoji, texts]) => texts.split(' ').map((text) => [text, emoji])),
);

/** What a limit is measured in. */
const UNITS =
  '[%°Ω]|(?:[km]?g|[ckmµ]?m|m?l|h|s|min|pcs|bar|[km]?Pa|[kM]?Hz|[km]?[AVW]|dB|ppm|(?:hour|day|week|month|year)s)\\b';
const EMOTICONS = new RegExp(
  `(?<!\\S)(?!<3 (?:${UNITS}))(?!B\\)([^\\S\\n]+\\S|(?<=\\bA\\).*|\\([^()\\n]*\\))))\\S+`,
  'g',
);

/**
 * Turns the emoticons that stand alone into emoji. "<3" is also a limit, as in "<3 kg", and "B)" an entry, as in "A) soup B) fish":
 * then words follow, or "A)" stands before it. In "(plan B)" it ends what stands in brackets.
 */
export const replaceEmoticons = (text: string): string =>
  text.replace(EMOTICONS, (word) => emojiOf.get(word) ?? word);
