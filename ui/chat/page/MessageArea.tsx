import { WifiOff } from 'lucide-react';
import {
  type ReactNode,
  type Ref,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { DotSpinner, FailedState, MessageListSkeleton, type VirtualListHandle } from '../../core/controls';
import { useOnlineStatus } from '../../core/network';
import { watchSight } from '../../core/window/in-sight';
import { chatFocusState } from '../data/focus';
import { isSystemMessage, rowKeyOf, type TimelineItem } from '../data/records/message';
import { type ChatId, chatKey } from '../data/state/chats';
import { numberOf } from '../data/state/timeline';
import type { useMessages } from '../data/use-messages';
import { Arrivals } from '../messages/Arrivals';
import { MessageRegion } from '../messages/MessageRegion';
import { EmptyChat } from './list/EmptyChat';
import type { MessageListContext } from './list/Message';
import { BELOW_TOP, MessageList } from './list/MessageList';
import { Row } from './list/Row';
import { shownRows } from './list/rows';
import { ToEnd } from './list/ToEnd';
import { keepPlace } from './reading/places';
import { useReading } from './reading/use-reading';
import { useTarget } from './reading/use-target';

interface MessageAreaProps {
  id: ChatId;
  chat: ReturnType<typeof useMessages>;
  context: MessageListContext;
  /** By the list of chats. */
  unread: number;
  /** Opens where the new messages begin, and says how many there are. */
  opensAtNew?: boolean;
  /** Something else lies over the messages: what comes meanwhile is not read. */
  isCovered?: boolean;
  /** Takes it on itself to tell that the chat was read. */
  onRead?(): void;
  /** Stands there while there is no message. */
  empty?: ReactNode;
  ref?: Ref<MessageAreaHandle>;
}

export interface MessageAreaHandle {
  /** The last message in sight takes the focus, from which the arrow keys lead to the others. */
  focus(): void;
  /** The employee keeps the chat for later. */
  markAsUnread(): void;
}

const MOST_GATHERED = 100;

const NOTHING_YET = (
  <EmptyChat
    title="No messages yet"
    text={['This is the beginning of your conversation.', 'Send a message to get started.']}
  />
);

interface WrittenMeanwhileProps {
  known: readonly TimelineItem[];
  /** What the server had already when the chat was opened. */
  before: ReadonlySet<string>;
  context: MessageListContext;
}

/** What has been written since the chat was opened, however often it loads: its writer sees that it was not lost. */
function WrittenMeanwhile({ known, before, context }: WrittenMeanwhileProps) {
  const rows = known.filter((row) => !isSystemMessage(row) && row.isNew && !before.has(rowKeyOf(row)));
  return (
    // Of more than there is room for, the last ones show.
    <div className="flex min-h-0 flex-col-reverse overflow-y-auto">
      <div>
        {rows.map((row, index) => (
          <Row key={rowKeyOf(row)} rows={rows} index={index} context={context} />
        ))}
      </div>
    </div>
  );
}

/** The messages of one chat, and where its reader is among them. */
export function MessageArea({
  id,
  chat,
  context,
  unread,
  opensAtNew = false,
  isCovered = false,
  onRead,
  empty = NOTHING_YET,
  ref,
}: MessageAreaProps) {
  const { messages, newest, loading, error, isInJumpMode, hasNewer } = chat;
  const region = useRef<HTMLElement>(null);
  const list = useRef<VirtualListHandle>(null);
  const rows = useMemo(() => shownRows(messages), [messages]);
  // One that opens where the new messages begin shows its end later, if at all.
  const [isAtBottom, setAtBottom] = useState(!opensAtNew || unread === 0);
  const isAtEnd = isAtBottom && !hasNewer;
  const { isJumping, isLed, highlighted } = useTarget({ id, chat, rows, list });
  const isEndSeen = isAtEnd && !isCovered && !isLed;
  const { firstNew, lacksUnread, hasRead, visit, markAsUnread, ...reading } = useReading({
    chat: id,
    // What is loaded between messages far back and the end is not new.
    rows: useMemo(() => (newest === messages ? rows : shownRows(newest)), [newest, messages, rows]),
    me: context.userId,
    unread,
    isAtEnd: isEndSeen,
    onRead,
  });
  // A chat that opens where the new messages begin has to have them, unless they are too many.
  const isGathering =
    opensAtNew && lacksUnread && chat.hasMore && !error && rows.length > 0 && rows.length < MOST_GATHERED;
  const gatherMore = useEffectEvent(() => void chat.loadMoreMessages());
  // biome-ignore lint/correctness/useExhaustiveDependencies: each page may be followed by another one
  useEffect(() => {
    if (isGathering) gatherMore();
  }, [isGathering, rows.length]);
  const missed = reading.missed || (opensAtNew && !hasRead ? unread : 0);
  const place = chatKey(id);
  const hasRows = rows.length > 0;
  const [before] = useState(() => new Set(chat.known.filter(({ id: row }) => numberOf(row)).map(rowKeyOf)));

  useImperativeHandle(ref, () => ({ focus: () => region.current?.focus(), markAsUnread }));

  function renew(): void {
    const shown = [...(region.current?.querySelectorAll<HTMLElement>('article') ?? [])];
    if (chat.isOutdated) void chat.renew(shown.map(({ dataset }) => dataset.messageId ?? ''));
  }
  const renewNow = useEffectEvent(renew);
  useEffect(() => {
    if (chat.isOutdated && !loading) renewNow();
  }, [chat.isOutdated, loading]);

  function notePlace(): void {
    renew();
    const isBottom = list.current?.isAtEnd() ?? true;
    setAtBottom(isBottom);
    // Below messages far back the newest follow.
    const isPlace = !isBottom || hasNewer;
    keepPlace(place, rows, isPlace ? list.current?.computeScrollAnchor() : undefined);
  }

  // The list may have opened at the place where it was left.
  useLayoutEffect(() => {
    if (hasRows && !loading && !isGathering) setAtBottom(list.current?.isAtEnd() ?? true);
  }, [hasRows, loading, isGathering]);

  useEffect(() => chatFocusState.setChatAtBottom(isEndSeen), [isEndSeen]);

  function scrollToEnd(): void {
    visit();
    if (isInJumpMode) void chat.returnToLatest();
    list.current?.scrollToEnd({ smooth: !isInJumpMode });
  }

  function showMissed(): void {
    visit();
    const isShown = firstNew && list.current?.scrollToKey(firstNew, BELOW_TOP, { smooth: true });
    if (!isShown) scrollToEnd();
  }

  const shown = hasRows ? (
    <div
      ref={watchSight}
      data-subject={id.groupId && `group_${id.groupId}`}
      className="relative flex min-h-0 flex-1 flex-col"
    >
      <MessageRegion ref={region}>
        <MessageList
          list={list}
          chat={chat}
          place={place}
          opensAtNew={opensAtNew}
          rows={rows}
          context={context}
          firstNew={firstNew}
          highlighted={highlighted}
          onScroll={notePlace}
        />
      </MessageRegion>
      {!isAtEnd && <ToEnd missed={missed} onScrollToEnd={scrollToEnd} onShowMissed={showMissed} />}
      {isJumping && (
        <div
          role="status"
          className="absolute inset-0 grid place-content-center justify-items-center gap-3 bg-surface/80 text-sm text-quiet"
        >
          <DotSpinner size="sm" />
          Loading message...
        </div>
      )}
    </div>
  ) : (
    <NoMessages error={error} onRetry={() => void chat.refetch()}>
      {empty}
    </NoMessages>
  );
  return (
    <>
      <Arrivals messages={newest} isLoading={loading} me={context.userId} />
      {loading || isGathering ? (
        <>
          <MessageListSkeleton
            count={6}
            face="size-8.75 rounded-sm"
            className="min-h-0 flex-1 overflow-hidden pt-5 pl-8 max-xl:pl-4"
          />
          <WrittenMeanwhile known={chat.known} before={before} context={context} />
        </>
      ) : (
        shown
      )}
    </>
  );
}

interface NoMessagesProps {
  error: string | null;
  onRetry(): void;
  /** Shown where there are none, rather than none that could be loaded. */
  children: ReactNode;
}

function NoMessages({ error, onRetry, children }: NoMessagesProps) {
  const isOnline = useOnlineStatus();
  if (isOnline && !error) return children;
  return (
    <FailedState
      {...(isOnline
        ? { title: 'Failed to Load', text: error }
        : {
            title: 'No Internet Connection',
            text: 'Unable to load messages',
            icon: <WifiOff className="size-4.5" />,
          })}
      onRetry={onRetry}
      className="flex-1 justify-center"
    />
  );
}
