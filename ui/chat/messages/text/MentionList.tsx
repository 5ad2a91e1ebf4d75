import { Users } from 'lucide-react';
import { type Ref, useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from 'react';
import type { Id } from '../../../../bridge';
import { cn, Dots, Mark } from '../../../core/controls';
import { AvatarWithFallback } from '../../../core/images';
import { PersonName } from '../../../core/people';
import { plainLetters } from '../../../core/text';
import { AGENT_DISPLAY_NAME } from './agents';

/** Somebody who can be mentioned. */
export interface MentionCandidate {
  /** "all" stands for everybody. */
  id: Id;
  name: string;
  /** Key or address. */
  avatar: string;
  email: string;
  isAgent?: boolean;
  agentSlug?: string;
}

const EVERYBODY: MentionCandidate = {
  id: 'all',
  name: 'All Members',
  avatar: '',
  email: 'Mention everyone in this channel',
};

export interface MentionListHandle {
  /** Returns whether the key belongs to the list. */
  handleKey(event: Pick<KeyboardEvent, 'key' | 'preventDefault'>): boolean;
}

interface MentionListProps {
  users?: readonly MentionCandidate[];
  /** What was typed after the "@". */
  searchQuery?: string;
  onSelectUser(user: MentionCandidate): void;
  canMentionAll?: boolean;
  loading?: boolean;
  onClose(): void;
  /** The host passes its keys to `handleKey`; else the list listens to those of the page. */
  externalKeyNav?: boolean;
  /** Left out, the list keeps it by itself. */
  activeIndex?: number;
  onActiveIndexChange?(index: number): void;
  /** A ready list, shown as it is. */
  itemsOverride?: readonly MentionCandidate[];
  ref?: Ref<MentionListHandle>;
}

/** Whom a list offers for what was typed: everybody first, then those whose names begin with it, then other names. */
export function offeredMentions({
  users = [],
  searchQuery = '',
  canMentionAll,
}: Pick<MentionListProps, 'users' | 'searchQuery' | 'canMentionAll'>): MentionCandidate[] {
  const query = plainLetters(searchQuery);
  const places = new Map<MentionCandidate, number>();
  for (const user of users) {
    const { name, isAgent, agentSlug = 'rivive-tasks' } = user;
    const names = (isAgent ? [name, agentSlug, AGENT_DISPLAY_NAME] : [name]).map(plainLetters);
    const isFirst = names.some((one) => one.startsWith(query));
    const isWord = names.some((one) => one.includes(` ${query}`));
    if (names.some((one) => one.includes(query))) places.set(user, isFirst ? 0 : isWord ? 1 : 2);
  }
  const fitting = [...places.keys()].toSorted(
    (one, other) => (places.get(one) ?? 0) - (places.get(other) ?? 0),
  );
  return canMentionAll && 'all'.startsWith(query) ? [EVERYBODY, ...fitting] : fitting;
}

/** Offers people while somebody types an "@". */
export function MentionList(props: MentionListProps) {
  const { searchQuery = '', onSelectUser, loading, onClose, externalKeyNav, itemsOverride, ref } = props;
  const items = itemsOverride ?? offeredMentions(props);
  const list = useRef<HTMLDivElement>(null);
  const [own, setOwn] = useState({ index: 0, of: '' });
  const search = `${searchQuery}/${items.length}`;
  const active = props.activeIndex ?? (own.of === search ? own.index : 0);
  const setActive = (index: number) => {
    if (props.activeIndex === undefined) setOwn({ index, of: search });
    props.onActiveIndexChange?.(index);
  };

  const handleKey: MentionListHandle['handleKey'] = (event) => {
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
    const chosen = items[active];
    // Whoever completes names with Tab goes on in the text, also where nobody has this name.
    if (event.key === 'Escape' || (event.key === 'Tab' && !chosen)) onClose();
    else if (step && items.length > 0) setActive((active + step + items.length) % items.length);
    else if (/^(Enter|Tab)$/.test(event.key) && chosen) onSelectUser(chosen);
    // The key was meant for somebody who is still to come, and sends no half a message to all.
    else if (event.key !== 'Enter' || !loading) return false;
    event.preventDefault();
    return true;
  };
  useImperativeHandle(ref, () => ({ handleKey }));

  const hear = useEffectEvent((event: KeyboardEvent) => {
    if (handleKey(event)) event.stopPropagation();
  });
  useEffect(() => {
    if (externalKeyNav) return;
    document.addEventListener('keydown', hear, { capture: true });
    return () => document.removeEventListener('keydown', hear, { capture: true });
  }, [externalKeyNav]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the row that is active now
  useEffect(() => {
    list.current?.querySelector('[aria-selected=true]')?.scrollIntoView({ block: 'nearest' });
  }, [active]);

  const row = (item: MentionCandidate) => {
    const index = items.indexOf(item);
    return (
      <button
        key={item.id}
        type="button"
        role="option"
        aria-selected={index === active}
        // The field keeps the focus.
        onPointerDown={(event) => event.preventDefault()}
        onPointerMove={() => index !== active && setActive(index)}
        onClick={() => onSelectUser(item)}
        className="flex h-7 w-full items-center gap-2.5 rounded-md px-2 text-left text-sm aria-selected:bg-hover"
      >
        <MentionPicture item={item} />
        {typeof item.id === 'number' ? (
          <PersonName id={item.id} name={item.name} />
        ) : (
          <span className="min-w-0 flex-1 truncate">{item.name}</span>
        )}
      </button>
    );
  };
  const people = items.filter(({ id, isAgent }) => !isAgent && id !== 'all');
  const others = [...items.filter(({ isAgent }) => isAgent), ...items.filter(({ id }) => id === 'all')];
  return (
    <div
      ref={list}
      role="listbox"
      aria-label="People"
      className="w-75 rounded-lg bg-surface px-3 py-4 shadow-md"
    >
      <div className={cn('-mr-2 max-h-45', people.length > 5 ? 'overflow-y-scroll' : 'scroll-y')}>
        {loading && people.length === 0 ? (
          <Dots className="mx-2 my-1 block size-5 text-brand" />
        ) : (
          people.map(row)
        )}
      </div>
      {people.length > 0 && others.length > 0 && <div className="m-2 border-t border-line" />}
      {others.map(row)}
      {items.length === 0 && !loading && (
        <p className="px-2 text-sm leading-7 text-faint">No matches found</p>
      )}
    </div>
  );
}

function MentionPicture({ item: { id, name, avatar, isAgent } }: { item: MentionCandidate }) {
  const box = 'grid size-5 shrink-0 place-items-center rounded-xs';
  if (id === 'all')
    return (
      <span className={`${box} bg-ground text-quiet`}>
        <Users className="size-3.5" />
      </span>
    );
  return isAgent && !avatar ? (
    <span className={`${box} bg-brand text-white`}>
      <Mark className="size-3" />
    </span>
  ) : (
    <AvatarWithFallback src={avatar} name={name} size={20} radius={2} />
  );
}
