/*
 * Draws one person of a group call: a round picture, the first name and, depending on the status,
 * a short label. The status selects text, colour and picture style from one table, and speaking
 * adds an outline independently of it.
 */
import { cn } from '../../core/controls';
import { CallPicture, Ripples } from './pieces';

type TileStatus = 'none' | 'ringing' | 'declined' | 'joined';

interface CallParticipantTileProps {
  name: string;
  image?: string | null;
  /** Pixels. */
  size: number;
  speaking?: boolean;
  status?: TileStatus;
}

/**
 * The Record type demands an entry for each status. The empty one for 'none' leaves all three
 * fields undefined, so no label is drawn and the picture keeps its plain look.
 */
const LABELS: Record<TileStatus, { text?: string; words?: string; picture?: string }> = {
  none: {},
  ringing: { text: 'Ringing…', words: 'text-warning-ink', picture: 'opacity-60' },
  declined: { text: 'Declined', words: 'text-danger-ink', picture: 'opacity-35 grayscale' },
  joined: { text: 'In call', words: 'text-brand' },
};

/** Marks the people who are heard right now. */
export const SPEAKING = 'outline-4 outline-offset-3 outline-brand';

/**
 * While someone rings, the picture is translucent. The surface-coloured disc between it and the
 * ripples keeps them from showing through, so the order of these elements matters.
 */
export function CallParticipantTile({
  name,
  image,
  size,
  speaking,
  status = 'none',
}: CallParticipantTileProps) {
  const { text, words, picture } = LABELS[status];
  return (
    <figure className="flex flex-col items-center" title={name}>
      <span className="relative">
        {status === 'ringing' && (
          <>
            <Ripples to={1.25} className="bg-warning/50" />
            <span className="absolute inset-0 rounded-full bg-surface" />
          </>
        )}
        <CallPicture name={name} image={image} size={size} className={cn(picture, speaking && SPEAKING)} />
      </span>
      <figcaption className="relative mt-4 text-center">
        <span className="block max-w-35 truncate text-base font-medium">{name.trim().split(/\s+/)[0]}</span>
        {text && <span className={cn('block text-xs', words)}>{text}</span>}
      </figcaption>
    </figure>
  );
}
