/** Whatever is moved within a description, by cutting and pasting or by dragging: each word stands there once, in its place. */
import { act, render, screen } from '@testing-library/react';
import type { Editor } from '@tiptap/react';
import { expect, it } from 'vitest';
import { pick, type Random, randomFrom } from '../../core/text/random';
import { RichDescriptionEditor } from './RichDescriptionEditor';
import { randomDocument } from './random-documents';

/** A random document in which no word stands twice. */
function numberedDocument({ schema }: Editor, random: Random) {
  let count = 0;
  const asJson = JSON.stringify(randomDocument(schema, random));
  return JSON.parse(asJson, (key, value) => {
    if (key !== 'text') return value;
    return Array.from({ length: 1 + Math.floor(random() * 4) }, () => `w${++count}z `).join('');
  });
}

const wordsOf = ({ state: { doc } }: Editor, from = 0, to = doc.content.size): string[] =>
  doc.textBetween(from, to, ' ', ' ').match(/w\d+z/g) ?? [];

function fire(editor: Editor, type: string, data: object): void {
  const event = Object.assign(new Event(type, { bubbles: true, cancelable: true }), data);
  act(() => void editor.view.dom.dispatchEvent(event));
}

function clipboard() {
  const held = new Map<string, string>();
  return {
    files: [],
    items: [],
    clearData: () => held.clear(),
    getData: (type: string) => held.get(type) ?? '',
    setData: (type: string, text: string) => void held.set(type, text),
  };
}

/** Where somebody may put what they move: beside any word, and in an empty line. */
function places({ state: { doc } }: Editor): number[] {
  const found: number[] = [];
  doc.descendants((node, at) => {
    if (node.isTextblock) found.push(at + 1, at + 1 + node.content.size);
    for (const { index } of (node.text ?? '').matchAll(/ /g)) found.push(at + index);
  });
  return found;
}

/** Selects some words; the cells of a table are moved as cells. */
function selectWords(editor: Editor, random: Random): string[] {
  const found: { from: number; to: number }[] = [];
  editor.state.doc.descendants(({ text = '' }, at) => {
    for (const { 0: word, index } of text.matchAll(/\w+/g))
      found.push({ from: at + index, to: at + index + word.length });
  });
  const first = Math.floor(random() * found.length);
  const last = Math.min(found.length - 1, first + Math.floor(random() * 5));
  const [from = 0, to = 0] = [found[first]?.from, found[last]?.to];
  act(() => void editor.commands.setTextSelection({ from, to }));
  const holdsCells = editor.state.doc.slice(from, to).toString().includes('tableCell');
  return holdsCells ? selectWords(editor, random) : wordsOf(editor, from, to);
}

/** The words of the text once others have come to a place. */
const wordsWith = (editor: Editor, at: number, moved: string[]): string[] => [
  ...wordsOf(editor, 0, at),
  ...moved,
  ...wordsOf(editor, at),
];

/** Moves the selected words, and says in which order all should stand now. */
const MOVES: [how: string, (editor: Editor, random: Random, moved: string[]) => string[]][] = [
  [
    'cut and pasted',
    (editor, random, moved) => {
      const clipboardData = clipboard();
      fire(editor, 'cut', { clipboardData });
      const at = pick(random, places(editor));
      act(() => void editor.commands.setTextSelection(at));
      const expected = wordsWith(editor, at, moved);
      fire(editor, 'paste', { clipboardData });
      return expected;
    },
  ],
  [
    'dragged',
    (editor, random, moved) => {
      const { view, state } = editor;
      const { from, to } = state.selection;
      const at = pick(
        random,
        places(editor).filter((place) => place <= from || place >= to),
      );
      const rest = (words: string[]) => words.filter((word) => !moved.includes(word));
      const expected = [...rest(wordsOf(editor, 0, at)), ...moved, ...rest(wordsOf(editor, at))];
      const slice = state.selection.content();
      Object.assign(view, { dragging: { slice, move: true }, posAtCoords: () => ({ pos: at, inside: -1 }) });
      fire(editor, 'drop', { dataTransfer: clipboard(), clientX: 1, clientY: 1 });
      return expected;
    },
  ],
  [
    'dragged here from elsewhere',
    (editor, random, moved) => {
      act(() => void editor.commands.deleteSelection());
      const at = pick(random, places(editor));
      const expected = wordsWith(editor, at, moved);
      Object.assign(editor.view, { posAtCoords: () => ({ pos: at, inside: -1 }) });
      const dataTransfer = clipboard();
      dataTransfer.setData('text/html', moved.join(' '));
      fire(editor, 'drop', { dataTransfer, clientX: 1, clientY: 1 });
      return expected;
    },
  ],
];

it.each(MOVES)(
  'words that are %s stand there once and in order, and the next ones behind them',
  (how, move) => {
    render(<RichDescriptionEditor value="" />);
    const { editor } = screen.getByRole('textbox', { name: 'Description' }) as HTMLElement & {
      editor: Editor;
    };
    for (let seed = 1; seed <= 300; seed++) {
      const random = randomFrom(seed * 7919);
      act(() => void editor.commands.setContent(numberedDocument(editor, random)));
      const before = editor.state.doc;
      const moved = selectWords(editor, random);
      const expected = move(editor, random, moved);
      expect(wordsOf(editor), `${moved} in ${before}`).toEqual(expected);
      const { doc, selection } = editor.state;
      expect(wordsOf(editor, 0, selection.head).at(-1), `${moved} in ${before}`).toBe(moved.at(-1));
      // Nobody has chosen the letter before which they let go.
      if (how === 'dragged') expect(doc.textBetween(0, doc.content.size, ' ', ' ')).not.toContain('zw');
    }
  },
);
