const ENTRY = String.raw`(?:[-*+]|\d+[.)])\s`;
const FENCE = '`{3,}';

/** Code, which stays as it is, and then what Markdown would read as something else. */
const LOOSE = new RegExp(
  [
    String.raw`(?<=^(?:[ >]|${ENTRY})*)(${FENCE})[^${'`'}\n]*\n(?:.*\n)*?[ >]*\1`,
    '`[^`\\n]+`',
    // A list that begins with 2 below a text.
    String.raw`(?<=^(?!${ENTRY})\S.*)(\n)(?=\d+[.)]\s)`,
    // The end of a line, unless the next one stands apart by itself.
    String.raw`(?<=\S)\n(?!\s|[|>]|${FENCE}|(?:[#*+-]+|\d+[.)])(?:\s|$))`,
    // "60*40*20", and the name of a server.
    String.raw`(?<=\d)\*(?=\d)`,
    String.raw`(?<!\S)\\\\(?=\w)`,
  ].join('|'),
  'gm',
);
const SIGNS: Record<string, string> = { '\n': '  \n', '*': '\\*', '\\\\': '\\\\\\\\' };

/** A description as the assistant writes it, half Markdown and half plain text: it is read as it looks. */
export const fromLooseMarkdown = (text: string): string =>
  text.replace(LOOSE, (found, _, beforeList) => (beforeList ? '\n\n' : (SIGNS[found] ?? found)));
