import { type KeyboardEvent, useEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { Button, OvertakenNote } from '../../../core/controls';
import { leaveForm } from '../../../core/controls/leave-form';
import { profileLookupCache } from '../../../core/images';
import { pasteWithMarks } from '../../../core/rich-text';
import { joinPieces } from '../../../core/text/pieces';
import { glide } from '../../../core/theme/motion';
import { composesWords } from '../../../core/window/after-typing';
import { isWrittenLast } from '../../../core/window/go-on';
import { isTypingIn, useLayer } from '../../../core/window/layers';
import { placeBeside } from '../../../core/window/use-write-on';
import { forgetField, noteField } from '../../../core/window/written';
import { pictureOf } from '../../data/records/sender';
import { refusesLength } from '../composer/send';
import { numbersAsText } from '../composer/send-text';
import { type MentionCandidate, MentionList, type MentionListHandle } from '../text/MentionList';
import { type MentionContext, memberId, memberName } from '../text/people';
import {
  type MentionQuery,
  mentionIdsToNames,
  mentionNamesToIds,
  mentionQueryAt,
  nameIn,
  splitMentions,
} from './edit-mentions';
import { writeEdit } from './edited-text';
import { MessageText } from './MessageText';
import { forgetEdit, holdEdit, keepEdit, readEdit } from './unfinished-edits';

/** Pixels that the list of people takes. */
const ROOM_FOR_LIST = 288;

interface MessageEditorProps {
  /** Where the edit is kept until it is saved or given up. */
  place: string;
  /** Where the message stands, as drafts name it. */
  chat?: string;
  text: string;
  people: MentionContext;
  /** The editor stays open when it fails or returns false. */
  onSave(text: string): unknown;
  onClose(): void;
  /** It is open again by itself, for whoever comes back to it. */
  isUnasked?: boolean;
}

function candidatesOf({ groupMembers = [] }: MentionContext): MentionCandidate[] {
  return groupMembers.map((member) => {
    const id = memberId(member) ?? 0;
    const profile = profileLookupCache.get(Number(id));
    return {
      id,
      name: profile?.name || memberName(member) || 'Unknown',
      avatar: profile?.avatar || pictureOf(member),
      email: member.email ?? '',
    };
  });
}

const drawPiece = (piece: string, index: number) =>
  index % 2 === 1 ? <span className="text-brand">{piece}</span> : piece;

/** Changes a message where it stands. */
export function MessageEditor({ place, chat, text, people, onSave, onClose, isUnasked }: MessageEditorProps) {
  const [key] = useState(place);
  const [start] = useState(() => {
    const left = readEdit(key);
    return left
      ? { ...left, ids: new Map(left.ids), isLeft: true }
      : { of: text, ...mentionIdsToNames(text, people), isLeft: false };
  });
  const [draft, setDraft] = useState(start.text);
  const [ids, setIds] = useState(start.ids);
  const [query, setQuery] = useState<MentionQuery | null>(null);
  const [isSaving, setSaving] = useState(false);
  const edited = () => {
    const written = writeEdit(draft, mentionIdsToNames(start.of, people).text);
    const typed = numbersAsText(written, (id) => start.of.includes(`@${id}`));
    return mentionNamesToIds(typed, ids, people);
  };
  /** Another device may change the message meanwhile, or have the same words. */
  const isOvertaken = !isSaving && text !== start.of && text !== edited();
  const frame = useRef<HTMLDivElement>(null);
  const field = useRef<HTMLTextAreaElement>(null);
  const list = useRef<MentionListHandle>(null);
  function leaveByKey(): unknown {
    // Anywhere else the key is meant for something else, as the files that lie over the edit.
    if (!frame.current?.contains(document.activeElement)) return false;
    if (query) setQuery(null);
    else if (!isSaving) leave();
    return true;
  }
  useLayer(true, leaveByKey, undefined, 'beside');

  useEffect(() => holdEdit(key), [key]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the window that has overtaken this one kept its own edit there
  useEffect(() => {
    const isChanged = start.isLeft || draft !== start.text;
    if (isChanged) keepEdit(key, { of: start.of, text: draft, ids: [...ids], chat });
  }, [key, chat, start, draft, ids, isOvertaken]);

  function close(): void {
    forgetEdit(key, draft);
    forgetField(key);
    onClose();
  }

  /** Escape may have been meant for what lay beside the edit. */
  const leave = () => void leaveForm(draft.trim() !== mentionIdsToNames(start.of, people).text.trim(), close);

  // Anyone who presses a button meanwhile, as to react to another message, goes on in the edit.
  useEffect(() => {
    const press = (event: MouseEvent) => {
      const isOnButton = event.target instanceof Element && event.target.closest('button');
      if (isOnButton && document.activeElement === field.current) event.preventDefault();
    };
    window.addEventListener('mousedown', press);
    return () => window.removeEventListener('mousedown', press);
  }, []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: it has just opened
  useEffect(() => {
    if (isUnasked && !isWrittenLast(field.current)) return;
    field.current?.focus({ preventScroll: true });
    const timer = setTimeout(() => frame.current?.scrollIntoView({ behavior: glide(), block: 'center' }), 50);
    return () => clearTimeout(timer);
  }, []);

  // A letter finds the field of the next message by itself, but no word that is composed.
  useEffect(() => {
    const { activeElement } = document;
    if (isSaving && activeElement && composesWords()) placeBeside(activeElement, false)?.field.focus();
  }, [isSaving]);

  async function save(): Promise<void> {
    if (isSaving || !draft.trim() || refusesLength(draft)) return;
    setSaving(true);
    // However long it takes: whoever writes on means the next message, and sees it in its field.
    forgetField(key);
    frame.current?.closest('article')?.focus();
    try {
      if ((await onSave(edited())) !== false) return close();
    } catch (error) {
      console.warn('[MessageItem] The message was not changed:', error);
    }
    setSaving(false);
    // For another try.
    if (!isTypingIn(document.activeElement)) field.current?.focus();
  }

  function pick({ id, name }: MentionCandidate): void {
    if (!query) return;
    const told = id === 'all' ? 'all' : nameIn(ids, name, id);
    const mention = `@${told}`;
    const before = draft.slice(0, query.start) + mention;
    const after = draft.slice(query.start + 1 + query.text.length);
    if (id !== 'all') setIds(new Map(ids).set(told, id));
    setQuery(null);
    // The next letter may come before the next frame.
    flushSync(() => setDraft(`${before} ${after.replace(/^ /, '')}`));
    const caret = before.length + 1;
    field.current?.setSelectionRange(caret, caret);
  }

  function press(event: KeyboardEvent): void {
    if (list.current?.handleKey(event.nativeEvent)) return;
    if (event.key !== 'Enter' || event.shiftKey) return;
    event.preventDefault();
    if (!isOvertaken) void save();
  }

  const isListAbove = (frame.current?.getBoundingClientRect().top ?? 0) > ROOM_FOR_LIST;
  return (
    <div
      ref={frame}
      className="relative mt-1 max-w-190 rounded-lg border border-edge bg-surface transition-colors focus-within:border-quiet"
    >
      <div className="max-h-100 scroll-bare">
        {/* The field has no colours: a copy below it has them, and the height of all lines. */}
        <div className="relative min-h-15">
          <div
            aria-hidden
            className="px-3 py-2.5 text-base leading-4.5 wrap-anywhere whitespace-pre-wrap [unicode-bidi:plaintext]"
          >
            {draft ? (
              joinPieces(splitMentions(draft, ids).map(drawPiece))
            ) : (
              <span className="text-faint">Edit message...</span>
            )}
            {/* An empty last line is as high as the others. */}
            {draft.endsWith('\n') && ' '}
          </div>
          <textarea
            ref={field}
            aria-label="Edit message"
            data-chat-input="edit"
            value={draft}
            readOnly={isSaving}
            onChange={({ target }) => {
              setDraft(target.value);
              noteField(key);
              setQuery(mentionQueryAt(target.value, target.selectionStart, ids));
            }}
            onPaste={pasteWithMarks}
            onKeyDown={press}
            className="absolute inset-0 size-full resize-none overflow-hidden bg-transparent px-3 py-2.5 text-base leading-4.5 wrap-anywhere text-transparent [unicode-bidi:plaintext] caret-ink outline-none"
          />
        </div>
      </div>
      {isOvertaken && (
        <div className="px-2 pb-2">
          <OvertakenNote
            what="This message was changed on another device meanwhile."
            onKeep={save}
            onTake={close}
          >
            <MessageText text={text} {...people} />
          </OvertakenNote>
        </div>
      )}
      <div className="flex justify-end gap-2 p-2 pt-0">
        <Button size="sm" variant="outline" disabled={isSaving} onClick={close}>
          Cancel
        </Button>
        <Button size="sm" working={isSaving} disabled={!draft.trim() || isOvertaken} onClick={save}>
          {isSaving ? 'Saving...' : 'Save'}
        </Button>
      </div>
      {query && people.groupMembers && people.groupMembers.length > 0 && (
        <div className={`absolute left-0 z-menu ${isListAbove ? 'bottom-full mb-1' : 'top-full mt-1'}`}>
          <MentionList
            ref={list}
            externalKeyNav
            users={candidatesOf(people)}
            searchQuery={query.text}
            canMentionAll
            onSelectUser={pick}
            onClose={() => setQuery(null)}
          />
        </div>
      )}
    </div>
  );
}
