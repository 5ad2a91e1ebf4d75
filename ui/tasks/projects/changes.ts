/** What the employee changes about a project: how it is shown at once, and what is sent. */
import type { PersonOption } from '../../core/people';
import { toast } from '../../core/toast';
import { memberOf } from '../data/people';
import { type ProjectChanges, projectService } from '../data/project-service';
import { changeProject, loadProject, projectNow } from '../data/projects';
import type { Project } from '../data/records';
import { unsavedTexts } from '../description/unsaved-texts';

type Members = Pick<Project, 'members'>;

/**
 * Ids are compared as numbers, so an employee_id of "104" and the id 104 count as the same person.
 */
const without = ({ members }: Members, id: number): Project['members'] =>
  members.filter(({ employee_id }) => Number(employee_id) !== id);

/**
 * The person is taken out before being added, so someone who is already a member isn't listed
 * twice but moves to the end as a direct member.
 */
const withMember = (project: Members, person: PersonOption): Members => ({
  members: [...without(project, person.id), { ...memberOf(person), membership: 'direct' }],
});

const holds = ({ members }: Members, id: number): boolean =>
  members.some(({ employee_id }) => Number(employee_id) === id);

/** Not everybody in the company belongs to it. */
const isRestricted = ({ members, teams, is_open }: Project): boolean =>
  members.length > 0 || teams.length > 0 || is_open === false;

/** Anyone who comes to lead a restricted project belongs to it. */
export const shownLead =
  (lead: PersonOption | undefined): Shown =>
  (project) => {
    if (!lead) return { lead: undefined };
    // With members 8 and 9, a new lead 7 makes the shown members 8, 9, 7. An open project without
    // members or teams gets no member here, because a single one would make isRestricted true for
    // it.
    const joins = isRestricted(project) && !holds(project, lead.id);
    return { lead: memberOf(lead), ...(joins && withMember(project, lead)) };
  };

/**
 * Maps the project as it stands to the fields that look different while the server's answer is
 * awaited.
 */
type Shown = (project: Project) => Partial<Project>;

/** Most fields have the same name in the record, where a missing one takes the place of null. */
const sameFields =
  (changes: ProjectChanges): Shown =>
  () =>
    Object.fromEntries(Object.entries(changes).map(([field, value]) => [field, value ?? undefined]));

/** Saves some fields of a project. `shown` says what they look like until the server has answered. */
export const saveProject = (
  id: number,
  changes: ProjectChanges,
  shown = sameFields(changes),
): Promise<boolean> =>
  changeProject(id, {
    shown,
    // Sends `changes` and not what `shown` gives: the two can name a field differently, as saveKey
    // does with key and project_key.
    send: () => projectService.updateProject(id, changes),
    failure: "Couldn't save",
  });

/**
 * Only the summary and the description get the prefix, as in "project_summary"; project_name
 * already begins with it.
 */
const textOfProjects = (field: 'project_name' | 'summary' | 'description') =>
  unsavedTexts({
    name: field === 'project_name' ? field : `project_${field}`,
    found(id) {
      const project = projectNow(id);
      // A known project without this text gives "", so it can be told apart from a project that
      // projectNow doesn't find.
      return project && (project[field] ?? '');
    },
    load: loadProject,
    // An emptied text is sent as null, and sameFields then shows it as undefined, the way the
    // record marks a missing field.
    save: (id, text) => saveProject(id, { [field]: text || null }),
  });

export const projectNames = textOfProjects('project_name');
export const projectSummaries = textOfProjects('summary');
export const projectDescriptions = textOfProjects('description');

export const PROJECT_TEXTS = [projectNames, projectSummaries, projectDescriptions];

export async function saveKey(id: number, key: string): Promise<void> {
  // The request calls the field key, the record project_key. With the default sameFields the
  // project would go on showing its old key until the answer came.
  const isSaved = await saveProject(id, { key }, () => ({ project_key: key }));
  if (isSaved) toast.success('Key changed — task IDs were updated');
}

/**
 * No lead is sent as lead_id null. An id alone can't say how the lead looks, so shownLead supplies
 * the person and, in a restricted project, the membership as well.
 */
export const saveLead = (id: number, lead: PersonOption | undefined): Promise<boolean> =>
  saveProject(id, { lead_id: lead?.id ?? null }, shownLead(lead));

export const toggleMember = (id: number, person: PersonOption, joins: boolean): Promise<boolean> =>
  joins
    ? changeProject(id, {
        shown: (project) => withMember(project, person),
        send: () => projectService.addProjectMembers(id, [person.id]),
        failure: "Couldn't add member",
      })
    : changeProject(id, {
        shown: (project) => ({ members: without(project, person.id) }),
        send: () => projectService.removeProjectMember(id, person.id),
        failure: "Couldn't remove member",
      });

export async function archiveProject(id: number, isArchived: boolean): Promise<void> {
  const isDone = await changeProject(id, {
    // Both fields are set because projectUiStatus looks at status_key first: changing status alone
    // would leave the old key in charge. A restored project is shown as in progress, whatever it
    // was before it was archived.
    shown: () =>
      isArchived
        ? { status_key: 'archived', status: 'archived' }
        : { status_key: 'in_progress', status: 'active' },
    send: () => projectService.archiveProject(id, isArchived),
    failure: "Couldn't update",
  });
  if (isDone) toast.success(isArchived ? 'Project archived' : 'Project restored');
}
