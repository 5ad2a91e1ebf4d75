import { creatingOnce } from '../../core/request';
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
export const newProject = () =>
  creatingOnce<NewProject, ProjectSummary>({
    create: projectService.createProject,
    find: async ({ project_name, key }) =>
      (await projectService.getMyProjects()).find(
        (one) => one.project_name === project_name && (!key || one.project_key === key),
      ),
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
