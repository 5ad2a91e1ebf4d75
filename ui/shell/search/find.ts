import { type ChatSearchResult, readableText } from '../../chat';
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

/** Characters that stand before what matched, so that it is seen in one line. */
const LEAD = 24;

/** A line of a message that was found, in three pieces of which the middle one matched. */
export function lineOf(
  result: ChatSearchResult,
  query: string,
): [before: string, match: string, after: string] {
  const text = readableText(result).replace(/\s+/g, ' ').trim() || result.file_name || '';
  const { search_highlight } = result;
  const wanted = (typeof search_highlight === 'string' && search_highlight) || query;
  const at = text.toLowerCase().indexOf(wanted.toLowerCase());
  if (at < 0) return [text, '', ''];
  const end = at + wanted.length;
  const start = at > LEAD ? text.indexOf(' ', at - LEAD) + 1 : 0;
  return [
    start > 0 && start <= at ? `…${text.slice(start, at)}` : text.slice(0, at),
    text.slice(at, end),
    text.slice(end),
  ];
}
