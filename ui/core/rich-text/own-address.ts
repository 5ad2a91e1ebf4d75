import type { Node } from '@tiptap/pm/model';
import { type EditorState, Plugin } from '@tiptap/pm/state';
import { Extension, getMarkRange } from '@tiptap/react';

/** What becomes a link by itself. "readme.md" and "build.sh" are files, though somebody owns such addresses. */
export const isAddress = (text: string): boolean => /^(https?:\/\/|www\.|mailto:)|^[^\s/@]+@/i.test(text);

/** The link that the caret is in or behind. */
function linkAt({ doc, schema: { marks }, selection: { $head } }: EditorState) {
  const range = marks.link && getMarkRange($head, marks.link);
  const mark = range && marks.link?.isInSet((doc.nodeAt(range.from) as Node).marks);
  return mark && { ...range, mark, text: doc.textBetween(range.from, range.to) };
}

/** Whoever corrects an address in their text, or writes on at its end, means where it leads as well: nobody sees the old one. */
export const OwnAddress = Extension.create({
  name: 'ownAddress',
  // Before the link itself, which makes one of any text over which an address is pasted.
  priority: 1001,
  addProseMirrorPlugins: () => [
    new Plugin({
      appendTransaction(_, before, now) {
        const [old, link] = before.doc === now.doc ? [] : [linkAt(before), linkAt(now)];
        if (!old || !link || old.text === link.text || !old.mark.eq(link.mark)) return null;
        const { href } = link.mark.attrs;
        const isOwn = isAddress(old.text) && href.endsWith(old.text);
        if (!isOwn || !isAddress(link.text) || /\s/.test(link.text)) return null;
        const attrs = { ...link.mark.attrs, href: href.slice(0, -old.text.length) + link.text };
        return now.tr.addMark(link.from, link.to, link.mark.type.create(attrs));
      },
      props: {
        // One that is pasted over another takes its place. It would only be where the old one leads.
        handlePaste({ state, dispatch }, _, { content }) {
          const { doc, schema, selection, tr } = state;
          const { from, to } = selection;
          const pasted = content.textBetween(0, content.size).trim();
          const isLink = schema.marks.link && doc.rangeHasMark(from, to, schema.marks.link);
          if (!isLink || !isAddress(doc.textBetween(from, to)) || !isAddress(pasted) || /\s/.test(pasted))
            return false;
          dispatch(tr.insertText(pasted, from, to));
          return true;
        },
      },
    }),
  ],
});
