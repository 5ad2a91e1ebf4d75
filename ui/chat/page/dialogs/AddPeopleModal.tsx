/*
 * Shows a searchable list of people and adds whoever is chosen at once, without a confirming step.
 * Choosing a row puts its id into `adding`, which disables the row and shows it as busy until
 * `onAddMember` is through. The dialog takes nobody off the list itself: that is left to the
 * owner, which passes a new `people`.
 */
import { useState } from 'react';
import {
  Button,
  buttonClasses,
  Dialog,
  DialogClose,
  DialogFooter,
  DialogTitle,
  Dots,
} from '../../../core/controls';
import { PeopleList, type PersonOption } from '../../../core/people';

interface AddPeopleModalProps {
  /** Those who are no members yet. */
  people: readonly PersonOption[];
  /** Tells of a failure by itself, and passes none on. */
  onAddMember(person: PersonOption): Promise<unknown>;
  onClose(): void;
}

const ROW = { height: 48, avatar: 32, most: 5.5 };

/** Stays open while one after another joins. */
export function AddPeopleModal({ people, onAddMember, onClose }: AddPeopleModalProps) {
  const [adding, setAdding] = useState<readonly number[]>([]);
  const isAdding = ({ id }: PersonOption) => adding.includes(id);

  // Several people may be joining at the same time, so both updates work on the ids as they are by
  // then, not on those of the render that began the call. The last step relies on `onAddMember`
  // not rejecting; otherwise the id would stay and keep the row disabled.
  async function add(person: PersonOption): Promise<void> {
    setAdding((ids) => [...ids, person.id]);
    await onAddMember(person);
    setAdding((ids) => ids.filter((id) => id !== person.id));
  }

  return (
    <Dialog open onClose={onClose}>
      <DialogTitle className="mb-4 pr-8">Add People</DialogTitle>
      {people.length === 0 ? (
        <p className="grid h-20 place-items-center text-center text-base text-faint">
          All employees are already members of this channel
        </p>
      ) : (
        <PeopleList
          inDialog
          people={people}
          row={ROW}
          searchLabel="Search people..."
          isDisabled={isAdding}
          onChoose={(person) => void add(person)}
          nothing={(search) => `No people match "${search}"`}
          end={(person) => (
            <span className={buttonClasses({ variant: 'outline', size: 'sm' })}>
              {isAdding(person) && <Dots className="size-4" />}
              {isAdding(person) ? 'Adding...' : 'Add'}
            </span>
          )}
        />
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
