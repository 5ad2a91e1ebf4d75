/*
 * Shows who takes part in an item, once for reading and once for changing. Both forms share a row
 * of faces that opens a popover: a list of names in the first, a people picker in the second. The
 * picker does not alter the list it is given; each toggle builds a new one and sends it up through
 * `onChange`.
 */
import { Crown, Users } from 'lucide-react';
import { Popover, PopoverContent, PopoverTrigger } from '../../../core/controls';
import { AvatarWithFallback } from '../../../core/images';
import { PeoplePicker, PersonName } from '../../../core/people';
import { useAuthContext } from '../../../core/session';
import type { Participant } from '../../data/records';
import { CardRow } from './CardRow';
import type { PlannerCard } from './card';

/**
 * With 8 people there are five faces and "+3"; with exactly 5 there is no number. The order is
 * that of the list, so a host further back has no crown in the row.
 */
const SHOWN = 5;

/** The first five faces, the host with a crown, and how many others there are. */
function Faces({ people }: { people: readonly Participant[] }) {
  return (
    <span className="flex items-center gap-1.5">
      {people.slice(0, SHOWN).map(({ id, name, image, isHost }) => (
        <span key={id} className="relative flex" title={isHost ? `${name} (host)` : name}>
          <AvatarWithFallback src={image} name={name} size={20} radius={10} />
          {isHost && (
            <Crown className="absolute -top-2 left-1/2 size-2.5 -translate-x-1/2 fill-current text-warning" />
          )}
        </span>
      ))}
      {people.length > SHOWN && <span className="ml-0.5 text-xs text-faint">+{people.length - SHOWN}</span>}
    </span>
  );
}

/** For those who only read: pressed, it names everybody. */
export const ParticipantNames = ({ people }: { people: readonly Participant[] }) => (
  <Popover>
    <PopoverTrigger>
      <CardRow icon={<Users />} aria-label={`Participants, ${people.length}`}>
        <Faces people={people} />
      </CardRow>
    </PopoverTrigger>
    <PopoverContent side="top" align="start" aria-label="Participants" data-only-read className="w-60">
      <ul className="scroll-bare max-h-72">
        {people.map(({ id, name, image, isHost }) => (
          <li key={id} className="flex h-8 items-center gap-2 px-2 text-sm">
            <AvatarWithFallback src={image} name={name} size={22} radius={11} />
            <PersonName id={id} name={name} />
            {isHost && <span className="text-xs text-faint">Host</span>}
          </li>
        ))}
      </ul>
    </PopoverContent>
  </Popover>
);

interface ParticipantsProps {
  card: PlannerCard;
  onChange(changes: Partial<PlannerCard>): void;
}

export function Participants({ card: { participants }, onChange }: ParticipantsProps) {
  // The employee is neither offered nor shown as selected in the picker, but stays in the list.
  // Without a known employee the id is undefined, and the filter keeps everybody.
  const me = useAuthContext().employee?.id;
  // Gives the full number in words, since the faces stop at five.
  const label = participants.length === 0 ? 'Add Participants' : `Participants, ${participants.length}`;
  return (
    <Popover>
      <PopoverTrigger>
        <CardRow icon={<Users />} aria-label={label} isEmpty={participants.length === 0}>
          {participants.length === 0 ? 'Add Participants' : <Faces people={participants} />}
        </CardRow>
      </PopoverTrigger>
      <PopoverContent side="top" align="start" aria-label="Participants" className="w-80">
        <PeoplePicker
          leavesOut={me}
          selected={participants.filter(({ id }) => id !== me)}
          searchLabel="Search people"
          onToggle={(person, isAdded) => {
            // Built from `participants`, not from what the picker shows, or the employee would
            // drop out at the first toggle. Taking the person out first prevents doubles: adding 2
            // to [1, 2, 3] gives [1, 3, 2], removing 2 gives [1, 3].
            const rest = participants.filter(({ id }) => id !== person.id);
            onChange({ participants: isAdded ? [...rest, person] : rest });
          }}
        />
      </PopoverContent>
    </Popover>
  );
}
