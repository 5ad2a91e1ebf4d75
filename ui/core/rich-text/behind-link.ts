import { Plugin, TextSelection } from '@tiptap/pm/state';
import { AddMarkStep } from '@tiptap/pm/transform';
import { Extension } from '@tiptap/react';

/**
 * The next words go on behind the text that was linked, as by an address pasted over it. It would stay selected, and they would
 * take its place.
 */
export const BehindLink = Extension.create({
  name: 'behindLink',
  addProseMirrorPlugins: () => [
    new Plugin({
      appendTransaction(done, _, { selection: { empty, to }, schema: { marks }, tr }) {
        const isLinked = done.some(({ steps }) =>
          steps.some((step) => step instanceof AddMarkStep && step.mark.type === marks.link),
        );
        if (!isLinked || empty || !marks.link) return null;
        return tr.setSelection(TextSelection.create(tr.doc, to)).removeStoredMark(marks.link);
      },
    }),
  ],
});
