/*
 * Offers a search field over a list of people, with one `useListCursor` for the keys. The cursor
 * hands props to the field, the list and the rows, and works on `found`, the same array that is
 * drawn, so that the keys and the rows agree. Whoever is chosen is not taken off the list here;
 * the owner does that through `people`.
 */
import { Plus } from 'lucide-react';
import { useRef, useState } from 'react';
import {
  MenuRow,
  SearchField,
  useListCursor,
  VirtualList,
  type VirtualListHandle,
} from '../../../core/controls';
import { AvatarWithFallback } from '../../../core/images';
import { PersonName, type PersonOption } from '../../../core/people';
import { holdsWords } from '../../../core/text';

interface PeopleSearchProps {
  people: readonly PersonOption[];
  onChoose(person: PersonOption): void;
}

/** Finds people one after another: the field keeps the focus and is empty again after each. */
export function PeopleSearch({ people, onChoose }: PeopleSearchProps) {
  const [search, setSearch] = useState('');
  const list = useRef<VirtualListHandle>(null);
  // Spaces around the search do not count. The note that nobody was found waits for two
  // characters; with one the list is merely empty.
  const found = people.filter(({ name }) => holdsWords(name, search.trim()));
  const cursor = useListCursor({
    items: found,
    keyOf: ({ id }) => id,
    onChoose: (person) => {
      onChoose(person);
      // Brings the whole list back and leaves the field ready for the next name.
      setSearch('');
    },
    // No list is mounted while the note about nobody found takes its place, hence the `?.`.
    reveal: ({ id }) => list.current?.scrollToKey(id, 'nearest'),
  });

  return (
    <>
      <SearchField
        autoFocus
        {...cursor.field}
        role="combobox"
        aria-expanded
        value={search}
        onChange={setSearch}
        placeholder="Search employees..."
        aria-label="Search employees..."
        className="mt-5"
      />
      <div
        {...cursor.list}
        role="listbox"
        aria-label="Employees"
        className="mt-1.5 -mr-4 -ml-2 flex h-40"
        // The keyboard goes on from the field.
        onMouseDown={(event) => event.preventDefault()}
      >
        {found.length === 0 && search.trim().length >= 2 ? (
          <p className="m-auto text-sm text-faint">No employees found</p>
        ) : (
          <VirtualList ref={list} items={found} keyOf={({ id }) => id} estimatedHeight={40}>
            {(person) => (
              <MenuRow
                {...cursor.optionOf(person)}
                icon={<AvatarWithFallback src={person.image} name={person.name} size={24} radius={12} />}
              >
                <span className="flex h-10 items-center gap-2.5">
                  <PersonName {...person} />
                  <Plus className="size-4 text-faint" />
                </span>
              </MenuRow>
            )}
          </VirtualList>
        )}
      </div>
    </>
  );
}
