import { type ReactNode, useState } from 'react';
import { ListEnd, MenuNote, PickList, type PickListProps } from '../controls';
import { AvatarWithFallback } from '../images';
import { type PersonOption, useCompanyEmployees } from './employees';
import { PersonName } from './PersonName';

const ROW = { height: 34, avatar: 22, most: 8.5 };
const TALL_ROW = { height: 44, avatar: 32, most: 4.5 };

type PeopleListProps = Pick<
  PickListProps<PersonOption>,
  'isChosen' | 'isDisabled' | 'onChoose' | 'searchLabel' | 'inDialog' | 'disabled'
> & {
  people: readonly PersonOption[];
  row?: typeof ROW;
  /** Says what each person does. */
  showsJobs?: boolean;
  /** Stands behind a name. */
  end?(person: PersonOption): ReactNode;
  nothing?(search: string): string;
};

/** The people of a list of any kind, from which one chooses several. */
export const PeopleList = ({
  people,
  row = ROW,
  showsJobs = false,
  end,
  nothing = () => 'No people found.',
  ...list
}: PeopleListProps) => (
  <PickList
    {...list}
    label="People"
    items={people}
    keyOf={({ id }) => id}
    nameOf={({ name }) => name}
    wordsOf={({ email }) => email}
    rowHeight={row.height}
    most={row.most}
    nothing={nothing}
    picture={({ image, name }) => (
      <AvatarWithFallback src={image} name={name} size={row.avatar} radius={row.avatar / 2} />
    )}
  >
    {(person) => (
      <>
        <span className="min-w-0 flex-1">
          <PersonName {...person} />
          {showsJobs && person.job && (
            <span className="block truncate text-xs font-normal text-faint">{person.job}</span>
          )}
        </span>
        {end?.(person)}
      </>
    )}
  </PickList>
);

interface PeoplePickerProps extends Pick<PeopleListProps, 'searchLabel' | 'showsJobs' | 'nothing'> {
  selected: readonly PersonOption[];
  /** Told of a person who was pressed, and whether they are to be selected now. */
  onToggle(person: PersonOption, isSelected: boolean): void;
  /** Who can be chosen: everybody of the company when left out, null while the caller is still loading them. */
  options?: readonly PersonOption[] | null;
  /** Given where the caller could not load them. */
  onRetry?(): void;
  /** Somebody of the company who cannot be chosen, such as the employee. */
  leavesOut?: number;
  /** The person whose choice is being saved. Nobody else can be pressed meanwhile. */
  savingId?: number | null;
  /** What a selected person is, "Assignee" for one. */
  tag?: string;
  /** Stands under the list. */
  note?: string;
}

/** People to tick, for the inside of a popover. Those who were selected when it opened stand first. */
export function PeoplePicker({
  selected,
  onToggle,
  options,
  onRetry,
  leavesOut,
  savingId,
  tag,
  note,
  ...list
}: PeoplePickerProps) {
  const { people, retry = onRetry } = useCompanyEmployees(options === undefined);
  const offered = options === undefined ? people?.filter(({ id }) => id !== leavesOut) : options;
  // Nobody changes place while it is open.
  const [known] = useState(() => new Map<number, PersonOption>());
  for (const person of [...selected, ...(offered ?? [])]) known.set(person.id, person);
  const isSelected = ({ id }: PersonOption) => selected.some((person) => person.id === id);

  if (!offered && retry) return <ListEnd rest="failed" what="people" onMore={retry} className="px-2" />;
  if (!offered) return <p className="px-2 py-1.5 text-sm text-faint">Loading people…</p>;
  return (
    <>
      <PeopleList
        {...list}
        people={[...known.values()]}
        row={list.showsJobs ? TALL_ROW : ROW}
        disabled={savingId !== undefined && savingId !== null}
        isChosen={isSelected}
        onChoose={(person) => onToggle(person, !isSelected(person))}
        end={(person) => {
          const said = person.id === savingId ? 'Saving…' : isSelected(person) && tag;
          return said && <span className="text-xs text-faint">{said}</span>;
        }}
      />
      {note && <MenuNote>{note}</MenuNote>}
    </>
  );
}
