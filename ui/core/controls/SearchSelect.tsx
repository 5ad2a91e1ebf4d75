/*
 * Lets one value be chosen from a long list in a popover. `SearchSelect` holds whether it is open
 * and shows the button; `SearchList` holds the words typed and what they leave of the choices. A
 * cursor shared by the search field and the rows moves through the entries found, and a choice
 * travels back through `onChoose`, which closes the popover and reports the value.
 */
import { ChevronDown } from 'lucide-react';
import { Fragment, useState } from 'react';
import { holdsWords } from '../text';
import { cn } from './cn';
import { DENSE, FIELD } from './Fields';
import { keepHeight } from './keep-height';
import { useListCursor } from './list-cursor';
import { MenuRow, MenuSearch, MenuSeparator } from './Menu';
import { Popover, PopoverContent, PopoverTrigger } from './Popover';

export interface SearchChoice<V extends string> {
  value: V;
  label: string;
  /** Other words by which it is found. */
  words?: string;
  /** Stands apart from the others while nothing is searched for. */
  isDefault?: boolean;
}

/**
 * A search of blanks counts as none and gives a copy of the whole list. With words in it, an entry
 * marked `isDefault` drops out even if its label would match, and the others are matched on label
 * and `words` together.
 */
const findChoices = <C extends SearchChoice<string>>(choices: readonly C[], search: string): C[] =>
  search.trim()
    ? choices.filter(
        ({ label, words = '', isDefault }) => !isDefault && holdsWords(`${label} ${words}`, search),
      )
    : [...choices];

interface SearchListProps<V extends string> {
  label: string;
  choices(): readonly SearchChoice<V>[];
  value: V;
  onChoose(value: V): void;
  placeholder?: string;
  /** Said where nothing is found. */
  nothing?: string;
}

/** What a popover holds in which one chooses among many. */
export function SearchList<V extends string>({
  label,
  choices,
  value,
  onChoose,
  placeholder = 'Search...',
  nothing,
}: SearchListProps<V>) {
  // React calls `choices` as the initialiser of the state, so the list is fetched on mounting and
  // stays the same while one types. A later change of the prop has no effect until `SearchList` is
  // mounted again.
  const [all] = useState(choices);
  const [search, setSearch] = useState('');
  const found = findChoices(all, search);
  // The cursor gets the narrowed list, not `all`, so the keys reach only rows that are shown. It
  // begins at the current `value`.
  const { field, list, optionOf } = useListCursor({
    items: found,
    keyOf: (choice) => choice.value,
    onChoose: (choice) => onChoose(choice.value),
    startAt: value,
  });

  return (
    <>
      <MenuSearch
        {...field}
        aria-label={label}
        placeholder={placeholder}
        value={search}
        onChange={setSearch}
      />
      <div
        {...list}
        ref={keepHeight}
        role="listbox"
        aria-label={label}
        className="scroll-bare max-h-72 min-h-0"
      >
        {found.map((choice) => (
          <Fragment key={choice.value}>
            <MenuRow {...optionOf(choice)} chosen={choice.value === value}>
              {choice.label}
            </MenuRow>
            {choice.isDefault && <MenuSeparator />}
          </Fragment>
        ))}
        {found.length === 0 && (
          <p className="px-2 py-1.5 text-sm text-faint">{nothing ?? `Nothing matches “${search}”.`}</p>
        )}
      </div>
    </>
  );
}

interface SearchSelectProps<V extends string> {
  label: string;
  value: V;
  /**
   * `NoInfer` keeps the handler from widening `V`, which is settled by `value` and `choices`.
   */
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
      <PopoverContent
        align="start"
        aria-label={label}
        className="flex w-(--radix-popover-trigger-width) flex-col"
      >
        <SearchList
          label={label}
          choices={choices}
          value={value}
          onChoose={(chosen) => {
            // Nothing here compares `chosen` with `value`: choosing the current entry again also
            // calls `onChange`.
            setOpen(false);
            onChange(chosen);
          }}
        />
      </PopoverContent>
    </Popover>
  );
}
