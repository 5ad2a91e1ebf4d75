/*
 * Lists the threads of one channel as cards and opens the one that is clicked. `useThreadList`
 * gives the list for the group, `useLiveList` reads its items and how loading stands, and each
 * thread becomes a card with its parent message, a few replies and counts. Records from the server
 * are transformed into chat messages only while a card is drawn. Which thread is open is not kept
 * here: it comes in as `openThread`, and a click goes back out through `onOpenThread`.
 */
import { MessagesSquare } from 'lucide-react';
import { Button, cn, DotSpinner } from '../../../core/controls';
import { useLiveList } from '../../../core/data/live-list';
import { useStill } from '../../../core/window/use-still';
import { filesOf } from '../../data/records/files';
import type { ChatMessage } from '../../data/records/message';
import { isSameId } from '../../data/records/sender';
import type { ThreadInfo } from '../../data/records/server';
import { transformMessage } from '../../data/records/transform-message';
import { transformThreadMessage } from '../../data/records/transform-thread-message';
import { me } from '../../data/store';
import { MarkdownMessage } from '../../messages/text/MarkdownMessage';
import type { GroupMember } from '../../messages/text/people';
import { formatDayLabel } from './dates';
import { ListedMedia } from './ListedMedia';
import { ListedMessage } from './ListedMessage';
import { NothingThere, TabPage, TabPanel } from './TabPanel';
import { useThreadList } from './thread-list';

interface ChannelThreadsPageProps {
  groupId: number;
  members: readonly GroupMember[];
  /** The message whose thread is open. */
  openThread?: string;
  /**
   * The parent is left out when the server sent the thread without its message, so a caller has to
   * manage with the id alone.
   */
  onOpenThread(parentMessageId: string, parent?: ChatMessage): void;
}

/** The threads of a channel, each with its latest replies. */
export function ChannelThreadsPage({ groupId, members, openThread, onOpenThread }: ChannelThreadsPageProps) {
  const list = useThreadList(groupId);
  // What has loaded decides first. With items there, the cards stay whatever `rest` says, and the
  // button below remains until it is 'none', so after a failed page it serves as the retry. Only
  // an empty list shows the failure or the hint that there are no threads, and in its other states
  // the spinner.
  const { items, rest } = useLiveList(list);
  // The cards are drawn from what `useStill` gives back, and its `aim` props belong on the box
  // around them. Whether there is anything to show is still decided by `items`.
  const [threads, aim] = useStill(items);
  // Serves both the button for further threads and the retry after a first load that failed.
  const loadMore = () => void list.loadMore();
  return (
    <TabPanel label="Threads">
      {items.length > 0 ? (
        <TabPage>
          <div className="max-w-200">
            <h2 className="text-lg font-semibold">Threads</h2>
            <div {...aim} className="mt-3 divide-y divide-line overflow-hidden rounded-lg border border-line">
              {threads.map((thread) => (
                <ThreadCard
                  key={thread.id}
                  thread={thread}
                  members={members}
                  isOpen={isSameId(openThread, thread.parent_message_id)}
                  onOpen={(parent) => onOpenThread(String(thread.parent_message_id), parent)}
                />
              ))}
            </div>
            {rest !== 'none' && (
              <Button
                variant="outline"
                working={rest === 'loading'}
                onClick={loadMore}
                className="mx-auto mt-4 flex"
              >
                Load more threads
              </Button>
            )}
          </div>
        </TabPage>
      ) : rest === 'failed' || rest === 'none' ? (
        <NothingThere
          icon={<MessagesSquare className="size-8" />}
          title={rest === 'failed' ? "Couldn't load threads" : 'No threads yet'}
          text={
            rest === 'failed' ? (
              <button
                type="button"
                onClick={loadMore}
                className="rounded-sm font-medium text-brand hover:underline"
              >
                Try again
              </button>
            ) : (
              'Reply to a message in this channel to start a thread.'
            )
          }
        />
      ) : (
        <DotSpinner size="sm" className="flex-1" />
      )}
    </TabPanel>
  );
}

interface ThreadCardProps {
  thread: ThreadInfo;
  members: readonly GroupMember[];
  isOpen: boolean;
  onOpen(parent?: ChatMessage): void;
}

/**
 * The whole card is clickable without nesting links in a button: an empty button fills the card,
 * and the content above it takes no pointer events, so clicks fall through to the button. Links
 * get their pointer events back and stay usable. Anything else in the card that should react to a
 * click needs the same exception.
 */
function ThreadCard({ thread, members, isOpen, onOpen }: ThreadCardProps) {
  // The defaults let a thread without replies or counts be drawn as one with none.
  const { parent_message, latest_replies = [], reply_count = 0, unread_count = 0 } = thread;
  // Replies beyond those shown in the card: 12 in all with 3 shown leaves "9 more replies". If the
  // count is missing while 3 are shown, the result would be -3, which is held at 0 and hides the
  // line.
  const more = Math.max(0, reply_count - latest_replies.length);
  // Without a parent message this stays empty: the card then says that the content is not
  // available, and the button's label speaks of "a message". The `?? undefined` in the click
  // handler turns a null into what `onOpen` accepts.
  const parent = parent_message && transformMessage(parent_message, members);
  return (
    <article
      className={cn(
        'relative p-5 transition-colors hover:bg-sunken',
        isOpen && 'bg-selected hover:bg-selected',
      )}
    >
      <button
        type="button"
        aria-label={`Open the thread of ${parent?.name ?? 'a message'}`}
        onClick={() => onOpen(parent ?? undefined)}
        className="ring-inside absolute inset-0"
      />
      <div className="pointer-events-none relative space-y-3 [&_a]:pointer-events-auto">
        {parent ? (
          <ThreadListItem msg={parent} members={members} />
        ) : (
          <p className="text-base text-faint">Message content not available</p>
        )}
        {(more > 0 || unread_count > 0) && (
          <p className="flex items-center gap-2 pl-12 text-xs text-faint">
            {more > 0 && <span>{`${more} more ${more === 1 ? 'reply' : 'replies'}`}</span>}
            {unread_count > 0 && (
              <span className="rounded-full bg-brand px-2 font-medium text-white">{unread_count} new</span>
            )}
          </p>
        )}
        <div className="space-y-3 pl-12">
          {latest_replies.map((reply) => (
            <ThreadListItem key={reply.id} msg={transformThreadMessage(reply)} members={members} />
          ))}
        </div>
        {/* Looks like a field, and leads to the one of the thread. */}
        <span
          aria-hidden
          className="block rounded-md border border-edge bg-surface px-3 py-2 text-sm text-faint"
        >
          Reply…
        </span>
      </div>
    </article>
  );
}

interface ThreadListItemProps {
  msg: ChatMessage;
  members: readonly GroupMember[];
}

/**
 * Used for the parent message and for its replies alike, so both have to be transformed into a
 * `ChatMessage` beforehand.
 */
function ThreadListItem({ msg, members }: ThreadListItemProps) {
  // Trimmed so that a message of nothing but blanks counts as one without text.
  const text = msg.message.trim();
  // A message with only a voice note or files is complete without words. The notice about missing
  // content is therefore kept for messages that have neither text nor media.
  const hasMedia = msg.voiceNote !== undefined || filesOf(msg).length > 0;
  return (
    <ListedMessage
      message={msg}
      className="line-clamp-6"
      media={
        <ListedMedia
          media={msg}
          senderName={msg.name}
          senderAvatar={msg.avatar}
          timeLabel={formatDayLabel(msg.created_at)}
        />
      }
    >
      {text ? (
        <MarkdownMessage
          text={text}
          mentions={msg.mentions_data as ChatMessage['mentions_data']}
          groupMembers={members}
          currentUserId={me()}
        />
      ) : (
        !hasMedia && 'Message content not available'
      )}
    </ListedMessage>
  );
}
