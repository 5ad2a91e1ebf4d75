/*
 * Creates and changes projects, their members and labels for the assistant. Input is cut down to
 * the known fields, sent, and reported as a text with a short summary. Most care goes into
 * updates: the project is read before the change, for the check on its description and for the
 * undo, and once more when the undo runs, so that texts written by colleagues in between stay.
 */
import { newProject, type Project, type ProjectChanges, projectService, taskService } from '../../../tasks';
import type { ToolExecutor, ToolExecutors } from '../executor';
import { counted, ids, joined, type Row, when } from '../phrases';
import { changing, changingOnce, reading } from '../request';
import { firstArray } from '../values';
import { asSent, keepOthers } from './description';

/**
 * What is not listed here, such as `project_id` or `description_before`, does not reach the server
 * as a field. `satisfies` makes the compiler refuse a name that `ProjectChanges` lacks.
 */
const PROJECT_FIELDS = [
  'project_name',
  'key',
  'summary',
  'description',
  'status',
  'priority',
  'lead_id',
  'label_ids',
  'start_date',
  'end_date',
  'icon',
  'icon_color',
] as const satisfies (keyof ProjectChanges)[];

type Field = (typeof PROJECT_FIELDS)[number];

/** What colleagues write as well: undoing a change takes none of their words. */
const TEXTS = ['project_name', 'summary', 'description'] as const satisfies Field[];
type Text = (typeof TEXTS)[number];

/**
 * Undefined means "not mentioned" and is dropped; null is kept, so a field can be emptied. `{
 * project_id: 4, lead_id: null }` becomes `{ lead_id: null }`.
 */
const fieldsIn = (input: Row): ProjectChanges =>
  asSent(
    Object.fromEntries(
      PROJECT_FIELDS.filter((field) => input[field] !== undefined).map((field) => [field, input[field]]),
    ),
  );

/** What a project held, in the form in which it is sent. */
const FORMER: Partial<Record<Field, (project: Project) => unknown>> = {
  // Needed where the project is read under another name or in another shape than it is sent.
  // Fields without an entry are taken from the project by their own name.
  key: ({ project_key }) => project_key,
  lead_id: ({ lead }) => lead?.employee_id,
  label_ids: ({ labels }) => labels.map(({ id }) => id),
  // The undo of an update does not send "archived" as a status; a project that was archived goes
  // back to "in_progress".
  status: ({ status_key }) => (status_key === 'archived' ? 'in_progress' : status_key),
  icon: ({ icon }) => icon?.name,
  icon_color: ({ icon }) => icon?.color,
};

const createProject: ToolExecutor = async (input) => {
  const member_ids = firstArray<number>(input.member_ids);
  const project_name = String(input.project_name);
  // The name follows the spread fields, so its text form wins. Without members the last spread
  // adds nothing, and the request has no `member_ids` at all.
  const project = await changingOnce(`project ${project_name}`, () => newProject(), {
    ...fieldsIn(input),
    project_name,
    ...(member_ids.length > 0 && { member_ids }),
  });
  // The server's name is preferred, with the requested one as fallback. With the key "WEB" the
  // text announces WEB-1 and WEB-2.
  const { project_name: name = project_name, project_key: key } = project;
  return {
    text: joined(' ', [
      `Created project "${name}"${when(key, (text) => ` with key ${text} (tasks will be ${text}-1, ${text}-2…)`)}${ids({ project: project.project_id })}.`,
      'creator_added_as_member' in project &&
        project.creator_added_as_member &&
        'The user was added as a member.',
    ]),
    summary: `Created ${key || name}`,
  };
};

const updateProject: ToolExecutor = async (input) => {
  const id = Number(input.project_id);
  // A failed read does not stop the update. `before` is then undefined, which leaves `keepOthers`
  // nothing to compare and the result without an undo.
  const before = await reading(projectService.getProject(id)).catch(() => undefined);
  keepOthers(input, before);
  const changes = fieldsIn(input);
  const project = await changing(projectService.updateProject(id, changes));
  // Only the fields that were sent; the undo touches no others.
  const fields = Object.keys(changes) as Field[];
  return {
    text: `Updated project "${project.project_name || id}" (${fields.join(', ')}).`,
    summary: 'Project updated',
    undo: before && {
      label: 'Undo',
      async run() {
        // Read afresh, since the undo may be run long after the change.
        const now = await reading(projectService.getProject(id));
        const isAsSet = (field: Text) => (now[field] ?? '').trim() === (changes[field] ?? '').trim();
        // A text that no longer matches what was set, blanks at the ends aside, belongs to
        // somebody else. If `summary` and `status` were changed and the summary was rewritten
        // since, only `status` is put back.
        const theirs = TEXTS.filter((field) => fields.includes(field) && !isAsSet(field));
        const ours = fields.filter((field) => !theirs.some((text) => text === field));
        // A value that was missing before becomes null, so the field is emptied again instead of
        // being sent as undefined.
        const former = ours.map((field) => [
          field,
          FORMER[field]?.(before) ?? (before as unknown as Row)[field] ?? null,
        ]);
        // When each changed field now holds a colleague's text, there is nothing to send.
        if (ours.length > 0) await changing(projectService.updateProject(id, Object.fromEntries(former)));
        return theirs.length > 0
          ? 'Left what somebody has written there since.'
          : 'Put the project back the way it was.';
      },
    },
  };
};

const addProjectMembers: ToolExecutor = async ({ project_id, member_ids }) => {
  const id = Number(project_id);
  const members = firstArray<number>(member_ids);
  await changing(projectService.addProjectMembers(id, members));
  return {
    text: `Added ${counted(members.length, 'member')} to project ${id}.`,
    summary: `Added ${members.length}`,
    undo: {
      label: 'Undo',
      async run() {
        // One request after the other; the first that fails ends the loop, and the members after
        // it stay in the project.
        for (const member of members) await changing(projectService.removeProjectMember(id, member));
        return 'Removed them again.';
      },
    },
  };
};

const removeProjectMember: ToolExecutor = async ({ project_id, employee_id }) => {
  const [id, employee] = [Number(project_id), Number(employee_id)];
  await changing(projectService.removeProjectMember(id, employee));
  return {
    text: `Removed employee ${employee} from project ${id}. Tasks already assigned to them stay assigned.`,
    summary: 'Member removed',
    undo: {
      label: 'Undo',
      async run() {
        await changing(projectService.addProjectMembers(id, [employee]));
        return 'Added them back.';
      },
    },
  };
};

const archiveProject: ToolExecutor = async ({ project_id, archive }) => {
  const id = Number(project_id);
  // Only an explicit false unarchives. A missing or null `archive` archives.
  const isArchived = archive !== false;
  await changing(projectService.archiveProject(id, isArchived));
  const word = isArchived ? 'Archived' : 'Unarchived';
  return {
    text: `${word} project ${id}.`,
    summary: word,
    undo: {
      label: 'Undo',
      async run() {
        // Sends the opposite of what was done, not a state read beforehand.
        await changing(projectService.archiveProject(id, !isArchived));
        return isArchived ? 'Unarchived it.' : 'Archived it again.';
      },
    },
  };
};

/**
 * The name is trimmed before it is sent and reported. No undo is offered for a label.
 */
const createLabel: ToolExecutor = async ({ name, color }) => {
  const label = String(name ?? '').trim();
  const { id } = await changing(taskService.createTaskLabel(label, String(color)));
  return {
    text: `Created label "${label}" (${color})${ids({ label: id })}.`,
    summary: `Label "${label}"`,
  };
};

export const projectActionTools = {
  create_project: createProject,
  update_project: updateProject,
  add_project_members: addProjectMembers,
  remove_project_member: removeProjectMember,
  archive_project: archiveProject,
  create_label: createLabel,
} satisfies ToolExecutors;
