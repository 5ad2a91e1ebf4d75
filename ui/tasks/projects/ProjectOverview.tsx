/*
 * Lays out the page of one project: its name, icon and summary at the top, then properties,
 * progress, description, members and activity. Enter leads from the name to the summary and on to
 * the description, through refs held by the parts that own the target. Name, summary and
 * description each have their own store of unsaved texts, keyed by the project's id, while the
 * icon is saved as soon as it is chosen. `can_manage` is passed down or checked in each part that
 * allows changes.
 */
import { Archive, ArchiveRestore, Ellipsis } from 'lucide-react';
import { type ComponentProps, useRef } from 'react';
import { cn, IconButton, Menu, MenuItem } from '../../core/controls';
import type { Project } from '../data/records';
import { Description } from '../description/Description';
import { EditableLine } from '../description/EditableLine';
import { UnsavedNote } from '../description/UnsavedNote';
import type { UnsavedTexts } from '../description/unsaved-texts';
import { useWriting } from '../description/use-writing';
import type { DescriptionEditorHandle } from '../editor';
import { archiveProject, projectDescriptions, projectNames, projectSummaries, saveProject } from './changes';
import { useProjectOptions } from './options';
import { ProjectActivityFeed } from './ProjectActivityFeed';
import { ProjectIcon } from './ProjectIcon';
import { iconOrDefault, ProjectIconPicker } from './ProjectIconPicker';
import { ProjectMembers } from './ProjectMembers';
import { type Progress, ProjectProgress } from './ProjectProgress';
import { ProjectProperties } from './ProjectProperties';
import { projectUiStatus } from './record';

/**
 * The same entry archives and restores. The new state is the opposite of the one shown, so label,
 * icon and action all hang on `isArchived` and must change together.
 */
function MoreActions({ project }: { project: Project }) {
  const isArchived = projectUiStatus(project) === 'archived';
  return (
    <Menu
      align="end"
      trigger={
        <IconButton label="More actions" className="absolute top-px -right-2">
          <Ellipsis />
        </IconButton>
      }
    >
      <MenuItem
        icon={isArchived ? <ArchiveRestore /> : <Archive />}
        onSelect={() => void archiveProject(project.project_id, !isArchived)}
      >
        {isArchived ? 'Unarchive project' : 'Archive project'}
      </MenuItem>
    </Menu>
  );
}

/**
 * The hover and focus colours apply just where the field can be edited, so a reader isn't invited
 * to click on plain text.
 */
const LINE =
  'w-full min-w-0 truncate rounded-md px-2 outline-none transition-colors not-read-only:hover:bg-hover not-read-only:focus:bg-hover';

interface TextLineProps extends Omit<ComponentProps<typeof EditableLine>, 'onCommit'> {
  /** Where the texts of this line go. */
  texts: UnsavedTexts;
  /**
   * The id under which `texts` keeps what was written. It has to be the project's own, or one
   * project would show the unsaved words of another.
   */
  project: number;
}

/** One line about a project, which stays as it was written until the server has it. */
function TextLine({ texts, project, value, ...field }: TextLineProps) {
  // `shown` is what the field displays, which can differ from `value` while a text is unsaved.
  // Typing goes to `keep`, committing to `write` and giving up to `drop`. `required` is handed
  // over as well, since an emptied name must not be saved, whereas an emptied summary may be. The
  // rest of `field`, including the ref of the summary, is spread on the line; without that ref
  // Enter in the name would have nothing to focus.
  const { shown, keep, write, drop } = useWriting(texts, project, value, field.required);
  return (
    <div className="min-w-0 flex-1">
      <EditableLine {...field} value={shown} onWrite={keep} onCommit={write} onDrop={drop} />
      <UnsavedNote texts={texts} id={project}>
        {(theirs) => theirs}
      </UnsavedNote>
    </div>
  );
}

interface ProjectHeadProps {
  project: Project;
  /** After the summary the next words belong to the description. */
  onEnter(): void;
}

/** What a project is called and what it looks like. */
function ProjectHead({ project, onEnter }: ProjectHeadProps) {
  // The fallbacks keep the fields controlled when the server leaves something out, and a missing
  // `can_manage` counts as no permission.
  const { project_id, project_name = '', summary = '', can_manage = false } = project;
  // Completed before it is drawn, so a project without an icon shows the default drawing here
  // instead of the bare folder. The picker below still gets the raw `project.icon` and completes
  // it by the same function, so both agree. Saving sends the icon as two flat fields, `icon` and
  // `icon_color`, while the record nests them as `name` and `color`; the last argument of
  // `saveProject` supplies that second shape.
  const icon = iconOrDefault(project.icon, useProjectOptions());
  const summaryLine = useRef<HTMLTextAreaElement>(null);
  return (
    <div className="relative">
      <ProjectIconPicker
        value={project.icon}
        onChange={({ name, color }) =>
          void saveProject(project_id, { icon: name, icon_color: color }, () => ({ icon: { name, color } }))
        }
      >
        <button
          type="button"
          aria-label="Project icon"
          title="Project icon"
          disabled={!can_manage}
          className="absolute top-0 -left-12 grid size-9 place-items-center rounded-lg bg-ground transition-colors enabled:hover:bg-selected aria-expanded:bg-selected"
        >
          <ProjectIcon icon={icon} size={24} />
        </button>
      </ProjectIconPicker>
      <div className={cn('flex', can_manage && 'pr-8')}>
        <TextLine
          texts={projectNames}
          project={project_id}
          required
          aria-label="Project name"
          maxLength={120}
          readOnly={!can_manage}
          value={project_name}
          onEnter={() => summaryLine.current?.focus()}
          className={cn(LINE, '-mx-2 text-2xl font-semibold')}
        />
      </div>
      <TextLine
        ref={summaryLine}
        wraps
        texts={projectSummaries}
        project={project_id}
        aria-label="Summary"
        maxLength={255}
        readOnly={!can_manage}
        placeholder={can_manage ? 'Add a short summary…' : undefined}
        value={summary}
        onEnter={onEnter}
        className={cn(
          LINE,
          '-mx-2 mt-1 w-[calc(100%+16px)] py-0.5 text-md whitespace-pre-wrap text-quiet placeholder:text-faint',
        )}
      />
      {/* It stands beside the name, from which Tab leads to the summary. */}
      {can_manage && <MoreActions project={project} />}
    </div>
  );
}

interface ProjectOverviewProps {
  project: Project;
  /** Missing while the tasks are loading. */
  progress?: Progress;
  /**
   * These two are gathered as `tasks` and passed on untouched to the progress bar, so they have no
   * effect while `progress` is missing.
   */
  onOpenTasks(): void;
  onCreateTask(): void;
}

/** The page of one project. Anyone who may manage it changes everything in its place. */
export function ProjectOverview({ project, progress, ...tasks }: ProjectOverviewProps) {
  const { project_id, can_manage = false } = project;
  // Held here because the summary and the editor sit in different branches: the head merely
  // reports Enter, and this component moves the focus.
  const description = useRef<DescriptionEditorHandle>(null);
  return (
    // What is being written belongs to its project.
    <div key={project_id} className="scroll-y min-h-0 flex-1">
      <div className="mx-auto max-w-224 [animation:rise_var(--spring-page)] px-12 pt-9 pb-16">
        <ProjectHead project={project} onEnter={() => description.current?.focus()} />
        <ProjectProperties project={project} />
        {progress && <ProjectProgress progress={progress} {...tasks} />}
        <div className="mt-6 max-w-180">
          <Description
            ref={description}
            texts={projectDescriptions}
            id={project_id}
            description={project.description}
            canEdit={can_manage}
            placeholder="Write a description, a project brief, or paste Markdown…"
            none="No description."
          />
        </div>
        <ProjectMembers project={project} />
        <ProjectActivityFeed project={project} />
      </div>
    </div>
  );
}
