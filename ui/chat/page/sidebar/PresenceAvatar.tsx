/*
 * Lays a coloured dot over the lower right corner of a picture, and writes the status out for
 * screen readers, to whom the colour says nothing.
 */
import { cn } from '../../../core/controls';
import { AvatarWithFallback } from '../../../core/images';
import type { PresenceStatus } from '../../data/state/presence';

/**
 * Typed as a full `Record`, so that a further status does not compile until it has a colour.
 */
const COLORS: Record<PresenceStatus, string> = {
  online: 'bg-online',
  away: 'bg-away',
  offline: 'bg-offline',
};

interface PresenceAvatarProps {
  image?: string;
  name: string;
  status: PresenceStatus;
  /** Pixels. */
  size?: number;
}

/** A colleague's small picture, with a dot that tells whether they are there. */
export const PresenceAvatar = ({ image, name, status, size = 20 }: PresenceAvatarProps) => (
  <span className="relative grid shrink-0">
    <AvatarWithFallback src={image} name={name} size={size} radius={size > 20 ? 4 : 2} />
    <span
      className={cn(
        'absolute -right-0.5 -bottom-0.5 size-2.25 rounded-full border border-surface',
        COLORS[status],
      )}
    />
    <span className="sr-only">{status}</span>
  </span>
);
