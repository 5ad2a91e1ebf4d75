/*
 * Condenses a task into a single button: status, priority, people, labels and due day, each left
 * out when the task has none, except the status. The texts come from the same helpers as in the
 * rows of the full panel, and useIsLate is shared with them, so both places agree on when a due
 * time turns red. The button keeps no state; whoever renders it passes in the handlers and the
 * expanded state.
 */
import { Calendar, ChevronDown } from 'lucide-react';
import type { ComponentProps } from 'react';
import { cn } from '../../core/controls';
import { formatZonedWallTime, parseZonedWallTime, useNow } from '../../core/time';
import type { Task } from '../data/records';
import { priorityLabels, statusLabels, toUiStatus } from '../data/status';
import { PriorityIcon, StatusIcon } from '../glyphs';
import { LabelDot } from '../pickers';
import { AnimatedSwap } from '../pieces/AnimatedSwap';
import { AssigneeStack } from '../pieces/AssigneeStack';

/**
 * The most dots that are drawn; the text beside them still counts all. Six labels give four dots
 * and "6 labels".
 */
const DOTS = 4;

/** Between two values stands a thin rule. */
const Value = ({ className, ...rest }: ComponentProps<'span'>) => (
  <span
    {...rest}
    className={cn(
      'flex items-center gap-1.5 not-first:before:mr-1.5 not-first:before:h-4 not-first:before:w-px not-first:before:bg-line',
      className,
    )}
  />
);

/**
 * Compares the instant of the due time, read in the shift's zone, with the present one from
 * useNow. A task without a readable due time is not late, nor is one that is done; at the very
 * moment it is due it is not late yet either.
 */
export function useIsLate(task: Task, shiftZone: string | undefined): boolean {
  const now = useNow();
  const due = parseZonedWallTime(task.end_time, shiftZone);
  return due !== null && due.getTime() < now && toUiStatus(task) !== 'done';
}

interface PropertySummaryProps extends ComponentProps<'button'> {
  task: Task;
  shiftZone?: string;
}

/** What counts about a task in one line; it opens the panel where all of it can be changed. */
export function PropertySummary({ task, shiftZone, ...button }: PropertySummaryProps) {
  const { task_priority, assigned_members: people = [], labels = [], end_time } = task;
  const status = toUiStatus(task);
  const isLate = useIsLate(task, shiftZone);
  // Shows the day alone, while isLate goes by the full time: a task due today at 9:00 turns red
  // today at 10:00, with the day unchanged.
  const due = formatZonedWallTime(end_time, shiftZone, { month: 'short', day: 'numeric' });
  // The props from outside are spread after type and title, which they may replace, but before
  // className, which they may not. They have to reach the button: the colours and the turned arrow
  // depend on its aria-expanded.
  return (
    <button
      type="button"
      title="Show all details"
      {...button}
      className="group flex h-8 min-w-0 items-center gap-3 rounded-full border border-line bg-surface px-3.5 text-sm whitespace-nowrap transition-colors hover:border-edge aria-expanded:border-brand-line aria-expanded:bg-brand-tint"
    >
      <span className="flex min-w-0 items-center gap-3 overflow-hidden">
        <Value>
          <StatusIcon status={status} size={13} />
          <AnimatedSwap swapKey={status}>{statusLabels[status]}</AnimatedSwap>
        </Value>
        {task_priority && (
          <Value>
            <PriorityIcon priority={task_priority} />
            <span className="max-xl:sr-only">
              <AnimatedSwap swapKey={task_priority}>{priorityLabels[task_priority]}</AnimatedSwap>
            </span>
          </Value>
        )}
        {people.length > 0 && (
          <Value>
            <AssigneeStack members={people} size={18} />
          </Value>
        )}
        {labels.length > 0 && (
          // Where there is no room for all, the due day counts more.
          <Value title={labels.map(({ name }) => name).join(', ')} className="max-lg:hidden">
            <span className="flex gap-1">
              {labels.slice(0, DOTS).map(({ id, color }) => (
                <LabelDot key={id} color={color} />
              ))}
            </span>
            <span className="max-w-40 truncate max-xl:hidden">
              {labels.length === 1 ? labels[0]?.name : `${labels.length} labels`}
            </span>
          </Value>
        )}
        {due && (
          <Value>
            <span className={cn('flex items-center gap-1.5', isLate && 'text-danger-ink')}>
              <Calendar className="size-3.5" />
              <AnimatedSwap swapKey={due}>{due}</AnimatedSwap>
            </span>
          </Value>
        )}
      </span>
      <ChevronDown className="size-3.5 shrink-0 text-faint transition-transform duration-base group-aria-expanded:rotate-180" />
    </button>
  );
}
