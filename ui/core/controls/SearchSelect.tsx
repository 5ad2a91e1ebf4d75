import { ChevronDown, Search } from 'lucide-react';
import { type KeyboardEvent, useId, useLayoutEffect, useRef, useState } from 'react';
import { cn } from './cn';
import { DENSE, FIELD } from './Fields';
import { MenuRow } from './Menu';
import { Popover, PopoverContent, PopoverTrigger } from './Popover';

export interface SearchChoice<V extends string> {
  value: V;
  label: string;
  /** Other words by which it is found. */
  words?: string;
}

const plain = (text: string) => text.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase();

/** The choices that hold every word of the search, in any order and without regard to accents. */
export function findChoices<C extends SearchChoice<string>>(choices: readonly C[], search: string): C[] {
  const asked = plain(search).split(/\s+/);
  return choices.filter(({ label, words = '' }) => {
    const text = plain(`${label} ${words}`);
    return asked.every((word) => text.includes(word));
  });
}

interface SearchListProps<V extends string> {
  label: string;
  choices(): readonly SearchChoice<V>[];
  value: V;
  onChoose(value: V): void;
}

/** The focus stays in the field; the arrow keys lead through the list below it. */
function SearchList<V extends string>({ label, choices, value, onChoose }: SearchListProps<V>) {
  const id = useId();
  const list = useRef<HTMLDivElement>(null);
  const [all] = useState(choices);
  const [search, setSearch] = useState('');
  const [reached, setReached] = useState(value);
  const found = findChoices(all, search);
  const at = Math.max(
    0,
    found.findIndex((choice) => choice.value === reached),
  );
  const current = found[at];

  // biome-ignore lint/correctness/useExhaustiveDependencies: another entry is reached, or the same one elsewhere
  useLayoutEffect(() => {
    list.current?.querySelector('[aria-selected=true]')?.scrollIntoView({ block: 'nearest' });
  }, [current, search]);

  function move(event: KeyboardEvent): void {
    if (event.nativeEvent.isComposing) return;
    const step = { ArrowDown: 1, ArrowUp: -1, PageDown: 8, PageUp: -8 }[event.key];
    if (step) {
      const next = found[Math.min(Math.max(at + step, 0), found.length - 1)];
      if (next) setReached(next.value);
    } else if (event.key === 'Enter') {
      if (current) onChoose(current.value);
    } else return;
    event.preventDefault();
  }

  return (
    <>
      <span className="flex h-8 items-center gap-2 px-2 text-faint">
        <Search className="size-4" />
        <input
          role="combobox"
          aria-label={label}
          aria-expanded
          aria-controls={`${id}-list`}
          aria-activedescendant={current && `${id}-${current.value}`}
          value={search}
          onChange={(event) => setSearch(event.currentTarget.value)}
          onKeyDown={move}
          placeholder="Search..."
          className="min-w-0 flex-1 text-sm text-ink outline-none"
        />
      </span>
      <hr className="border-line" />
      <div
        ref={list}
        role="listbox"
        id={`${id}-list`}
        aria-label={label}
        className="scroll-bare max-h-72 py-1"
      >
        {found.map((choice) => (
          <MenuRow
            key={choice.value}
            role="option"
            tabIndex={-1}
            id={`${id}-${choice.value}`}
            aria-selected={choice === current}
            data-highlighted={choice === current || undefined}
            chosen={choice.value === value}
            onClick={() => onChoose(choice.value)}
            // Of two grey rows nobody could tell which one Enter takes.
            className={cn(choice !== current && 'bg-transparent')}
          >
            {choice.label}
          </MenuRow>
        ))}
        {found.length === 0 && <p className="px-2 py-1.5 text-sm text-faint">Nothing matches “{search}”.</p>}
      </div>
    </>
  );
}

interface SearchSelectProps<V extends string> {
  label: string;
  value: V;
  onChange(value: NoInfer<V>): void;
  /** Asked for when the list opens. */
  choices(): readonly SearchChoice<V>[];
  /** The chosen one while the list is closed. */
  children: string;
  className?: string;
}

/** A choice among many: it opens a list that narrows while one types. */
export function SearchSelect<V extends string>({
  label,
  value,
  onChange,
  choices,
  children,
  className,
}: SearchSelectProps<V>) {
  const [isOpen, setOpen] = useState(false);
  return (
    <Popover open={isOpen} onOpenChange={setOpen}>
      <PopoverTrigger>
        <button
          type="button"
          aria-label={`${label}: ${children}`}
          className={cn(FIELD, DENSE, 'flex items-center gap-2 text-left', className)}
        >
          <span className="min-w-0 flex-1 truncate">{children}</span>
          <ChevronDown className="size-3.5 shrink-0 text-faint" />
        </button>
      </PopoverTrigger>
      <PopoverContent align="start" className="w-(--radix-popover-trigger-width)">
        <SearchList
          label={label}
          choices={choices}
          value={value}
          onChoose={(chosen) => {
            setOpen(false);
            onChange(chosen);
          }}
        />
      </PopoverContent>
    </Popover>
  );
}
