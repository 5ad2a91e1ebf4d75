import type { CompanyEmployee } from '../../core/people';
import { holdsWords, plainLetters } from '../../core/text';
import { type Task, type TaskBoardResponse, type TaskUiStatus, taskDisplayId } from '../../tasks';

/** Colleagues by name or job. Whose first or last name begins so comes first. */
export function findPeople(employees: readonly CompanyEmployee[], query: string): CompanyEmployee[] {
  const begins = ({ name }: CompanyEmployee) =>
    ` ${plainLetters(name ?? '')}`.includes(` ${plainLetters(query)}`);
  return employees
    .filter(({ name, job_title }) => holdsWords(`${name} ${job_title ?? ''}`, query))
    .sort((one, other) => Number(begins(other)) - Number(begins(one)));
}

export interface FoundTask {
  task: Task;
  status: TaskUiStatus;
}

export function findTasks({ data }: TaskBoardResponse, query: string): FoundTask[] {
  const column = (status: TaskUiStatus, tasks: Task[] = []) => tasks.map((task) => ({ task, status }));
  return [
    ...column('inProgress', data?.in_progress),
    ...column('todo', data?.todo),
    ...column('done', data?.done),
  ].filter(({ task }) => holdsWords(`${taskDisplayId(task)} ${task.title}`, query));
}
