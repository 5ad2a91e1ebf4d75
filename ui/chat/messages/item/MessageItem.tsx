/*
 * Draws one message as a row: its sender, body, reactions, thread pill and delivery state. A
 * single `state` value decides whether the body is shown, edited or being deleted, and it also
 * feeds `canAct`, which switches the floating tools on and off. The article's pointer, focus and
 * context menu events go to RowTools through an imperative handle, and RowTools calls back for
 * menu entries that change the row's state. Actions that a message cannot have yet are blanked
 * first, so that the code below can simply test whether a callback is there.
 */
import { CircleAlert, Clock } from 'lucide-react';
import { memo, type PointerEvent, useId, useRef, useState } from 'react';
import { PartErrorBoundary } from '../../../core/boundaries';
import { cn, Dots } from '../../../core/controls';
import { getSessionEmployee } from '../../../core/session';
import { watchSight } from '../../../core/window/in-sight';
import { numberOf } from '../../data/state/timeline';
import { contentOf } from './content';
import { ForwardedBlock } from './ForwardedBlock';
import { MessageEditor } from './MessageEditor';
import { MessageMedia } from './MessageMedia';
import { MessageText } from './MessageText';
import { menuEntries } from './menu-entries';
import { useNotice } from './notice';
import { Reactions } from './Reactions';
import { RowTools, type RowToolsHandle } from './RowTools';
import { Header, SenderPicture, useSender } from './Sender';
import { DraftPill, ThreadPill } from './ThreadPill';
import { transcribe } from './transcribe';
import type { MessageActions, MessageItemProps } from './types';
import { editKey, forgetEdit, isInterrupted, useHasEdit } from './unfinished-edits';
import { useReactions } from './use-reactions';

/**
 * One shared array stands in for a missing list, so its reference stays the same from render to
 * render. A fresh `[]` as the default would look like a changed value to a hook or memoised child
 * that compares by identity.
 */
const NONE = [] as const;

/**
 * A component of its own because hooks must run unconditionally, while the row mounts this only
 * for an own, editable message that can be acted on at present.
 */
const UnfinishedEdit = ({ place, onClick }: { place: string; onClick(): void }) =>
  useHasEdit(place) && (
    <DraftPill
      where="of your edit"
      title="You have changed this message and not saved it"
      onClick={onClick}
    />
  );

/** Why an own message is not at the server yet, where the employee should know. */
const DELAYS: Record<string, string | undefined> = {
  queued: 'Waiting for the network',
  retrying: 'Sending again',
};

/** What cannot be done with a message before the server has it. */
const NOT_YET: MessageActions = {
  onEdit: undefined,
  onReact: undefined,
  onPin: undefined,
  onForward: undefined,
  onReplyInThread: undefined,
};

/** One message in a list of them, with all that can be done with it. */
export const MessageItem = memo(function MessageItem(message: MessageItemProps) {
  // The boundary has to stand outside Item: a component cannot catch what it throws itself, so an
  // error in Item's own hooks would otherwise reach the list around it.
  return (
    <PartErrorBoundary what="message" of={message}>
      <Item {...message} />
    </PartErrorBoundary>
  );
});

function Item(given: MessageItemProps) {
  // The spread order matters: NOT_YET comes last and overwrites the callbacks with undefined.
  // `onDelete` and `onResend` are not in it, so a message that failed to send keeps both. Code
  // below has to read `message`, not `given`, or the withheld actions would come back.
  const message = numberOf(String(given.id)) ? given : { ...given, ...NOT_YET };
  const {
    id,
    isGrouped,
    isNextGrouped,
    groupMembers = NONE,
    is_deleted = false,
    hideActions = false,
  } = message;
  const text = message.message ?? '';
  const self = getSessionEmployee();
  const people = {
    mentions: message.mentions_data,
    groupMembers,
    currentUserId: message.currentUserId ?? self?.id,
    currentUserName: message.currentUserName ?? self?.name,
    onMentionClick: message.onMentionClick,
  };
  const tools = useRef<RowToolsHandle>(null);
  // The initial state, the editor, the pill and the deletion all have to use this same key to meet
  // the same kept edit. The initialiser below it runs once per mount, so a row that is already
  // shown does not jump into the editor later.
  const editPlace = editKey(id, message.isThreadMessage);
  // Whoever was called away from an edit goes on with it.
  const [state, setState] = useState<'shown' | 'editing' | 'edit left' | 'deleting'>(() =>
    message.isOwnMessage && message.onEdit && isInterrupted(editPlace) ? 'edit left' : 'shown',
  );
  // Both states open the editor, hide the text and put the tools away. They differ in `isUnasked`,
  // which tells the editor that it was reopened on mount and not by a press.
  const isEditing = state === 'editing' || state === 'edit left';
  /** Null while it is being written down. */
  const [transcript, setTranscript] = useState<string | null>();
  const { notice, notify } = useNotice();
  // The chips and the floating tools share this one `toggle`, and the row draws the `reactions`
  // returned here, not those of the message.
  const { reactions, isBusy, isMine, toggle } = useReactions({
    given: message.reactions ?? NONE,
    me: {
      id: people.currentUserId,
      name: people.currentUserName ?? 'You',
      avatar: self?.profile_image ?? '',
    },
    onReact: message.onReact,
    onRemoveReaction: message.onRemoveReaction,
  });
  const sender = useSender(message);
  // Two ids come from this one: `named` for the content and `named-row` for the article. A grouped
  // row shows no sender, so its label joins the article's own `aria-label` with the content;
  // otherwise the header inside the content already tells it.
  const named = useId();
  const content = contentOf(message);

  // Goes from 'deleting' back to 'shown' whether the request succeeds or is rejected. On success
  // `is_deleted` takes over the body; after a rejection the message is simply there again.
  // `Promise.resolve` also covers a missing `onDelete` or one that returns no promise.
  async function remove(): Promise<void> {
    setState('deleting');
    forgetEdit(editPlace);
    // The row says so until the message itself does, or until it is clear that it will not.
    await Promise.resolve(message.onDelete?.()).catch(() => {});
    setState('shown');
  }
  // Three values are told apart: undefined means nobody asked, so no transcript is drawn; null
  // means it is under way, which shows the dots and sets `isTranscribing` for the menu; a string
  // is the result.
  async function readOut(): Promise<void> {
    setTranscript(null);
    setTranscript(await transcribe(message.voiceNote?.audioUrl ?? ''));
  }
  // RowTools calls this while it renders an open menu and passes in its own `openPicker`. The
  // entries are thus built from the row's current state, and a closed menu costs nothing.
  const entriesOf = (openPicker: (anchor: Element) => void) =>
    menuEntries(message, content, {
      notify,
      openPicker,
      edit: () => setState('editing'),
      remove,
      transcribe: readOut,
      isTranscribing: transcript === null,
    });

  const delay = DELAYS[message.status ?? ''];
  const { thread_count = 0 } = message;
  // A reply inside a thread never offers a thread of its own. The pill further needs at least one
  // reply or a draft, so a count of 0 with a draft still shows it.
  const showsThread = !is_deleted && !message.isThreadMessage && !message.hideThreads;
  // Any state but 'shown' makes this false, and RowTools then draws nothing. That keeps the bar
  // and menu from lying over the editor, over a row being deleted or behind an open image viewer.
  const canAct = !hideActions && !is_deleted && state === 'shown' && !message.imageViewerOpen;
  /** What floats above a message belongs to it, but does not lie in it. */
  const inRow = (event: { target: EventTarget; currentTarget: Element }) =>
    event.currentTarget.contains(event.target as Node);

  // Built once and placed either inside the forwarded block or directly in the row. While
  // 'deleting', for example, the text gives way to the dots but the attachments stay; with
  // `is_deleted` only the one grey sentence is left.
  const body = (
    <>
      {state === 'deleting' && !is_deleted && (
        <p className="flex items-center gap-2 text-quiet">
          <Dots className="size-4 text-brand" />
          Deleting message...
        </p>
      )}
      {isEditing && !is_deleted && (
        <MessageEditor
          place={editPlace}
          chat={message.chat}
          isUnasked={state === 'edit left'}
          text={text}
          people={people}
          onSave={(edited) => message.onEdit?.(edited)}
          onClose={() => setState('shown')}
        />
      )}
      {is_deleted && <p className="text-faint italic">This message was deleted</p>}
      {!is_deleted && state === 'shown' && content.showsText && <MessageText text={text} {...people} />}
      {!is_deleted && (
        <PartErrorBoundary what="attachment" of={message}>
          <MessageMedia
            message={message}
            content={content}
            transcript={transcript}
            onOpen={() => tools.current?.close()}
          />
        </PartErrorBoundary>
      )}
    </>
  );

  // React events bubble along the component tree, so the portalled menu, picker and reaction list
  // reach these handlers although their nodes hang under `document.body`. `inRow` compares real
  // DOM nodes to sort them out. The negative `tabIndex` lets code focus the row without adding a
  // tab stop.
  return (
    <article
      ref={watchSight}
      data-message-id={id}
      data-subject={`${message.isThreadMessage ? 'reply' : 'message'}_${id}`}
      id={`${named}-row`}
      // Read out whole when the arrow keys lead to it, also by whom it is where their picture is left out.
      aria-label={`${sender.name} ${message.time ?? ''}`}
      aria-labelledby={isGrouped ? `${named}-row ${named}` : named}
      tabIndex={-1}
      onPointerEnter={(event) => inRow(event) && tools.current?.enter(event)}
      onPointerLeave={(event: PointerEvent) => tools.current?.leave(event)}
      onFocus={(event) => inRow(event) && tools.current?.focus(event)}
      onBlur={(event) => tools.current?.blur(event)}
      onContextMenu={(event) => {
        // Has to come before `preventDefault`, so that a right click in a floating part, such as
        // the picker's search, is not turned into a menu for the row.
        if (!inRow(event)) return;
        event.preventDefault();
        tools.current?.openMenu(event);
      }}
      className={cn(
        'group ring-inside relative flex gap-3 transition-colors',
        message.hoverFullBleed && '-mx-8 px-8',
        message.highlighted ? 'bg-hover' : 'hover:bg-sunken',
        isGrouped ? 'pt-0.5' : 'pt-1.25',
        !isNextGrouped && 'pb-1.25',
        // The list of people that the editor offers lies over the next messages.
        isEditing && 'z-sticky',
      )}
      style={{ opacity: message.opacity }}
    >
      {isGrouped ? (
        <time
          className="w-8.75 shrink-0 pt-0.75 text-right text-2xs text-faint opacity-0 select-none group-hover:opacity-100"
          title={message.time}
        >
          {message.time?.replace(/\s*[AP]M$/i, '')}
        </time>
      ) : (
        <SenderPicture message={message} sender={sender} />
      )}
      <div
        id={named}
        className={cn(
          'min-w-0 flex-1 text-base',
          !message.isThreadMessage && 'xl:text-md @max-[520px]:text-base',
        )}
      >
        {isGrouped ? (
          message.is_edited && !is_deleted && <p className="text-2xs text-faint">(edited)</p>
        ) : (
          <Header message={message} sender={sender} />
        )}
        {message.isForwarded && !is_deleted ? (
          <ForwardedBlock caption={message.forwardedCaption} from={message.forwardedFrom} people={people}>
            {body}
          </ForwardedBlock>
        ) : (
          body
        )}
        {canAct && message.isOwnMessage && message.onEdit && (
          <UnfinishedEdit place={editPlace} onClick={() => setState('editing')} />
        )}
        {message.isOwnMessage && delay && (
          <p className="flex items-center gap-1.5 py-0.5 text-xs text-faint">
            <Clock className="size-3.5" />
            {delay}
          </p>
        )}
        {message.isOwnMessage && message.status === 'error' && message.onResend && !is_deleted && (
          <p className="flex items-center gap-1.5 py-0.5 text-xs font-medium text-danger-ink">
            <CircleAlert className="size-3.5" />
            Not sent
            <button
              type="button"
              title="Retry"
              className="ml-0.5 h-5.5 rounded-md border border-danger-line px-2 transition-colors hover:bg-danger-tint"
              onClick={(event) => {
                // Keeps the press from also counting as a click on whatever encloses the row.
                event.stopPropagation();
                message.onResend?.();
              }}
            >
              Retry
            </button>
          </p>
        )}
        {showsThread && (thread_count > 0 || message.hasThreadDraft) && (
          <ThreadPill
            count={thread_count}
            participants={message.thread_participants}
            lastReplyAt={message.thread_last_reply_at}
            hasDraft={message.hasThreadDraft}
            onClick={message.onReplyInThread}
          />
        )}
        {!is_deleted && reactions.length > 0 && (
          <Reactions
            reactions={reactions}
            isMine={isMine}
            isBusy={isBusy}
            isFixed={hideActions}
            onToggle={(emoji, customEmoji) => void toggle(emoji, customEmoji)}
            onAdd={(button) => tools.current?.openPicker(button)}
          />
        )}
      </div>
      <RowTools ref={tools} message={message} canAct={canAct} entriesOf={entriesOf} react={toggle} />
      {notice}
    </article>
  );
}
