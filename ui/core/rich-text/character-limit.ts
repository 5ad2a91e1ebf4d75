import type { Node } from '@tiptap/pm/model';
import { type EditorState, Plugin, type Transaction } from '@tiptap/pm/state';
import { Extension } from '@tiptap/react';

/** An emoji counts as one, and is never cut in two. */
export const countCharacters = (doc: Node): number => [...doc.textContent].length;

/** The place in the document where its first `count` characters end. */
function endOfFirst(doc: Node, count: number): number {
  let left = count;
  let end = 0;
  doc.descendants((node, at) => {
    if (left === 0 || !node.text) return;
    const taken = [...node.text].slice(0, left);
    left -= taken.length;
    end = at + taken.join('').length;
  });
  return end;
}

/**
 * Takes back what a change added over the limit. It ends at the caret, so that nothing is lost that was there before.
 * A text that is too long already may change as long as it does not grow.
 */
export function withoutExcess(
  before: EditorState,
  { doc, selection, tr }: EditorState,
  limit: number,
): Transaction | null {
  const excess = countCharacters(doc) - Math.max(limit, countCharacters(before.doc));
  if (excess <= 0) return null;
  const caret = selection.to;
  const written = countCharacters(doc.cut(0, caret));
  return tr.delete(endOfFirst(doc, written - excess), caret);
}

export const characterLimit = (limit: number) =>
  Extension.create({
    name: 'characterLimit',
    addProseMirrorPlugins: () => [
      new Plugin({ appendTransaction: (_, before, after) => withoutExcess(before, after, limit) }),
    ],
  });
