import { useRef, useState } from 'react';
import {
  CheckMark,
  keepHeight,
  MenuNote,
  MenuRow,
  MenuSearch,
  useListCursor,
  VirtualList,
  type VirtualListHandle,
} from '../controls';
import { AvatarWithFallback } from '../images';
import { holdsWords } from '../text';
import { type PersonOption, useCompanyEmployees } from './employees';
import { PersonName } from './PersonName';

const ROW = { height: 34, avatar: 22, most: 8.5 };
const TALL_ROW = { height: 44, avatar: 32, most: 4.5 };

interface PeoplePickerProps {
  selected: readonly PersonOption[];
  /** Told of a person who was pressed, and whether they are to be selected now. */
  onToggle(person: PersonOption, isSelected: boolean): void;
  /** Who can be chosen: everybody of the company when left out, null while the caller is still loading them. */
  options?: readonly PersonOption[] | null;
  /** The person whose choice is being saved. Nobody else can be pressed meanwhile. */
  savingId?: number | null;
  /** What a selected person is, "Assignee" for one. */
  tag?: string;
  /** A field that narrows the list, with these words in it. */
  searchLabel?: string;
  /** Stands under the list. */
  note?: string;
  /** Says what each person does. */
  showsJobs?: boolean;
}

/** People to tick, for the inside of a popover. Those who were selected when it opened stand first. */
export function PeoplePicker({
  selected,
  onToggle,
  options,
  savingId,
  tag,
  searchLabel,
  note,
  showsJobs = false,
}: PeoplePickerProps) {
  const row = showsJobs ? TALL_ROW : ROW;
  const employees = useCompanyEmployees(options === undefined);
  const offered = options === undefined ? employees : options;
  // Nobody changes place while it is open.
  const [known] = useState(() => new Map<number, PersonOption>());
  for (const person of [...selected, ...(offered ?? [])]) known.set(person.id, person);
  const [search, setSearch] = useState('');
  const list = useRef<VirtualListHandle>(null);
  const people = [...known.values()].filter(({ name }) => holdsWords(name, search));
  const isSelected = ({ id }: PersonOption) => selected.some((person) => person.id === id);
  const isSaving = savingId !== undefined && savingId !== null;
  const cursor = useListCursor({
    items: people,
    keyOf: ({ id }) => id,
    onChoose(person) {
      if (isSaving) return;
      onToggle(person, !isSelected(person));
      // The next name takes the place of this one.
      if (document.activeElement instanceof HTMLInputElement) document.activeElement.select();
    },
    nameOf: ({ name }) => name,
    reveal: ({ id }) => list.current?.scrollToKey(id, 'nearest'),
  });

  if (!offered) return <p className="px-2 py-1.5 text-sm text-faint">Loading people…</p>;
  return (
    <>
      {searchLabel && (
        <MenuSearch
          // The popover takes the focus before the people are loaded.
          autoFocus
          {...cursor.field}
          aria-label={searchLabel}
          placeholder={searchLabel}
          value={search}
          onChange={setSearch}
        />
      )}
      <div
        {...(!searchLabel && { ...cursor.field, tabIndex: 0 })}
        {...cursor.list}
        ref={keepHeight}
        role="listbox"
        aria-multiselectable
        aria-label="People"
        className="ring-inside flex rounded-md"
        style={{ height: Math.min(people.length, row.most) * row.height }}
      >
        <VirtualList
          ref={list}
          items={people}
          keyOf={({ id }) => id}
          estimatedHeight={row.height}
          className="scroll-bare"
        >
          {(person) => {
            const isOn = isSelected(person);
            return (
              <MenuRow
                {...cursor.optionOf(person)}
                aria-selected={isOn}
                disabled={isSaving}
                // The keyboard goes on from there.
                onMouseDown={(event) => event.preventDefault()}
                icon={
                  <>
                    <CheckMark checked={isOn} />
                    <AvatarWithFallback
                      src={person.image}
                      name={person.name}
                      size={row.avatar}
                      radius={row.avatar / 2}
                    />
                  </>
                }
              >
                <span className="flex items-center gap-2" style={{ height: row.height }}>
                  <span className="min-w-0 flex-1">
                    <PersonName {...person} />
                    {showsJobs && person.job && (
                      <span className="block truncate text-xs font-normal text-faint">{person.job}</span>
                    )}
                  </span>
                  {person.id === savingId ? (
                    <span className="text-xs text-faint">Saving…</span>
                  ) : (
                    isOn && tag && <span className="text-xs text-faint">{tag}</span>
                  )}
                </span>
              </MenuRow>
            );
          }}
        </VirtualList>
      </div>
      {people.length === 0 && <p className="px-2 py-1.5 text-sm text-faint">No people found.</p>}
      {note && <MenuNote>{note}</MenuNote>}
    </>
  );
}
