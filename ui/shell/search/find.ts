/*
 * Narrows lists the caller has already loaded: both searches work on what they are given and ask
 * for nothing themselves.
 */
import type { CompanyEmployee } from '../../core/people';
import { findNamed, holdsWords } from '../../core/text';
import { type Task, type TaskUiStatus, taskDisplayId, toUiStatus } from '../../tasks';

/** Colleagues by name or job. */
export const findPeople = (employees: readonly CompanyEmployee[], query: string): CompanyEmployee[] =>
  findNamed(
    employees,
    query,
    ({ name }) => name,
    ({ job_title }) => job_title,
  );

export interface FoundTask {
  task: Task;
  status: TaskUiStatus;
}

/**
 * The shown id and the title form one text, so a query is held against both; matches keep their
 * order.
 */
export const findTasks = (tasks: readonly Task[], query: string): FoundTask[] =>
  tasks
    .filter((task) => holdsWords(`${taskDisplayId(task)} ${task.title}`, query))
    .map((task) => ({ task, status: toUiStatus(task) }));
