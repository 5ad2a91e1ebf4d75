/*
 * Builds the rows through which one task shows its properties and has them changed. A row first
 * draws itself as a TaskPropertyRow; where the permission is missing that row is returned bare,
 * otherwise it becomes the trigger inside the matching picker. What is chosen goes to a function
 * from ./actions together with the task, and the rows hold no state of their own, so a new value
 * shows once the task prop brings it. Labels differ in one point: they are also sent when their
 * picker closes.
 */
import { Calendar, Folder, Lock, Plus, Tag } from 'lucide-react';
import { cn } from '../../core/controls';
import { useAnswer } from '../../core/data/queries';
import { formatZonedWallTime } from '../../core/time';
import { sendTaskLabels } from '../data/board/label-changes';
import { taskMembers } from '../data/board/members';
import { labelsNamed, useTaskLabels } from '../data/labels';
import { personOf } from '../data/people';
import type { Task, TaskMember } from '../data/records';
import { priorityLabels, statusLabels, toUiStatus } from '../data/status';
import { toZonedInputValue } from '../data/times';
import { PriorityIcon, StatusIcon } from '../glyphs';
import {
  AssigneePicker,
  LabelPicker,
  PriorityPicker,
  type ProjectOption,
  ProjectPicker,
  StatusMenu,
  TaskDatesPopover,
  TaskLabelChip,
} from '../pickers';
import { AnimatedChip } from '../pieces/AnimatedChip';
import { AssigneeStack } from '../pieces/AssigneeStack';
import { assign, labelTask, moveToProject, setDates, setPriority, setStatus } from './actions';
import { useIsLate } from './PropertySummary';
import { isPersonal, type TaskPermissions } from './permissions';
import { TaskPropertyRow } from './TaskPropertyRow';

/**
 * Cuts at the first blank or dot: "Ann Lee" gives "Ann" and "ann.lee" gives "ann". A member
 * without a name gives an empty string.
 */
const firstName = ({ name = '' }: TaskMember): string => name.split(/[ .]/)[0] ?? '';

export interface PropertiesProps {
  task: Task;
  can: TaskPermissions;
  projects: readonly ProjectOption[];
  shiftZone?: string;
}

export type RowProps = Pick<PropertiesProps, 'task' | 'can'>;

export function StatusRow({ task, can }: RowProps) {
  // One status serves the icon, the text and the menu's value, so the three cannot disagree. The
  // row asks for can.changeStatus rather than can.edit, since somebody may hold the first without
  // the second.
  const status = toUiStatus(task);
  const row = (
    <TaskPropertyRow canEdit={can.changeStatus} title="Change status">
      <StatusIcon status={status} />
      {statusLabels[status]}
    </TaskPropertyRow>
  );
  if (!can.changeStatus) return row;
  return (
    <StatusMenu value={status} onChange={(to) => setStatus(task, to)}>
      {row}
    </StatusMenu>
  );
}

export function PriorityRow({ task, can }: RowProps) {
  // Without a priority the row still needs words: an invitation for those who may edit, a plain
  // statement for the others.
  const { task_priority: priority } = task;
  const row = (
    <TaskPropertyRow canEdit={can.edit} title="Change priority">
      <PriorityIcon priority={priority} />
      {priority ? (
        priorityLabels[priority]
      ) : (
        <span className="text-faint">{can.edit ? 'Set priority' : 'No priority'}</span>
      )}
    </TaskPropertyRow>
  );
  if (!can.edit) return row;
  return (
    <PriorityPicker value={priority} onChange={(to) => setPriority(task, to)} allowNone={false}>
      {row}
    </PriorityPicker>
  );
}

export function AssigneeRow({ task, can }: RowProps) {
  // Asked for even where nobody may assign, because a hook has to run before the early return
  // below.
  const { value: known, error, reload } = useAnswer(taskMembers(task.id));
  const people = task.assigned_members ?? [];
  // A single person is shown by full name, several by first names: "Ann Lee" alone stays as it is,
  // with "Bo Ray" it becomes "Ann, Bo". An empty list joins to an empty string, which falls
  // through to "Unassigned".
  const names = people.length === 1 ? people[0]?.name : people.map(firstName).join(', ');
  const row = (
    <TaskPropertyRow canEdit={can.assign} title="Change assignees">
      {people.length > 0 && <AssigneeStack members={people} size={20} most={5} />}
      <span className={cn('min-w-0 flex-1 truncate', !names && 'text-faint')}>{names || 'Unassigned'}</span>
    </TaskPropertyRow>
  );
  if (!can.assign) return row;
  // While no answer is there the options are null, which differs from the empty list of an answer
  // that names nobody. The retry is handed over only after an error.
  return (
    <AssigneePicker
      selected={people.map(personOf)}
      options={known ? (known.assignable_members ?? []).map(personOf) : null}
      onRetry={error ? () => void reload() : undefined}
      onToggle={(person, isOn) => assign(task, person, isOn)}
      note={
        known?.assignable_scope === 'project' ? 'Only members of this project can be assigned.' : undefined
      }
    >
      {row}
    </AssigneePicker>
  );
}

export function LabelRow({ task, can }: RowProps) {
  const { labels: all } = useTaskLabels();
  const labels = task.labels ?? [];
  const ids = labels.map(({ id }) => id);
  // The task's own labels are appended to the shared list, so that an id which that list lacks,
  // for instance before it has loaded, still has an entry to be found by.
  const row = (
    <TaskPropertyRow canEdit={can.edit} title="Change labels">
      {labels.length > 0 ? (
        <span className="flex min-w-0 flex-wrap gap-1 py-1">
          {labelsNamed(ids, [...all, ...labels]).map((label) => (
            <AnimatedChip key={label.id} className="min-w-0">
              <TaskLabelChip label={label} />
            </AnimatedChip>
          ))}
        </span>
      ) : (
        <>
          {can.edit ? <Plus className="size-3.5 text-faint" /> : <Tag className="size-3.5 text-faint" />}
          <span className="text-faint">{can.edit ? 'Add label' : 'No labels'}</span>
        </>
      )}
    </TaskPropertyRow>
  );
  if (!can.edit) return row;
  // Each change hands over the whole list of chosen ids, not the one that was switched. Closing
  // calls sendTaskLabels; TaskPage does the same in its cleanup, for a page that goes away before
  // the picker has closed.
  return (
    <LabelPicker
      selected={ids}
      onChange={(chosen) => labelTask(task, chosen)}
      onClose={() => sendTaskLabels(task.id)}
    >
      {row}
    </LabelPicker>
  );
}

export function ProjectRow({ task, can, projects }: PropertiesProps) {
  // With no project to go to the row stays plain text, even for somebody who may edit.
  const canMove = can.edit && projects.length > 0;
  const row = (
    <TaskPropertyRow canEdit={canMove} title="Move to another project">
      {isPersonal(task) ? (
        <>
          <Lock className="size-3.5 text-faint" />
          <span>
            No project <span className="text-xs text-faint">· only you</span>
          </span>
        </>
      ) : (
        <>
          <Folder className="size-3.5 text-faint" />
          <span className="min-w-0 flex-1 truncate">{task.project_name ?? 'Unknown Project'}</span>
        </>
      )}
    </TaskPropertyRow>
  );
  if (!canMove) return row;
  return (
    <ProjectPicker
      projects={projects}
      value={task.project_id ?? null}
      onChange={(project) => moveToProject(task, project, projects)}
      allowPersonal
    >
      {row}
    </ProjectPicker>
  );
}

const MOMENT = { month: 'short', day: 'numeric', hour: 'numeric', minute: '2-digit' } as const;

/**
 * Returns an array of two elements, so the outermost one needs a key: the row itself when it is
 * only read, the popover when it can be changed.
 */
export function DateRows({ task, can, shiftZone }: PropertiesProps) {
  // Only the Due entry carries this on. Inside the map the name is taken again from the entry, so
  // for Start it is undefined and its time never turns red.
  const isLate = useIsLate(task, shiftZone);
  return [
    { name: 'Start', unset: 'start date', stored: task.start_time },
    { name: 'Due', unset: 'due date', stored: task.end_time, isLate },
  ].map(({ name, unset, stored, isLate }) => {
    const time = formatZonedWallTime(stored, shiftZone, MOMENT);
    const row = (
      <TaskPropertyRow key={name} canEdit={can.edit} title="Change dates">
        <Calendar className="size-3.5 text-faint" />
        {time ? (
          <>
            <span className="min-w-9 text-faint">{name}</span>
            <span className={cn(isLate && 'text-danger-ink')}>{time}</span>
          </>
        ) : (
          <span className="text-faint">{`${can.edit ? 'Set' : 'No'} ${unset}`}</span>
        )}
      </TaskPropertyRow>
    );
    if (!can.edit) return row;
    // Either popover gets both dates and differs only in the one it opens at. The zone that turns
    // the stored times into input values goes along to setDates, so that the way back uses the
    // same one.
    return (
      <TaskDatesPopover
        key={name}
        opensAt={name === 'Start' ? 'start' : 'due'}
        start={toZonedInputValue(task.start_time, shiftZone)}
        due={toZonedInputValue(task.end_time, shiftZone)}
        onChange={(dates) => setDates(task, dates, shiftZone)}
      >
        {row}
      </TaskDatesPopover>
    );
  });
}
