import { AvatarWithFallback } from '../../core/images';
import type { TaskMember } from '../data/records';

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
export function AssigneeStack({ members = [], size = 22, most = 3, isCounted = false }: AssigneeStackProps) {
  if (members.length === 0)
    return <span title="Unassigned" className="size-5.5 rounded-full border border-dashed border-mute" />;
  return (
    <span
      title={members.map(({ name }) => name).join(', ')}
      className="flex items-center [&>span]:ring-2 [&>span]:ring-surface [&>span+span]:-ml-0.75"
    >
      {members.slice(0, most).map(({ employee_id, name, profile_image }) => (
        <AvatarWithFallback key={employee_id} src={profile_image} name={name} size={size} radius={size / 2} />
      ))}
      {members.length > most && !isCounted && (
        <small className="ml-1 text-2xs text-faint">+{members.length - most}</small>
      )}
    </span>
  );
}
