import { X } from 'lucide-react';
import { AvatarWithFallback } from '../../../core/images';
import type { PersonOption } from '../../../core/people';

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
          <li
            key={person.id}
            className="flex max-w-36 shrink-0 items-center gap-1.5 rounded-full border border-line px-1 text-xs"
          >
            <AvatarWithFallback src={person.image} name={person.name} size={20} radius={10} />
            <span className="truncate">{person.name}</span>
            <button
              type="button"
              aria-label={`Remove ${person.name}`}
              onClick={() => onRemove(person)}
              className="grid size-4.5 shrink-0 place-items-center rounded-full text-faint transition-colors hover:bg-black/5 hover:text-ink"
            >
              <X className="size-3" />
            </button>
          </li>
        ))}
      </ul>
    </>
  );
}
