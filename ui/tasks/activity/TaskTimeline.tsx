import { AvatarWithFallback } from '../../core/images';
import { useAnswer } from '../../core/queries';
import { formatInZone, getActiveTimezone, useNow } from '../../core/time';
import type { Task, TaskMembers } from '../data/records';
import { priorityLabels, statusLabels } from '../data/status';
import { relativeTimeAgo } from '../data/times';
import { PriorityIcon, StatusIcon } from '../glyphs';
import { LabelDot } from '../pickers';
import { type ActivityPart, useTaskActivityLog } from './log';
import { taskActivity } from './record';
import { type TimelineItem, timelineOf } from './timeline';

const SIGN = 'inline-flex items-center gap-1 align-bottom text-ink';

function Part({ part }: { part: ActivityPart }) {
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

/** What happened to a task, the latest first. */
export function TaskTimeline({ task, members = [] }: { task: Task; members?: TaskMembers['members'] }) {
  const { value: entries } = useAnswer(taskActivity(task.id));
  const log = useTaskActivityLog(task.id);
  const now = useNow();
  return (
    <section className="mt-10 border-t border-line pt-6">
      <h2 className="text-base font-semibold">Activity</h2>
      <ol className="mt-4">
        {timelineOf(task, { entries, log, members }).map((item) => (
          <Entry key={item.key} item={item} now={now} />
        ))}
      </ol>
    </section>
  );
}
