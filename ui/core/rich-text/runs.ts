/** A piece of text between the same marks. */
export interface Run {
  text: string;
  marks: readonly string[];
}

/** Writes a mark around what it holds. */
type Enclose = (mark: string, inner: string) => string;

/**
 * Neighbours that share a mark stand together in it; the mark that reaches furthest encloses the others. Unless told
 * otherwise, a mark stands on both sides.
 */
export function writeRuns(
  runs: readonly Run[],
  enclose: Enclose = (mark, inner) => mark + inner + mark,
): string {
  let written = '';
  for (let start = 0, end = 0; start < runs.length; start = end) {
    const { text, marks } = runs[start] as Run;
    const ends = marks.map((mark) => {
      const next = runs.findIndex((run, at) => at > start && !run.marks.includes(mark));
      return next < 0 ? runs.length : next;
    });
    end = Math.max(start + 1, ...ends);
    const outer = marks[ends.indexOf(end)];
    const enclosed = runs.slice(start, end).map((run) => ({
      text: run.text,
      marks: run.marks.filter((mark) => mark !== outer),
    }));
    written += outer ? enclose(outer, writeRuns(enclosed, enclose)) : text;
  }
  return written;
}

/** A text, with the blanks at its start and at its end apart. */
export function splitEdges(text: string): [before: string, words: string, after: string] {
  const words = text.trim();
  const start = text.indexOf(words);
  return [text.slice(0, start), words, text.slice(start + words.length)];
}
