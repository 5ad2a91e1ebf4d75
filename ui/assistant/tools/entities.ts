/** The people, projects and tasks that names are looked up in. */

import { fetchAnswer, queryClient } from '../../core/data/queries';
import { getCompanyEmployees } from '../../core/people';
import { assistantGet } from './request';
import { firstArray, firstNumber, firstText } from './values';

export interface AssistantEntities {
  employees: { id: number; name: string; email?: string; role?: string }[];
  projects: { id: number; name: string }[];
  tasks: {
    id: number;
    title: string;
    status?: string;
    projectId?: number;
    projectName?: string;
    assigneeIds: number[];
    assigneeNames: string[];
  }[];
  /** Else a list did not come, and is asked for again when it is next needed. */
  isComplete: boolean;
}

type Row = Record<string, unknown>;

const KEY = ['assistant', 'entities'];
const GOOD_MS = 6 * 3_600_000;

function rowsOf(reply: unknown): Row[] {
  const { data, employees, projects } = (reply ?? {}) as Row;
  return firstArray(reply, data, (data as Row | undefined)?.data, employees, projects);
}

const readEmployee = (row: Row) => ({
  id: firstNumber(row.id, row.employee_id, row.user_id) ?? Number.NaN,
  name: firstText(row.name, row.full_name, row.employee_name),
  email: firstText(row.email) || undefined,
  role: firstText(row.designation, row.role, row.job_title) || undefined,
});

const readProject = (row: Row) => ({
  id: firstNumber(row.project_id, row.id) ?? Number.NaN,
  name: firstText(row.project_name, row.name, row.title),
});

function readTask(row: Row) {
  const people = firstArray<Row>(row.members, row.assignees, row.assigned_members)
    .map((person) => ({
      id: firstNumber(person.id, person.employee_id, person.user_id) ?? Number.NaN,
      name: firstText(person.name, person.full_name),
    }))
    .filter(({ id }) => Number.isFinite(id));
  return {
    id: firstNumber(row.id, row.task_id) ?? Number.NaN,
    title: firstText(row.title, row.task_title, row.name),
    status: firstText(row.status_key, row.status, row.task_status) || undefined,
    projectId: firstNumber(row.project_id),
    projectName: firstText(row.project_name, (row.project as Row | undefined)?.project_name) || undefined,
    assigneeIds: people.map(({ id }) => id),
    assigneeNames: people.map(({ name }) => name).filter(Boolean),
  };
}

function taskRows(reply: unknown): Row[] {
  const board = (reply as Row | undefined)?.data ?? reply;
  if (Array.isArray(board)) return board;
  return Object.values((board ?? {}) as Row).flatMap((column) => {
    const { data, tasks } = (column ?? {}) as Row;
    return firstArray<Row>(column, data, tasks);
  });
}

const named = <Entity extends { id: number; name?: string; title?: string }>(list: Entity[]): Entity[] =>
  list.filter(({ id, name, title }) => Number.isFinite(id) && (name || title));

async function load(): Promise<AssistantEntities> {
  const before = queryClient.getQueryData<AssistantEntities>(KEY);
  const [employees, projects, tasks] = await Promise.allSettled([
    getCompanyEmployees({ silent: true }),
    assistantGet('/employee/get-projects'),
    assistantGet('/employee/tasks/board?per_page=100'),
  ]);
  // A list that did not come stays as it was known.
  const keep = <Entity>(
    answer: PromiseSettledResult<unknown>,
    read: (reply: unknown) => Entity[],
    known: Entity[] = [],
  ) => (answer.status === 'fulfilled' ? read(answer.value) : known);
  return {
    employees: keep(employees, (reply) => named(rowsOf(reply).map(readEmployee)), before?.employees),
    projects: keep(projects, (reply) => named(rowsOf(reply).map(readProject)), before?.projects),
    tasks: keep(tasks, (reply) => named(taskRows(reply).map(readTask)), before?.tasks),
    isComplete: [employees, projects, tasks].every(({ status }) => status === 'fulfilled'),
  };
}

/** Loaded once in a while, and for each workspace anew. */
export async function loadAssistantEntities(force = false): Promise<AssistantEntities> {
  const isKnown = !force && queryClient.getQueryData<AssistantEntities>(KEY)?.isComplete;
  return fetchAnswer({ queryKey: KEY, queryFn: load, staleTime: isKnown ? GOOD_MS : 0 });
}
