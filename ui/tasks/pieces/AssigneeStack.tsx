import { AvatarWithFallback } from '../../core/images';
import { listOf, type TaskMember } from '../data/records';

const SHOWN = 3;

/** The faces of those who work on a task. */
export function AssigneeStack({ members }: { members?: TaskMember[] }) {
  const people = listOf(members);
  if (people.length === 0)
    return <span title="Unassigned" className="size-5.5 rounded-full border border-dashed border-mute" />;
  return (
    <span className="flex items-center" title={people.map(({ name }) => name).join(', ')}>
      {people.slice(0, SHOWN).map(({ employee_id, name, profile_image }) => (
        <span key={employee_id} className="flex rounded-full ring-2 ring-surface not-first:-ml-0.75">
          <AvatarWithFallback src={profile_image} name={name} size={22} radius={11} />
        </span>
      ))}
      {people.length > SHOWN && <span className="ml-1 text-2xs text-faint">+{people.length - SHOWN}</span>}
    </span>
  );
}
