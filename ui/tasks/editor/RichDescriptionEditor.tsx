import type { Node } from '@tiptap/pm/model';
import { isInTable } from '@tiptap/pm/tables';
import {
  type Content,
  createNodeFromContent,
  type Editor,
  EditorContent,
  useEditorState,
} from '@tiptap/react';
import { type Ref, useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from 'react';
import { PartErrorBoundary } from '../../core/boundaries';
import { cn } from '../../core/controls';
import {
  applyFormat,
  FormattingToolbar,
  formatStates,
  replaceDocument,
  useEditorBase,
} from '../../core/rich-text';
import { toast } from '../../core/toast';
import { pastedFiles } from '../../core/uploads';
import { finishText } from '../../core/window/in-use';
import { openClickedLink } from '../../core/window/links';
import { SENTENCE_MS } from '../../core/window/written';
import { asWritten, noteWritten } from './as-written';
import { LOOKS } from './looks';
import { pastedMarkdown, withEmoji } from './paste';
import { descriptionMarkdownToHtml } from './read-markdown';
import { DESCRIPTION_KIT, DESCRIPTION_NODES } from './schema';
import { countCodePoints, isTooLong, MOST_CHARACTERS } from './too-long';
import { editorToMarkdown } from './write-markdown';

export interface DescriptionEditorHandle {
  /** Puts the caret at the end, below what stands there already. */
  focus(): void;
  getMarkdown(): string;
}

interface RichDescriptionEditorProps {
  /** Markdown. */
  value: string;
  /**
   * Told of an edit when the employee leaves the text, also by leaving the screen, or has written nothing for a while. `before`
   * is the value that was edited.
   */
  onCommit?(markdown: string, before: string): void;
  /** The host is told of a text that is too long as well: it keeps that for whoever comes back to shorten it. */
  keepsLong?: boolean;
  /** Told of every change. */
  onChange?(markdown: string, before: string): void;
  editable?: boolean;
  placeholder?: string;
  /** Looks of the text itself, such as a greatest height. */
  className?: string;
  compact?: boolean;
  /** Tools above the text, in one frame with it. */
  hasToolbar?: boolean;
  /** The most characters of Markdown. */
  maxChars?: number;
  ref?: Ref<DescriptionEditorHandle>;
}

interface Texts {
  /** As it stands in the editor. */
  now: string;
  /** As it was loaded or committed last. */
  committed: string;
  /** The same as the host has it. */
  known: string;
}

function Toolbar({ editor }: { editor: Editor }) {
  const active = useEditorState({ editor, selector: () => formatStates(editor) });
  const disabled = useEditorState({ editor, selector: () => !editor.isEditable });
  return (
    <FormattingToolbar
      active={active}
      disabled={disabled}
      onFormat={(format) => applyFormat(editor, format)}
    />
  );
}

/** Blanks are part of what people write. */
const PARSING = { preserveWhitespace: true } as const;

/** The text as somebody writes on in it. */
function toWriteOn(markdown: string): Content {
  const written = asWritten(markdown);
  return typeof written === 'object' ? written : descriptionMarkdownToHtml(markdown);
}

/** Where a place of a text is once another one has come, unless that changes what stands there. */
function placeAfter(before: Node, now: Node, place: number): number | undefined {
  const start = before.content.findDiffStart(now.content);
  const end = before.content.findDiffEnd(now.content);
  if (start === null || !end || place < start) return place;
  // A word that is the same as the one beside it counts for both ends.
  const shared = Math.max(0, start - Math.min(end.a, end.b));
  if (place >= end.a + shared) return place + end.b - end.a;
  // Others wrote above and below it: it is where its own line stands now.
  const { parent: line, parentOffset } = before.resolve(place);
  let found: number | undefined;
  now.descendants((node, at) => {
    if (line.childCount > 0 && node.eq(line)) found ??= at + 1 + parentOffset;
  });
  return found;
}

/**
 * The description of a task or project, to read or to write. Each record has an editor of its own: give it a `key` with
 * the record's id, and what was typed is saved to the record that it was typed for.
 */
export const RichDescriptionEditor = (props: RichDescriptionEditorProps) => (
  <PartErrorBoundary what="description" of={props.value}>
    <DescriptionEditor {...props} />
  </PartErrorBoundary>
);

function DescriptionEditor({
  value,
  onCommit,
  keepsLong = false,
  onChange,
  editable = true,
  placeholder = 'Add description…',
  className,
  compact = false,
  hasToolbar = false,
  maxChars = MOST_CHARACTERS,
  ref,
}: RichDescriptionEditorProps) {
  const [written, setWritten] = useState(value);
  const length = countCodePoints(written);
  const [isFocused, setFocused] = useState(false);
  const texts = useRef<Texts>(null);
  const isWriting = useRef(false);
  /** Whether another text came while somebody was writing. */
  const hasMissedValue = useRef(false);
  const limit = maxChars.toLocaleString();

  const [content] = useState(() => toWriteOn(value));
  const editor = useEditorBase({
    label: 'Description',
    content,
    parseOptions: PARSING,
    placeholder,
    editable,
    kit: DESCRIPTION_KIT,
    extensions: DESCRIPTION_NODES,
    className: cn(LOOKS, compact && 'text-[14.5px] leading-[1.7]', className),
    onChange({ state, isFocused }) {
      const now = editorToMarkdown(state.doc);
      if (isFocused) noteWritten(now, state.doc);
      if (!texts.current || now === texts.current.now) return;
      texts.current.now = now;
      isWriting.current = isFocused;
      setWritten(now);
      onChange?.(now, texts.current.known);
      // As when the language of a code is chosen.
      if (!isFocused && countCodePoints(now) <= maxChars) commit();
    },
    onFocus() {
      setFocused(true);
      isWriting.current = true;
    },
    onBlur() {
      setFocused(false);
      rest();
    },
    onPaste(view, event) {
      const text = event.clipboardData?.getData('text/plain') ?? '';
      if (text === '' && pastedFiles(event.clipboardData).length > 0) {
        toast.error('Only text can be pasted here', 'Send pictures and files in a chat.');
        return true;
      }
      if (lengthWithoutSelection() + countCodePoints(text) > maxChars) {
        toast.error('Too long to paste', `Descriptions can be up to ${limit} characters.`);
        return true;
      }
      const { parent, parentOffset } = view.state.selection.$from;
      const markdown = pastedMarkdown(event.clipboardData, parentOffset > 0);
      // What is pasted into code is code.
      if (markdown === undefined || parent.type.spec.code) return false;
      // Whoever pastes a table, code or lines with their end writes on below them.
      const pasted = descriptionMarkdownToHtml(markdown);
      const isEnded = /\n.*\S.*\n\s*$/.test(markdown) || /<\/(?:table|pre)>\s*$/.test(pasted);
      const html = isEnded ? `${pasted}<p></p>` : pasted;
      // A cell takes less than other places do.
      if (isInTable(view.state)) return view.pasteHTML(html);
      // A single line goes on in the one that was begun.
      const [, words = html] = /^<p>((?:(?!<p>).)*)<\/p>\s*$/s.exec(html) ?? [];
      // Of a text without any format TipTap would insert the markup, as "&amp;".
      const content = createNodeFromContent(words, editor.schema, { parseOptions: PARSING });
      const paste = editor.chain().focus().insertContent(content);
      return paste.setMeta('uiEvent', 'paste').run();
    },
    editorProps: {
      transformPastedHTML: withEmoji,
      handleTextInput() {
        if (lengthWithoutSelection() < maxChars) return false;
        toast.error('Description is full', `The limit is ${limit} characters.`);
        return true;
      },
      handleDOMEvents: {
        // The screen around it hears these keys as well.
        keydown(view, event) {
          const { key, ctrlKey, metaKey } = event;
          const isLeaving = key === 'Escape' || (key === 'Enter' && (ctrlKey || metaKey));
          if (isLeaving && onCommit) finishText(view.dom);
          // In a form the key sends the whole, and whoever writes on does so here.
          else if (isLeaving) event.preventDefault();
          return isLeaving;
        },
      },
    },
  });

  /** What is written takes the place of what is selected. */
  function lengthWithoutSelection(): number {
    const { selection, tr } = editor.state;
    const left = selection.empty ? texts.current?.now : editorToMarkdown(tr.deleteSelection().doc);
    return countCodePoints(left ?? '');
  }

  if (!texts.current) {
    const loaded = editorToMarkdown(editor.state.doc);
    texts.current = { now: loaded, committed: loaded, known: value };
  }

  function commit(): void {
    if (!texts.current) return;
    const { now, committed, known } = texts.current;
    if (now === committed) return;
    if (!keepsLong && isTooLong(now, maxChars)) return;
    texts.current = { now, committed: now, known: now };
    hasMissedValue.current = false;
    onCommit?.(now, known);
  }

  /** Shows what the host has, unless somebody is writing. */
  function takeValue(): void {
    const { now, committed, known } = texts.current ?? {};
    hasMissedValue.current = isWriting.current;
    if (isWriting.current || now !== committed || value.trim() === known?.trim()) return;
    const { doc, selection } = editor.state;
    // The editor tells of a list that comes so as of one that is written.
    texts.current = null;
    replaceDocument(editor, toWriteOn(value), PARSING);
    // Whoever has only looked at another window goes on writing where they were.
    const place = placeAfter(doc, editor.state.doc, selection.head);
    if (place !== undefined) editor.commands.setTextSelection(place);
    const loaded = editorToMarkdown(editor.state.doc);
    texts.current = { now: loaded, committed: loaded, known: value };
    setWritten(loaded);
  }

  function rest(): void {
    isWriting.current = false;
    commit();
    if (hasMissedValue.current) takeValue();
  }

  const valueChanged = useEffectEvent(takeValue);
  // biome-ignore lint/correctness/useExhaustiveDependencies: what the host has now
  useEffect(() => valueChanged(), [value]);
  useEffect(() => editor.setEditable(editable, false), [editor, editable]);

  const left = useEffectEvent(commit);
  useEffect(() => () => left(), []);
  // Whoever goes on at another device leaves no field.
  const hasRested = useEffectEvent(rest);
  // biome-ignore lint/correctness/useExhaustiveDependencies: they change with whoever writes
  useEffect(() => {
    const timer = setTimeout(() => hasRested(), SENTENCE_MS);
    return () => clearTimeout(timer);
  }, [isFocused, written]);
  // A laptop that is closed sleeps before that.
  useEffect(() => {
    const hide = () => document.hidden && hasRested();
    document.addEventListener('visibilitychange', hide);
    return () => document.removeEventListener('visibilitychange', hide);
  }, []);

  useImperativeHandle(
    ref,
    () => ({
      focus() {
        const { lastChild, content } = editor.state.doc;
        // Behind the last word the next one would stick to it. An empty line leaves no trace.
        if (lastChild?.type.name === 'paragraph' && lastChild.childCount > 0)
          editor.commands.insertContentAt(content.size, { type: 'paragraph' });
        editor.commands.setTextSelection(editor.state.doc.content.size);
        // Not by a command, which waits for the next frame: the next letter may come before.
        editor.view.focus();
        editor.commands.scrollIntoView();
      },
      getMarkdown: () => editorToMarkdown(editor.state.doc),
    }),
    [editor],
  );

  const isCounted = hasToolbar || (editable && (length > maxChars * 0.8 || (isFocused && length > 0)));
  return (
    <div>
      <div
        className={cn(
          hasToolbar &&
            'rounded-md border border-edge transition-colors focus-within:border-brand focus-within:outline-2 focus-within:-outline-offset-1 focus-within:outline-brand hover:border-edge-hover',
          hasToolbar && length > maxChars && 'border-danger',
        )}
      >
        {hasToolbar && <Toolbar editor={editor} />}
        <EditorContent editor={editor} onClick={editable ? undefined : openClickedLink} />
      </div>
      {isCounted && (
        <p
          className={cn(
            'text-right text-xs text-faint tabular-nums',
            // One that comes and goes takes no room: what lies below would move away from under the press that leaves the text.
            hasToolbar ? 'mt-1' : '-mb-4',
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
