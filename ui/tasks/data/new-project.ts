import { creatingOnce } from '../../core/request';
import { knownMyProjects, loadMyProjects } from './project-lists';
import { type ProjectChanges, projectService } from './project-service';
import type { ProjectSummary } from './records';

type NewProject = ProjectChanges & { project_name: string; member_ids?: number[] };

/** Of a project that exists, what a form leaves open has to be named. */
const LEFT_OPEN: ProjectChanges = {
  summary: null,
  description: null,
  priority: null,
  lead_id: null,
  label_ids: [],
  start_date: null,
  end_date: null,
};

/** A project as it was sent. Should the page end before the answer, the server may have it. */
export interface SentProject {
  fields: NewProject;
  /** Those that there were before: none of them has come of this form, whatever its name. */
  before: readonly number[];
}

const isMadeOf = ({ fields, before }: SentProject, { project_id, project_name }: ProjectSummary): boolean =>
  project_name === fields.project_name && !before.includes(project_id);

/** Whether a project that was sent, and not answered, has turned up among the employee's own. */
export const isProjectMade = (sent: SentProject): boolean =>
  knownMyProjects().some((project) => isMadeOf(sent, project));

/** For each form in which one is written. `left` is what a former page has sent of it, `keep` is told what is sent now. */
export function newProject(left?: SentProject, keep?: (sent: SentProject) => void) {
  let before = left?.before;
  const steps = {
    async create(fields: NewProject) {
      before ??= (await loadMyProjects()).map(({ project_id }) => project_id);
      keep?.({ fields, before });
      return projectService.createProject(fields);
    },
    async find(fields: NewProject) {
      const sent = before && { fields, before };
      return sent && (await projectService.getMyProjects()).find((project) => isMadeOf(sent, project));
    },
    async change(
      made: ProjectSummary,
      { member_ids = [], ...fields }: NewProject,
      { member_ids: sent = [] }: NewProject,
    ) {
      const { project_id: id } = made;
      const [come, left] = [
        member_ids.filter((one) => !sent.includes(one)),
        sent.filter((one) => !member_ids.includes(one)),
      ];
      if (come.length > 0) await projectService.addProjectMembers(id, come);
      // Who has left already is refused. Where the connection is lost, the next request fails as well.
      await Promise.allSettled(left.map((one) => projectService.removeProjectMember(id, one)));
      return { ...made, ...(await projectService.updateProject(id, { ...LEFT_OPEN, ...fields })) };
    },
  };
  return creatingOnce<NewProject, ProjectSummary>(steps, left?.fields);
}
