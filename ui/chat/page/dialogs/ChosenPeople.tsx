/*
 * Shows the people picked so far as removable chips under a count. It holds no selection itself:
 * `onRemove` reports the person, and the chip goes when the owner passes a shorter `people`. With
 * nobody picked it draws nothing, heading included.
 */
import { PersonChip, type PersonOption } from '../../../core/people';

interface ChosenPeopleProps {
  people: readonly PersonOption[];
  onRemove(person: PersonOption): void;
}

/** In one row that scrolls, so that the search below it stays where it is. */
export function ChosenPeople({ people, onRemove }: ChosenPeopleProps) {
  if (people.length === 0) return null;
  return (
    <>
      <p className="mt-5 mb-2 text-sm font-medium">Selected ({people.length})</p>
      <ul className="-mb-2 flex h-7 gap-1.5 overflow-x-auto [scrollbar-width:none]">
        {people.map((person) => (
          <li key={person.id} className="flex shrink-0">
            <PersonChip
              person={person}
              onRemove={() => onRemove(person)}
              size={20}
              className="max-w-64 rounded-full border border-line pl-1"
            />
          </li>
        ))}
      </ul>
    </>
  );
}
