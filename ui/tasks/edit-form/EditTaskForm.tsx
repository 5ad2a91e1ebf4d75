/*
 * Shows a dialog that edits a whole task at once. One kept record holds the values being written
 * next to the task as it was when the form began, and the fields report partial changes that
 * `change` merges into it. On submit the faults are checked first, then `saveTaskForm` gets both
 * the earlier and the present values, and the dialog closes without waiting for an answer. A new
 * project can be made inside the form, and sending is held back while one is half-written.
 */
import { Plus } from 'lucide-react';
import { type KeyboardEvent, useCallback, useRef, useState } from 'react';
import {
  Button,
  confirmDialog,
  Dialog,
  DialogClose,
  DialogTitle,
  Field,
  FieldError,
  Form,
  Input,
  Select,
} from '../../core/controls';
import { invalidate } from '../../core/data/queries';
import { PeoplePicker } from '../../core/people';
import { useAuthContext } from '../../core/session';
import { useKeptForm } from '../../core/session/use-kept-form';
import { CalendarDay } from '../../core/time';
import { orWriteOn } from '../../core/window/leaving';
import type { ProjectSummary } from '../data/records';
import { formOfTask, taskDescriptions, taskTitles } from '../detail/unsaved-texts';
import { countCodePoints, type DescriptionEditorHandle, RichDescriptionEditor } from '../editor';
import { DayAndTimeField } from '../pickers/DayAndTimeField';
import type { EditTaskFormProps } from '../screen/places';
import { isProjectBegun, NewProjectPanel } from './NewProjectPanel';
import { faultsOf, formOf, saveTaskForm, type TaskForm } from './save';

/**
 * Given to the editor and checked again on submit: 10,000 is accepted, 10,001 is refused.
 */
const MOST_IN_DESCRIPTION = 10_000;

/**
 * The keys are the values that the form holds, and their order here is the order of the options.
 */
const PRIORITIES = { low: 'Low Priority', moderate: 'Moderate Priority', high: 'High Priority' };

interface PartProps {
  form: TaskForm;
  /**
   * Takes only the fields that changed, each with its whole new value; the rest of the form stays
   * as it is.
   */
  onChange(changes: Partial<TaskForm>): void;
}

interface ProjectFieldProps extends PartProps {
  projects: readonly ProjectSummary[];
  /** Whether the task was nobody else's when the form opened. */
  isPersonal: boolean;
  /**
   * Called after the panel has been told to close, with the project that the task should now go
   * to.
   */
  onCreated(project: ProjectSummary): void;
  onWrite(isWritten: boolean): void;
  /**
   * Handed on to the panel, which shows it at the project name; `false` shows nothing.
   */
  notice: string | false;
}

/**
 * The empty option gives `Number('')`, which is 0 and so becomes `null`, while "12" becomes 12.
 * That option is offered only for a task that had no project when the form began, so one that had
 * a project cannot lose it here. `panel` gathers `onWrite` and `notice`, which go to the panel
 * untouched.
 */
function ProjectField({ form, onChange, projects, isPersonal, onCreated, ...panel }: ProjectFieldProps) {
  // Starts open when a project was left half-written, so that the text is seen again.
  const [isCreating, setCreating] = useState(isProjectBegun);
  // Stays false for a panel that opened by itself, which therefore does not take the focus from
  // the task title.
  const [isAsked, setAsked] = useState(false);
  return (
    <>
      <Field label="Project *" className="row-start-1">
        <Select
          value={form.project ?? ''}
          onChange={({ currentTarget }) => onChange({ project: Number(currentTarget.value) || null })}
        >
          {isPersonal && <option value="">No project</option>}
          {projects.map(({ project_id, project_name }) => (
            <option key={project_id} value={project_id}>
              {project_name}
            </option>
          ))}
        </Select>
      </Field>
      {isCreating ? (
        <NewProjectPanel
          {...panel}
          isAsked={isAsked}
          onClose={() => setCreating(false)}
          onCreated={(project) => {
            // Closing unmounts the panel, whose effect then reports that nothing is written there,
            // and the form can be sent again.
            setCreating(false);
            onCreated(project);
          }}
        />
      ) : (
        <button
          type="button"
          onClick={() => {
            // Set together with the next state, so that the panel mounts with `isAsked` already
            // true; `autoFocus` counts only at mounting.
            setAsked(true);
            setCreating(true);
          }}
          className="mt-1.5 flex min-h-6 w-fit items-center gap-1 text-xs font-medium text-brand hover:underline"
        >
          <Plus className="size-3.5" />
          Create new project
        </button>
      )}
    </>
  );
}

/**
 * The person signed in is left out of the picker and of its selection, but stays in `members` if
 * already there.
 */
function MembersField({ form: { members }, onChange }: PartProps) {
  const [isOpen, setOpen] = useState(false);
  const me = useAuthContext().employee?.id;
  return (
    <section>
      <header className="flex min-h-7 items-center justify-between gap-2">
        <h3 className="text-sm font-medium">Team Members (Optional)</h3>
        <Button
          size="sm"
          variant="quiet"
          aria-expanded={isOpen}
          onClick={() => setOpen(!isOpen)}
          className="-mr-2.5"
        >
          {isOpen ? 'Hide Members' : 'Add Members'}
        </Button>
      </header>
      {members.length > 0 && (
        <p className="mt-0.5 text-xs text-faint">
          {`${members.length} ${members.length === 1 ? 'member' : 'members'} selected`}
        </p>
      )}
      {isOpen && (
        <div className="-mx-2 mt-2">
          <PeoplePicker
            showsJobs
            leavesOut={me}
            selected={members.filter(({ id }) => id !== me)}
            nothing={() => 'No team members available'}
            onToggle={(person, isMember) => {
              // Filters the full `members`, not the selection given to the picker, so one's own
              // entry survives. Taking the person out before adding them keeps duplicates away:
              // with 3 and 5 selected, switching 5 on again still gives 3 and 5.
              const others = members.filter(({ id }) => id !== person.id);
              onChange({ members: isMember ? [...others, person] : others });
            }}
          />
        </div>
      )}
    </section>
  );
}

/**
 * What is kept of a form. `before` is kept along with the form so that one taken up later is still
 * compared with the task that its writer started from.
 */
interface Kept {
  /** What the task was when the form began. */
  before: TaskForm;
  /** The description that the page showed then. */
  shown?: string;
  form: TaskForm;
}

/** A task as a whole. What is changed shows at once, and is sent as from the task's own page. */
export function EditTaskForm({ isOpen, onClose, task, projects }: EditTaskFormProps) {
  // The same zone goes to `formOf` and `saveTaskForm`, so times are read and written alike;
  // undefined when there is no shift.
  const shiftZone = useAuthContext().profileData?.shifts?.[0]?.time_zone;
  // A function because it is asked twice, at the beginning and on submit, to see whether the
  // description has moved on in between.
  const shownNow = () => taskDescriptions.unsavedNow(task.id) ?? task.description ?? '';
  // `before` keeps the title of the task itself while `form` takes the unsaved one. With "Gauge"
  // on the task and "Weir" still unsaved, the two differ from the start, so the title counts as
  // changed on submit.
  const begin = (): Kept => {
    const before = formOf(task, shiftZone);
    // Texts that the server has not taken yet go on from there.
    const title = taskTitles.unsavedNow(task.id) ?? before.title;
    const shown = shownNow();
    return { before, shown, form: { ...before, title, description: shown } };
  };
  // Worked out once, so later changes to `task` do not shift what the form is compared with.
  const [opened] = useState(begin);
  // Compares by content, so typing a title and then restoring the old one counts as unchanged. The
  // order of members matters too.
  const isChanged = useCallback(
    ({ form }: Kept) => JSON.stringify(form) !== JSON.stringify(opened.form),
    [opened],
  );
  // The name contains the task's id, so what was written for one task does not turn up in another.
  const kept = useKeptForm(formOfTask(task.id), () => opened, isChanged);
  const { before, shown = before.description, form } = kept.form;
  // The text that the editor starts from. It stays fixed while typing, and edits come back through
  // `onChange` alone.
  const [written] = useState(form.description);
  const [created, setCreated] = useState<readonly ProjectSummary[]>([]);
  // Faults show only after a first attempt to send. From then on they are worked out at each
  // render, so a message goes once its field is right.
  const [isSent, setSent] = useState(false);
  const [isProjectWritten, setProjectWritten] = useState(false);
  const description = useRef<DescriptionEditorHandle>(null);
  // Builds on the latest state rather than on this render's, so two changes made in a row both
  // last.
  const change = (changes: Partial<TaskForm>) =>
    kept.setForm((now) => ({ ...now, form: { ...now.form, ...changes } }));

  const faults = isSent ? faultsOf(form) : {};
  const isTooLong = countCodePoints(form.description) > MOST_IN_DESCRIPTION;
  // The lower limit for the start; the end takes the start day instead, and falls back to this
  // when that day does not parse.
  const today = CalendarDay.today();

  // Its own project may take no part in the lists any more.
  const own = { project_id: task.project_id ?? 0, project_name: task.project_name };
  // The task's own project comes last, so that an entry from the lists wins over it. An id of 0
  // stands for no project and adds nothing.
  const offered = [...projects, ...created, ...(own.project_id ? [own] : [])];
  // Keeps the first entry of each id: 1, 2, 9 and then 1 again becomes 1, 2, 9.
  const choices = offered.filter(
    ({ project_id }, at) => offered.findIndex((other) => other.project_id === project_id) === at,
  );

  /** Tab leads from the title over the tools to the description: the blank of whoever writes on there would press the first. */
  function leadOn(event: KeyboardEvent): void {
    if (event.key !== 'Tab' || event.shiftKey) return;
    event.preventDefault();
    description.current?.focus();
  }

  async function close(): Promise<void> {
    const question = {
      title: 'Discard your changes?',
      text: 'What you have changed is not saved yet.',
      action: 'Discard',
      danger: true,
    };
    // An unchanged form closes without a question. A form taken up from an earlier time is
    // compared with the freshly opened one, so it does ask. Nothing is forgotten until the answer
    // is there.
    if (isChanged(kept.form) && !(await orWriteOn(confirmDialog(question)))) return;
    kept.forget();
    onClose();
  }

  function submit(): void {
    // Comes before the checks, so that a refused attempt makes the faults visible.
    setSent(true);
    // Asks `faultsOf` anew because `faults` is still empty in the render of the first attempt,
    // where `isSent` was false.
    if (isTooLong || isProjectWritten || Object.keys(faultsOf(form)).length > 0) return;
    // True only if the description shown for the task has changed since the form began.
    if (shown !== shownNow()) taskDescriptions.disown(task.id);
    // `choices` rather than `projects`, so that a project created a moment ago is among them.
    saveTaskForm(task, before, form, choices, shiftZone);
    kept.forget();
    onClose();
  }

  // When the dialog passes a true `isLed`, it closes without a question and without `forget`, so
  // the kept text is not given up. Other ways of closing go through `close`.
  return (
    <Dialog
      open={isOpen}
      onClose={(isLed) => (isLed ? onClose() : void close())}
      className="max-w-123.75 p-0"
    >
      <Form onSubmit={submit} className="flex max-h-[90vh] flex-col">
        <header className="flex h-14 shrink-0 items-center justify-between pr-3 pl-6">
          <DialogTitle>Edit Task</DialogTitle>
          <DialogClose />
        </header>
        <div className="min-h-0 flex-1 space-y-5 scroll-y pt-1 pr-4 pb-6 pl-6">
          <div className="grid grid-cols-2 gap-x-4">
            <ProjectField
              form={form}
              onChange={change}
              projects={choices}
              isPersonal={before.project === null}
              onWrite={setProjectWritten}
              notice={isSent && isProjectWritten && 'Create the new project first, or cancel it.'}
              onCreated={(project) => {
                // The project joins the choices along with being selected; otherwise the select
                // would have no option for its id until the lists are loaded again.
                setCreated([...created, project]);
                change({ project: project.project_id });
                invalidate('projects');
              }}
            />
            <Field label="Priority" className="col-start-2 row-start-1">
              <Select
                value={form.priority}
                onChange={({ currentTarget }) => change({ priority: currentTarget.value })}
              >
                {!before.priority && <option value="">No Priority</option>}
                {Object.entries(PRIORITIES).map(([priority, label]) => (
                  <option key={priority} value={priority}>
                    {label}
                  </option>
                ))}
              </Select>
            </Field>
          </div>
          <Field label="Task Title *" error={faults.title}>
            <Input
              dense
              autoFocus
              placeholder="Enter task title"
              maxLength={255}
              value={form.title}
              onChange={({ currentTarget }) => change({ title: currentTarget.value })}
              onKeyDown={leadOn}
            />
          </Field>
          <div>
            <span className="mb-1.5 block text-sm font-medium">Description</span>
            <RichDescriptionEditor
              ref={description}
              hasToolbar
              value={written}
              onChange={(description) => change({ description })}
              placeholder="Enter task description (optional)"
              maxChars={MOST_IN_DESCRIPTION}
              className="scroll-y max-h-80 min-h-18 py-2 pr-0.5 pl-2.5 text-sm"
            />
            {isTooLong && (
              <FieldError>{`Description must be ${MOST_IN_DESCRIPTION} characters or fewer`}</FieldError>
            )}
          </div>
          <div className="grid grid-cols-2 gap-x-4">
            <DayAndTimeField
              name="Start"
              value={form.start}
              onChange={(start) => change({ start })}
              min={today}
            />
            <DayAndTimeField
              name="End"
              value={form.due}
              onChange={(due) => change({ due })}
              min={CalendarDay.parse(form.start.day) ?? today}
              error={faults.due}
            />
          </div>
          <MembersField form={form} onChange={change} />
        </div>
        <footer className="flex shrink-0 justify-end border-t border-line px-6 py-3">
          <Button type="submit">Update Task</Button>
        </footer>
      </Form>
    </Dialog>
  );
}
