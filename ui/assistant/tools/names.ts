/** Finds whom and what is meant by a name. */
import type { AssistantEntities } from './entities';

type Employee = AssistantEntities['employees'][number];
type Project = AssistantEntities['projects'][number];
type Task = AssistantEntities['tasks'][number];

/**
 * Characters outside a–z, 0–9 and whitespace turn into spaces, so "Jean-Luc O'Neil" becomes "jean
 * luc o neil". Text without such a letter or digit comes out empty, and an empty query must not
 * reach the comparisons below, since every name includes it.
 */
export const normalizeNameForMatch = (text: string): string =>
  text
    .toLowerCase()
    .replace(/[^a-z0-9\s]/g, ' ')
    .replace(/\s+/g, ' ')
    .trim();

interface ResolvedName {
  employee?: Employee;
  /** Several could be meant. */
  candidates: Employee[];
}

/**
 * One match gives `employee`, several give `candidates`, and no match leaves both empty, which
 * `resolvePeople` reports as not found.
 */
function resolvePersonName(name: string, employees: readonly Employee[]): ResolvedName {
  const query = normalizeNameForMatch(name);
  if (!query) return { candidates: [] };
  const words = query.split(' ');
  const nameOf = (employee: Employee) => normalizeNameForMatch(employee.name);
  const isNamed = (employee: Employee) => nameOf(employee) === query;
  // The words may come in any order and be cut short: "smi jo" finds "John Smith".
  const holdsWords = (employee: Employee) => {
    const own = nameOf(employee).split(' ');
    return words.every((word) => own.some((one) => one.startsWith(word)));
  };
  // Whole names are tried before beginnings, so "Ann Lee" is settled even when an "Ann Leeds" also
  // works there.
  for (const isMeant of [isNamed, holdsWords]) {
    const found = employees.filter(isMeant);
    if (found.length === 1) return { employee: found[0], candidates: [] };
    if (found.length > 1) return { candidates: found };
  }
  // Part of an email is the last resort. Several hits here count as no match and are not offered
  // as candidates.
  const byAddress = employees.filter(({ email }) => email && normalizeNameForMatch(email).includes(query));
  return { employee: byAddress.length === 1 ? byAddress[0] : undefined, candidates: [] };
}

export interface ResolvedPeople {
  resolved: Employee[];
  ambiguous: { name: string; candidates: Employee[] }[];
  notFound: string[];
}

export function resolvePeople(
  names: readonly string[],
  employees: readonly Employee[],
  ownId?: number,
): ResolvedPeople {
  const people: ResolvedPeople = { resolved: [], ambiguous: [], notFound: [] };
  for (const name of names.map((one) => one.trim()).filter(Boolean)) {
    // If `ownId` fits nobody in the list, this is falsy and the word is looked up like an ordinary
    // name.
    const self = /^(me|myself|i)$/i.test(name) && employees.find(({ id }) => id === ownId);
    const { employee, candidates } = self
      ? { employee: self, candidates: [] }
      : resolvePersonName(name, employees);
    if (employee) {
      // "me" and the full name can lead to the same person, so the id is checked before adding.
      if (!people.resolved.some(({ id }) => id === employee.id)) people.resolved.push(employee);
    } else if (candidates.length > 0) people.ambiguous.push({ name, candidates });
    else people.notFound.push(name);
  }
  return people;
}

/**
 * An exact name wins over a longer one that contains the query. Among the longer ones the first in
 * list order is taken.
 */
export function findProjectByName(text: string, projects: readonly Project[]): Project | undefined {
  const query = normalizeNameForMatch(text);
  if (!query) return undefined;
  const nameOf = ({ name }: Project) => normalizeNameForMatch(name);
  return (
    projects.find((project) => nameOf(project) === query) ??
    projects.find((project) => nameOf(project).includes(query))
  );
}

/**
 * The score is how many words of the text occur in the title or project name. Words of one or two
 * letters are left out, and ties keep the order of `tasks` because the sort is stable.
 */
export function searchTasksByWords(text: string, tasks: readonly Task[], limit = 5): Task[] {
  const words = normalizeNameForMatch(text)
    .split(' ')
    .filter((word) => word.length > 2);
  return tasks
    .map((task) => {
      const own = normalizeNameForMatch(`${task.title} ${task.projectName ?? ''}`);
      return { task, score: words.filter((word) => own.includes(word)).length };
    })
    .filter(({ score }) => score > 0)
    .sort((a, b) => b.score - a.score)
    .slice(0, limit)
    .map(({ task }) => task);
}

export const tasksAssignedTo = (id: number, tasks: readonly Task[]): Task[] =>
  tasks.filter(({ assigneeIds }) => assigneeIds.includes(id));
