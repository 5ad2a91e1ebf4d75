import type { Editor } from '@tiptap/react';
import { promptDialog } from '../controls';
import { completeAddress } from '../text';

/** What a host's toolbar can ask for, by the names of the editor's marks and blocks. */
const NAMES = {
  bold: 'bold',
  italic: 'italic',
  strike: 'strike',
  code: 'code',
  ul: 'bulletList',
  ol: 'orderedList',
  quote: 'blockquote',
  link: 'link',
} as const;

export type Format = keyof typeof NAMES;

/** Which formats are on where the caret is. */
export type FormatStates = Record<Format, boolean>;

export const formatStates = (editor: Editor): FormatStates =>
  Object.fromEntries(
    Object.entries(NAMES).map(([format, name]) => [format, editor.isActive(name)]),
  ) as FormatStates;

/** Stands for a mention or a picture among the selected words. */
const OBJECT = '\ufffc';

async function changeLink(editor: Editor): Promise<void> {
  const current = editor.getAttributes('link').href;
  const address = await promptDialog({ title: 'Enter URL', value: current ?? 'https://' });
  if (address === null || editor.isDestroyed) return;
  const href = address && completeAddress(address);
  const { doc, selection } = editor.state;
  const link = editor.chain().focus().extendMarkRange('link');
  if (!href) link.unsetLink();
  else if (current || /\S/.test(doc.textBetween(selection.from, selection.to, '', OBJECT)))
    link.setLink({ href });
  // Without a text to link, as where only the end of a line is selected, the address is the text.
  else
    link
      .setTextSelection(selection.anchor)
      .insertContent({ type: 'text', text: address, marks: [{ type: 'link', attrs: { href } }] });
  // The next words go on behind it. They would take the place of the text, which is selected.
  link
    .command(({ tr, commands }) => commands.setTextSelection(tr.selection.to))
    .unsetMark('link')
    .run();
}

export function applyFormat(editor: Editor, format: Format): void {
  const chain = editor.chain().focus();
  if (format === 'link') void changeLink(editor);
  else if (format === 'ul') chain.toggleBulletList().run();
  else if (format === 'ol') chain.toggleOrderedList().run();
  else if (format !== 'quote') chain.toggleMark(NAMES[format]).run();
  else if (editor.isActive('blockquote')) chain.unsetBlockquote().run();
  else chain.clearNodes().setBlockquote().run();
}
