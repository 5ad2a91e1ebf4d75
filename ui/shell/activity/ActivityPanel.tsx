/*
 * Shows the activities of a feed as a list for mouse and keyboard. The feed owns the data:
 * `useLiveList` follows its list, the handlers call its methods, and the changes return as new
 * `items`. The panel itself keeps only which entries are marked, and any valid mark swaps the
 * header for the actions on a selection. `rest` and the number of items decide between the empty,
 * failed and loading states. Since buttons and rows can vanish in use, the handlers move the focus
 * to something that stays.
 */
import { CheckCheck, Mail, MailOpen, Trash2, X } from 'lucide-react';
import { type KeyboardEvent, useEffect, useRef, useState } from 'react';
import { useNavigate } from 'react-router';
import type { Activity } from '../../chat';
import {
  Button,
  EmptyState,
  FailedState,
  IconButton,
  ListEnd,
  MessageListSkeleton,
} from '../../core/controls';
import { useLiveList } from '../../core/data/live-list';
import { useStill } from '../../core/window/use-still';
import { ActivityRow } from './ActivityRow';
import type { ActivityFeed } from './feed';
import { routeActivityClick } from './route-activity';

/** The arrow keys lead from entry to entry, also from the buttons of one. */
function moveFocus(event: KeyboardEvent<HTMLElement>): void {
  // Any other key gives `undefined` and is left to the browser.
  const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
  if (!step) return;
  event.preventDefault();
  const rows = [...event.currentTarget.querySelectorAll<HTMLElement>('[data-row]')];
  // Looks from the row's parent, so a button beside the row counts as being in that entry. If the
  // list itself has the focus, the result is -1.
  const at = rows.findIndex((row) => row.parentElement?.contains(document.activeElement));
  // From -1, arrow down gives 0 and arrow up gives -2, raised to 0, so both reach the first entry.
  // Past the last one there is no row, and the focus stays where it is.
  rows[Math.max(0, at + step)]?.focus();
}

interface HeadProps {
  feed: ActivityFeed;
  chosen: readonly number[];
  /**
   * Called as soon as an action has begun, not when it has finished, and also to clear the
   * selection.
   */
  onDone(): void;
}

function ChosenHead({ feed, chosen, onDone }: HeadProps) {
  // The argument is a change already under way: the feed was called with the chosen ids before
  // `onDone` clears them. Nothing here waits for the result.
  const begin = (change: Promise<void>) => {
    void change;
    onDone();
  };
  return (
    <>
      <h2 className="flex-1 text-base font-semibold">{chosen.length} selected</h2>
      <IconButton label="Mark as read" onClick={() => begin(feed.setRead(chosen, true))}>
        <MailOpen />
      </IconButton>
      <IconButton label="Mark as unread" onClick={() => begin(feed.setRead(chosen, false))}>
        <Mail />
      </IconButton>
      <IconButton label="Delete" onClick={() => begin(feed.remove(chosen))}>
        <Trash2 />
      </IconButton>
      <IconButton label="Clear selection" onClick={onDone}>
        <X />
      </IconButton>
    </>
  );
}

interface ActivityPanelProps {
  feed: ActivityFeed;
  /**
   * Decides only whether `Mark all as read` is offered.
   */
  unread: number;
  onClose(): void;
}

export function ActivityPanel({ feed, unread, onClose }: ActivityPanelProps) {
  const { items, rest } = useLiveList(feed.list);
  // The rows are drawn from `shown`, whereas the selection and the empty and failed states go by
  // the live `items`.
  const [shown, aim] = useStill(items);
  const navigate = useNavigate();
  const [marked, setMarked] = useState<readonly number[]>([]);
  const list = useRef<HTMLDivElement>(null);
  // Entries that have left the list drop out of the selection. With 4 and 9 marked and 9 gone,
  // only 4 is acted on; once none is left, the normal header returns.
  const chosen = marked.filter((id) => items.some((activity) => activity.id === id));

  // From here the arrow keys lead on, also when what had the focus is gone.
  const focusList = () => list.current?.focus();
  useEffect(focusList, []);

  // The feed is handed in from outside, so marking as read can go on after the panel has closed,
  // and the navigation does not wait for it.
  function open(activity: Activity): void {
    onClose();
    void feed.setRead([activity.id], true);
    routeActivityClick(activity, navigate);
  }

  function remove(id: number, row: Element | null): void {
    // The neighbour has to be found while the row is still in the list. Of A, B and C, deleting B
    // leads to C, and deleting C leads back to B. If the row was the only one, the list takes the
    // focus.
    const next = row?.nextElementSibling ?? row?.previousElementSibling;
    const button = next?.querySelector<HTMLElement>('[data-row]');
    if (button) button.focus();
    else focusList();
    void feed.remove([id]);
  }

  // The buttons of `ChosenHead` disappear with the selection, and the focus would go with them.
  function endChoice(): void {
    setMarked([]);
    focusList();
  }

  // Starts from `chosen` rather than `marked`, so ids no longer in the list are dropped for good.
  // From 4 and 9, choosing 9 leaves 4, and choosing 2 gives 4, 9 and 2.
  const choose = (id: number) =>
    setMarked(chosen.includes(id) ? chosen.filter((other) => other !== id) : [...chosen, id]);

  return (
    <>
      <header className="flex h-head shrink-0 items-center border-b border-line pr-2 pl-4">
        {chosen.length > 0 ? (
          <ChosenHead feed={feed} chosen={chosen} onDone={endChoice} />
        ) : (
          <>
            <h2 className="flex-1 text-base font-semibold">Notifications</h2>
            {unread > 0 && (
              <Button
                variant="quiet"
                size="sm"
                onClick={() => {
                  // Comes first because this button is no longer rendered once `unread` is 0.
                  focusList();
                  void feed.markAllRead();
                }}
              >
                <CheckCheck />
                Mark all as read
              </Button>
            )}
          </>
        )}
      </header>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the keys lead through the buttons in it */}
      <div ref={list} tabIndex={-1} onKeyDown={moveFocus} className="scroll-bare min-h-0 flex-1 outline-none">
        {items.length === 0 && rest === 'none' && (
          <EmptyState
            className="h-full justify-center"
            title="You’re all caught up"
            text="Mentions, replies, tasks and meetings that concern you will show up here."
          />
        )}
        {items.length === 0 && rest === 'failed' && (
          <FailedState
            className="h-full justify-center"
            title="Couldn’t load your notifications"
            text="Something went wrong. Please try again."
            onRetry={() => {
              focusList();
              void feed.refresh();
            }}
          />
        )}
        {items.length > 0 && (
          <ul {...aim} className="divide-y divide-line border-b border-line">
            {shown.map((activity) => (
              <ActivityRow
                key={activity.id}
                activity={activity}
                chosen={chosen.includes(activity.id)}
                choosing={chosen.length > 0}
                onOpen={() => open(activity)}
                onChoose={() => choose(activity.id)}
                onRead={(isRead) => feed.setRead([activity.id], isRead)}
                onDelete={(row) => remove(activity.id, row)}
              />
            ))}
          </ul>
        )}
        {(items.length > 0 || rest === 'loading' || rest === 'waiting') && (
          <ListEnd rest={rest} onMore={feed.list.loadMore} what="more">
            <MessageListSkeleton count={items.length > 0 ? 1 : 6} className="px-4 py-3" />
          </ListEnd>
        )}
      </div>
    </>
  );
}
