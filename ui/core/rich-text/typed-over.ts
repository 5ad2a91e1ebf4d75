import { closeHistory } from '@tiptap/pm/history';
import { Plugin } from '@tiptap/pm/state';
import { Extension } from '@tiptap/react';

/**
 * Undoes by itself what was typed over a selected text, pasted or taken away. The history joins all that is done without a pause
 * into one step: it would take what was written before away as well, and nothing would bring back the text that was lost by
 * accident.
 */
export const TypedOver = Extension.create({
  name: 'typedOver',
  addProseMirrorPlugins() {
    let isDeleting = false;
    return [
      new Plugin({
        // What was dragged is selected for a moment only, until it has the blanks around it.
        appendTransaction: (steps, before, { selection, tr }) =>
          selection.empty ||
          selection.eq(before.selection) ||
          steps.some((step) => step.getMeta('uiEvent') === 'drop')
            ? null
            : closeHistory(tr),
        props: {
          handleDOMEvents: {
            paste(view) {
              const beginStep = () => view.dispatch(closeHistory(view.state.tr));
              beginStep();
              // What is typed on behind it is a step of its own.
              queueMicrotask(beginStep);
            },
          },
          handleKeyDown({ state, dispatch }, { key }) {
            const wasDeleting = isDeleting;
            isDeleting = key === 'Backspace' || key === 'Delete';
            if (isDeleting && !wasDeleting) dispatch(closeHistory(state.tr));
          },
        },
      }),
    ];
  },
});
