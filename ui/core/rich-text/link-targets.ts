import { Plugin } from '@tiptap/pm/state';
import { Extension } from '@tiptap/react';

/** Tells where a link in a text leads to anyone who points at it. A title of the link itself would be part of the text. */
export const LinkTargets = Extension.create({
  name: 'linkTargets',
  addProseMirrorPlugins: () => [
    new Plugin({
      props: {
        handleDOMEvents: {
          mouseover({ dom }, { target }) {
            const link = target instanceof Element ? target.closest('a') : null;
            if (dom.parentElement) dom.parentElement.title = link?.getAttribute('href') ?? '';
          },
        },
      },
    }),
  ],
});
