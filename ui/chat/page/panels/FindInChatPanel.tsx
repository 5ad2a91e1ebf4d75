/*
 * Draws the search panel of a chat: a field, a line with the count, and below them results, a
 * spinner or a hint. The text lives in the panel and goes with the chat to useFind, which hands
 * back the search to show and whether one is under way. Count and Results both subscribe to the
 * live list of that search, so they follow it as further pages load or fail.
 */
import { useEffect, useState } from 'react';
import { Button, DotSpinner, Dots, FailedState, SearchField } from '../../../core/controls';
import { useLiveList } from '../../../core/data/live-list';
import { listen } from '../../../core/events';
import type { ChatId } from '../../data/state/chats';
import { FoundMessage } from './FoundMessage';
import { type Search, SHORTEST, useFind } from './find';
import { SidePanel } from './SidePanel';
import { NothingThere } from './TabPanel';

interface FindInChatPanelProps {
  chat: ChatId;
  onClose(): void;
  onGoToMessage(id: string): void;
}

/** Finds what was written in a chat. Where another one is chosen it looks there, and leaves the focus to whoever came to write. */
export function FindInChatPanel({ chat, onClose, onGoToMessage }: FindInChatPanelProps) {
  const [text, setText] = useState('');
  // Both can hold at once: then the earlier results stay in view with dots in the field, and only
  // the count is withheld. The big spinner is for a search with nothing to show yet.
  const { found, isSearching } = useFind(chat, text);
  return (
    <SidePanel title="Find in Chat" onClose={onClose}>
      <div className="shrink-0 px-5 pt-4 pb-3">
        <div className="relative">
          <SearchField
            autoFocus
            data-find-in-chat
            value={text}
            onChange={setText}
            placeholder="Search messages..."
            aria-label="Search messages..."
          />
          {isSearching && <Dots className="absolute top-2 right-8 size-4 text-brand" />}
        </div>
        <p className="mt-2 text-xs text-faint empty:hidden" aria-live="polite">
          {found && !isSearching && <Count search={found} />}
        </p>
      </div>
      {found ? (
        <Results key={found.asked} search={found} onGoToMessage={onGoToMessage} />
      ) : isSearching ? (
        <div className="grid flex-1 place-content-center justify-items-center gap-4 text-sm text-quiet">
          <DotSpinner size="lg" />
          Searching messages...
        </div>
      ) : (
        <NothingThere
          icon={<Picture label="Search illustration" />}
          title="Search in this Chat"
          text={`Type at least ${SHORTEST} characters to search messages`}
        />
      )}
    </SidePanel>
  );
}

/**
 * Says nothing while the list is empty and not known to be complete, since "No results found"
 * would be untrue of a search that is loading or has failed.
 */
function Count({ search: { list, total } }: { search: Search }) {
  const { items, rest } = useLiveList(list);
  if (items.length === 0 && rest !== 'none') return null;
  if (total === 0) return 'No results found';
  return `${total} ${total === 1 ? 'result' : 'results'} found`;
}

interface ResultsProps {
  search: Search;
  onGoToMessage(id: string): void;
}

/**
 * Remounted for each new value of search.asked, through its key. What it shows depends on two
 * things: whether there are items, and the state of the rest, where 'none' means that nothing more
 * is to come.
 */
function Results({ search, onGoToMessage }: ResultsProps) {
  const { list, query, problem = [] } = search;
  const { items, rest } = useLiveList(list);
  const loadMore = () => void list.loadMore();
  // Listens only while the last load has failed, and asks again by itself when the connection
  // resumes. The value of listen serves as the cleanup, so a change of state or list ends the
  // subscription.
  useEffect(
    () => (rest === 'failed' ? listen('pusher:resumed', () => void list.loadMore()) : undefined),
    [rest, list],
  );
  // A failure fills the panel only when there is nothing else to show. With items already there,
  // they stay and the failure is told at the foot of the list.
  if (items.length === 0 && rest === 'failed') {
    const [title = '', text] = problem;
    return <FailedState title={title} text={text} onRetry={loadMore} className="flex-1 justify-center" />;
  }
  if (items.length === 0 && rest === 'none')
    return (
      <NothingThere
        icon={<Picture label="No results" />}
        title="No results found"
        text="Try different keywords or check your spelling"
      />
    );
  // The button at the foot remains until the rest is 'none'. The same loadMore serves as "Load
  // More" and, after a failure, as "Retry"; while loading it only shows that it is working.
  return (
    <div className="scroll-y min-h-0 flex-1 border-t border-line pr-3 pl-5">
      <ul className="divide-y divide-line">
        {items
          .filter(({ is_deleted }) => !is_deleted)
          .map((message) => (
            <FoundMessage
              key={message.id}
              message={message}
              query={query}
              onOpen={() => onGoToMessage(String(message.id))}
            />
          ))}
      </ul>
      {rest !== 'none' && (
        <div className="border-t border-line py-4 text-center text-sm text-quiet">
          {rest === 'failed' && <p className="mb-2">Couldn’t load more results.</p>}
          <Button variant="outline" working={rest === 'loading'} onClick={loadMore}>
            {rest === 'loading' ? 'Loading...' : rest === 'failed' ? 'Retry' : 'Load More'}
          </Button>
        </div>
      )}
    </div>
  );
}

/** A sheet with words, under a glass. */
const Picture = ({ label }: { label: string }) => (
  <svg className="size-12 opacity-80" viewBox="0 0 48 48" role="img" aria-label={label}>
    <g className="fill-surface stroke-mute" strokeWidth="1.5" strokeLinejoin="round">
      <rect x="4.5" y="6.5" width="31" height="25" rx="4" />
      <path d="M10 31.5V38l6.5-6.5" />
    </g>
    <path className="stroke-edge" strokeWidth="2.5" strokeLinecap="round" d="M10.5 13.5h17M10.5 19h9" />
    <circle className="fill-brand-tint stroke-brand" strokeWidth="2" cx="30.5" cy="26.5" r="8.5" />
    <path className="stroke-brand" strokeWidth="2.6" strokeLinecap="round" d="m37 33 6.5 6.5" />
  </svg>
);
