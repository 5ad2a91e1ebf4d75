/*
 * Draws a message, the replies to it and a field to write another, with all data and actions
 * coming in through props. Replies are first merged into rows, which a virtual list draws;
 * callbacks pass from the props straight to the rows, the parent message and the composer. The
 * panel itself remembers only where the new replies begin. The id of the original message marks
 * which thread is open: when it changes, the list and the announcer start afresh, the draft key
 * changes and the focus may move to the composer.
 */
import { type ReactNode, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import type { Id } from '../../../../bridge';
import {
  cn,
  DotSpinner,
  DropNotice,
  FailedState,
  VirtualList,
  type VirtualListHandle,
} from '../../../core/controls';
import { useFileDrop } from '../../../core/uploads';
import { useWriteOn } from '../../../core/window/use-write-on';
import type { ChatMessage, ThreadInfo, ThreadReply } from '../../data/records';
import { isSameId } from '../../data/records/sender';
import { validateFile } from '../../data/uploads';
import type { TypingUser } from '../../data/use-typing-indicator';
import { Arrivals } from '../Arrivals';
import { ChatInput, type ChatInputHandle, type ChatInputProps } from '../composer/ChatInput';
import { draftKey } from '../composer/drafts';
import { useRescuedEdits } from '../composer/use-rescued-edits';
import { MessageRegion } from '../MessageRegion';
import { TypingLine } from '../TypingLine';
import type { GroupMember } from '../text/people';
import { isInThread } from './in-thread';
import { PanelFrame } from './PanelFrame';
import { isFollowed, mergeThreadReplies, newRepliesAfter, replyStatus } from './replies';
import { type Presence, type ProfileActions, ThreadParent } from './ThreadParent';
import { type ReplyActions, ThreadReplyRow } from './ThreadReplyRow';

export interface ThreadPanelProps
  extends ReplyActions,
    Presence,
    ProfileActions,
    Pick<
      ChatInputProps,
      | 'onTypingChange'
      | 'onLimitReached'
      | 'onAddUploadingMessage'
      | 'onRemoveUploadingMessage'
      | 'receiverId'
      | 'groupId'
    > {
  originalMessage: ChatMessage;
  /** The oldest first. */
  threadMessages: readonly ThreadReply[];
  /**
   * Until it is there, no line for new replies is drawn.
   */
  threadInfo?: ThreadInfo | null;
  /** How many replies the employee had not read when the thread was opened. */
  initialUnreadCount?: number;
  /**
   * Arrivals gets it as a number, while the rows compare it by isSameId.
   */
  currentUserId: Id;
  onClose(): void;
  onSendReply?: ChatInputProps['onSendMessage'];
  /**
   * The spinner shows only while there are no rows; replies that are already there stay in view
   * during loading.
   */
  loading?: boolean;
  /** Why the replies are not here. */
  error?: string | null;
  /**
   * Called by the retry button that stands in the place of the replies when loading failed.
   */
  refetch?(): void;
  typingUsers?: readonly TypingUser[];
  groupMembers?: readonly GroupMember[];
  imageViewerOpen?: boolean;
  /** Stands below the replies. */
  agentSlot?: ReactNode;
  /** Takes the place of the chat instead of standing beside it. */
  fullScreen?: boolean;
  /** Whether the employee goes on writing here; they do unless the panel has opened by itself. */
  takesFocus?: boolean;
}

/**
 * One shared array keeps its identity from render to render, whereas a default written as [] would
 * be a new value each time.
 */
const NONE: readonly never[] = [];

/** The server answers with so many replies at once. */
const PAGE = 50;

/**
 * The reply below which the new ones begin. It is found once all replies are there, and stays whatever is read and
 * written later.
 */
function useNewRepliesAfter(props: ThreadPanelProps): string | undefined {
  const { threadInfo, threadMessages, initialUnreadCount = 0, currentUserId } = props;
  // The thread is stored beside the result so that a place found in one thread is not used in
  // another. A result without "after" is settled too: it means that no line is drawn.
  const [found, setFound] = useState<{ thread: Id; after?: string }>();
  if (!threadInfo) return undefined;
  const { id: thread, reply_count = 0 } = threadInfo;
  // This also ends the repetition: setting the state during a render makes React render again at
  // once, and that pass returns here.
  if (found?.thread === thread) return found.after;
  // With 120 replies, 50 loaded ones are enough, as the smaller of 120 and 50 is 50. With 3
  // replies, 2 loaded ones are not, and the search waits. A count of 0 settles at once, even with
  // no replies.
  if (threadMessages.length >= Math.min(reply_count, PAGE))
    setFound({ thread, after: newRepliesAfter(threadMessages, initialUnreadCount, currentUserId) });
  return undefined;
}

/** A message with the answers to it. It knows nothing of the chat around it. */
export function ThreadPanel(props: ThreadPanelProps) {
  const {
    originalMessage,
    threadMessages,
    threadInfo,
    currentUserId,
    onClose,
    onSendReply,
    loading = false,
    error,
    typingUsers = NONE,
    groupMembers = NONE,
    agentSlot,
    fullScreen = false,
    takesFocus = true,
  } = props;
  const composer = useRef<ChatInputHandle>(null);
  const list = useRef<VirtualListHandle>(null);
  // The merge runs again only for a new array, so replies changed in place would not show up.
  const rows = useMemo(() => mergeThreadReplies(threadMessages), [threadMessages]);
  const newAfter = useNewRepliesAfter(props);
  // A drop may bring several files; those that validateFile turns down are skipped, and the others
  // go to the composer one by one.
  const { isOver, handlers } = useFileDrop((files) => {
    for (const file of files) if (validateFile(file)) composer.current?.setAttachment(file);
  });

  const { id } = originalMessage;
  // Before the edit of a reply opens again, which then takes it for whoever was writing there.
  // biome-ignore lint/correctness/useExhaustiveDependencies: another thread was opened
  useLayoutEffect(() => {
    // Only a change of thread runs this; takesFocus turning true later in the same thread moves
    // nothing.
    if (takesFocus) composer.current?.focus();
  }, [id]);

  // The tab that has led back to it keeps the focus.
  useWriteOn(composer, (pressed) => isInThread(pressed) || (takesFocus && pressed.matches('[role=tab]')));
  // The key is made of the receiver, the group and the message, so it differs from thread to
  // thread within one chat.
  useRescuedEdits(threadMessages, draftKey(props.receiverId, props.groupId, id), composer, true);

  // The newest reply is the last one. Watching its id rather than the number of replies means that
  // an edit, or the removal of an older reply, does not move the list.
  const last = threadMessages.at(-1)?.id;
  useEffect(() => {
    // In an empty thread there is neither an id nor a list to scroll.
    if (last) list.current?.scrollToEnd({ smooth: true });
  }, [last]);

  // Without rows the middle shows one thing: the spinner while loading, otherwise agentSlot,
  // otherwise the failure with its retry button, otherwise the invitation to reply. With rows,
  // agentSlot goes below them inside the list.
  return (
    // A press beside its controls, as on the button that has just sent a reply, is one in the thread.
    <PanelFrame
      aria-label="Thread"
      tabIndex={-1}
      className="outline-none"
      fullScreen={fullScreen}
      {...handlers}
    >
      <ThreadParent
        message={originalMessage}
        groupMembers={groupMembers}
        currentUserId={currentUserId}
        fullScreen={fullScreen}
        onClose={onClose}
        isUserOnline={props.isUserOnline}
        getUserStatus={props.getUserStatus}
        onAvatarClick={props.onAvatarClick}
        onAgentClick={props.onAgentClick}
      />
      <Arrivals key={id} messages={threadMessages} isLoading={loading} me={Number(currentUserId)} />
      {rows.length > 0 ? (
        <MessageRegion aria-label="Replies">
          <VirtualList
            key={id}
            ref={list}
            items={rows}
            keyOf={(row) => row.rowKey ?? row.id}
            estimatedHeight={52}
            startAt="end"
            before={<div className="h-2" />}
            after={agentSlot}
            className={fullScreen ? 'pr-6 pl-8 max-xl:px-4' : 'pr-3 pl-5'}
          >
            {(row, index) => {
              // For the first row this is undefined, so no line is ever drawn above it.
              const before = rows[index - 1];
              // A row may stand for several replies, so each merged id is compared. If the row
              // before holds 2 and 3 and newAfter is 3, the line goes above this row. If newAfter
              // is in the last row, nothing follows and no line appears.
              const isFirstNew = before && newAfter && (before._mergedIds ?? [before.id]).includes(newAfter);
              // The gap below is left out when isFollowed holds for this row and the next, which
              // brings the two closer together.
              return (
                <div className={isFollowed(row, rows[index + 1]) ? undefined : 'pb-1'}>
                  {isFirstNew && (
                    <p className="flex items-center gap-3 py-2 text-xs font-medium text-brand">
                      <span className="h-px flex-1 bg-brand-line" />
                      New Messages
                      <span className="h-px flex-1 bg-brand-line" />
                    </p>
                  )}
                  <ThreadReplyRow
                    row={row}
                    status={replyStatus(row, currentUserId, threadInfo?.participant_employees)}
                    isOwn={isSameId(row.sender_id, currentUserId)}
                    groupMembers={groupMembers}
                    imageViewerOpen={props.imageViewerOpen}
                    onAvatarClick={props.onAvatarClick}
                    onAgentClick={props.onAgentClick}
                    onEditReply={props.onEditReply}
                    onDeleteReply={props.onDeleteReply}
                    onResendReply={props.onResendReply}
                    onReact={props.onReact}
                    onRemoveReaction={props.onRemoveReaction}
                  />
                </div>
              );
            }}
          </VirtualList>
        </MessageRegion>
      ) : (
        <div className="grid min-h-0 flex-1 place-content-center text-sm text-quiet">
          {loading && <DotSpinner />}
          {!loading &&
            (agentSlot ??
              (error ? (
                <FailedState title={error} onRetry={() => props.refetch?.()} />
              ) : (
                'No replies yet. Be the first to reply!'
              )))}
        </div>
      )}
      <div className={cn('shrink-0', fullScreen ? 'px-8 pb-5 max-xl:px-4 max-xl:pb-4' : 'px-4 pb-5')}>
        <TypingLine people={typingUsers} className={typingUsers.length > 0 ? 'h-7' : 'h-3'} />
        <ChatInput
          ref={composer}
          onSendMessage={onSendReply}
          threadParentId={id}
          placeholder="Message in this thread"
          onTypingChange={props.onTypingChange}
          onLimitReached={props.onLimitReached}
          onAddUploadingMessage={props.onAddUploadingMessage}
          onRemoveUploadingMessage={props.onRemoveUploadingMessage}
          receiverId={props.receiverId}
          groupId={props.groupId}
          groupMembers={groupMembers}
        />
      </div>
      {isOver && <DropNotice title="Drop files here" text="Release to upload to thread" />}
    </PanelFrame>
  );
}
