/*
 * Shows the form for a new project in a dialog and creates the project from its draft. The draft
 * lives in useKeptForm, so it can outlast the form; fields and pickers change it piece by piece.
 * On submit, create checks the draft, sends it, announces the project, and then writes to the
 * project whatever was typed while the request ran. The dialog closes and passes on the new id
 * only if the form is still shown by then.
 */
import { useRef, useState } from 'react';
import { useSubmit } from '../../core/controls/use-submit';
import { invalidate } from '../../core/data/queries';
import { isAsSent, useKeptForm } from '../../core/session/use-kept-form';
import { toast } from '../../core/toast';
import { writtenOn } from '../../core/window/after-typing';
import { ComposerDialog, ComposerForm } from '../composer/ComposerDialog';
import { LabelsPill, PeoplePill, PillText, PriorityPill, StatusPill } from '../composer/pills';
import { labelsNamed, useTaskLabels } from '../data/labels';
import { isProjectMade, newProject } from '../data/new-project';
import { type DescriptionEditorHandle, RichDescriptionEditor } from '../editor';
import { AssigneePicker, LabelPicker, PriorityPicker, StatusMenu, TaskDatesPopover } from '../pickers';
import { onEnter } from '../pieces/on-enter';
import { projectDescriptions, projectNames, projectSummaries } from './changes';
import {
  EMPTY_PROJECT,
  keyOfDraft,
  type ProjectDraft,
  projectFields,
  projectProblem,
  withLead,
} from './draft';
import { useProjectOptions } from './options';
import { ProjectIcon } from './ProjectIcon';
import { iconOrDefault, ProjectIconPicker } from './ProjectIconPicker';
import { ProjectKeyPicker } from './ProjectKeyPicker';
import { DaysPill, KeyPill, LeadPill } from './pills';

interface ProjectFormProps {
  onClose(): void;
  /** Told the id of the new project, to show it. */
  onCreated(project: number): void;
}

/**
 * Blanks alone do not count as written, and neither do choices such as icon, key, dates or
 * members.
 */
const isWritten = ({ name, summary, description }: ProjectDraft): boolean =>
  (name + summary + description).trim() !== '';

/**
 * Tells that a kept draft has already become a project: it was sent, its texts are still as they
 * were sent, and the project has turned up. A draft changed after sending is not done, so its new
 * words are not lost. The name is renamed here to match the field that was sent.
 */
const isDone = ({ name: project_name, summary, description, sent }: ProjectDraft): boolean =>
  sent !== undefined && isAsSent(sent.fields, { project_name, summary, description }) && isProjectMade(sent);

function ProjectForm({ onClose, onCreated }: ProjectFormProps) {
  const kept = useKeptForm('new_project', () => EMPTY_PROJECT, isWritten, isDone);
  // change takes just the parts that differ, setDraft takes a function of the latest draft, and
  // forget returns the draft it gives up, which create still needs.
  const { form: draft, change, setForm: setDraft, forget } = kept;
  const { status, priority, lead, members, dates } = draft;
  // Worked out from the draft at each render, so the badge, the picker and the pill show the same
  // key.
  const key = keyOfDraft(draft);
  const options = useProjectOptions();
  const { labels } = useTaskLabels();
  // Made once for the life of the form, from what an earlier form had sent. It reports each
  // sending back into the draft, so that after a lost answer another try can find the project
  // already made and change it instead of creating a second one.
  const [send] = useState(() => newProject(draft.sent, (sent) => change({ sent })));
  const { submitting, error, submit } = useSubmit("Couldn't create the project");
  const summary = useRef<HTMLInputElement>(null);
  const description = useRef<DescriptionEditorHandle>(null);

  async function create(): Promise<void> {
    // Carries the id out of the callback, since submit itself only tells whether the form is still
    // shown.
    let made = 0;
    const isShown = await submit(async () => {
      const problem = projectProblem(draft);
      // Thrown inside submit, so a faulty draft is reported the same way as a refused request, and
      // nothing is sent.
      if (problem) throw new Error(problem);
      const fields = projectFields(draft, options);
      // Taken before the request starts, so that the wait further down covers all the time in
      // which someone may have typed on.
      const sentAt = performance.now();
      const { project_id, project_key } = await kept.sending(send(fields));
      // Told even when the form has been closed meanwhile. With a key it reads "MOB · Mobile app
      // redesign"; without one the filter leaves just the name, with no stray dot.
      toast.success('Project created', [project_key, fields.project_name].filter(Boolean).join(' · '));
      made = project_id;
      invalidate('projects');
      // Has to come before forget, which reads the draft for the last time; letters arriving after
      // that would not reach the project.
      await writtenOn(sentAt);
      // What was written on meanwhile belongs to the project.
      const written = projectFields(forget());
      // Each write gets the present text and the one that was sent. If "River board" was sent and
      // " 2" typed meanwhile, it gets "River board 2" and "River board". A name emptied meanwhile
      // falls back to the sent one, as a project needs a name.
      projectNames.write(project_id, written.project_name || fields.project_name, fields.project_name);
      // An empty summary or description is null in the fields, while these writes take text, hence
      // the empty strings on both sides.
      projectSummaries.write(project_id, written.summary ?? '', fields.summary ?? '');
      projectDescriptions.write(project_id, written.description ?? '', fields.description ?? '');
    });
    // Whoever has closed it meanwhile may write elsewhere.
    if (!isShown) return;
    // Reached only after success in a form still shown: a failure also ends at the return above,
    // with the draft kept for another try.
    onClose();
    onCreated(made);
  }

  return (
    <ComposerForm
      title="New project"
      badge={key && <PillText>{key}</PillText>}
      error={error}
      action="Create project"
      submitting={submitting}
      onSubmit={create}
      written={draft.name + draft.summary + draft.description}
      onDiscard={forget}
    >
      <div className="px-5 pt-1">
        <div className="flex gap-3.5">
          <ProjectIconPicker value={draft.icon} onChange={(icon) => change({ icon })}>
            <button
              type="button"
              aria-label="Choose icon"
              title="Choose icon"
              className="mt-0.5 grid size-11 shrink-0 place-items-center rounded-lg bg-ground transition-colors hover:bg-selected aria-expanded:bg-selected"
            >
              <ProjectIcon icon={iconOrDefault(draft.icon, options)} size={20} />
            </button>
          </ProjectIconPicker>
          <div className="min-w-0 flex-1">
            <input
              // biome-ignore lint/a11y/noAutofocus: a project begins with its name
              autoFocus
              aria-label="Project name"
              placeholder="Project name"
              maxLength={120}
              value={draft.name}
              onChange={(event) => change({ name: event.currentTarget.value })}
              onKeyDown={onEnter(() => summary.current?.focus())}
              className="w-full text-xl font-semibold outline-none placeholder:font-normal placeholder:text-faint"
            />
            <input
              ref={summary}
              aria-label="Summary"
              placeholder="Add a short summary…"
              maxLength={255}
              value={draft.summary}
              onChange={(event) => change({ summary: event.currentTarget.value })}
              onKeyDown={onEnter(() => description.current?.focus())}
              className="w-full text-base text-quiet outline-none placeholder:text-faint"
            />
          </div>
        </div>
        <div className="mt-4">
          <RichDescriptionEditor
            ref={description}
            compact
            value={draft.description}
            onChange={(description) => change({ description })}
            placeholder="Write a description, a project brief, or paste Markdown…"
            className="scroll-bare -ml-5 max-h-[33vh] min-h-18 pl-5"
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
        <AssigneePicker
          selected={lead ? [lead] : []}
          tag="Lead"
          note="The lead can always manage the project."
          onToggle={(person, isOn) => setDraft((now) => withLead(now, isOn ? person : undefined))}
        >
          <LeadPill lead={lead} />
        </AssigneePicker>
        <AssigneePicker
          selected={members}
          tag="Member"
          note="Members see every task in the project. You're added too."
          onToggle={(person, isOn) => {
            // Taking the person out first keeps the list free of doubles. With Ann and Ben chosen,
            // switching Ben on gives Ann and Ben again, and switching him off leaves Ann.
            const others = members.filter(({ id }) => id !== person.id);
            change({ members: isOn ? [...others, person] : others });
          }}
        >
          <PeoplePill people={members} none="Members" many="members" />
        </AssigneePicker>
        <TaskDatesPopover {...dates} hasTimes={false} onChange={(chosen) => change({ dates: chosen })}>
          <DaysPill {...dates} />
        </TaskDatesPopover>
        <LabelPicker selected={draft.labels} onChange={(chosen) => change({ labels: chosen })}>
          <LabelsPill labels={labelsNamed(draft.labels, labels)} />
        </LabelPicker>
        <ProjectKeyPicker value={key} onChange={(written) => change({ key: written })}>
          <KeyPill projectKey={key} />
        </ProjectKeyPicker>
      </div>
    </ComposerForm>
  );
}

/**
 * Only the dialog needs to know whether it is open. The form gets the two callbacks, and onClose
 * serves both, so dismissing the dialog and finishing a project end in the same place.
 */
export function NewProjectDialog({ open, ...form }: ProjectFormProps & { open: boolean }) {
  return (
    <ComposerDialog open={open} onClose={form.onClose}>
      <ProjectForm {...form} />
    </ComposerDialog>
  );
}
