/*
 * Collects the fields of a new project, sends them and hands the created project to the form
 * around it. The fields are kept under one name as they are typed, so closing the panel loses
 * nothing, while cancelling or succeeding forgets them. Each attempt goes through one sender,
 * whose record of what was sent is kept with the fields. The surrounding form is told whether
 * something is written here, and is told otherwise when the panel goes away.
 */
import { Check, X } from 'lucide-react';
import { type KeyboardEvent, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { Button, Field, FieldError, IconButton, Input, TextArea } from '../../core/controls';
import { useSubmit } from '../../core/controls/use-submit';
import { isKept } from '../../core/session/kept';
import { isAsSent, useKeptForm } from '../../core/session/use-kept-form';
import { useLayer } from '../../core/window/layers';
import { halfWrittenField } from '../../core/window/written';
import { isProjectMade, newProject, type SentProject } from '../data/new-project';
import type { ProjectSummary } from '../data/records';
import { fromPlainText } from '../editor/paste';

/**
 * One name for all tasks: a project begun in the form of one task is offered again in that of
 * another.
 */
const KEPT_AS = 'project_of_task';
/** Whether one was left half-written. */
export const isProjectBegun = (): boolean => isKept(KEPT_AS);

const MOST_IN_NAME = 255;
const MOST_IN_DESCRIPTION = 5000;
/**
 * Names by which errors of single fields are looked up; the first one found in this order is
 * shown.
 */
const FIELDS = ['project_name', 'description', 'start_date', 'end_date'];

/**
 * `sent` is what the sender last reported, and is absent until then.
 */
const EMPTY: { name: string; description: string; start: string; end: string; sent?: SentProject } = {
  name: '',
  description: '',
  start: '',
  end: '',
};

/**
 * Dates alone do not count as written, nor do blanks.
 */
const isWritten = ({ name, description }: typeof EMPTY): boolean => (name + description).trim() !== '';

/**
 * The kept text is done with only if it still matches what was sent and that project was made. The
 * description is converted as in `create`, since the sent one is in that form.
 */
const isDone = ({ name: project_name, description: text, sent }: typeof EMPTY): boolean =>
  sent !== undefined &&
  isAsSent(sent.fields, { project_name, description: fromPlainText(text.trim()) }) &&
  isProjectMade(sent);

/**
 * Gives the first fault only. Date inputs yield year-month-day, so comparing strings compares
 * days: "2026-03-09" is before "2026-03-12". The same day passes, and so does a missing date.
 */
function faultOf({ name, description, start, end }: typeof EMPTY): string | undefined {
  if (!name.trim()) return 'Please enter a project name';
  if (name.trim().length > MOST_IN_NAME) return `Project name must be ${MOST_IN_NAME} characters or fewer`;
  if (description.trim().length > MOST_IN_DESCRIPTION)
    return `Description must be ${MOST_IN_DESCRIPTION} characters or fewer`;
  return start && end && end < start ? 'End date must be on or after the start date' : undefined;
}

interface NewProjectPanelProps {
  /** By a press, and not because one was left half-written. */
  isAsked: boolean;
  onClose(): void;
  onCreated(project: ProjectSummary): void;
  /** Told whether something is written here, which the form around it would drop. */
  onWrite(isWritten: boolean): void;
  /** What keeps that form from being sent. */
  notice: string | false;
}

/** Creates the project that a task is to go to, without leaving its form. */
export function NewProjectPanel({ isAsked, onClose, onCreated, onWrite, notice }: NewProjectPanelProps) {
  const kept = useKeptForm(KEPT_AS, () => EMPTY, isWritten, isDone);
  const { form: fields, change, forget } = kept;
  const [fault, setFault] = useState<string>();
  // Made once per mounting, so a further attempt after a failure uses the same sender, which began
  // with the record kept from before.
  const [send] = useState(() => newProject(fields.sent, (sent) => change({ sent })));
  const { submitting, error, errorOf, submit } = useSubmit('Failed to create project', FIELDS);
  // An undefined `fault` lets errors of the sending through, but an empty string does not, because
  // `??` passes over only null and undefined.
  const problem = fault ?? (error || FIELDS.map(errorOf).find(Boolean));

  const fieldOf = (name: 'name' | 'description' | 'start' | 'end') => ({
    value: fields[name],
    disabled: submitting,
    onChange: ({ currentTarget }: { currentTarget: { value: string } }) => {
      change({ [name]: currentTarget.value });
      // Empty rather than undefined, which also hides the error of the last attempt as soon as a
      // field is edited.
      setFault('');
    },
  });

  const panel = useRef<HTMLElement>(null);
  // Whoever comes back to a half-written one goes on where they were writing, before another field is noted for that.
  useLayoutEffect(() => {
    // Runs after `autoFocus` has chosen the name, which keeps the focus if no other field is
    // found.
    if (isAsked && panel.current) halfWrittenField(panel.current)?.focus();
  }, [isAsked]);

  const isUnsent = isWritten(fields);
  // Calls the latest `onWrite` without making it a dependency, so a new function from the parent
  // does not run the effect again.
  const tell = useEffectEvent(onWrite);
  useEffect(() => {
    tell(isUnsent);
    // Without this, a panel closed with text in it would go on blocking the form.
    return () => tell(false);
  }, [isUnsent]);
  // What stands here waits for the next time, unless it is given up.
  useLayer(true, () => !submitting && onClose());

  // Reached by the button and by Enter in the name. The button is disabled for an empty name but
  // Enter is not, so `faultOf` checks that as well.
  function create(): void {
    if (submitting) return;
    const found = faultOf(fields);
    setFault(found);
    if (found) return;
    const { name, description, start, end } = fields;
    // Blank optional fields are left out, since spreading an empty string adds nothing: a name
    // alone sends just `project_name`.
    void submit(async () => {
      const project = await send({
        project_name: name.trim(),
        ...(description.trim() && { description: fromPlainText(description.trim()) }),
        ...(start && { start_date: start }),
        ...(end && { end_date: end }),
      });
      // An answer without an id counts as a failure, and throwing here leaves the written text in
      // place.
      if (!project.project_id) throw new Error('Failed to create project');
      forget();
      // The answer may lack a name, and the one typed is used then.
      onCreated({ ...project, project_name: project.project_name ?? name.trim() });
    });
  }

  function onKeyDown(event: KeyboardEvent): void {
    if (event.key !== 'Enter') return;
    // It belongs to this panel, not to the form around it.
    event.preventDefault();
    event.stopPropagation();
    create();
  }

  return (
    <section ref={panel} aria-label="Create New Project" className="col-span-2 mt-3 rounded-lg bg-ground p-4">
      <header className="flex items-center justify-between">
        <h3 className="text-sm font-semibold">Create New Project</h3>
        <IconButton size="sm" label="Close" disabled={submitting} onClick={onClose} className="-my-1 -mr-1.5">
          <X className="size-4" />
        </IconButton>
      </header>
      <div className="mt-3 grid grid-cols-2 gap-x-4 gap-y-3">
        <Field label="Project Name *" error={notice} className="col-span-2">
          <Input
            {...fieldOf('name')}
            dense
            autoFocus={isAsked}
            placeholder="Enter project name"
            maxLength={MOST_IN_NAME}
            onKeyDown={onKeyDown}
          />
        </Field>
        <Field label="Description" className="col-span-2">
          <TextArea
            {...fieldOf('description')}
            rows={2}
            placeholder="Enter project description (optional)"
            maxLength={MOST_IN_DESCRIPTION}
          />
        </Field>
        <Field label="Start Date">
          <Input {...fieldOf('start')} dense type="date" />
        </Field>
        <Field label="End Date">
          <Input {...fieldOf('end')} dense type="date" min={fields.start} />
        </Field>
      </div>
      {problem && <FieldError className="mt-3">{problem}</FieldError>}
      <div className="mt-4 flex justify-end gap-2">
        <Button
          size="sm"
          variant="outline"
          disabled={submitting}
          onClick={() => {
            // Unlike the cross, which only closes, this gives up what was written.
            forget();
            onClose();
          }}
        >
          Cancel
        </Button>
        <Button size="sm" working={submitting} disabled={!fields.name.trim()} onClick={create}>
          <Check className="size-3.5" />
          {submitting ? 'Creating...' : 'Create Project'}
        </Button>
      </div>
    </section>
  );
}
