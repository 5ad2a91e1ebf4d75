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

/** What a limit is measured in, also by colleagues who write German, Spanish or Polish. */
const UNITS = `[%°Ω€£$]|zł|(?:${[
  '[km]?g|[ckmµ]?m|m?l|h|s|min|pcs|bar|[km]?Pa|[kM]?Hz|[km]?[AVW]|dB|ppm',
  '(?:second|minute|hour|day|week|month|year|metre|litre|volt|euro)s',
  '(?:Sekund|Minut|Stund|Woch)en|(?:Tag|Monat|Jahr)en?|Meter|Liter|Volt|Euro',
  '(?:segundo|minuto|hora|día|semana|año|metro|litro)s|meses',
  '(?:sekund|minut|godzin)y|dni|tygodnie|lata',
].join('|')})\\b`;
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
