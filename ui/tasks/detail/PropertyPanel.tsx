/*
 * Lays out a task's properties in a panel: status, priority and assignees on top, then sections
 * for labels, project and dates, and a closing note for those who may not edit. The rows share one
 * set of props, which carries the task and the rights, while closing is left to the header's
 * button. The note asks for the task's members itself.
 */
import { Clock, Lock, X } from 'lucide-react';
import { IconButton } from '../../core/controls';
import { useAnswer } from '../../core/data/queries';
import { formatInZone, getActiveTimezone, parseServerTimestamp } from '../../core/time';
import { taskMembers } from '../data/board/members';
import type { Task } from '../data/records';
import {
  AssigneeRow,
  DateRows,
  LabelRow,
  PriorityRow,
  ProjectRow,
  type PropertiesProps,
  type RowProps,
  StatusRow,
} from './PropertyRows';
import { TaskPanelSection } from './TaskPropertyRow';

const CREATED = {
  year: 'numeric',
  month: 'long',
  day: 'numeric',
  hour: '2-digit',
  minute: '2-digit',
} as const;

function createdAt({ created_at }: Task): string {
  // A missing time becomes an empty string, which parses to NaN. NaN is falsy, so the next line
  // gives 'Not set' instead of formatting an invalid date.
  const at = Date.parse(parseServerTimestamp(created_at) ?? '');
  return at ? formatInZone(at, getActiveTimezone(), CREATED) : 'Not set';
}

/** Who can change what the employee only reads. */
function ReadOnlyNote({ task, can }: RowProps) {
  const { value } = useAnswer(taskMembers(task.id));
  // Until the members are there nothing is shown, so the general wording below does not appear
  // first and then turn into a name. The hook stands above this return because it has to run on
  // every render.
  if (can.edit || !value) return null;
  // The general wording serves an answer without a member list, without a creator in it, or with a
  // creator who has no name.
  const creator = value.members?.find(({ is_creator }) => is_creator)?.name ?? "the task's creator";
  return (
    <p className="flex gap-2.5 border-t border-line px-4 py-3 text-xs text-faint">
      <Lock className="mt-0.5 size-3.5" />
      <span>
        Only {creator} can edit these details.
        {can.changeStatus && ' You can still change your status.'}
      </span>
    </p>
  );
}

/**
 * Takes a single string, which is why the callers build theirs with a template.
 */
const Fact = ({ children }: { children: string }) => (
  <p className="flex min-h-7 items-center gap-2.5 px-2 text-xs text-faint">
    <Clock className="size-3.5" />
    {children}
  </p>
);

/** Every property of a task, to be changed where it stands. */
export function PropertyPanel({ onClose, ...props }: PropertiesProps & { onClose(): void }) {
  const { task } = props;
  return (
    <>
      <header className="sticky top-0 z-sticky flex h-11 items-center justify-between bg-surface pr-2 pl-4">
        <h2 className="text-base font-semibold">Properties</h2>
        <IconButton label="Close details" size="sm" onClick={onClose}>
          <X />
        </IconButton>
      </header>
      <div className="px-2 pb-2">
        <StatusRow {...props} />
        <PriorityRow {...props} />
        <AssigneeRow {...props} />
      </div>
      <TaskPanelSection title="Labels">
        <LabelRow {...props} />
      </TaskPanelSection>
      <TaskPanelSection title="Project">
        <ProjectRow {...props} />
      </TaskPanelSection>
      <TaskPanelSection title="Dates">
        <DateRows {...props} />
        <Fact>{`Created ${createdAt(task)}`}</Fact>
        {task.total_work_time && <Fact>{`Tracked ${task.total_work_time}`}</Fact>}
      </TaskPanelSection>
      <ReadOnlyNote {...props} />
    </>
  );
}
