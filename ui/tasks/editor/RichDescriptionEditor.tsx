import { EditorContent } from '@tiptap/react';
import { type Ref, useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from 'react';
import { cn } from '../../core/controls';
import { useEditorBase } from '../../core/rich-text';
import { toast } from '../../core/toast';
import { countCodePoints, descriptionMarkdownToHtml, editorToMarkdown } from './markdown';

export interface DescriptionEditorHandle {
  /** Puts the caret at the end. */
  focus(): void;
  getMarkdown(): string;
}

interface RichDescriptionEditorProps {
  /** Markdown. */
  value: string;
  /** Told of an edit when the employee leaves the text, also by leaving the screen. */
  onCommit?(markdown: string): void;
  /** Told of every change. */
  onChange?(markdown: string): void;
  editable?: boolean;
  placeholder?: string;
  /** Looks of the text itself, such as a greatest height. */
  className?: string;
  compact?: boolean;
  /** The most characters of Markdown. */
  maxChars?: number;
  ref?: Ref<DescriptionEditorHandle>;
}

/** Plain paragraphs with line breaks. */
const KIT = {
  blockquote: false,
  bold: false,
  bulletList: false,
  code: false,
  codeBlock: false,
  heading: false,
  horizontalRule: false,
  italic: false,
  link: false,
  listItem: false,
  listKeymap: false,
  orderedList: false,
  strike: false,
} as const;

/**
 * The description of a task or project, to read or to write. Each record has an editor of its own: give it a `key` with
 * the record's id, and what was typed is saved to the record that it was typed for.
 */
export function RichDescriptionEditor({
  value,
  onCommit,
  onChange,
  editable = true,
  placeholder = 'Add description…',
  className,
  compact = false,
  maxChars = 10_000,
  ref,
}: RichDescriptionEditorProps) {
  const [length, setLength] = useState(() => countCodePoints(value));
  const [isFocused, setFocused] = useState(false);
  /** The text as it is, as it was loaded or committed last, and what the host has of it. */
  const text = useRef<{ now: string; committed: string; known: string }>(null);
  /** Whether another text came while somebody was writing. */
  const hasMissedValue = useRef(false);
  const limit = maxChars.toLocaleString();

  const [content] = useState(() => descriptionMarkdownToHtml(value));
  const editor = useEditorBase({
    label: 'Description',
    content,
    placeholder,
    editable,
    kit: KIT,
    className: cn('px-0 py-0 leading-[1.7]', compact ? 'text-[14.5px]' : 'text-[15px]', className),
    onChange({ state, isFocused }) {
      const now = editorToMarkdown(state.doc);
      if (!text.current || now === text.current.now) return;
      text.current.now = now;
      setLength(countCodePoints(now));
      onChange?.(now);
      if (!isFocused && countCodePoints(now) <= maxChars) commit();
    },
    onFocus: () => setFocused(true),
    onBlur() {
      setFocused(false);
      commit();
      if (hasMissedValue.current) takeValue();
    },
    editorProps: {
      handleTextInput() {
        if (countCodePoints(text.current?.now ?? '') < maxChars) return false;
        toast.error('Description is full', `The limit is ${limit} characters.`);
        return true;
      },
      handleDOMEvents: {
        // The screen around it hears these keys as well.
        keydown(view, { key, ctrlKey, metaKey }) {
          const isLeaving = key === 'Escape' || (key === 'Enter' && (ctrlKey || metaKey));
          if (isLeaving) view.dom.blur();
          return isLeaving;
        },
      },
    },
  });

  if (!text.current) {
    const loaded = editorToMarkdown(editor.state.doc);
    text.current = { now: loaded, committed: loaded, known: value };
  }

  function commit(): void {
    const { now, committed } = text.current ?? {};
    if (now === undefined || now === committed) return;
    if (countCodePoints(now) > maxChars) {
      toast.error('Not saved — description too long', `Shorten it to ${limit} characters or fewer.`);
      return;
    }
    text.current = { now, committed: now, known: now };
    hasMissedValue.current = false;
    onCommit?.(now);
  }

  /** Shows what the host has, unless somebody is writing. */
  function takeValue(): void {
    const { now, committed, known } = text.current ?? {};
    hasMissedValue.current = editor.isFocused;
    if (editor.isFocused || now !== committed || value.trim() === known?.trim()) return;
    editor.commands.setContent(descriptionMarkdownToHtml(value), { emitUpdate: false });
    const loaded = editorToMarkdown(editor.state.doc);
    text.current = { now: loaded, committed: loaded, known: value };
    setLength(countCodePoints(loaded));
  }

  const valueChanged = useEffectEvent(takeValue);
  // biome-ignore lint/correctness/useExhaustiveDependencies: what the host has now
  useEffect(() => valueChanged(), [value]);
  useEffect(() => editor.setEditable(editable, false), [editor, editable]);

  const left = useEffectEvent(commit);
  useEffect(() => () => left(), []);

  useImperativeHandle(
    ref,
    () => ({
      focus() {
        editor.commands.setTextSelection(editor.state.doc.content.size);
        // Not by a command, which waits for the next frame: the next letter may come before.
        editor.view.focus();
      },
      getMarkdown: () => editorToMarkdown(editor.state.doc),
    }),
    [editor],
  );

  const isCounted = editable && (length > maxChars * 0.8 || (isFocused && length > 0));
  return (
    <div>
      <EditorContent editor={editor} />
      {isCounted && (
        <p
          className={cn(
            // It takes no room: what lies below would move away from under the press that leaves the text.
            'mt-1 -mb-5 text-right text-xs text-faint tabular-nums',
            length > maxChars * 0.9 && 'text-warning-ink',
            length > maxChars && 'font-medium text-danger-ink',
          )}
        >
          {`${length.toLocaleString()} / ${limit}`}
        </p>
      )}
    </div>
  );
}
