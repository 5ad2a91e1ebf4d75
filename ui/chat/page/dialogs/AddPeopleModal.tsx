import { useState } from 'react';
import {
  Button,
  Dialog,
  DialogClose,
  DialogFooter,
  DialogTitle,
  SearchField,
  VirtualList,
} from '../../../core/controls';
import { AvatarWithFallback } from '../../../core/images';
import { PersonName, type PersonOption } from '../../../core/people';
import { holdsWords } from '../../../core/text';

interface AddPeopleModalProps {
  /** Those who are no members yet. */
  people: readonly PersonOption[];
  /** Tells of a failure by itself, and passes none on. */
  onAddMember(person: PersonOption): Promise<unknown>;
  onClose(): void;
}

/** Stays open while one after another joins. */
export function AddPeopleModal({ people, onAddMember, onClose }: AddPeopleModalProps) {
  const [search, setSearch] = useState('');
  const [adding, setAdding] = useState<readonly number[]>([]);
  const found = people.filter(({ name }) => holdsWords(name, search.trim()));

  async function add(person: PersonOption): Promise<void> {
    const { id } = person;
    setAdding((ids) => [...ids, id]);
    await onAddMember(person);
    setAdding((ids) => ids.filter((other) => other !== id));
    // The words were for them alone, and find nobody now.
    if (found.length === 1) setSearch('');
  }

  return (
    <Dialog open onClose={onClose}>
      <DialogTitle className="pr-8">Add People</DialogTitle>
      {people.length === 0 ? (
        <p className="mt-4 grid h-20 place-items-center text-center text-base text-faint">
          All employees are already members of this channel
        </p>
      ) : (
        <>
          <SearchField
            autoFocus
            value={search}
            onChange={setSearch}
            placeholder="Search people..."
            aria-label="Search people..."
            className="mt-4"
          />
          <div className="mt-2 -mr-2 flex h-60">
            {found.length === 0 ? (
              <p className="m-auto text-base wrap-anywhere text-faint">No people match "{search.trim()}"</p>
            ) : (
              <VirtualList items={found} keyOf={({ id }) => id} estimatedHeight={48}>
                {(person) => (
                  <div className="flex h-12 items-center gap-3">
                    <AvatarWithFallback src={person.image} name={person.name} size={32} radius={16} />
                    <PersonName {...person} />
                    <Button
                      variant="outline"
                      size="sm"
                      aria-label={`Add ${person.name}`}
                      working={adding.includes(person.id)}
                      onClick={() => void add(person)}
                    >
                      {adding.includes(person.id) ? 'Adding...' : 'Add'}
                    </Button>
                  </div>
                )}
              </VirtualList>
            )}
          </div>
        </>
      )}
      <DialogFooter>
        <Button variant="outline" onClick={onClose}>
          Done
        </Button>
      </DialogFooter>
      <DialogClose className="absolute top-4.5 right-4" />
    </Dialog>
  );
}
