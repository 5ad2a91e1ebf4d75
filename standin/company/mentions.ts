/** Anyone who is mentioned in a text stands there as `@101`, and everybody as `@all`. */
const MENTION = /(?<![\w@/.])@(all|\d+)(?![\w@])/g;

export interface Mention {
  /** Employee id. */
  who: number | 'all';
  start: number;
  end: number;
}

export const mentionsIn = (text: string): Mention[] =>
  [...text.matchAll(MENTION)].map(({ 0: typed, 1: who, index }) => ({
    who: who === 'all' ? who : Number(who),
    start: index,
    end: index + typed.length,
  }));

/** The text as people read it: with names. */
export const withNames = (text: string, nameOf: (employee: number) => string | undefined): string =>
  text.replace(MENTION, (typed, who) => {
    const name = who === 'all' ? who : nameOf(Number(who));
    return name ? `@${name}` : typed;
  });
