/** What the signs of Markdown do while one writes: they format words, and leave alone what only looks like it. */

import { BulletList, OrderedList } from '@tiptap/extension-list';
import type { Node, ResolvedPos } from '@tiptap/pm/model';
import { Plugin } from '@tiptap/pm/state';
import { Extension, InputRule, markInputRule, wrappingInputRule } from '@tiptap/react';

/** Behind a letter a sign is part of a word, unless the words of the script have no blanks between them. */
const LETTER = '(?![\\p{sc=Han}\\p{sc=Hira}\\p{sc=Kana}\\p{sc=Thai}])[\\p{L}\\p{N}_]';
const NOT_IN_WORD = `(?<!${LETTER})`;
const NOT_BEFORE_WORD = `(?!${LETTER})`;
/** A star is part of a pattern in "(ab)*", ".*log.*", "logs/*amber*" and "gauge-*-log", of "19%*B2*C2", and alone in quotes. */
const NOT_IN_PATTERN = `${NOT_IN_WORD}(?<![)\\]}%€.\\\\/>-]|["'[](?=\\*["'\\]]))`;
/** Formatted words begin with neither a blank nor what goes on from before: "*.js" and "* 3" do not. */
const WORDS = '(?![\\s*~.,;:/])';
const END_OF_WORDS = '(?<![\\s*~,;/(])';

/** By the mark that they give, with the words alone as a group. */
export const TYPED_MARKS: Record<string, string> = {
  bold: `${NOT_IN_PATTERN}(?<!\\*)\\*\\*${WORDS}([^*\\n]+)${END_OF_WORDS}\\*\\*`,
  italic: `${NOT_IN_PATTERN}(?<!\\*)\\*${WORDS}([^*\\n]+)${END_OF_WORDS}\\*`,
  strike: `${NOT_IN_PATTERN}(?<!~)~~${WORDS}([^~\\n]+)${END_OF_WORDS}~~`,
  code: `${NOT_IN_WORD}(?<!\`)\`([^\`\\n]+)\``,
};

/** Formatted words within a longer text, also with one format in another; or, as the second group, a sign that formats nothing. */
export const TYPED_SIGNS = new RegExp(
  [
    `${NOT_IN_WORD}(?<!\`)\`[^\`\\n]+\``,
    '\\[[^\\]\\n]+\\]\\([^\\s()]+\\)',
    `${NOT_IN_PATTERN}(?<![*~])(\\*{1,3}|~~)${WORDS}[^\\n]*?(?<![\\s,;/(])\\1(?![*~])${NOT_BEFORE_WORD}`,
    '([*_~`])',
  ].join('|'),
  'gu',
);

/** Lines that say "more than", as "> 20 kg" and "> £500", and quote nobody. "> 1. Who?" does. */
export const MORE_THAN = /(?:> [£$€¥₹]?\d+(?:[.,]\d+)*(?![\d.)]).*(?:\n|(?![\s\S])))+(?!>)/.source;

/** The entry below which somebody has typed the mark of the next one, which that had already. */
let marked: Node | null = null;

/**
 * Many write the mark of each entry by hand, also of one that has it already: "2. " in the second does not stand there twice.
 * Another number begins a list of its own, as the next date does, but not behind that mark: "2. 5. Street" is an address.
 */
const ownMark = new InputRule({
  find: /^(?:(\d{1,9})\.|[-*])[^\S\n]$/,
  handler({ state, range, match: [, number] }) {
    const at = state.doc.resolve(range.from);
    const list = at.depth > 2 ? at.node(-2) : undefined;
    if (at.index(-1) > 0 || list?.type.name !== (number ? 'orderedList' : 'bulletList')) return;
    const [start, place] = [Number(number), at.index(-2)];
    const above = list.maybeChild(place - 1);
    const { tr } = state;
    if (!number || start === list.attrs.start + place) {
      marked = above;
      tr.delete(range.from, range.to);
      return;
    }
    if (!above || above === marked || number.length > 2) return;
    tr.delete(range.from, range.to);
    tr.split(at.before(-1), 1, [{ type: list.type, attrs: { ...list.attrs, start } }]);
  },
});

/** "# of tablets: 4" counts them, and is no heading. */
const numberOf = new InputRule({
  find: /^of\s$/,
  handler({ state: { doc, schema, tr }, range: { from, to } }) {
    const paragraph = doc.resolve(from).parent.attrs.level === 1 && schema.nodes.paragraph;
    if (paragraph) tr.setBlockType(from, to, paragraph).insertText('# of ', from, to);
  },
});

/**
 * What was typed last where a number says that it was meant as it stands: the second star of a code for a phone or a door, as in
 * "*21*0163#", and the blank in "# 7 is broken" and "> £500", which would lose their signs as a heading and a quote.
 */
function signBefore(at: ResolvedPos, typed: string): string | undefined {
  if (/\d$/.test(at.nodeBefore?.text ?? '')) return /\d/.test(typed) ? '*' : undefined;
  const isMarked = at.parent.attrs.level === 1 || (at.depth > 1 && at.node(-1).type.name === 'blockquote');
  return at.parentOffset === 0 && isMarked ? ' ' : undefined;
}

export const TypedMarks = Extension.create({
  name: 'typedMarks',
  // Before the rules that begin a list.
  priority: 200,
  addInputRules() {
    const { marks } = this.editor.schema;
    const formats = Object.entries(TYPED_MARKS).flatMap(([name, pattern]) => {
      const type = marks[name];
      return type ? [markInputRule({ find: new RegExp(`${pattern}$`, 'u'), type })] : [];
    });
    return [ownMark, numberOf, ...formats];
  },
  addProseMirrorPlugins() {
    const { editor } = this;
    return [
      new Plugin({
        props: {
          handleTextInput({ state }, from, to, typed) {
            if (from !== to || !/^[\d£$€¥₹]$/.test(typed)) return false;
            const sign = signBefore(state.doc.resolve(from), typed);
            if (!sign || !state.plugins.some((plugin) => plugin.getState(state)?.text === sign)) return false;
            return editor.chain().undoInputRule().insertContent(typed).run();
          },
        },
      }),
    ];
  },
});

/** A list that begins with the number that was typed. "2024. " begins a sentence, and a pasted "B. Brown" is a name. */
export const NumberedList = OrderedList.extend({
  addInputRules() {
    return [
      wrappingInputRule({
        find: /^(\d{1,2})\.[^\S\n]$/,
        type: this.type,
        getAttributes: ([, start]) => ({ start: Number(start) }),
        joinPredicate: ([, start], { childCount, attrs }) => childCount + attrs.start === Number(start),
      }),
    ];
  },
  addProseMirrorPlugins: () => [],
});

/** A list that begins with "- " or "* ". "+ £4.50" is a sum, and "-" alone in its line says "none". */
export const BulletedList = BulletList.extend({
  addInputRules() {
    return [wrappingInputRule({ find: /^\s*[-*][^\S\n]$/, type: this.type })];
  },
});

/** Those of the editor's own rules that change a block. Its marks take any pair of signs, its rule any line that begins so. */
export const TYPED_BLOCKS = ['blockquote', 'bulletList', 'codeBlock', 'heading', 'orderedList'];
