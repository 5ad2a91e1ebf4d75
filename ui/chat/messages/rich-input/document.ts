import { Blockquote } from '@tiptap/extension-blockquote';
import { ListItem } from '@tiptap/extension-list';
import { InputRule, Node } from '@tiptap/react';
import { StarterKit } from '@tiptap/starter-kit';
import { emojiAttributes, emojiUrl, GLYPH } from './emoji-html';

/** An emoji with a picture. */
export const Emoji = Node.create({
  name: 'emoji',
  group: 'inline',
  inline: true,
  atom: true,
  selectable: false,
  addAttributes: () => ({ glyph: { default: '', rendered: false } }),
  parseHTML: () => [
    {
      tag: 'img[data-glyph]',
      getAttrs: (image) => ({ glyph: image.getAttribute('data-glyph') || image.getAttribute('alt') }),
    },
  ],
  renderHTML: ({ node }) => ['img', emojiAttributes(node.attrs.glyph)],
  renderText: ({ node }) => node.attrs.glyph,
  addInputRules() {
    return [
      new InputRule({
        find: (text) => {
          const last = [...text.matchAll(GLYPH)].at(-1);
          const isTyped = last && last.index + last[0].length === text.length && emojiUrl(last[0]);
          return isTyped ? { index: last.index, text: last[0] } : null;
        },
        handler: ({ state, range, match }) => {
          state.tr.replaceWith(range.from, range.to, this.type.create({ glyph: match[0] }));
        },
      }),
    ];
  },
});

/**
 * What a chat text can hold: nothing that ChatMarkdown has no form for. Pasted lists within lists follow each other, and a
 * line of dashes stays one.
 */
export const CHAT_DOCUMENT = [
  StarterKit.configure({
    heading: { levels: [1, 2, 3] },
    link: { openOnClick: false, autolink: false },
    blockquote: false,
    horizontalRule: false,
    listItem: false,
    trailingNode: false,
    underline: false,
  }),
  Blockquote.extend({ content: 'paragraph+' }),
  ListItem.extend({
    content: 'paragraph+',
    addKeyboardShortcuts() {
      return {
        Enter: () => this.editor.commands.splitListItem(this.name),
        'Shift-Tab': () => this.editor.commands.liftListItem(this.name),
      };
    },
  }),
  Emoji,
];
