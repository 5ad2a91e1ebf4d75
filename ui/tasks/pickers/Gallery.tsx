/*
 * Puts the pickers on one screen, most of them wrapped round a pill that shows the present value,
 * so that they can be tried together. The choices live in the component's own state and are gone
 * once it unmounts. The lists are real ones: labels come through useTaskLabels and projects
 * through projectService, and a label made here goes through addTaskLabel. Pickers that share a
 * state variable follow one another.
 */
import { useState } from 'react';
import { Pill } from '../../core/controls';
import { useAnswer } from '../../core/data/queries';
import type { PersonOption } from '../../core/people';
import { useTaskLabels } from '../data/labels';
import { projectService } from '../data/project-service';
import { priorityLabels, statusLabels, type TaskUiStatus } from '../data/status';
import { PriorityIcon, StatusIcon } from '../glyphs';
import { AssigneePicker } from './AssigneePicker';
import { LabelPicker } from './LabelPicker';
import { PriorityPicker } from './PriorityPicker';
import { ProjectPicker } from './ProjectPicker';
import { StatusMenu } from './StatusMenu';
import { TaskDatesPopover } from './TaskDatesPopover';
import { TaskLabelChip } from './TaskLabelChip';

/** Every picker of the task screens on the demo company's people, projects and labels. */
export function Gallery() {
  // Shared by both status menus; the second has a disabledReason, so only the first can change it.
  const [status, setStatus] = useState<TaskUiStatus>('todo');
  const [priority, setPriority] = useState<string | null>('high');
  const [labelIds, setLabelIds] = useState<number[]>([]);
  const [people, setPeople] = useState<PersonOption[]>([]);
  const [project, setProject] = useState<number | null>(null);
  // Only the start is set, so the popover opens with one filled and one empty date, and the pill
  // falls back to "No due date".
  const [dates, setDates] = useState({ start: '2026-03-09T09:00', due: '' });
  const { labels } = useTaskLabels();
  const { value } = useAnswer({
    queryKey: ['gallery projects'],
    queryFn: () => projectService.getProjects({ scope: 'company' }),
  });
  // Empty until the answer comes; both project pickers then list just their "No project" row. With
  // seven projects or more the first picker gets a search field, while the second, cut to three,
  // keeps the plain caption.
  const projects = value?.projects ?? [];
  // The chips follow the order of labels, not the order of choosing, and an id that labels doesn't
  // hold gives no chip.
  const chosen = labels.filter(({ id }) => labelIds.includes(id));

  return (
    <div className="flex flex-wrap items-center gap-2 p-6">
      <StatusMenu value={status} onChange={setStatus}>
        <Pill>
          <StatusIcon status={status} />
          {statusLabels[status]}
        </Pill>
      </StatusMenu>
      <StatusMenu value={status} onChange={setStatus} disabledReason="You can't change this task.">
        <Pill>Closed status</Pill>
      </StatusMenu>
      <PriorityPicker value={priority} onChange={setPriority}>
        <Pill>
          <PriorityIcon priority={priority} />
          {priorityLabels[priority ?? 'none']}
        </Pill>
      </PriorityPicker>
      <AssigneePicker
        selected={people}
        onToggle={(person, isOn) =>
          setPeople(isOn ? [...people, person] : people.filter(({ id }) => id !== person.id))
        }
      >
        <Pill empty={people.length === 0}>{`${people.length} people`}</Pill>
      </AssigneePicker>
      {[projects, projects.slice(0, 3)].map((some, place) => (
        <ProjectPicker
          key={place ? 'few' : 'all'}
          projects={some}
          value={project}
          onChange={setProject}
          allowPersonal
        >
          <Pill>
            {projects.find(({ project_id }) => project_id === project)?.project_name ?? 'No project'}
          </Pill>
        </ProjectPicker>
      ))}
      <LabelPicker selected={labelIds} onChange={setLabelIds}>
        <Pill empty>Labels</Pill>
      </LabelPicker>
      <TaskDatesPopover {...dates} onChange={setDates}>
        <Pill>{dates.due || 'No due date'}</Pill>
      </TaskDatesPopover>
      {chosen.map((label) => (
        <TaskLabelChip key={label.id} label={label} />
      ))}
      {chosen.map((label) => (
        <TaskLabelChip key={label.id} label={label} small />
      ))}
    </div>
  );
}
