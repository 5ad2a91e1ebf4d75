import { Plus, Search } from 'lucide-react';
import { type ReactNode, useMemo, useState } from 'react';
import { ChatSidebarSkeleton, ClearButton, Disclosure, FailedState } from '../../../core/controls';
import { useCompanyEmployees } from '../../../core/people';
import { findNamed } from '../../../core/text';
import { toast } from '../../../core/toast';
import { useStill } from '../../../core/window/use-still';
import { failedIn } from '../../data/state/outbox';
import type { PresenceStatus } from '../../data/state/presence';
import { useChats } from '../../data/store';
import { useConversations } from '../../data/use-conversations';
import type { Entry } from '../chat-actions';
import { chatOfEntry, isSameChat, type Selection } from '../selection';
import { ConversationRow } from './ConversationRow';
import { ListTabs } from './ListTabs';
import { type ListTab, sectionsOf, sharedNames } from './sections';

interface ChatSidebarProps {
  currentUserId: number;
  open: Selection;
  /** Has to stay the same, or every row is drawn anew. */
  onOpen(entry: Entry): void;
  onCreateGroup(): void;
  statusOf(employeeId: number): PresenceStatus;
}

/** Every conversation and channel of the employee: searched, sorted and marked. */
export function ChatSidebar(props: ChatSidebarProps) {
  const { loading, error, refetch } = useConversations();
  const [search, setSearch] = useState('');
  const [tab, setTab] = useState<ListTab>('All');
  return (
    <>
      <SearchBar value={search} onChange={setSearch} />
      <ListTabs value={tab} onChange={setTab} />
      {loading ? (
        <ChatSidebarSkeleton />
      ) : error ? (
        <FailedState title={error} onRetry={() => refetch().catch(() => {})} />
      ) : (
        <List {...props} search={search} tab={tab} />
      )}
    </>
  );
}

interface ListProps extends ChatSidebarProps {
  search: string;
  tab: ListTab;
}

function List({ currentUserId, open, onOpen, onCreateGroup, statusOf, search, tab }: ListProps) {
  const lists = useConversations();
  const [showsFormer, setShowsFormer] = useState(false);
  const joined = useChats((state) => state.joined);
  const isOpen = (entry: Entry) => isSameChat(chatOfEntry(entry, currentUserId), open);
  const outbox = useChats((state) => state.outbox);
  const isKept = (entry: Entry) =>
    isOpen(entry) ||
    (entry.type === 'group' && joined?.includes(entry.id) === true) ||
    failedIn(outbox, chatOfEntry(entry, currentUserId)).length > 0;
  const shared = useMemo(() => sharedNames(lists.conversations), [lists.conversations]);
  const { people } = useCompanyEmployees(shared.size > 0);
  const hintOf = (entry: Entry) =>
    entry.type === 'dm' && shared.has(entry.name)
      ? people?.find(({ id }) => id === entry.employeeId)?.email
      : undefined;
  const [sections, aim] = useStill(sectionsOf(lists, tab, search, statusOf, isKept, hintOf));
  const { pinned, channels, directMessages, former } = sections;
  // The open channel is to be found in the list.
  if (!showsFormer && former.some(isOpen)) setShowsFormer(true);

  const rows = (entries: readonly Entry[], section: 'pinned' | 'others' | 'former') =>
    entries.map((entry) => (
      <ConversationRow
        key={`${entry.type}_${entry.id}`}
        entry={entry}
        section={section}
        status={entry.type === 'dm' ? statusOf(entry.employeeId) : undefined}
        isOpen={isOpen(entry)}
        hasNamesake={shared.has(entry.name)}
        me={currentUserId}
        isHeard={!search.trim()}
        onOpen={onOpen}
      />
    ));
  const nothing = (what: string) => (
    <li className="py-1 pr-2 pl-9.5 text-sm text-faint">{`No ${tab.toLowerCase()} ${what}`}</li>
  );

  return (
    <nav {...aim} aria-label="Conversations" className="scroll-y min-h-0 flex-1 space-y-3 pt-1.5 pb-4 pl-2">
      {pinned.length > 0 && (
        <Section title="Pinned" open>
          {rows(pinned, 'pinned')}
        </Section>
      )}
      <Section title="Channels" open>
        {rows(channels, 'others')}
        {tab !== 'All' && channels.length === 0 && nothing('channels')}
        {tab === 'All' && (
          <li>
            <button
              type="button"
              onClick={onCreateGroup}
              className="ring-inside flex h-8 w-full items-center gap-2.5 rounded-md px-2 text-base text-quiet transition-colors hover:bg-hover hover:text-ink"
            >
              <span className="grid size-5 place-items-center">
                <Plus />
              </span>
              Create Channel
            </button>
          </li>
        )}
      </Section>
      <Section title="Direct Messages" open>
        {rows(directMessages, 'others')}
        {tab !== 'All' && directMessages.length === 0 && nothing('direct messages')}
      </Section>
      {former.length > 0 && (
        <Section title="Former Channels" open={showsFormer}>
          {rows(former, 'former')}
        </Section>
      )}
    </nav>
  );
}

interface SearchBarProps {
  value: string;
  onChange(text: string): void;
}

/**
 * The chat that is meant by a search: "tom" is Tomasz, also below a channel about customers. It is looked for in the list as it
 * is drawn, since a section may be closed.
 */
function findShown(search: string): HTMLElement | undefined {
  const rows = 'nav[aria-label=Conversations] [aria-current]:not([inert] *)';
  const shown = [...document.querySelectorAll<HTMLElement>(rows)];
  return findNamed(shown, search, ({ dataset }) => dataset.name ?? '')[0] ?? shown[0];
}

/** Opens that chat. What is written next would go to the wrong one of two people with one name. */
function openShown(search: string): void {
  const found = findShown(search);
  const name = found?.dataset.namesake;
  const others = document.querySelectorAll('nav[aria-label=Conversations] [data-namesake]:not([inert] *)');
  if (name && [...others].some((row) => row !== found && (row as HTMLElement).dataset.namesake === name))
    toast.info(`Several people are called ${name}`, 'Choose one of them, or search for the address.');
  else found?.click();
}

const SearchBar = ({ value, onChange }: SearchBarProps) => (
  <label className="flex h-head shrink-0 items-center gap-2.5 border-b border-line px-4 text-faint transition-colors focus-within:border-brand">
    <Search />
    <input
      inputMode="search"
      value={value}
      placeholder="People, Channels, Messages"
      aria-label="Search chats"
      className="min-w-0 flex-1 text-sm text-ink outline-none"
      onChange={(event) => onChange(event.currentTarget.value)}
      onMouseDown={(event) => {
        if (document.activeElement === event.currentTarget) return;
        // The next name replaces the last one. No chat has both, and what is written after Enter would stand in the search.
        event.preventDefault();
        event.currentTarget.focus();
        event.currentTarget.select();
      }}
      onKeyDown={(event) => {
        // As in every search: what is written after it is meant for the one that was found.
        if (event.key === 'Enter' && value) {
          // The field of a chat that lies open has the focus at once, and the key would break its line.
          event.preventDefault();
          openShown(value);
        }
        if (event.key !== 'Escape' || !value) return;
        // The key empties the field and closes nothing.
        event.stopPropagation();
        onChange('');
      }}
    />
    {value && <ClearButton onClear={() => onChange('')} />}
  </label>
);

interface SectionProps {
  title: string;
  open: boolean;
  children: ReactNode;
}

const Section = ({ title, open, children }: SectionProps) => (
  <section aria-label={title}>
    <Disclosure label={title} open={open}>
      <ul className="grid grid-cols-1 gap-px">{children}</ul>
    </Disclosure>
  </section>
);
