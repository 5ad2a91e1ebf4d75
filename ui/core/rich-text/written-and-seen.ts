/** For tests of what becomes of a text: how it is written as a person does it, and what is seen of it then. */

import type { Editor } from '@tiptap/react';
import { pick, type Random, several } from '../text/random';

const BLOCKS = new Set(['P', 'LI', 'H1', 'H2', 'H3', 'BLOCKQUOTE', 'PRE', 'OL', 'UL', 'DIV', 'FIGURE']);
const FORMATS: Record<string, string> = { STRONG: 'b', EM: 'i', S: 's', CODE: 'c' };

/** What somebody sees: the lines of a text with the marks of their entries, and the formats of each character. */
export function seen(root: Element): string[] {
  const lines = [''];
  const begin = () => {
    if (lines.at(-1) !== '') lines.push('');
  };
  const read = (node: Node, formats: string): void => {
    if (node instanceof Text) {
      for (const sign of node.data) {
        if (sign === '\n') lines.push('');
        else lines[lines.length - 1] += /\s/.test(sign) ? sign : sign + formats;
      }
      return;
    }
    if (!(node instanceof HTMLElement)) return;
    const { tagName } = node;
    if (tagName === 'BR') {
      lines.push('');
      return;
    }
    if (tagName === 'IMG') {
      for (const sign of node.getAttribute('alt') ?? '') lines[lines.length - 1] += sign + formats;
      return;
    }
    if (tagName === 'FIGCAPTION') return;
    if (BLOCKS.has(tagName)) begin();
    if (tagName === 'LI') {
      const list = node.parentElement as HTMLElement;
      let number = Number(list.getAttribute('start') ?? 1) - 1;
      for (const item of list.children) {
        number = Number(item.getAttribute('value') ?? number + 1);
        if (item === node) break;
      }
      lines[lines.length - 1] += list.tagName === 'OL' ? `${number}. ` : '• ';
      for (const child of node.children[0]?.tagName === 'P' ? node.children[0].childNodes : node.childNodes)
        read(child, formats);
      for (const child of node.children[0]?.tagName === 'P' ? [...node.childNodes].slice(1) : [])
        read(child, formats);
      begin();
      return;
    }
    if (tagName === 'BLOCKQUOTE') {
      const start = lines.length - 1;
      for (const child of node.childNodes) read(child, formats);
      for (let at = start; at < lines.length; at += 1) if (lines[at]) lines[at] = `| ${lines[at]}`;
      begin();
      return;
    }
    const start = lines.length - 1;
    const isInBlock = tagName === 'CODE' && node.parentElement?.tagName === 'PRE';
    const format = isInBlock ? '' : (FORMATS[tagName] ?? '');
    for (const child of node.childNodes)
      read(child, [...new Set([...formats, ...format])].toSorted().join(''));
    if (/^H\d/.test(tagName)) lines[start] = lines[start]?.trimStart() ?? '';
    if (BLOCKS.has(tagName)) begin();
  };
  read(root, '');
  // A list or quote that is written by hand is one for its readers, and an empty entry is none.
  return lines
    .map((line) =>
      line
        .replace(/^\s*[-*•](\s+|$)/, '• ')
        .replace(/^\s*>\s*/, '| ')
        .trimEnd(),
    )
    .map((line) => line.replace(/^(•|\d+\.|\|)\s+/, '$1 '))
    .filter((line) => !/^([•|-]|\d+\.|\s)*$/.test(line));
}

/** As keys do it: one character after the other, with the rules of the editor. */
function type({ view }: Editor, text: string): void {
  for (const sign of text) {
    const { from, to } = view.state.selection;
    if (sign === '\n') {
      const enter = new KeyboardEvent('keydown', { key: 'Enter', shiftKey: true });
      view.someProp('handleKeyDown', (handle) => handle(view, enter));
      continue;
    }
    const insert = () => view.state.tr.insertText(sign, from, to);
    if (!view.someProp('handleTextInput', (handle) => handle(view, from, to, sign, insert)))
      view.dispatch(insert());
  }
}

const PIECES = [
  ...[
    ' ',
    ' ',
    ' ',
    '\n',
    '\n',
    '  ',
    '    ',
    '\t',
    ', ',
    '. ',
    ': ',
    '! ',
    '(',
    ')',
    '“',
    '”',
    '…',
    ' – ',
    ' ↓ ',
  ],
  ...[
    '*',
    '*',
    '**',
    '**',
    '_',
    '__',
    '~~',
    '~',
    '`',
    '***',
    '* ',
    '- ',
    '> ',
    '# ',
    '10. ',
    '3. ',
    '1) ',
    'B. ',
    'A) ',
  ],
  ...[
    'word',
    'two words',
    '2 * 3',
    '*args, **kwargs',
    'SELECT * FROM a;',
    '*.js',
    '__init__',
    '*/5 * * * *',
    'a*b*c',
    '5%',
  ],
  ...[
    'شكرا',
    'می‌خواهم',
    'שלום',
    'これは',
    '「重要」',
    '。',
    '重要：',
    '👍',
    '👩‍💻',
    'naïve',
    "it's",
    '<b>',
    '&amp;',
    '\\',
  ],
  ...['\n  ', '\n    ', '\n\t', '\n# ', '\n- ', '\n5. ', '\n> ', '**bold** '],
  ...['readme.md', 'https://a.test/x_y', 'www.a.test', '[x]', 'a|b'],
];
/** What people write, and what only looks like formatting. */
export const randomText = (random: Random): string =>
  several(random, 12, () => pick(random, PIECES)).join('');

const LOOKS_FORMATTED = [
  ...['SELECT * FROM a;', '*.js', '2 * 3 * 4', '*/5 * * * *', '*args, **kwargs', 'x ** 2', 'snake_case_name'],
  ...[
    '__init__',
    '~5%',
    'B. Brown',
    'A) soup',
    'Sales ↓ 5%',
    'می‌خواهم',
    'readme.md',
    '(see below)',
    'a_b * c_d',
    '--- Sunday ---',
    '---> p. 4',
    '# of tablets: 4',
  ],
];
/** Signs that format nothing: all of them stay where they were written. */
export const randomPlainText = (random: Random): string =>
  several(random, 6, () => pick(random, LOOKS_FORMATTED)).join(' ');

/** The ways in which a text comes into a field. */
export const WRITING = {
  typed: type,
  pasted: ({ view }: Editor, text: string) => void view.pasteText(text),
};
