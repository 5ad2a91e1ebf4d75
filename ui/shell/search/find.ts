import type { CompanyEmployee } from '../../core/people';
import { holdsWords, plainLetters } from '../../core/text';
import { type Task, type TaskUiStatus, taskDisplayId, toUiStatus } from '../../tasks';

/** Colleagues by name or job. Whose first or last name begins so comes first. */
export function findPeople(employees: readonly CompanyEmployee[], query: string): CompanyEmployee[] {
  const begins = ({ name }: CompanyEmployee) => ` ${plainLetters(name)}`.includes(` ${plainLetters(query)}`);
  return employees
    .filter(({ name, job_title }) => holdsWords(`${name} ${job_title ?? ''}`, query))
    .sort((one, other) => Number(begins(other)) - Number(begins(one)));
}

export interface FoundTask {
  task: Task;
  status: TaskUiStatus;
}

export const findTasks = (tasks: readonly Task[], query: string): FoundTask[] =>
  tasks
    .filter((task) => holdsWords(`${taskDisplayId(task)} ${task.title}`, query))
    .map((task) => ({ task, status: toUiStatus(task) }));
