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

/**
 * Turns the emoticons that stand alone into emoji. "B)" is also an entry, as in "A) soup B) fish": then words follow, or "A)"
 * stands before it.
 */
export const replaceEmoticons = (text: string): string =>
  text.replace(/(?<!\S)(?!B\)([^\S\n]+\S|(?<=\bA\).*)))\S+/g, (word) => emojiOf.get(word) ?? word);
