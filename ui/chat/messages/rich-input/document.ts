import { Blockquote } from '@tiptap/extension-blockquote';
import { ListItem } from '@tiptap/extension-list';
import type { Node as DocumentNode } from '@tiptap/pm/model';
import { Plugin } from '@tiptap/pm/state';
import { Decoration, DecorationSet } from '@tiptap/pm/view';
import { Extension, InputRule, Node } from '@tiptap/react';
import type { StarterKitOptions } from '@tiptap/starter-kit';
import { GLYPHS } from '../../../core/emoji/emoji-images';
import { emojiAttributes, emojiUrl } from './emoji-html';

/** Whether there is nothing but pictures of emoji, which are drawn large. */
function isEmojiOnlyDocument(doc: DocumentNode): boolean {
  let hasEmoji = false;
  let hasOther = false;
  doc.descendants(({ type, text }) => {
    if (type.name === 'emoji') hasEmoji = true;
    else if (type.name === 'mention' || text?.trim()) hasOther = true;
    return !hasOther;
  });
  return hasEmoji && !hasOther;
}

const isPictured = (text: string | null): text is string =>
  text !== null && text.replace(GLYPHS, '') === '' && emojiUrl(text) !== undefined;

/** An emoji with a picture. */
export const Emoji = Node.create({
  name: 'emoji',
  group: 'inline',
  inline: true,
  atom: true,
  selectable: false,
  addAttributes: () => ({ glyph: { default: '', rendered: false } }),
  // Also those of messages, which people copy.
  parseHTML: () => [
    {
      tag: 'img[alt]',
      getAttrs: (image) => {
        const glyph = image.getAttribute('data-glyph') || image.getAttribute('alt');
        return isPictured(glyph) && { glyph };
      },
    },
  ],
  renderHTML: ({ node }) => ['img', emojiAttributes(node.attrs.glyph)],
  renderText: ({ node }) => node.attrs.glyph,
  addInputRules() {
    return [
      new InputRule({
        find: (text) => {
          const last = [...text.matchAll(GLYPHS)].at(-1);
          const isTyped = last && last.index + last[0].length === text.length && emojiUrl(last[0]);
          return isTyped ? { index: last.index, text: last[0] } : null;
        },
        handler: ({ state, range, match }) => {
          state.tr.replaceWith(range.from, range.to, this.type.create({ glyph: match[0] }));
        },
        // Backspace takes the emoji back, not only its picture.
        undoable: false,
      }),
    ];
  },
  addProseMirrorPlugins: () => [
    new Plugin({
      props: { attributes: ({ doc }) => ({ class: isEmojiOnlyDocument(doc) ? 'emoji-jumbo' : '' }) },
    }),
  ],
});

const isDashes = ({ type, textContent }: DocumentNode): boolean =>
  type.name === 'paragraph' && /^ {0,3}-{3,}\s*$/.test(textContent);

/** Draws a line of dashes as what its readers see. The dashes stay, for a text that goes on behind them. */
const Rules = Extension.create({
  name: 'rules',
  addProseMirrorPlugins: () => [
    new Plugin({
      props: {
        decorations({ doc }) {
          const rules: Decoration[] = [];
          doc.forEach((block, at) => {
            if (isDashes(block)) rules.push(Decoration.node(at, at + block.nodeSize, { class: 'is-rule' }));
          });
          return DecorationSet.create(doc, rules);
        },
      },
    }),
  ],
});

/**
 * What a chat text can hold: nothing that ChatMarkdown has no form for. Pasted lists within lists follow each other, and a
 * line of dashes stays one.
 */
export const CHAT_KIT: Partial<StarterKitOptions> = {
  heading: { levels: [1, 2, 3] },
  // Readers find the addresses in a text by themselves.
  link: { autolink: false, linkOnPaste: false, shouldAutoLink: () => false },
  blockquote: false,
  horizontalRule: false,
  listItem: false,
};

export const CHAT_NODES = [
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
  Rules,
];
