import { useState } from 'react';
import type { ProjectSummary } from '../data/records';
import { firstProject, takesTasks } from './draft';

type Choice = number | null | undefined;

/**
 * Where a new task goes: a project, null for none, or undefined while that is to be chosen, which it is again when the
 * project takes no more tasks. The projects themselves may come later than the first words of the task.
 */
export function useProjectChoice(
  projects: readonly ProjectSummary[] | undefined,
  wanted: Choice,
): [Choice, (project: number | null) => void] {
  const [choice, setChoice] = useState<{ project: Choice }>();
  if (!choice && projects) setChoice({ project: firstProject(projects, wanted) });
  const project = choice?.project;
  const isOpen = projects?.some((one) => one.project_id === project && takesTasks(one)) ?? true;
  return [project && !isOpen ? undefined : project, (chosen) => setChoice({ project: chosen })];
}
