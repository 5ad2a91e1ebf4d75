import { type ReactNode, useRef, useState } from 'react';
import { findNamed } from '../text';
import { CheckMark } from './Checkbox';
import { cn } from './cn';
import { keepHeight } from './keep-height';
import { useListCursor } from './list-cursor';
import { MenuRow, MenuSearch } from './Menu';
import { SearchField } from './SearchField';
import { VirtualList, type VirtualListHandle } from './VirtualList';

export interface PickListProps<T> {
  label: string;
  items: readonly T[];
  keyOf(item: T): string | number;
  nameOf(item: T): string;
  /** Other words by which an entry is found. */
  wordsOf?(item: T): string | undefined;
  /** The heading under which an entry stands. Those of one heading follow each other. */
  sectionOf?(item: T): string;
  onChoose(item: T): void;
  /** Whether an entry is ticked. Leave it out where those who are chosen leave the list. */
  isChosen?(item: T): boolean;
  isDisabled?(item: T): boolean;
  /** A field that narrows the list, with these words in it. Without one the first letters of a name lead to it. */
  searchLabel?: string;
  /** The search looks like a field of a form, and not like the head of a menu. */
  inDialog?: boolean;
  disabled?: boolean;
  /** Pixels. */
  rowHeight: number;
  /** How many rows show at once. */
  most: number;
  /** Said where nothing is found. */
  nothing(search: string): string;
  picture(item: T): ReactNode;
  children(item: T): ReactNode;
}

/** A popover takes the focus itself while its entries are loaded: its keys are meant for them. */
function takeFocus(list: HTMLElement | null): void {
  if (list && list.closest('[role=dialog]') === document.activeElement) list.focus();
}

/**
 * Chooses one after another, and the same keys do it everywhere: letters lead to a name, Enter takes it or lets it go, and
 * what is typed next is the next name.
 */
export function PickList<T extends object>({
  label,
  items,
  keyOf,
  nameOf,
  wordsOf,
  sectionOf,
  onChoose,
  isChosen,
  isDisabled = () => false,
  searchLabel,
  inDialog = false,
  disabled = false,
  rowHeight,
  most,
  nothing,
  picture,
  children,
}: PickListProps<T>) {
  const [search, setSearch] = useState('');
  /** Who stands below somebody that leaves the list is the next to choose. */
  const [next, setNext] = useState<string | number>();
  const list = useRef<VirtualListHandle>(null);
  const sections = [...new Set(items.map((item) => sectionOf?.(item)))];
  const found = sections.map((section) =>
    findNamed(
      items.filter((item) => sectionOf?.(item) === section),
      search,
      nameOf,
      wordsOf,
    ),
  );
  const entries = found.flat();
  const rows = found.flatMap((part, at) => {
    const heading = sections[at];
    return heading && part.length > 0 ? [heading, ...part] : part;
  });

  function narrow(words: string): void {
    setSearch(words);
    setNext(undefined);
  }

  function choose(item: T): void {
    if (disabled || isDisabled(item)) return;
    onChoose(item);
    if (isChosen) {
      const field = document.activeElement;
      if (field instanceof HTMLInputElement) field.select();
      return;
    }
    const after = search.trim() ? undefined : entries[entries.indexOf(item) + 1];
    setSearch('');
    setNext(after && keyOf(after));
  }

  const cursor = useListCursor({
    items: entries,
    keyOf,
    onChoose: choose,
    startAt: next,
    nameOf,
    reveal: (item) => list.current?.scrollToKey(keyOf(item), 'nearest'),
  });
  const field = searchLabel && {
    // A popover takes the focus before its people are loaded.
    autoFocus: true,
    ...cursor.field,
    disabled,
    'aria-label': searchLabel,
    placeholder: searchLabel,
    value: search,
    onChange: narrow,
  };

  return (
    <>
      {field &&
        (inDialog ? (
          <SearchField role="combobox" aria-expanded {...field} className="mb-2" />
        ) : (
          <MenuSearch {...field} />
        ))}
      <div ref={keepHeight} className={cn('flex flex-col', inDialog && '-mx-2')}>
        <div
          {...(!field && { ...cursor.field, tabIndex: 0, ref: takeFocus })}
          {...cursor.list}
          role="listbox"
          aria-multiselectable
          aria-label={label}
          // The entry to which the keys have led shows where the focus is.
          className={cn(
            'flex outline-none',
            !field && 'not-focus:**:data-highlighted:not-hover:bg-transparent',
          )}
          style={{ height: Math.min(rows.length, most) * rowHeight }}
          // The keyboard goes on from the field.
          onMouseDown={(event) => event.preventDefault()}
        >
          <VirtualList
            ref={list}
            items={rows}
            keyOf={(row) => (typeof row === 'string' ? row : keyOf(row))}
            estimatedHeight={rowHeight}
            className="scroll-bare"
          >
            {(row) =>
              typeof row === 'string' ? (
                <p role="presentation" className="px-2 pt-2 pb-1 text-xs font-medium text-faint">
                  {row}
                </p>
              ) : (
                <MenuRow
                  {...cursor.optionOf(row)}
                  aria-selected={isChosen?.(row) ?? false}
                  disabled={disabled || isDisabled(row)}
                  icon={
                    <>
                      {isChosen && <CheckMark checked={isChosen(row)} />}
                      {picture(row)}
                    </>
                  }
                >
                  <span className="flex items-center gap-2" style={{ height: rowHeight }}>
                    {children(row)}
                  </span>
                </MenuRow>
              )
            }
          </VirtualList>
        </div>
        {entries.length === 0 && (
          <p className={cn('px-2 py-1.5 text-sm wrap-anywhere text-faint', inDialog && 'm-auto')}>
            {nothing(search.trim())}
          </p>
        )}
      </div>
    </>
  );
}
