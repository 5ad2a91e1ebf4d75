import { useState } from 'react';
import type { ProjectSummary } from '../data/records';
import { firstProject, takesTasks } from './draft';

type Choice = number | null | undefined;

/**
 * Where a new task goes: a project, null for none, or undefined while that is to be chosen, which it is again when the
 * project takes no more tasks. The projects may come later than the first words of the task, and one that has just begun
 * later than the others.
 */
export function useProjectChoice(
  projects: readonly ProjectSummary[] | undefined,
  wanted: Choice,
): [Choice, (project: number | null) => void] {
  const [choice, setChoice] = useState<{ project: Choice }>();
  // Whoever writes quickly creates the task before the projects have come.
  const project = choice ? choice.project : wanted;
  const isOpen = (id: Choice) => projects?.some((one) => one.project_id === id && takesTasks(one));
  if (projects && (!choice || (project !== wanted && isOpen(wanted))))
    setChoice({ project: firstProject(projects, wanted) });
  return [
    project && isOpen(project) === false ? undefined : project,
    (chosen) => setChoice({ project: chosen }),
  ];
}
