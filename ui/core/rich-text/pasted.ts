import { Slice } from '@tiptap/pm/model';
import { Plugin } from '@tiptap/pm/state';
import { Extension } from '@tiptap/react';

/** What mails and other programs copy for an empty line. The editor knows it as a paragraph alone. */
const EMPTY_LINE = /<div\b[^>]*>\s*<br\b[^>]*>\s*<\/div>/gi;

/** A formatted text from elsewhere keeps its lines. */
export const Pasted = Extension.create({
  name: 'pasted',
  addProseMirrorPlugins: () => [
    new Plugin({
      props: {
        transformPastedHTML: (html) => html.replace(EMPTY_LINE, '<p><br></p>'),
        /** Behind words the first of several entries would become a part of them, and all others had the wrong number. */
        transformPasted(slice, { state }) {
          const { $from } = state.selection;
          const [first] = slice.content.content;
          const isList = first?.type.name.endsWith('List') && first.childCount > 1;
          return isList && $from.depth === 1 && $from.parentOffset > 0
            ? new Slice(slice.content, 0, slice.openEnd)
            : slice;
        },
      },
    }),
  ],
});
