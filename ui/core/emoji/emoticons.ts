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

/** What a limit counts or is measured in. Its nouns are known by their endings, in English as in the languages around it. */
const UNITS = `[%°Ω€£$]|zł|(?:${[
  '[km]?g|[ckmµ]?m|m?l|h|s|min|pcs|stk|bar|[km]?Pa|[kM]?Hz|[km]?[AVW]|dB|ppm|kr',
  'people|Tage|Jahre|Volt|Euro|dni|tygodnie|lata|år|mnd|kolli|(?:sekund|minut|godzin)y',
  '(?!this|thanks)\\p{L}{3,}s|\\p{L}{2,}e[nr]',
].join('|')})(?!\\p{L})`;
const EMOTICONS = new RegExp(
  `(?<!\\S)(?!<3 (?:${UNITS}))(?!B\\)([^\\S\\n]+\\S|(?<=\\bA\\).*|\\([^()\\n]*\\))))\\S+`,
  'gu',
);

/**
 * Turns the emoticons that stand alone into emoji. "<3" is also a limit, as in "<3 kg", and "B)" an entry, as in "A) soup B) fish":
 * then words follow, or "A)" stands before it. In "(plan B)" it ends what stands in brackets.
 */
export const replaceEmoticons = (text: string): string =>
  text.replace(EMOTICONS, (word) => emojiOf.get(word) ?? word);
