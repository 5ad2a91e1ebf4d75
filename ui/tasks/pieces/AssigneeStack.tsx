import { AvatarWithFallback } from '../../core/images';
import { listOf, type TaskMember } from '../data/records';

interface AssigneeStackProps {
  members?: TaskMember[];
  /** Pixels. */
  size?: number;
  /** How many faces show before the rest become a number. */
  most?: number;
  /** The number of all stands beside them. */
  isCounted?: boolean;
}

/** The faces of those who work on a task. */
export function AssigneeStack({ members, size = 22, most = 3, isCounted = false }: AssigneeStackProps) {
  const people = listOf(members);
  if (people.length === 0)
    return <span title="Unassigned" className="size-5.5 rounded-full border border-dashed border-mute" />;
  return (
    <span className="flex items-center" title={people.map(({ name }) => name).join(', ')}>
      {people.slice(0, most).map(({ employee_id, name, profile_image }) => (
        <span key={employee_id} className="flex rounded-full ring-2 ring-surface not-first:-ml-0.75">
          <AvatarWithFallback src={profile_image} name={name} size={size} radius={size / 2} />
        </span>
      ))}
      {people.length > most && !isCounted && (
        <span className="ml-1 text-2xs text-faint">+{people.length - most}</span>
      )}
    </span>
  );
}
