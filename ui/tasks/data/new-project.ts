import { creatingOnce } from '../../core/request';
import { loadMyProjects } from './project-lists';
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

/** For each form in which one is written. */
export function newProject() {
  /** What there was before anything was sent: none of it has come of this form, whatever its name. */
  let before: readonly ProjectSummary[] | undefined;
  return creatingOnce<NewProject, ProjectSummary>({
    async create(fields) {
      before ??= await loadMyProjects();
      return projectService.createProject(fields);
    },
    async find({ project_name }) {
      const isNew = ({ project_id }: ProjectSummary) => !before?.some((one) => one.project_id === project_id);
      const mine = before ? await projectService.getMyProjects() : [];
      return mine.find((one) => one.project_name === project_name && isNew(one));
    },
    async change(made, { member_ids = [], ...fields }, { member_ids: sent = [] }) {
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
  });
}
