/*
 * Shows a project's properties as a row of pills, each inside the picker that changes it. A choice
 * goes to `saveProject`, or for lead, key and members to a function of their own. Where the
 * server's name for a field differs from the record's, as with `status` and `status_key`, a
 * further argument gives the change in the record's terms. The pickers aren't told who may manage
 * the project; it is the disabled pill that keeps them shut.
 */
import { LabelsPill, PeoplePill, PriorityPill, ValuePill } from '../composer/pills';
import { labelsNamed, useTaskLabels } from '../data/labels';
import { personOf } from '../data/people';
import type { Project } from '../data/records';
import { statusLabels, type TaskUiStatus, uiStatusToStatusKey } from '../data/status';
import { AssigneePicker, LabelPicker, PriorityPicker, StatusMenu, TaskDatesPopover } from '../pickers';
import { usePendingEdit } from '../pieces/use-pending-edit';
import { saveKey, saveLead, saveProject } from './changes';
import { dayOf } from './draft';
import { ProjectKeyPicker } from './ProjectKeyPicker';
import { MembersPicker } from './ProjectMembers';
import { ProjectStatusIcon } from './ProjectStatusIcon';
import { DaysPill, KeyPill, LeadPill } from './pills';
import { projectUiStatus } from './record';

/** A calendar day as the dates popover has it. */
const midnight = (day: string | undefined): string => (day ? `${dayOf(day)}T00:00` : '');

/**
 * Order doesn't matter, so [1, 2] equals [2, 1]. Comparing one way is enough only because the
 * lengths match and ids are taken to be unique within a list.
 */
const isSameSet = (one: readonly number[], other: readonly number[]): boolean =>
  one.length === other.length && one.every((id) => other.includes(id));

function LabelsProperty({ project }: { project: Project }) {
  const { project_id, labels, can_manage } = project;
  // The project's own labels come first, so its pill can name them even before the list of all
  // labels has loaded.
  const all = [...labels, ...useTaskLabels().labels];
  const present = labels.map(({ id }) => id);
  // Picks are collected while the picker is open and handed over by `finish` when it closes, so
  // ticking three labels makes one request instead of three. Until something is picked, `shown`
  // falls back to the labels the project has.
  const {
    shown = present,
    change,
    finish,
  } = usePendingEdit<readonly number[]>((picked) => {
    // Ticking a label and unticking it again ends where it began, and nothing is sent.
    if (isSameSet(picked, present)) return;
    void saveProject(project_id, { label_ids: [...picked] }, () => ({ labels: labelsNamed(picked) }));
  });
  return (
    <LabelPicker selected={shown} onChange={change} onClose={finish}>
      <LabelsPill labels={labelsNamed(shown, all)} title="Labels" disabled={!can_manage} />
    </LabelPicker>
  );
}

function StatusProperty({ project }: { project: Project }) {
  const status = projectUiStatus(project);
  const isArchived = status === 'archived';
  const pill = (
    <ValuePill value={status} title="Status" disabled={isArchived || !project.can_manage}>
      <ProjectStatusIcon status={status} />
      {isArchived ? 'Archived' : statusLabels[status]}
    </ValuePill>
  );
  // An archived project gets the bare pill without a menu, so its status can't be changed from
  // here. The return also narrows the type: below it `status` is one the menu knows.
  if (isArchived) return pill;
  const save = (chosen: TaskUiStatus) => {
    const key = uiStatusToStatusKey[chosen];
    void saveProject(project.project_id, { status: key }, () => ({ status_key: key }));
  };
  return (
    <StatusMenu value={status} onChange={save}>
      {pill}
    </StatusMenu>
  );
}

/** What can be set about a project, each a pill that opens the choice of another value. */
export function ProjectProperties({ project }: { project: Project }) {
  // A missing priority is undefined here but null in the picker, so the two are levelled before
  // comparing; choosing "none" where there is none saves nothing. An empty or unchanged key is
  // held back in the same way.
  const { project_id, priority, members, project_key = '' } = project;
  const lead = project.lead && personOf(project.lead);
  // A day that isn't set becomes an empty text for the popover. On the way back an empty result of
  // `dayOf` is saved as null, which clears the date. Both dates are sent together, even if one of
  // them changed.
  const dates = { start: midnight(project.start_date), due: midnight(project.end_date) };
  const disabled = !project.can_manage;
  return (
    <div className="mt-4 flex flex-wrap gap-1.5">
      <StatusProperty project={project} />
      <PriorityPicker
        value={priority}
        onChange={(chosen) => chosen !== (priority ?? null) && saveProject(project_id, { priority: chosen })}
      >
        <PriorityPill priority={priority} none="No priority" title="Priority" disabled={disabled} />
      </PriorityPicker>
      <AssigneePicker
        selected={lead ? [lead] : []}
        tag="Lead"
        note="The lead can always manage the project."
        onToggle={(person, isOn) => void saveLead(project_id, isOn ? person : undefined)}
      >
        <LeadPill lead={lead} title="Lead" disabled={disabled} />
      </AssigneePicker>
      <TaskDatesPopover
        {...dates}
        hasTimes={false}
        onChange={({ start, due }) =>
          void saveProject(project_id, { start_date: dayOf(start) || null, end_date: dayOf(due) || null })
        }
      >
        <DaysPill {...dates} title="Start and target date" disabled={disabled} />
      </TaskDatesPopover>
      <MembersPicker project={project}>
        <PeoplePill
          people={members.map(personOf)}
          none="Members"
          many="members"
          one="1 member"
          title="Members"
          disabled={disabled}
        />
      </MembersPicker>
      <LabelsProperty project={project} />
      <ProjectKeyPicker
        value={project_key}
        onChange={(key) => key && key !== project_key && void saveKey(project_id, key)}
      >
        <KeyPill projectKey={project_key} title="Key — task IDs look like KEY-12" disabled={disabled} />
      </ProjectKeyPicker>
    </div>
  );
}
