/*
 * Draws the smaller cells of a task row: due date, unread messages, labels, project and date of
 * creation. Dates pass through `onShownClocks` before they are shortened or compared with `today`,
 * so that text and colour rest on the same moment. Several cells keep their width when they have
 * nothing to show, which holds the columns in line.
 */
import { Folder, Lock, MessageSquare } from 'lucide-react';
import { cn } from '../../../core/controls';
import type { Task } from '../../data/records';
import { type DueState, dueStateOf, onShownClocks, shortTaskDate } from '../../data/times';
import { TaskLabelChip } from '../../pickers';

const DANGER = 'border-danger-line bg-danger-tint text-danger-ink';
const WARNING = 'border-warning-line bg-warning-tint text-warning-ink';
/**
 * Being a `Record` over `DueState`, this fails the type check if a state has no look.
 */
const DUE: Record<DueState, { look: string; title(date: string): string }> = {
  overdue: { look: DANGER, title: (date) => `Overdue · due ${date}` },
  today: { look: WARNING, title: (date) => `Due today · ${date}` },
  tomorrow: { look: WARNING, title: (date) => `Due tomorrow · ${date}` },
  later: { look: 'border-line text-quiet', title: (date) => `Due ${date}` },
};
const PILL =
  'inline-flex h-5.5 shrink-0 items-center gap-1 rounded-full border px-2 text-xs whitespace-nowrap tabular-nums';

/** The usual sign for a date, in one stroke: a list draws very many. */
const CalendarGlyph = () => (
  <svg
    className="lucide"
    width="12"
    height="12"
    viewBox="0 0 24 24"
    fill="none"
    stroke="currentColor"
    aria-hidden
  >
    <path d="M8 2v4m8-4v4M3 10h18M5 4h14a2 2 0 0 1 2 2v14a2 2 0 0 1-2 2H5a2 2 0 0 1-2-2V6a2 2 0 0 1 2-2z" />
  </svg>
);

interface DuePillProps {
  task: Task;
  isDateShown: boolean;
  /** When today began. */
  today: number;
  /**
   * The list takes it from the first shift in the profile; undefined if there is none.
   */
  shiftZone: string | undefined;
}

/** When the task is due; without the date at least that it is late. */
export function DuePill({ task, isDateShown, today, shiftZone }: DuePillProps) {
  const end_time = onShownClocks(task.end_time, shiftZone);
  // False when dates are switched off, which leads past the dated pill to the last line.
  const date = isDateShown && shortTaskDate(end_time, today);
  // The state is judged from a copy with the converted time; the task itself stays as it was.
  const state = dueStateOf({ ...task, end_time }, today);
  const { look, title } = DUE[state];
  if (date)
    return (
      <span className={cn(PILL, look)} title={title(date)}>
        <CalendarGlyph />
        {date}
      </span>
    );
  // Any other state gives false, for which React draws nothing.
  return state === 'overdue' && <span className={cn(PILL, look)}>Overdue</span>;
}

export const UnreadPill = ({ count }: { count: number }) => (
  <span
    title="Unread chat messages"
    className="flex h-5 shrink-0 items-center gap-1 rounded-full bg-brand-tint px-1.5 text-xs font-medium text-brand"
  >
    <MessageSquare className="size-3" />
    {count}
  </span>
);

/**
 * Of five labels, two are drawn as chips and the rest become "+3", with their names in the
 * tooltip.
 */
const SHOWN_LABELS = 2;

export function LabelCell({ task }: { task: Task }) {
  const { labels = [] } = task;
  const rest = labels.slice(SHOWN_LABELS);
  return (
    <span className="flex w-10 items-center gap-1 xl:w-48 xl:pr-3">
      {labels.slice(0, SHOWN_LABELS).map((label) => (
        <TaskLabelChip key={label.id} label={label} small />
      ))}
      {rest.length > 0 && (
        <span className="text-xs text-faint" title={rest.map(({ name }) => name).join(', ')}>
          +{rest.length}
        </span>
      )}
    </span>
  );
}

export function ProjectCell({ task: { is_personal, project_name } }: { task: Task }) {
  const Icon = is_personal ? Lock : Folder;
  // A personal task shows "Personal" even if it carries a project name. With no name at all the
  // span stays empty but keeps its width.
  const name = is_personal ? 'Personal' : project_name;
  return (
    <span
      className="flex w-36 items-center gap-1.5 text-xs text-quiet max-xl:ml-3"
      title={is_personal || !name ? undefined : `Project: ${name}`}
    >
      {name && (
        <>
          <Icon className="size-3.5 text-faint" />
          <span className="truncate">{name}</span>
        </>
      )}
    </span>
  );
}

/**
 * An empty string counts as missing too, so the next date is tried. The list calls this as well
 * when it sets the column's width.
 */
export const createdOf = ({ created_at, assigned_at, assigned_date }: Task): string | undefined =>
  created_at || assigned_at || assigned_date;

export function CreatedCell({ task, today }: { task: Task; today: number }) {
  // Read as UTC, whereas due dates are read in the zone of the shift.
  const date = shortTaskDate(onShownClocks(createdOf(task), 'UTC'), today);
  return (
    <time
      className="w-(--created-width) shrink-0 text-right text-xs text-faint max-sm:hidden"
      title={date && `Created ${date}`}
    >
      {date}
    </time>
  );
}
