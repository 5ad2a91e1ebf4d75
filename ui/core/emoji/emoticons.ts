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

const EMOTICONS =
  /(?<!\S)(?!(?<!\b(?:I|[Ww]e) )<3 [\p{L}\p{N}\p{Sc}%°])(?!B\)([^\S\n]+\S|(?<=\bA\).*|\([^()\n]*\))))(?!XD[^\S\n]+\d)\S+/gu;

/**
 * Turns the emoticons that stand alone into emoji. "<3" is also a limit, as in "<3 kg": where words follow, only "I <3" and "we <3"
 * mean a heart. "B)" is also an entry, as in "A) soup B) fish": then words follow, or "A)" stands before it. In "(plan B)" it ends
 * what stands in brackets. "XD" in front of a number is a code, as that of a flight.
 */
export const replaceEmoticons = (text: string): string =>
  text.replace(EMOTICONS, (word) => emojiOf.get(word) ?? word);
