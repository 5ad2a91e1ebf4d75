/** What the address says of the screen of the tasks, and the ways to its other addresses. */
import { useMemo } from 'react';
import { useLocation } from 'react-router';
import { currentRoute, navigate } from '../../core/window/navigation';

export interface TasksRoute {
  /** Missing among the employee's own tasks. */
  project?: number;
  shows: 'tasks' | 'overview' | 'trash';
  /** Id or identifier of the open task, or nothing. */
  taskId: string;
  search: string;
}

export function readTasksRoute(pathname: string, query: string): TasksRoute {
  const parameters = new URLSearchParams(query);
  const [, inPath] = /^\/projects\/([^/]+)/.exec(pathname) ?? [];
  const named = Number(inPath ?? parameters.get('project'));
  const project = named > 0 && Number.isFinite(named) ? named : undefined;
  const isOverview = project && inPath && !/\/tasks\/?$/.test(pathname);
  return {
    project,
    shows: parameters.get('view') === 'trash' ? 'trash' : isOverview ? 'overview' : 'tasks',
    taskId: parameters.get('taskId') ?? '',
    search: parameters.get('search') ?? '',
  };
}

export function useTasksRoute(): TasksRoute {
  const { pathname, search } = useLocation();
  return useMemo(() => readTasksRoute(pathname, search), [pathname, search]);
}

/** Changes parameters of the present address, by default in its place; an empty value takes one out. */
export function changeQuery(change: Record<string, string>, { replace } = { replace: true }): void {
  const { pathname, search } = currentRoute();
  const query = new URLSearchParams(search);
  for (const [name, value] of Object.entries(change)) {
    if (value) query.set(name, value);
    else query.delete(name);
  }
  navigate(query.size ? `${pathname}?${query}` : pathname, { replace });
}

export type Scope = 'mine' | 'trash' | number;

/** The address of another scope. What is searched for stays, and who looks at an overview comes to an overview. */
export function addressOf(scope: Scope, { pathname, search } = currentRoute()): string {
  const query = new URLSearchParams(search);
  const section = readTasksRoute(pathname, '').shows === 'overview' ? '' : '/tasks';
  for (const name of ['view', 'project', 'taskId', 'tab']) query.delete(name);
  if (scope === 'trash') query.set('view', 'trash');
  const path = typeof scope === 'number' ? `/projects/${scope}${section}` : '/tasks';
  return query.size ? `${path}?${query}` : path;
}

export const showMyTasks = (): void => navigate('/tasks');
export const showProject = (project: number): void => navigate(`/projects/${project}`);
export const showProjectTasks = (project: number): void => navigate(`/projects/${project}/tasks`);
