/*
 * Draws the button below a message that leads into its thread, in one of two forms. With no
 * replies it is a draft pill; otherwise it shows faces, a count and the time of the last reply.
 * Both forms share the same base classes and the same connector line, and both pass the press to
 * the caller's onClick.
 */
import { ChevronRight, Pencil } from 'lucide-react';
import type { ReactNode } from 'react';
import { cn } from '../../../core/controls';
import { AvatarWithFallback } from '../../../core/images';
import { formatMessageTime, useNow } from '../../../core/time';
import type { ThreadParticipant } from '../../data/records';

/**
 * Both the limit on faces and the top of their stacking order.
 */
const MOST_FACES = 4;
const DRAFT_HINT = 'You have an unsent draft in this thread';

interface ThreadPillProps {
  count: number;
  /** In the order in which they joined. */
  participants?: readonly ThreadParticipant[];
  lastReplyAt?: string | null;
  /**
   * Read only when there are replies, where it adds "& 1 draft".
   */
  hasDraft?: boolean;
  onClick?(): void;
}

/**
 * The connector is placed against this element's "relative", and the parts that change on hover
 * follow its "group/pill" name. Without either, the line would land elsewhere or the chevron would
 * stay hidden.
 */
const PILL =
  'group/pill relative mt-1.5 -ml-1.5 flex h-8 max-w-full items-center gap-2 rounded-md border border-transparent px-1.5 text-sm transition-colors select-none hover:border-line hover:bg-surface';

interface DraftPillProps {
  where: string;
  title: string;
  onClick?(): void;
  children?: ReactNode;
}

/** Leads back to what was left half-written at a message. */
export function DraftPill({ where, title, onClick, children }: DraftPillProps) {
  return (
    <button type="button" className={PILL} title={title} onClick={onClick}>
      {children}
      <Pencil className="size-3.5 text-faint" />
      <span>
        <span className="font-medium text-brand">Draft</span> <span className="text-quiet">{where}</span>
      </span>
      <ChevronRight className="size-3.5 text-faint opacity-0 group-hover/pill:opacity-100" />
    </button>
  );
}

/** Leads to the thread below a message: who takes part and how far it has come. */
export function ThreadPill({ count, participants = [], lastReplyAt, hasDraft, onClick }: ThreadPillProps) {
  // What was just now is so for a minute only.
  useNow();
  const connector = (
    <span
      aria-hidden
      className="absolute top-0.5 -left-6 h-3.5 w-4.5 rounded-bl-lg border-b border-l border-edge"
    />
  );
  // hasDraft is not asked here: a count of zero shows the draft form regardless, so a caller
  // should render an empty thread only when it holds a draft.
  if (count === 0)
    return (
      <DraftPill where="in thread" title={DRAFT_HINT} onClick={onClick}>
        {connector}
      </DraftPill>
    );
  // On hover the time gives way to "View Thread", which takes its place in the row.
  return (
    <button type="button" className={cn(PILL, 'w-full max-w-125')} onClick={onClick}>
      {connector}
      <Faces participants={participants} />
      <span className="font-medium whitespace-nowrap text-brand">{`${count} ${count === 1 ? 'reply' : 'replies'}`}</span>
      {hasDraft && (
        <span className="whitespace-nowrap text-quiet" title={DRAFT_HINT}>
          & 1 draft
        </span>
      )}
      <span className="truncate text-xs text-faint group-hover/pill:hidden">
        {lastReplyAt && formatMessageTime(lastReplyAt)}
      </span>
      <span className="hidden text-xs text-quiet group-hover/pill:inline">View Thread</span>
      <ChevronRight className="ml-auto hidden size-3.5 text-faint group-hover/pill:block" />
    </button>
  );
}

/** Anyone who joined last comes first and lies on top. */
function Faces({ participants }: { participants: readonly ThreadParticipant[] }) {
  // toReversed copies, so the caller's list keeps its order. Of six people who joined as A to F,
  // the faces are F, E, D, C with z-indexes 4 to 1, and "2+" follows.
  const shown = participants.toReversed().slice(0, MOST_FACES);
  const more = participants.length - shown.length;
  // The negative margin makes each face after the first overlap its neighbour, and the ring keeps
  // their edges apart.
  const ring = 'relative flex shrink-0 rounded-full ring-2 ring-surface not-first:-ml-0.75';
  return (
    <span className="flex items-center">
      {shown.map(({ id, name, avatar }, index) => (
        <span key={id ?? name} title={name} className={ring} style={{ zIndex: MOST_FACES - index }}>
          <AvatarWithFallback src={avatar} name={name} size={20} radius={10} />
        </span>
      ))}
      {shown.length === 0 && <span className="size-5 rounded-full bg-track" />}
      {more > 0 && (
        <span
          className={cn(ring, 'grid size-5 place-items-center bg-track text-[9px] font-medium text-quiet')}
        >
          {more}+
        </span>
      )}
    </span>
  );
}
