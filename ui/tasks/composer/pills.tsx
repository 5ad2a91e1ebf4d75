/** The values of new tasks and of projects. Each pill stands inside the picker that changes its value. */
import { Tag, UserRound, UsersRound } from 'lucide-react';
import type { ComponentProps, ReactNode } from 'react';
import { cn, Pill } from '../../core/controls';
import type { PersonOption } from '../../core/people';
import { memberOf } from '../data/people';
import type { TaskLabel, TaskPriority } from '../data/records';
import { priorityLabels, statusLabels, type TaskUiStatus } from '../data/status';
import { PriorityIcon, StatusIcon } from '../glyphs';
import { LabelDot } from '../pickers';
import { AnimatedSwap } from '../pieces/AnimatedSwap';
import { AssigneeStack } from '../pieces/AssigneeStack';

/** At most so many dots stand before a number. */
const MOST_SHOWN = 3;

type PillProps = ComponentProps<typeof Pill>;

interface ValuePillProps extends Omit<PillProps, 'value'> {
  /** Names the value: another one moves into its place. */
  value: string | number | undefined | null;
}

export function ValuePill({ value, className, children, ...rest }: ValuePillProps) {
  return (
    // Anyone who may not change a value still reads it.
    <Pill {...rest} className={cn('disabled:text-ink', rest.empty && 'disabled:text-faint', className)}>
      <AnimatedSwap swapKey={value}>
        <span className="flex items-center gap-1.5">{children}</span>
      </AnimatedSwap>
    </Pill>
  );
}

export const PillText = ({ children }: { children: ReactNode }) => (
  <span className="truncate">{children}</span>
);

export const StatusPill = ({ status, ...rest }: PillProps & { status: TaskUiStatus }) => (
  <ValuePill {...rest} value={status}>
    <StatusIcon status={status} />
    {statusLabels[status]}
  </ValuePill>
);

interface PriorityPillProps extends PillProps {
  priority: TaskPriority | undefined;
  /** Stands there without one. */
  none?: string;
}

export const PriorityPill = ({ priority, none = 'Priority', ...rest }: PriorityPillProps) => (
  <ValuePill {...rest} value={priority} empty={!priority}>
    {priority && <PriorityIcon priority={priority} />}
    {priority ? (priorityLabels[priority] ?? priority) : none}
  </ValuePill>
);

interface PeoplePillProps extends PillProps {
  people: readonly PersonOption[];
  /** Stands there without anybody. */
  none: string;
  /** What several people are called. */
  many: string;
  /** Stands in the place of a single person's name. */
  one?: string;
}

export function PeoplePill({ people, none, many, one, ...rest }: PeoplePillProps) {
  const [first] = people;
  const Glyph = many === 'people' ? UserRound : UsersRound;
  return (
    <ValuePill {...rest} value={people.map(({ id }) => id).join(' ')} empty={!first}>
      {first ? (
        <AssigneeStack members={people.map(memberOf)} size={18} isCounted />
      ) : (
        <Glyph className="size-3.5" />
      )}
      <PillText>
        {people.length > 1 ? `${people.length} ${many}` : (first && (one ?? first.name)) || none}
      </PillText>
    </ValuePill>
  );
}

export function LabelsPill({ labels, ...rest }: PillProps & { labels: readonly TaskLabel[] }) {
  const [first] = labels;
  return (
    <ValuePill {...rest} value={labels.map(({ id }) => id).join(' ')} empty={!first}>
      {first ? (
        <span className="flex shrink-0 gap-1">
          {labels.slice(0, MOST_SHOWN).map(({ id, color }) => (
            <LabelDot key={id} color={color} />
          ))}
        </span>
      ) : (
        <Tag className="size-3.5" />
      )}
      <PillText>{labels.length > 1 ? `${labels.length} labels` : (first?.name ?? 'Labels')}</PillText>
    </ValuePill>
  );
}
