/*
 * Shows a person as a picture, or as initials on a ground derived from the name when there is no
 * picture or it fails to load, with an optional presence dot. The stack reuses the avatar for the
 * first few people and counts the rest.
 */
import { useState } from 'react';
import { cn } from './cn';
import { getInitials, initialsGround } from './initials';

const PRESENCE = { online: 'bg-online', away: 'bg-away', offline: 'bg-offline' };

interface AvatarProps {
  /** Some people have none. */
  name: string | null | undefined;
  /** The address of the picture, ready to load. */
  src?: string | null;
  presence?: keyof typeof PRESENCE;
  /** Names the person, where no name stands beside the picture. */
  title?: string;
  /** Its size and corners: 32 px and round when left out. */
  className?: string;
}

export function Avatar({ name, src, presence, title, className }: AvatarProps) {
  // Holds the address that failed rather than a flag: once a.png fails, initials show for it, but
  // a change of src to b.png no longer matches and is tried at once.
  const [broken, setBroken] = useState<string>();
  // Without a title the picture gets an empty alt and the initials are hidden from screen readers.
  return (
    <span
      title={title}
      className={cn('relative inline-block size-8 shrink-0 rounded-full align-middle', className)}
    >
      {src && src !== broken ? (
        <img
          src={src}
          alt={title ?? ''}
          onError={() => setBroken(src)}
          className="size-full rounded-[inherit] object-cover"
        />
      ) : (
        <span
          role="img"
          aria-label={title}
          aria-hidden={!title}
          className={cn(
            'initials grid size-full place-items-center overflow-hidden rounded-[inherit] font-medium',
            initialsGround(name),
          )}
        >
          <span data-initials={getInitials(name)} className="before:content-[attr(data-initials)]" />
        </span>
      )}
      {presence && (
        <span
          role="img"
          aria-label={presence}
          className={cn(
            'absolute -right-0.5 -bottom-0.5 size-2.25 rounded-full border border-surface',
            PRESENCE[presence],
          )}
        />
      )}
    </span>
  );
}

interface AvatarStackProps {
  people: readonly { name: string; src?: string | null }[];
  /** How many faces show before the rest become a number. */
  max?: number;
}

export function AvatarStack({ people, max = 3 }: AvatarStackProps) {
  // With five people and the default of three, three faces and "+2" show, while the title names
  // all five. Names serve as keys, so they have to differ within one stack.
  return (
    <span className="flex items-center" title={people.map((person) => person.name).join(', ')}>
      {people.slice(0, max).map((person) => (
        <Avatar key={person.name} {...person} className="size-5.5 ring-2 ring-surface not-first:-ml-0.75" />
      ))}
      {people.length > max && <span className="ml-1 text-2xs text-faint">+{people.length - max}</span>}
    </span>
  );
}
