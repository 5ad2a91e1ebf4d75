/*
 * Draws people's avatars in an overlapping row, cut off after a given number without a sign of how
 * many are left out.
 */
import { AvatarWithFallback } from '../../core/images';
import type { TaskMember } from '../data/records';

interface FacesProps {
  people: readonly TaskMember[];
  /** Pixels. */
  size: number;
  /**
   * With 3 and five people, the first two after these three are dropped too; a number above the
   * length shows everybody.
   */
  most: number;
}

/** The first of some people, one over the other. */
export function Faces({ people, size, most }: FacesProps) {
  return (
    <span className="flex shrink-0 items-center">
      {people.slice(0, most).map(({ employee_id, name, profile_image }) => (
        <span
          key={employee_id}
          title={name}
          className="flex rounded-full ring-2 ring-surface not-first:-ml-0.75"
        >
          <AvatarWithFallback src={profile_image} name={name} size={size} radius={size / 2} />
        </span>
      ))}
    </span>
  );
}
