/*
 * Turns timeline items into a list in which each line has a picture, a name, the parts of the
 * action and, where known, its age. `TimelineList` reads the time once and passes it to each
 * `Entry`, which leaves the drawing of the single pieces to `Part`. A boundary around the list
 * catches errors thrown while the lines render.
 */
import { PartErrorBoundary } from '../../core/boundaries';
import { AvatarWithFallback } from '../../core/images';
import { formatInZone, getActiveTimezone, useNow } from '../../core/time';
import { priorityLabels, statusLabels } from '../data/status';
import { relativeTimeAgo } from '../data/times';
import { PriorityIcon, StatusIcon } from '../glyphs';
import { LabelDot } from '../pickers';
import type { ActivityPart } from './log';
import type { TimelineItem } from './timeline';

const SIGN = 'inline-flex items-center gap-1 align-bottom text-ink';

/**
 * The kinds of part have no common tag, so the key that is present tells them apart.
 */
function Part({ part }: { part: ActivityPart }) {
  // Plain text gets no element and no space around it; blanks between pieces have to be in the
  // text itself.
  if ('text' in part) return part.text;
  if ('strong' in part) return <span className="font-medium text-ink">{part.strong}</span>;
  if ('label' in part)
    return (
      <span className={SIGN}>
        <LabelDot color={part.label.color} />
        {part.label.name}
      </span>
    );
  if ('status' in part)
    return (
      <span className={SIGN}>
        <StatusIcon status={part.status} size={12} />
        {statusLabels[part.status]}
      </span>
    );
  // Only a priority is left by now. A further kind of part needs its own branch above.
  return (
    <span className={SIGN}>
      <PriorityIcon priority={part.priority} />
      {priorityLabels[part.priority]}
    </span>
  );
}

function Entry({ item: { name, image, at, parts }, now }: { item: TimelineItem; now: number }) {
  return (
    <li className="group relative flex animate-rise gap-3 pb-3.5 text-sm text-quiet [--rise-from:4px]">
      <span className="absolute top-6 bottom-1 left-2.25 w-px bg-line group-last:hidden" />
      <AvatarWithFallback src={image} name={name} size={19} radius={9.5} className="mt-px" />
      <p className="min-w-0 wrap-anywhere">
        <span className="font-medium text-ink">{name}</span>{' '}
        {parts.map((part, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the parts of a line never change
          <Part key={place} part={part} />
        ))}
        {at && (
          <span className="whitespace-nowrap text-faint">
            {' · '}
            <time title={formatInZone(at, getActiveTimezone(), { dateStyle: 'long', timeStyle: 'short' })}>
              {relativeTimeAgo(at, now)}
            </time>
          </span>
        )}
      </p>
    </li>
  );
}

/** Who did what and when, a line for each action. */
export function TimelineList({ items }: { items: readonly TimelineItem[] }) {
  // One reading serves all lines, so their ages are counted from the same moment.
  const now = useNow();
  return (
    <PartErrorBoundary what="activity" of={items}>
      <ol className="mt-4">
        {items.map((item) => (
          <Entry key={item.key} item={item} now={now} />
        ))}
      </ol>
    </PartErrorBoundary>
  );
}
