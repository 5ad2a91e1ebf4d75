import { useAnswer } from '../../core/data/queries';
import { projectService } from '../data/project-service';
import type { ProjectOptions } from '../data/records';

/** A failure counts as an answer: what the options lack has its defaults. */
const question = {
  queryKey: ['project options'],
  queryFn: (): Promise<ProjectOptions> => projectService.getProjectOptions().catch(() => ({})),
};

/** The icons and colours to choose from; nothing while they are loading. */
export const useProjectOptions = (): ProjectOptions | undefined => useAnswer(question).value;
