/** Looks up whom and what a message speaks of, so that the model has the real ids and invents none. */
import { type AssistantEntities, loadAssistantEntities } from '../../tools/entities';
import {
  findProjectByName,
  normalizeNameForMatch,
  type ResolvedPeople,
  resolvePeople,
  searchTasksByWords,
  tasksAssignedTo,
} from '../../tools/names';
import { getCurrentUserIdentity } from '../scope';
import { oneLine } from '../words';
import { detectIntent, extractNameCandidates, extractPersonNames, type Intent } from './names';
import { pastChatWords } from './past-chats';

type Employee = AssistantEntities['employees'][number];
type Project = AssistantEntities['projects'][number];
type Task = AssistantEntities['tasks'][number];

/**
 * The lists hold all that was found; only `block` is cut to the limits below.
 */
export interface WorkspaceContext {
  intent: Intent;
  /** For the model; empty when there is nothing to say. */
  block: string;
  employees: Employee[];
  projects: Project[];
  tasks: Task[];
  unresolvedNames: string[];
  ambiguous: ResolvedPeople['ambiguous'];
}

const MOST_TASKS = 12;
const MOST_PROJECTS = 15;
const TASKS_OF_PERSON = 10;

/**
 * Compares by identity. That is enough for entries that come from the same loaded lists, such as a
 * task found both by its title and by its assignee.
 */
const once = <Value>(values: (Value | undefined)[]): Value[] =>
  [...new Set(values)].filter((value) => value !== undefined);

/** A project is meant by a word of its name, not by letters within one. */
function findProjects(message: string, names: readonly string[], projects: readonly Project[]): Project[] {
  const findByWord = (text: string) => {
    // The space put before both texts ties a match to the start of the name or to a place after a
    // space: "Home" fits "Home visits", "sits" does not.
    const beginning = ` ${normalizeNameForMatch(text)}`;
    return findProjectByName(
      text,
      projects.filter(({ name }) => ` ${normalizeNameForMatch(name)}`.includes(beginning)),
    );
  };
  // The whole message is tried last, for a reply that is nothing but a project's name in small
  // letters and so yields no capitalised word.
  return once([...names.filter((name) => name !== 'me'), message].map(findByWord));
}

/**
 * Tasks that match the message come first, then up to ten for each person, so the former survive
 * when the block is cut to twelve. What was said before is searched only if both give nothing, and
 * then for three tasks at most, so that an old subject does not mix with a new one.
 */
function findTasks(message: string, recent: string, people: readonly Employee[], tasks: readonly Task[]) {
  // "The" and "for" are in many titles.
  const search = (text: string, limit?: number) =>
    searchTasksByWords(pastChatWords(text).join(' '), tasks, limit);
  const named = search(message);
  const assigned = people.flatMap(({ id }) => tasksAssignedTo(id, tasks).slice(0, TASKS_OF_PERSON));
  const found = once([...named, ...assigned]);
  return found.length === 0 && recent ? search(recent, 3) : found;
}

/**
 * Names and titles are put on one line, so that a line break within one cannot start a new entry
 * or heading in the block.
 */
const entry = (text: string, marker = '') => `  - ${oneLine(text)}${marker && `  [${marker}]`}`;

const formatProject = ({ id, name }: Project) => entry(name, `internal id ${id}`);

/**
 * Leaves out what the task lacks, down to the brackets: with no status, project or assignee only
 * the title and the ids remain.
 */
function formatTaskContextLine({ id, title, status, projectId, projectName, assigneeNames }: Task): string {
  const known = [
    status && `status: ${status}`,
    projectName && `project: ${projectName}`,
    assigneeNames.length > 0 && `assigned to: ${assigneeNames.join(', ')}`,
  ].filter(Boolean);
  const about = known.length > 0 ? ` (${known.join(', ')})` : '';
  return entry(`"${title}"${about}`, `internal id ${id}${projectId ? `, project ${projectId}` : ''}`);
}

function formatCurrentUser(): string[] {
  const { employeeId, name, companyName } = getCurrentUserIdentity();
  if (!employeeId && !name) return [];
  const user = `You are talking to ${name ?? 'the signed-in user'}${companyName ? ` at ${companyName}` : ''}`;
  return [entry(user, employeeId ? `their internal id ${employeeId}` : '')];
}

/**
 * Gives `false` for an empty list, which `formatBlock` filters out, so no heading stands without
 * entries.
 */
const section = (heading: string, lines: readonly string[]) =>
  lines.length > 0 && [heading, ...lines].join('\n');

function formatBlock(context: Omit<WorkspaceContext, 'block'>, offered: readonly Project[]): string {
  const { employees, ambiguous, unresolvedNames, projects, tasks } = context;
  const people = employees.map(({ id, name, role }) =>
    entry(role ? `${name} — ${role}` : name, `internal id ${id}`),
  );
  const unclear = ambiguous.map(({ name, candidates }) =>
    entry(`"${name}" could be: ${candidates.map((one) => `${one.name} (id ${one.id})`).join(' or ')}`),
  );
  const sections = [
    section('Current user:', formatCurrentUser()),
    section('People mentioned:', people),
    section('AMBIGUOUS — ask which person is meant, do not guess:', unclear),
    unresolvedNames.length > 0 &&
      `Not found in this workspace: ${unresolvedNames.join(', ')}. Say so rather than inventing a person.`,
    section('Projects:', projects.map(formatProject)),
    section('Tasks:', tasks.slice(0, MOST_TASKS).map(formatTaskContextLine)),
    section('Available projects:', offered.slice(0, MOST_PROJECTS).map(formatProject)),
  ].filter(Boolean);
  // Without any section the introduction is left out too, and the caller gets an empty string.
  if (sections.length === 0) return '';
  return ['WORKSPACE CONTEXT (real data — use these exact ids, never invent one):', ...sections].join('\n\n');
}

/** `recent` is what was said last: a message may go on about a task without naming it. */
export async function buildWorkspaceContext(message: string, recent = ''): Promise<WorkspaceContext> {
  const intent = detectIntent(message);
  const names = extractNameCandidates(message);
  const nothing = { intent, employees: [], projects: [], tasks: [], unresolvedNames: [], ambiguous: [] };
  // A message with neither an intent nor a name, such as "Thanks!", does not load the directory. A
  // failed load is treated alike: the intent is returned with an empty block, and the error does
  // not reach the caller.
  const entities =
    intent === 'none' && names.length === 0
      ? undefined
      : await loadAssistantEntities().catch(() => undefined);
  if (!entities) return { ...nothing, block: '' };

  const { employeeId } = getCurrentUserIdentity();
  // The employee's own id goes along so that "me" can be resolved to them.
  const { resolved, ambiguous, notFound } = resolvePeople(names, entities.employees, employeeId);
  // In lower case, as are the unknown names they are compared with below. Of "Assign Figma to
  // Zelda" only Zelda is reported as not found. With an empty list of employees nobody is, since
  // that says nothing about who exists.
  const surelyPeople = extractPersonNames(message).map((name) => name.toLowerCase());
  const projects = findProjects(message, names, entities.projects);
  const context = {
    intent,
    employees: resolved,
    ambiguous,
    // Any other unknown name may be that of a product or a town.
    unresolvedNames: notFound.filter(
      (name) => entities.employees.length > 0 && surelyPeople.includes(name.toLowerCase()),
    ),
    projects,
    tasks: findTasks(message, recent, resolved, entities.tasks),
  };
  // Projects are offered only where a task needs one and the message names none: "Add a task"
  // lists them, "Add a task in Home" does not.
  const needsProject = ['create_task', 'assign_task'].includes(intent) && projects.length === 0;
  return { ...context, block: formatBlock(context, needsProject ? entities.projects : []) };
}
