import type { EditorView } from '@tiptap/pm/view';
import type { Editor } from '@tiptap/react';
import { useEffect } from 'react';
import { useEditorBase } from './use-editor-base';

interface RichTextOptions {
  /** What the text is, for a screen reader. */
  label: string;
  /** The text to begin with. */
  html: string;
  placeholder: string;
  /** For the text itself, such as its height. */
  className: string;
  /** The most characters that can be written. */
  limit: number;
  /** Told the whole text at the start and at each change; nothing but blanks is the empty text. */
  onChange(html: string): void;
  /** Takes a paste on itself by answering true. */
  onPaste(view: EditorView, event: ClipboardEvent): boolean;
}

/** Everywhere but in the editor, an empty paragraph has a height only when it holds a line break. */
const BLANK_LINE = '<p><br></p>';
const EMPTY_PARAGRAPH = '<p></p>';

const EM_SPACE = '\u2003';

const forEditor = (html: string) => html.replaceAll(BLANK_LINE, EMPTY_PARAGRAPH);

/** Of the blanks that begin or end a line or follow each other, HTML shows at most one. */
const LOST_BLANKS = /(?<=<p>) | (?= |(<\/\w+>)*<\/p>)/g;

/** A blank that was the last when the text was kept may have words behind it since. */
const htmlOf = (editor: Editor): string =>
  editor.getText().trim() &&
  editor
    .getHTML()
    .replaceAll(EMPTY_PARAGRAPH, BLANK_LINE)
    // Behind an empty cell of a pasted sheet the next number would stand in its place.
    .replaceAll('\t', EM_SPACE)
    .replaceAll('&nbsp;', ' ')
    .replace(LOST_BLANKS, '&nbsp;');

const KIT = {
  blockquote: false,
  code: false,
  codeBlock: false,
  horizontalRule: false,
  strike: false,
} as const;

/** A text with bold, italics, lists, headings and links, kept as HTML, which takes the focus where it was left, or at its end. */
export function useRichText({ html, onChange, ...rest }: RichTextOptions): Editor {
  const editor = useEditorBase({
    ...rest,
    content: forEditor(html),
    kit: KIT,
    onChange: (editor) => onChange(htmlOf(editor)),
  });
  // A focus that it has been given already stays where it is.
  useEffect(() => void editor.commands.focus(), [editor]);
  return editor;
}

/** Puts another text in the place of the whole, as one step that can be undone. Returns what stood there. */
export function replaceText(editor: Editor, html: string): string {
  const former = htmlOf(editor);
  editor.chain().selectAll().insertContent(forEditor(html)).focus('end').run();
  return former;
}
