import { fetchAnswer, queryClient, useAnswer } from '../../core/data/queries';
import { projectService } from './project-service';
import type { ProjectSummary } from './records';

/** The lists of projects; anyone who changes a project calls `invalidate('projects')`. */
const companyProjects = { queryKey: ['projects', 'company'], queryFn: () => projectService.getProjects() };
const myProjects = { queryKey: ['projects', 'mine'], queryFn: () => projectService.getMyProjects() };
const projectsForTasks = {
  queryKey: ['projects', 'for tasks'],
  queryFn: async () => (await projectService.getProjects({ forTaskCreate: true })).projects,
};

/** The projects to which the employee belongs, as far as they are known already. */
export const loadMyProjects = () => fetchAnswer(myProjects);

/** The same without asking anybody: nothing before they were loaded. */
export const knownMyProjects = () => queryClient.getQueryData<ProjectSummary[]>(myProjects.queryKey) ?? [];

export function useProjectLists() {
  const company = useAnswer(companyProjects).value;
  const mine = useAnswer(myProjects);
  const { value: forTasks, loading, isOutdated, error, reload } = useAnswer(projectsForTasks);
  const all = company?.projects ?? [];
  return {
    all,
    /** Those to which the employee belongs; missing while they are not known. */
    mine: mine.value,
    retryMine: mine.error ? () => void mine.reload() : undefined,
    isLoading: loading,
    /** One that has just begun may be missing yet. */
    isRefreshing: isOutdated,
    canCreate: company?.canCreateProjects ?? false,
    /** Those that take a new task from the employee. */
    forTasks: forTasks?.filter(({ can_create_tasks }) => can_create_tasks !== false) ?? all,
    /** Where none of them could be loaded. */
    retry: error && !company ? () => void reload() : undefined,
  };
}

export type ProjectLists = ReturnType<typeof useProjectLists>;
