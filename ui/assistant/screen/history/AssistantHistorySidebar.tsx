/*
 * Draws the history of chats: a button for a new one, a search field, the list and a line of news
 * at the foot. The chats, the open one and the loading state come in as props, and what the
 * employee does goes out through callbacks, so a rename or a deletion shows here once the parent
 * passes other chats. The sidebar itself holds the search text, which groupChats turns into headed
 * groups, and a row holds whether it is being renamed. A deletion passes through a dialog before
 * the parent hears of it.
 */
import { MessageSquare, PanelLeftClose, Pencil, Search, SquarePen, Trash2 } from 'lucide-react';
import { useState } from 'react';
import { Button, cn, confirmDialog, IconButton, InlineRename, ScrollArea } from '../../../core/controls';
import type { AssistantChat } from '../../core/chats';
import { groupChats } from './groups';

/** How wide the bars are that stand for chats, in per cent. */
const BARS = [70, 55, 80, 60, 75, 50];

interface ChatRowProps {
  chat: AssistantChat;
  isOpen: boolean;
  onOpen(): void;
  onRename(title: string): void;
  onDelete(): void;
}

/**
 * The name field takes the place of the open button and the actions, so closing it mounts that
 * button anew. That is why autoFocus can bring focus back: it acts on mounting.
 */
function ChatRow({ chat: { title }, isOpen, onOpen, onRename, onDelete }: ChatRowProps) {
  // Three states: true while the name is edited, false after the field was closed by key,
  // undefined at the start or after closing in another way. With false alone the row takes focus,
  // so a list that has just been drawn does not pull it away from where the employee is.
  const [isNaming, setNaming] = useState<boolean>();
  return (
    <li className="group relative flex h-8 items-center rounded-md pr-1 transition-colors hover:bg-hover has-aria-[current=true]:bg-selected">
      {isNaming ? (
        <span className="flex min-w-0 flex-1 items-center gap-2.5 pl-2">
          <MessageSquare className="size-4 shrink-0 text-faint" />
          <InlineRename
            label="Chat name"
            name={title}
            onRename={onRename}
            onClose={(key) => setNaming(key ? false : undefined)}
            className="-ml-1.5 h-6.5 text-base"
          />
        </span>
      ) : (
        <>
          <button
            type="button"
            // biome-ignore lint/a11y/noAutofocus: the employee comes back to it
            autoFocus={isNaming === false}
            title={title}
            aria-current={isOpen}
            onClick={onOpen}
            className="ring-inside flex h-full min-w-0 flex-1 items-center gap-2.5 rounded-md pl-2 text-left text-base text-quiet aria-[current=true]:font-medium aria-[current=true]:text-ink"
          >
            <MessageSquare className="size-4 shrink-0 text-faint" />
            <span className="truncate">{title}</span>
          </button>
          <span className="flex opacity-0 group-focus-within:opacity-100 group-hover:opacity-100">
            <IconButton className="size-6" label="Rename chat" onClick={() => setNaming(true)}>
              <Pencil className="size-3.5" />
            </IconButton>
            <IconButton className="size-6" label="Delete chat" onClick={onDelete}>
              <Trash2 className="size-3.5" />
            </IconButton>
          </span>
        </>
      )}
    </li>
  );
}

interface AssistantHistorySidebarProps {
  chats: readonly AssistantChat[];
  /**
   * With null no row is marked as current.
   */
  currentChatId: string | null;
  /**
   * While this is true, bars stand in for the list even if chats are passed in.
   */
  isLoading: boolean;
  /** Why the server's chats are missing. */
  loadError: string;
  /**
   * Shown at the foot when there is no notice to show there.
   */
  syncLabel: string;
  /** Something about the chats that the employee should know. */
  notice: string;
  onNewChat(): void;
  onOpenChat(id: string): void;
  onRenameChat(id: string, title: string): void;
  /**
   * Called after the employee has agreed in the dialog, so the parent need not ask again.
   */
  onDeleteChat(id: string): void;
  onRetry(): void;
  /**
   * Not offered in a drawer, where the button for it is left out.
   */
  onCollapse(): void;
  /** Fills a drawer in place of standing beside the conversation. */
  isInDrawer?: boolean;
}

/**
 * The removal comes in as a function so that nothing happens until the dialog is answered; any
 * answer but a yes leaves the chat alone.
 */
async function askToDelete(title: string, remove: () => void): Promise<void> {
  const isSure = await confirmDialog({
    title: 'Delete this chat?',
    text: `"${title}" will be gone on all your devices.`,
    action: 'Delete',
    danger: true,
  });
  if (isSure) remove();
}

export function AssistantHistorySidebar(props: AssistantHistorySidebarProps) {
  const { chats, currentChatId, isLoading, loadError, syncLabel } = props;
  // A failed load has two faces. With two chats at hand they stay listed and the foot explains the
  // error; with none this is false, and the error takes the place of the list.
  const isOnlyHere = loadError !== '' && chats.length > 0;
  // The load error outranks the notice from the parent, which is hidden until the error is gone.
  const notice = isOnlyHere ? `These are the chats on this device. ${loadError}` : props.notice;
  const [query, setQuery] = useState('');
  // Worked out at each render, so the day headings follow the clock whenever the sidebar is drawn
  // again.
  const groups = groupChats(chats, query);

  // Called as a plain function and not used as a component. A component defined in here would be a
  // new type at each render, and React would mount the rows anew and lose a rename under way.
  function list() {
    // Loading comes before the error and the empty list, so neither flashes up while an answer is
    // awaited. The widths serve as keys for the bars and must therefore differ from one another.
    if (isLoading)
      return (
        <div role="status" aria-label="Loading chats" className="min-h-0 flex-1 pt-3 pl-4">
          {BARS.map((width) => (
            <span key={width} className="flex h-8.25 items-center pr-4">
              <span className="h-3 animate-skeleton rounded-md bg-track" style={{ width: `${width}%` }} />
            </span>
          ))}
        </div>
      );
    if (loadError && !isOnlyHere)
      return (
        <div role="alert" className="min-h-0 flex-1 px-4 pt-4 text-sm">
          <p className="font-medium">Couldn't load your chats</p>
          <p className="mt-0.5 text-quiet">{loadError}</p>
          <Button size="sm" variant="outline" className="mt-3" onClick={props.onRetry}>
            Retry
          </Button>
        </div>
      );
    // No groups can mean no chats or no match; the trimmed query tells which, so a query of spaces
    // counts as none.
    if (groups.length === 0)
      return (
        <p className="min-h-0 flex-1 px-4 pt-4 text-sm text-quiet">
          {query.trim() ? 'No chats match.' : 'Your conversations will appear here.'}
        </p>
      );
    // The labels can be keys because groupChats returns each of them once.
    return (
      <ScrollArea className="flex-1 space-y-2 pt-1.5 pb-4 pl-2">
        {groups.map(([label, ofGroup]) => (
          <section key={label}>
            <h2 className="flex h-8 items-center px-2 text-xs font-medium text-faint">{label}</h2>
            <ul className="grid grid-cols-1 gap-px">
              {ofGroup.map((chat) => (
                <ChatRow
                  key={chat.id}
                  chat={chat}
                  isOpen={chat.id === currentChatId}
                  onOpen={() => props.onOpenChat(chat.id)}
                  onRename={(title) => props.onRenameChat(chat.id, title)}
                  onDelete={() => askToDelete(chat.title, () => props.onDeleteChat(chat.id))}
                />
              ))}
            </ul>
          </section>
        ))}
      </ScrollArea>
    );
  }

  // The search field stands outside the list, so it stays mounted and keeps focus while typing
  // switches between results and the text for no match.
  return (
    <aside
      aria-label="Chat history"
      className={cn(
        'flex flex-col',
        props.isInDrawer ? 'h-full' : 'w-75 shrink-0 border-r border-line max-md:hidden',
      )}
    >
      <div className="flex h-head shrink-0 items-center border-b border-line pr-3 pl-2">
        <button
          type="button"
          onClick={props.onNewChat}
          className="flex h-8 flex-1 items-center gap-2.5 rounded-md px-2 text-sm font-medium transition-colors hover:bg-hover"
        >
          <SquarePen className="size-4 text-quiet" />
          New chat
        </button>
        {!props.isInDrawer && (
          <IconButton label="Hide chat history" title="Hide history" onClick={props.onCollapse}>
            <PanelLeftClose className="size-4" />
          </IconButton>
        )}
      </div>
      <label className="flex h-10 shrink-0 items-center gap-2.5 border-b border-line px-4 text-faint transition-colors focus-within:border-brand">
        <Search className="size-4 shrink-0" />
        <input
          type="search"
          value={query}
          onChange={(event) => setQuery(event.currentTarget.value)}
          placeholder="Search chats"
          aria-label="Search chats"
          className="min-w-0 flex-1 text-sm text-ink outline-none"
        />
      </label>
      {list()}
      {(notice || syncLabel) && (
        <p
          className={`shrink-0 border-t border-line px-4 py-2.5 text-xs wrap-anywhere ${notice ? 'text-warning-ink' : 'text-faint'}`}
        >
          {notice || syncLabel}
          {isOnlyHere && (
            <button
              type="button"
              onClick={props.onRetry}
              className="ml-1.5 rounded-sm font-medium text-ink underline underline-offset-2"
            >
              Retry
            </button>
          )}
        </p>
      )}
    </aside>
  );
}
