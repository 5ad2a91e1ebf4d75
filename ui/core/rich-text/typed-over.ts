import { closeHistory } from '@tiptap/pm/history';
import { Plugin } from '@tiptap/pm/state';
import { Extension } from '@tiptap/react';

/**
 * Undoes what was typed over a selected text by itself. The history joins all that is written without a pause into one step:
 * it would take the selected text away as well, and bring only the new one back.
 */
export const TypedOver = Extension.create({
  name: 'typedOver',
  addProseMirrorPlugins: () => [
    new Plugin({
      appendTransaction: (_, before, { selection, tr }) =>
        selection.empty || selection.eq(before.selection) ? null : closeHistory(tr),
    }),
  ],
});
