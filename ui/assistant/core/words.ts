/** Finds any of these whole words or phrases, however they are capitalised. */
export const words = (alternatives: string): RegExp => new RegExp(`\\b(?:${alternatives})\\b`, 'i');

export const normalizeQuotes = (text: string): string => text.replace(/[‘’‛′]/g, "'").replace(/[“”‟″]/g, '"');

export const oneLine = (text: unknown): string =>
  String(text ?? '')
    .replace(/\s+/g, ' ')
    .trim();

/** The beginning of a text, without half an emoji at its end. */
export const cut = (text: string, length: number): string =>
  text.slice(0, length).replace(/[\ud800-\udbff]$/, '');

/** The small-lettered words of a text that are longer than `length` and tell it from others. */
export const tellingWords = (text: string, common: ReadonlySet<string>, length: number): string[] =>
  (text.toLowerCase().match(/[\p{L}\p{M}\p{N}]+/gu) ?? []).filter(
    (word) => word.length > length && !common.has(word),
  );

/** Scripts that put no blanks between their words. */
export const WITHOUT_BLANKS =
  /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Thai}\p{Script=Lao}\p{Script=Khmer}\p{Script=Myanmar}]/u;
