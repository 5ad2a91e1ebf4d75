import { Placeholder } from '@tiptap/extensions';
import type { EditorView } from '@tiptap/pm/view';
import { type Editor, useEditor } from '@tiptap/react';
import { StarterKit } from '@tiptap/starter-kit';
import { cn } from '../controls';
import { characterLimit } from './character-limit';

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

const TEXT = [
  'px-3 py-2.5 text-base outline-none wrap-anywhere',
  '[&_:is(ul,ol)]:pl-5 [&_ul]:list-disc [&_ol]:list-decimal [&_a]:text-brand [&_a]:underline [&_:is(h1,h2,h3)]:font-semibold',
  '[&_.is-editor-empty]:before:pointer-events-none [&_.is-editor-empty]:before:float-left [&_.is-editor-empty]:before:h-0 [&_.is-editor-empty]:before:text-faint [&_.is-editor-empty]:before:whitespace-pre-line [&_.is-editor-empty]:before:content-[attr(data-placeholder)]',
];

/** Everywhere but in the editor, an empty paragraph has a height only when it holds a line break. */
const BLANK_LINE = '<p><br></p>';
const EMPTY_PARAGRAPH = '<p></p>';

const forEditor = (html: string) => html.replaceAll(BLANK_LINE, EMPTY_PARAGRAPH);

const htmlOf = (editor: Editor): string =>
  editor.getText().trim() && editor.getHTML().replaceAll(EMPTY_PARAGRAPH, BLANK_LINE);

/** A text with bold, italics, lists, headings and links, which takes the focus at its end. */
export function useRichText(options: RichTextOptions): Editor {
  const { label, html, placeholder, className, limit, onChange, onPaste } = options;
  return useEditor({
    extensions: [
      StarterKit.configure({
        blockquote: false,
        code: false,
        codeBlock: false,
        horizontalRule: false,
        strike: false,
        trailingNode: false,
        underline: false,
        link: { openOnClick: false },
      }),
      Placeholder.configure({ placeholder }),
      characterLimit(limit),
    ],
    content: forEditor(html),
    autofocus: 'end',
    editorProps: {
      attributes: {
        role: 'textbox',
        'aria-multiline': 'true',
        'aria-label': label,
        class: cn(TEXT, className),
      },
      handlePaste: onPaste,
    },
    onCreate: ({ editor }) => onChange(htmlOf(editor)),
    onUpdate: ({ editor }) => onChange(htmlOf(editor)),
  });
}

/** Puts another text in the place of the whole, as one step that can be undone. */
export function replaceText(editor: Editor, html: string): void {
  editor.chain().selectAll().insertContent(forEditor(html)).focus('end').run();
}
