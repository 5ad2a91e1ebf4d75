/*
 * Holds a new task as a draft while it is written, then sends it and settles what happens to the
 * words. The pickers read parts of one kept draft and write back through change; the project
 * passes through useProjectChoice as well, as its list may come late. On submit the draft is
 * checked, reduced to its fields and sent, and it is forgotten only after an id has come back.
 * Words typed during the sending go to the made task as unsaved texts. Then the dialog closes, or
 * an empty form follows.
 */
import { Calendar, Folder, Lock } from 'lucide-react';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useSubmit } from '../../core/controls/use-submit';
import { useAuthContext } from '../../core/session';
import { isAsSent, useKeptForm } from '../../core/session/use-kept-form';
import { getActiveTimezone, parseZonedWallTime, yearUnlessThisYear } from '../../core/time';
import { toast } from '../../core/toast';
import { writtenOn } from '../../core/window/after-typing';
import { typeOn } from '../../core/window/typed-ahead';
import { isTaskMade, type SentTask, type TaskWriting } from '../data/board/create-once';
import { labelsNamed, useTaskLabels } from '../data/labels';
import { keepLastProject } from '../data/last-project';
import type { ProjectSummary, TaskPriority } from '../data/records';
import type { TaskChanges } from '../data/service';
import type { TaskUiStatus } from '../data/status';
import { taskDescriptions, taskTitles } from '../detail/unsaved-texts';
import { type DescriptionEditorHandle, RichDescriptionEditor } from '../editor';
import {
  AssigneePicker,
  LabelPicker,
  PriorityPicker,
  ProjectPicker,
  StatusMenu,
  type TaskDates,
  TaskDatesPopover,
} from '../pickers';
import { onEnter } from '../pieces/on-enter';
import { ComposerDialog, ComposerForm } from './ComposerDialog';
import { draftFields, draftProblem, type TaskDraft } from './draft';
import { LabelsPill, PeoplePill, PillText, PriorityPill, StatusPill, ValuePill } from './pills';
import { useAssignable } from './use-assignable';
import { useProjectChoice } from './use-project-choice';

interface TaskFormProps {
  onClose(): void;
  /** Creates the task and returns its id. Fails with what the server says. */
  onSubmit(
    task: TaskChanges & { title: string },
    status: TaskUiStatus,
    writing: TaskWriting,
  ): Promise<number>;
  /** Missing until they are loaded. */
  projects: readonly ProjectSummary[] | undefined;
  /** Given where they could not be loaded. */
  onRetryProjects?(): void;
  /** Null for a personal task. */
  defaultProjectId?: number | null;
  defaultStatus?: TaskUiStatus;
  defaultPriority?: TaskPriority;
}

/** "Due Mar 20, 5:00 PM" */
function datesText({ start, due }: TaskDates): string | undefined {
  // Due wins where both are set. The || also passes over an empty due, which ?? would keep.
  const at = parseZonedWallTime(due || start);
  if (!at) return undefined;
  // The zone is given because the hour would otherwise follow the clock of the device.
  const written = at.toLocaleString(undefined, {
    month: 'short',
    day: 'numeric',
    ...yearUnlessThisYear(at),
    hour: 'numeric',
    minute: '2-digit',
    timeZone: getActiveTimezone(),
  });
  return `${due ? 'Due' : 'Starts'} ${written}`;
}

/**
 * Only words count: a draft with nothing but spaces, a priority or a project is not written.
 */
const isWritten = ({ title, description }: TaskDraft): boolean => (title + description).trim() !== '';

/**
 * A draft that was never sent stops at the first test. Title and description alone are compared,
 * so another priority or label does not make it a different one.
 */
const isDone = ({ title, description, sent }: TaskDraft): boolean =>
  sent !== undefined && isAsSent(sent.fields, { title, description }) && isTaskMade(sent);

function TaskForm({
  onClose,
  onNext,
  onSubmit,
  projects,
  onRetryProjects,
  defaultProjectId,
  defaultStatus = 'todo',
  defaultPriority,
}: TaskFormProps & { onNext(): void }) {
  // Without a default the project stays undefined, which leaves it to useProjectChoice.
  const begin = (): TaskDraft => ({
    title: '',
    description: '',
    status: defaultStatus === 'canceled' ? 'todo' : defaultStatus,
    priority: defaultPriority,
    assignees: [],
    project: defaultProjectId,
    labels: [],
    dates: { start: '', due: '' },
  });
  const kept = useKeptForm('new_task', begin, isWritten, isDone);
  const { form: draft, change, forget } = kept;
  const { status, priority, assignees, dates } = draft;
  // This can differ from draft.project: the last project may stand in for a missing one, and a
  // project that takes no tasks becomes undefined. What is shown and sent therefore uses this
  // value.
  const [project, setProject] = useProjectChoice(projects, draft.project);
  const shiftZone = useAuthContext().profileData?.shifts?.[0]?.time_zone;
  // One object for the life of the form, so each try to create the task passes the same writing.
  // Its sent is what the draft held at the start; keep puts a newer one into the draft.
  const [writing] = useState(() => ({ sent: draft.sent, keep: (sent: SentTask) => change({ sent }) }));
  const { submitting, error, submit } = useSubmit("Couldn't create the task");
  // Lets Enter in the title move the focus on to the description.
  const description = useRef<DescriptionEditorHandle>(null);
  /** Gives the next task what was typed for it while this one was being made. */
  const giveNext = useRef<() => void>(undefined);

  const { people, note } = useAssignable(project);
  // Drops chosen people who are not in the project's list: with 7 and 3 chosen and only 7 in it, 3
  // goes and is named in the warning. As an effect event it reads the current assignees without
  // running again whenever they change.
  const keepAssignable = useEffectEvent(() => {
    // While people is null or undefined nobody counts as gone, so loading a list empties nothing.
    const gone = assignees.filter(({ id }) => people && !people.some((person) => person.id === id));
    if (gone.length === 0) return;
    change({ assignees: assignees.filter((person) => !gone.includes(person)) });
    // Whoever has chosen the project last does not look at them again.
    toast.warning(`Not assigned: ${gone.map(({ name }) => name).join(', ')}`, note);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: who belongs to the project now
  useEffect(() => keepAssignable(), [people]);

  const { labels } = useTaskLabels();
  // Undefined until the list is there, even if project already has an id. Until then the pill
  // reads 'Project'.
  const chosenProject = projects?.find(({ project_id }) => project_id === project);
  // Only null is personal. Undefined still waits for a choice and keeps the assignee picker in
  // place.
  const isPersonal = project === null;

  // A problem is thrown before anything is sent, so the draft stays as it was for the next try.
  async function create(): Promise<void> {
    const isCreated = await submit(async () => {
      const whole = { ...draft, project };
      const problem = draftProblem(whole);
      if (problem) throw new Error(problem);
      const sent = draftFields(whole, shiftZone);
      const sentAt = performance.now();
      // If this fails, nothing below it runs: the draft is not forgotten and the last project
      // stays.
      const id = await kept.sending(onSubmit(sent, status, writing));
      // Has to come before forget(), which hands over the draft as it is by then; draft in this
      // closure is still the one that was sent.
      await writtenOn(sentAt);
      // draftProblem has ruled out undefined by now, so null means a personal task.
      keepLastProject(project ?? null);
      // What was written on meanwhile belongs to the task.
      const written = draftFields(forget(), shiftZone);
      // A title emptied meanwhile falls back to the one that was sent, while an emptied
      // description is written as empty.
      taskTitles.write(id, written.title || sent.title, sent.title);
      taskDescriptions.write(id, written.description ?? '', sent.description ?? '');
    });
    if (isCreated) (giveNext.current ? onNext : onClose)();
    // Runs after onNext, and also where the task was not made.
    giveNext.current?.();
    // Cleared so that a later try from this form closes the dialog unless the next task is asked
    // for again.
    giveNext.current = undefined;
  }

  return (
    <ComposerForm
      title="New task"
      badge={
        isPersonal ? (
          <>
            <Lock className="size-3" />
            Personal
          </>
        ) : (
          chosenProject && <PillText>{chosenProject.project_key || chosenProject.project_name}</PillText>
        )
      }
      error={error}
      action="Create task"
      submitting={submitting}
      onSubmit={create}
      onNext={() => {
        // Asking for the next task twice keeps the first typeOn and does not start another.
        giveNext.current ??= typeOn();
      }}
      written={draft.title + draft.description}
      onDiscard={forget}
    >
      <div className="px-5 pt-1">
        <input
          // biome-ignore lint/a11y/noAutofocus: a task begins with its title
          autoFocus
          aria-label="Task title"
          placeholder="Task title"
          maxLength={255}
          value={draft.title}
          onChange={(event) => change({ title: event.currentTarget.value })}
          onKeyDown={onEnter(() => description.current?.focus())}
          className="w-full text-xl font-semibold outline-none placeholder:font-normal placeholder:text-faint"
        />
        <div className="mt-2">
          <RichDescriptionEditor
            ref={description}
            compact
            value={draft.description}
            onChange={(text) => change({ description: text })}
            placeholder="Add description… Paste Markdown and it keeps its formatting."
            className="scroll-bare -ml-5 max-h-[40vh] min-h-18 pl-5"
          />
        </div>
      </div>
      <div className="flex flex-wrap gap-1.5 px-5 py-4">
        <StatusMenu value={status} onChange={(chosen) => change({ status: chosen })}>
          <StatusPill status={status} />
        </StatusMenu>
        <PriorityPicker value={priority} onChange={(chosen) => change({ priority: chosen ?? undefined })}>
          <PriorityPill priority={priority} />
        </PriorityPicker>
        {!isPersonal && (
          <AssigneePicker
            selected={assignees}
            options={people}
            note={note}
            onToggle={(person, isOn) => {
              // Taken out first, so nobody stands there twice: switching 7 on in [7, 3] gives [3,
              // 7].
              const others = assignees.filter(({ id }) => id !== person.id);
              change({ assignees: isOn ? [...others, person] : others });
            }}
          >
            <PeoplePill people={assignees} none="Assignee" many="people" />
          </AssigneePicker>
        )}
        <ProjectPicker
          projects={projects ?? []}
          onRetry={onRetryProjects}
          value={project}
          allowPersonal
          onChange={(chosen) => {
            // Needs the change below as well: if the draft still wanted an open project 41,
            // useProjectChoice would go straight back to it after 42 was chosen.
            setProject(chosen);
            // Choosing no project removes the assignees at once; another project keeps them until
            // its people are known.
            change({ project: chosen, ...(chosen === null && { assignees: [] }) });
          }}
        >
          <ValuePill value={project} empty={project === undefined}>
            {isPersonal ? (
              <Lock className="size-3.5 text-faint" />
            ) : (
              chosenProject && <Folder className="size-3.5 text-faint" />
            )}
            <PillText>{isPersonal ? 'No project' : (chosenProject?.project_name ?? 'Project')}</PillText>
          </ValuePill>
        </ProjectPicker>
        <LabelPicker selected={draft.labels} onChange={(chosen) => change({ labels: chosen })}>
          <LabelsPill labels={labelsNamed(draft.labels, labels)} />
        </LabelPicker>
        <TaskDatesPopover {...dates} onChange={(chosen) => change({ dates: chosen })}>
          {datesText(dates) ? (
            <ValuePill value={datesText(dates)}>
              <PillText>{datesText(dates)}</PillText>
            </ValuePill>
          ) : (
            <ValuePill value="" empty title="Dates" aria-label="Dates" className="px-1.75">
              <Calendar className="size-3.5" />
            </ValuePill>
          )}
        </TaskDatesPopover>
        {isPersonal && (
          <p className="flex w-full items-center gap-1.5 pt-1.5 text-xs text-faint">
            <Lock className="size-3.5" />
            Only you will see this task. It has no ID, chat or other assignees.
          </p>
        )}
      </div>
    </ComposerForm>
  );
}

/** Writes a new task in a few seconds: what it is, and whatever is already known of it. */
export function NewTaskComposer({ isOpen, ...form }: TaskFormProps & { isOpen: boolean }) {
  // As the key of the form, a new number makes React mount another TaskForm, with its state and
  // refs begun afresh.
  const [made, setMade] = useState(0);
  return (
    <ComposerDialog open={isOpen} onClose={form.onClose}>
      <TaskForm key={made} {...form} onNext={() => setMade(made + 1)} />
    </ComposerDialog>
  );
}
