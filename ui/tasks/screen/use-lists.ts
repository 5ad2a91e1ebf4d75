import { useEffect, useMemo, useState } from 'react';
import { useAnswer } from '../../core/data/queries';
import { loadProjectTasks, PROJECT_TASKS } from '../data/board/loading';
import { COLUMNS, listOfProject, type ProjectQuestion, type TasksState, tasksIn } from '../data/board/state';
import { useTasks } from '../data/board/store';
import type { TasksRoute } from './route';
import { groupsOf, loadedTasks, sectionsOf } from './sections';
import { NO_FILTERS, useView, type View } from './view';

const TYPING_MS = 300;

/** The text, once nothing more has been typed for a moment. */
function useRested(text: string): string {
  const [rested, setRested] = useState(text);
  useEffect(() => {
    const timer = setTimeout(() => setRested(text), TYPING_MS);
    return () => clearTimeout(timer);
  }, [text]);
  return rested;
}

/** Has the server asked for a project's tasks; until it has answered, those of the question before it stay. */
function useProjectTasks({ project = 0, search }: TasksRoute, view: View) {
  const assignee = view.assignee === 'all' ? undefined : view.assignee;
  const text = useRested(search.trim()) || undefined;
  const question = useMemo<ProjectQuestion>(
    () => ({ project, assignee, search: text }),
    [project, assignee, text],
  );
  const { error, reload } = useAnswer({
    queryKey: [...PROJECT_TASKS, project, assignee, text],
    queryFn: () => loadProjectTasks(question).then(() => true),
    staleTime: 0,
    gcTime: text ? 0 : undefined,
    enabled: project > 0,
  });
  const isHere = useTasks((state) => listOfProject(state, question) !== undefined);
  const [former, setFormer] = useState(question);
  if (isHere && former !== question) setFormer(question);
  const shown = isHere || former.project !== project ? question : former;
  return {
    question: shown,
    isHere: isHere || shown !== question,
    /** They answer the question before. */
    isFormer: shown !== question,
    error,
    reload,
  };
}

/** Tasks of a large project that are not loaded, and own ones that could not be; what is on its way comes in a moment. */
function countMissing(state: TasksState, question: ProjectQuestion | undefined): number {
  if (question) {
    const { total = 0, ids = [] } = listOfProject(state, question) ?? {};
    return Math.max(0, total - ids.length);
  }
  const failed = COLUMNS.filter((column) => state.columns[column].rest === 'failed');
  return failed.reduce(
    (sum, column) => sum + Math.max(0, state.columns[column].total - tasksIn(state, column).length),
    0,
  );
}

/** The tasks that the screen shows, counted and in their order. The overview of a project counts all of them. */
export function useLists(route: TasksRoute) {
  const chosen = useView((now) => now);
  const view: View =
    route.shows === 'overview' ? { ...chosen, filters: NO_FILTERS, assignee: 'all' } : chosen;
  const { filters, display, tab } = view;
  const state = useTasks((now) => now);
  const tasks = useProjectTasks(route, view);
  const { project, search } = route;
  const question = project ? tasks.question : undefined;
  const sections = useMemo(
    () => sectionsOf(state, { question, search, filters, display }),
    [state, question, search, filters, display],
  );
  const groups = useMemo(() => groupsOf(sections, { tab, display }), [sections, tab, display]);
  const loaded = useMemo(() => loadedTasks(state, question), [state, question]);
  const total = loaded.length + countMissing(state, question);
  return { sections, groups, loaded, total, projectTasks: tasks, board: state.board };
}

export type Lists = ReturnType<typeof useLists>;
