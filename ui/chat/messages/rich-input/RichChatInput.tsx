import { DOMParser } from '@tiptap/pm/model';
import { type Editor, EditorContent, useEditorState } from '@tiptap/react';
import {
  type KeyboardEvent,
  type MouseEvent,
  type Ref,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { cn } from '../../../core/controls';
import {
  applyFormat,
  type Format,
  type FormatStates,
  formatStates,
  parseHtml,
  replaceDocument,
  useEditorBase,
} from '../../../core/rich-text';
import type { MentionCandidate, MentionListHandle } from '../text/MentionList';
import { COPIED_MARKDOWN } from '../text/markdown';
import {
  begunEntries,
  chatEditorToMarkdown,
  chatMarkdownToEditorHtml,
  type MentionText,
} from './chat-markdown';
import { CHAT_KIT, CHAT_NODES } from './document';
import { emojiGlyphsToEditorHtml, escapeHtml } from './emoji-html';
import { MentionSuggestions } from './MentionSuggestions';
import {
  createMentionExtension,
  dismissSuggestion,
  type MentionBridge,
  mentionEntries,
  type Suggestion,
} from './mention';
import { asFlatHtml } from './pasted-html';

/** Blanks are part of what people write. */
const PARSING = { preserveWhitespace: 'full' } as const;

/** As a text area's, for hosts that have both. */
export interface TextChange {
  target: { value: string; selectionStart: number; selectionEnd: number };
}

export interface RichInputHandle {
  /** The text with mentions written in another way than by their names. */
  write(mentionText: MentionText): string;
  /** How many characters stand before the selection's start and before its end. */
  readonly selectionStart: number;
  readonly selectionEnd: number;
  focus(options?: FocusOptions): void;
  applyFormat(format: Format): void;
  /** In the place of the selection. */
  insertText(text: string): void;
  /** The next words stand in a line of their own below the text. */
  goOnBelow(): void;
}

interface RichChatInputProps {
  /** ChatMarkdown. */
  value: string;
  onChange(change: TextChange): void;
  /** Hears of the keys that the list of people leaves. */
  onKeyDown?(event: KeyboardEvent): void;
  /** Takes a paste on itself by preventing the default. */
  onPaste?(event: ClipboardEvent): void;
  onContextMenu?(event: MouseEvent): void;
  onActiveStatesChange?(states: FormatStates): void;
  placeholder?: string;
  disabled?: boolean;
  /** Looks of the text itself; it scrolls past its greatest height. */
  className?: string;
  dataAttributes?: Record<string, string>;
  'aria-label'?: string;
  /** Offers people to mention, when it is there from the start. */
  mentionBridge?: MentionBridge;
  /** Leaves Enter to the host. */
  sendOnEnter?: boolean;
  ref?: Ref<RichInputHandle>;
}

const caretTextOffset = ({ state: { doc } }: Editor, position: number): number =>
  doc.textBetween(0, position, '\n', '\uFFFC').length;

/** A new line, or a new entry of a list. In an empty one it ends the list or the quote. */
const breakLine = ({ commands }: Editor): boolean =>
  commands.first(({ commands: next }) => [
    () => next.splitListItem('listItem'),
    () => next.newlineInCode(),
    () => next.createParagraphNear(),
    () => next.liftEmptyBlock(),
    () => next.splitBlock(),
  ]);

const EMOJI =
  '[&_.rivive-emoji]:inline-block [&_.rivive-emoji]:h-[1.4em] [&_.rivive-emoji]:max-w-[2.4em] [&_.rivive-emoji]:object-contain [&_.rivive-emoji]:align-[-0.3em]';
const LOOKS = cn(
  'scroll-bare max-h-50 min-h-6 p-0 [&_:is(ul,ol,pre,blockquote)]:my-1 [&_.rivive-mention]:font-medium [&_.rivive-mention]:text-brand [&.emoji-jumbo]:text-xl',
  // A long name of a chat ends at the edge of the field.
  '[&_.is-editor-empty]:before:max-w-full [&_.is-editor-empty]:before:overflow-x-clip [&_.is-editor-empty]:before:text-ellipsis [&_.is-editor-empty]:before:whitespace-nowrap',
  '[&_.is-rule]:bg-[linear-gradient(var(--color-edge),var(--color-edge))] [&_.is-rule]:bg-[length:100%_1px] [&_.is-rule]:bg-center [&_.is-rule]:bg-no-repeat [&_.is-rule]:text-transparent [&_.is-rule]:caret-ink',
  EMOJI,
);

/** A formatted text to write in, which its host handles like a text area with ChatMarkdown in it. */
export function RichChatInput({
  value,
  onChange,
  onKeyDown,
  onPaste,
  onContextMenu,
  onActiveStatesChange,
  placeholder,
  disabled = false,
  className,
  dataAttributes,
  'aria-label': label = '',
  mentionBridge,
  sendOnEnter = false,
  ref,
}: RichChatInputProps) {
  const [suggestion, setSuggestion] = useState<Suggestion | null>(null);
  const people = useRef<MentionListHandle>(null);
  const takenKey = useRef<globalThis.KeyboardEvent>(null);
  /** The document in which Enter has ended a name while the people were not here yet. */
  const endedName = useRef<Editor['state']['doc']>(undefined);
  const [mentions] = useState(() =>
    mentionBridge
      ? [
          createMentionExtension({
            onSuggestion: setSuggestion,
            onKey(event) {
              const isTaken = people.current?.handleKey(event) ?? false;
              if (isTaken) takenKey.current = event;
              if (isTaken && event.key === 'Enter') endedName.current = known.current?.doc;
              return isTaken;
            },
          }),
        ]
      : [],
  );
  /** The text that the host has, and the document in which it stands. */
  const known = useRef<{ value: string; doc: Editor['state']['doc'] }>(null);

  const [content] = useState(() => chatMarkdownToEditorHtml(value));
  const editor: Editor = useEditorBase({
    label,
    content,
    parseOptions: PARSING,
    placeholder,
    editable: !disabled,
    kit: CHAT_KIT,
    extensions: [...CHAT_NODES, ...mentions],
    className: cn(LOOKS, className),
    onChange(changed) {
      const { doc, selection } = changed.state;
      if (doc === known.current?.doc) return;
      const written = chatEditorToMarkdown(changed) + begunEntries(changed);
      known.current = { value: written, doc };
      const caret = caretTextOffset(changed, selection.from);
      onChange({ target: { value: written, selectionStart: caret, selectionEnd: caret } });
    },
    editorProps: {
      attributes: dataAttributes,
      handleDOMEvents: {
        paste(view, event) {
          onPaste?.(event);
          const copied = event.clipboardData;
          if (event.defaultPrevented || !copied?.getData('text/html').includes(COPIED_MARKDOWN)) return;
          event.preventDefault();
          view.pasteText(copied.getData('text/plain'), event);
        },
        // The editor would use up the key that closes what is open beside it, and move the caret by those that lead to another
        // chat.
        keydown: (_, { key, altKey }) =>
          (key === 'Escape' && !suggestion) || (altKey && /^Arrow(Up|Down)$/.test(key)),
      },
      transformPastedHTML: asFlatHtml,
      // Blank lines, lists and formatted words mean in pasted text what they mean in a message.
      clipboardTextParser: (text, { parentOffset }, _, view) =>
        DOMParser.fromSchema(view.state.schema).parseSlice(
          parseHtml(chatMarkdownToEditorHtml(text, true, parentOffset > 0)),
          PARSING,
        ),
      // The next word does not run into the name.
      handleTextInput({ state, dispatch }, from, to, text) {
        const isNextWord = suggestion && endedName.current === state.doc && /^\p{L}/u.test(text);
        if (isNextWord) dispatch(state.tr.insertText(` ${text}`, from, to));
        return Boolean(isNextWord);
      },
      handleKeyDown(_, event) {
        if (event.key !== 'Enter') return false;
        if (event.shiftKey) return breakLine(editor);
        if (!sendOnEnter || entries.length > 0 || (suggestion && isLoading)) return false;
        event.preventDefault();
        return true;
      },
    },
  });

  known.current ??= { value, doc: editor.state.doc };

  const entries =
    suggestion && mentionBridge ? mentionEntries(mentionBridge, suggestion.query, editor.state.doc) : [];

  const isLoading = mentionBridge?.isLoading?.() ?? false;

  function pick(candidate: MentionCandidate): void {
    mentionBridge?.onPick(candidate);
    suggestion?.pick(candidate);
  }

  // Anyone who comes back goes on where the text ends.
  useLayoutEffect(() => void editor.commands.setTextSelection(editor.state.doc.content.size), [editor]);

  useEffect(() => {
    if (value === known.current?.value) return;
    replaceDocument(editor, chatMarkdownToEditorHtml(value), PARSING);
    known.current = { value, doc: editor.state.doc };
  }, [editor, value]);

  useEffect(() => editor.setEditable(!disabled, false), [editor, disabled]);

  const states = useEditorState({ editor, selector: () => formatStates(editor) });
  const tellStates = useEffectEvent(() => onActiveStatesChange?.(states));
  // biome-ignore lint/correctness/useExhaustiveDependencies: the host hears of other states
  useEffect(() => tellStates(), [states]);

  useImperativeHandle(
    ref,
    () => ({
      write: (mentionText) => chatEditorToMarkdown(editor, mentionText),
      get selectionStart() {
        return caretTextOffset(editor, editor.state.selection.from);
      },
      get selectionEnd() {
        return caretTextOffset(editor, editor.state.selection.to);
      },
      focus({ preventScroll } = {}) {
        // At once: the editor's own command waits for the next frame, and what is typed until then would be lost.
        editor.view.focus();
        if (!preventScroll) editor.commands.scrollIntoView();
      },
      applyFormat: (format) => applyFormat(editor, format),
      insertText(text) {
        const { from } = editor.state.selection;
        const wordBefore = () => /\S*$/.exec(editor.state.selection.$from.nodeBefore?.text ?? '')?.[0];
        // Whoever presses the button for people twice means one.
        if (text === '@' && wordBefore() === '@') editor.commands.deleteRange({ from: from - 1, to: from });
        // Only at the beginning of a word an "@" offers people.
        const blank = text === '@' && wordBefore() ? ' ' : '';
        const html = blank + emojiGlyphsToEditorHtml(escapeHtml(text));
        editor.chain().focus().insertContent(html, { parseOptions: PARSING }).run();
      },
      goOnBelow() {
        editor.view.focus();
        editor.commands.setTextSelection(editor.state.doc.content.size);
        if (editor.state.selection.$head.parent.childCount > 0) breakLine(editor);
      },
    }),
    [editor],
  );

  return (
    <>
      <EditorContent
        editor={editor}
        onKeyDown={(event) => event.nativeEvent !== takenKey.current && onKeyDown?.(event)}
        onContextMenu={onContextMenu}
      />
      {suggestion && (
        <MentionSuggestions
          ref={people}
          suggestion={suggestion}
          entries={entries}
          loading={isLoading}
          onPick={pick}
          onClose={() => dismissSuggestion(editor)}
        />
      )}
    </>
  );
}
