/*
 * Lays a textarea with transparent text and a drawn copy of that text in the same grid cell, so
 * that emoji pictures, mentions and links show in colour while the browser handles the editing.
 * The text belongs to the parent: a change goes out through `onChange` and returns as `value`,
 * which redraws the copy. Each change also looks for a mention being typed before the caret, and
 * that query opens the list of people. A picked name and text inserted from outside take the same
 * path as typing.
 */
import { type ComponentProps, type ReactNode, useImperativeHandle, useRef, useState } from 'react';
import { cn } from '../../../core/controls';
import { GLYPHS, replaceGlyphs } from '../../../core/emoji/emoji-images';
import { joinPieces } from '../../../core/text/pieces';
import { emojiUrl } from '../rich-input/emoji-html';
import type { MentionBridge } from '../rich-input/mention';
import type { RichChatInput } from '../rich-input/RichChatInput';
import { type MentionCandidate, MentionList, type MentionListHandle } from '../text/MentionList';

/** An emoji keeps the width of its character, over which its picture lies. */
const renderEmoji = (text: string): ReactNode =>
  joinPieces(
    replaceGlyphs(text, GLYPHS, ([glyph = '']) => {
      const url = emojiUrl(glyph);
      return (
        url && (
          <span className="relative text-transparent">
            {glyph}
            <img src={url} alt="" className="absolute top-[0.1em] left-0 h-[1em]" />
          </span>
        )
      );
    }),
  );

/**
 * Its group is non-capturing because the split below counts on a single captured group.
 */
const LINK = '(?:https?://|www\\.)\\S+';

const renderHighlight = (piece: string): ReactNode => (
  <span className={cn('text-brand', !piece.startsWith('@') && 'underline')}>{piece}</span>
);

/** The text with its mentions and links in colour. */
function renderHighlightOverlay(text: string, people: readonly MentionCandidate[]): ReactNode {
  const names = people
    .map(({ name }) => name.replace(/[.*+?^${}()|[\]\\]/g, '\\$&'))
    .toSorted((one, other) => other.length - one.length);
  const pieces = text.split(new RegExp(`(@(?:${[...names, 'all'].join('|')})|${LINK})`, 'i'));
  return joinPieces(pieces.map((piece, index) => (index % 2 ? renderHighlight(piece) : renderEmoji(piece))));
}

/** The field and the colours below it lie on each other, sign by sign. */
const TEXT = 'col-start-1 row-start-1 text-base whitespace-pre-wrap wrap-anywhere [unicode-bidi:plaintext]';

/**
 * Stands in when no bridge is passed. As `canMentionAll` answers false, the list stays closed
 * whatever is typed.
 */
const NOBODY: MentionBridge = { getUsers: () => [], canMentionAll: () => false, onPick: () => {} };

/** ChatMarkdown as it is typed, for those who switched formatting off. It is used like the rich input. */
export function PlainInput({
  value,
  onChange,
  onKeyDown,
  onPaste,
  onContextMenu,
  placeholder,
  disabled,
  className,
  dataAttributes,
  'aria-label': label,
  mentionBridge = NOBODY,
  ref,
}: ComponentProps<typeof RichChatInput>) {
  const field = useRef<HTMLTextAreaElement>(null);
  const people = useRef<MentionListHandle>(null);
  /** What is typed behind an "@" up to the caret. */
  const [query, setQuery] = useState<string | null>(null);

  // Replaces the selection, or inserts at the caret. Focus comes first because the command acts on
  // the focused field; the input event it causes runs `onChange`, which keeps the draft in step.
  function insert(text: string): void {
    field.current?.focus();
    // The only way to change a field that can be undone.
    document.execCommand('insertText', false, text);
  }

  useImperativeHandle(ref, () => ({
    write: () => value,
    get selectionStart() {
      return field.current?.selectionStart ?? 0;
    },
    get selectionEnd() {
      return field.current?.selectionEnd ?? 0;
    },
    focus: (options) => field.current?.focus(options),
    // Part of the handle shared with the rich input; the composer shows no formatting toolbar with
    // this field.
    applyFormat: () => {},
    insertText: insert,
    // Moves the caret to the end and starts a new line unless one is there: "abc" gets a break,
    // while "abc\n" and an empty field stay as they are.
    goOnBelow() {
      field.current?.setSelectionRange(value.length, value.length);
      if (/.$/.test(value)) insert('\n');
    },
  }));

  function pick(candidate: MentionCandidate): void {
    const { selectionStart = 0 } = field.current ?? {};
    mentionBridge.onPick(candidate);
    field.current?.setSelectionRange(selectionStart - (query ?? '').length, selectionStart);
    insert(`${candidate.id === 'all' ? 'all' : candidate.name} `);
    setQuery(null);
  }

  const users = mentionBridge.getUsers();
  const isNamed = (name: string) => value.includes(`@${name}`);
  return (
    <div className="grid max-h-90 overflow-x-hidden overflow-y-auto">
      <div aria-hidden className={cn(TEXT, 'pointer-events-none', className, 'max-h-none')}>
        {value ? renderHighlightOverlay(value, users) : <span className="text-faint">{placeholder}</span>}
        {value.endsWith('\n') && ' '}
      </div>
      <textarea
        {...dataAttributes}
        ref={field}
        aria-label={label}
        rows={1}
        spellCheck
        autoCorrect="on"
        autoCapitalize="on"
        value={value}
        disabled={disabled}
        onChange={({ target }) => {
          const before = target.value.slice(0, target.selectionStart);
          // The "@" must open the text or follow white space, so "a@b" starts no query. A bare "@"
          // gives an empty query, which still opens the list; only null closes it.
          setQuery(/(?:^|\s)@([\p{L}\p{N}._-]*)$/u.exec(before)?.[1] ?? null);
          onChange({ target });
        }}
        onKeyDown={(event) => {
          // The open list sees a key first. One that it takes must not go on to the composer,
          // where Enter sends the message.
          if (!people.current?.handleKey(event.nativeEvent)) onKeyDown?.(event);
        }}
        onPaste={(event) => onPaste?.(event.nativeEvent)}
        onContextMenu={onContextMenu}
        className={cn(
          TEXT,
          'resize-none overflow-hidden bg-transparent text-transparent caret-ink outline-none',
          className,
          'max-h-none',
        )}
      />
      {query !== null && mentionBridge.canMentionAll() && (
        <div className="absolute bottom-full left-3.5 z-menu mb-2">
          <MentionList
            ref={people}
            externalKeyNav
            users={users.filter(({ name }) => !isNamed(name))}
            searchQuery={query}
            canMentionAll={!isNamed('all')}
            onSelectUser={pick}
            onClose={() => setQuery(null)}
          />
        </div>
      )}
    </div>
  );
}
