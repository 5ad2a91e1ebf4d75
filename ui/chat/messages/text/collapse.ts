/** A longer message shows so many lines at first, and so many more characters at each press. */
export const COLLAPSE_LINES = 13;
export const COLLAPSE_STEP_CHARS = 800;

/** Share of a text above which it counts as code. */
const CODE_HEAVY = 0.6;

/** Whether most of a text is fenced code and tables: half of one is of no use. */
export function isCodeHeavy(text: string): boolean {
  const fenced = text.match(/```[\s\S]*?```/g) ?? [];
  const tables = text.match(/^[ \t]*\|.*\|[ \t]*(?:\n[ \t]*\|.*\|[ \t]*)+$/gm) ?? [];
  const length = [...fenced, ...tables].reduce((sum, part) => sum + part.length, 0);
  return length / Math.max(text.length, 1) > CODE_HEAVY;
}

/** The beginning of a text without the code block that it would cut through. */
export function trimCollapsedText(text: string): string {
  const fences = [...text.matchAll(/```/g)];
  const whole = fences.length % 2 === 1 ? text.slice(0, fences.at(-1)?.index).trimEnd() : text;
  return whole.replace(/[ \t]+$/, '');
}
