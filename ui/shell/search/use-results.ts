import { useEffect, useMemo, useState } from 'react';
import type { ChatSearchResult } from '../../chat';
import { TIMINGS } from '../../core/config';
import { ModuleCache } from '../../core/module-cache';
import { loadPart } from '../../core/on-demand';
import { type PagedList, type PagedState, usePagedList } from '../../core/paged-list';
import { useAuthContext } from '../../core/session';
import { type CompanyEmployee, type TaskBoardResponse, taskService } from '../../tasks';
import { type FoundTask, findPeople, findTasks } from './find';

/** Of the people and of the tasks. */
const SHOWN = 4;

const boards = new ModuleCache<'mine', TaskBoardResponse>({ maxAge: 60_000 });

export type Result =
  | { kind: 'person'; key: string; person: CompanyEmployee }
  | { kind: 'task'; key: string; found: FoundTask }
  /** Leads to the tasks that match, all of them. */
  | { kind: 'tasks'; key: string; count: number }
  | { kind: 'message'; key: string; message: ChatSearchResult };

export interface Results {
  people: Result[];
  tasks: Result[];
  messages: Result[];
  /** What more there is of the messages. */
  rest: PagedState<unknown>['rest'];
  loadMore(): void;
}

/** The messages that hold these words, once the employee pauses in typing. */
function useMessages(query: string): PagedList<ChatSearchResult> | null {
  const [asked, setAsked] = useState<{ query: string; list: PagedList<ChatSearchResult> }>();
  useEffect(() => {
    if (!query) return;
    let isOver = false;
    const timer = setTimeout(async () => {
      const { findMessages } = await loadPart(() => import('./messages'));
      if (isOver) return;
      const list = findMessages(query);
      setAsked({ query, list });
      void list.loadMore();
    }, TIMINGS.DEBOUNCE_DELAY);
    return () => {
      isOver = true;
      clearTimeout(timer);
    };
  }, [query]);
  return asked?.query === query ? asked.list : null;
}

const idOf = ({ id, employee_id }: CompanyEmployee) => id ?? employee_id;

/** What the company knows by these words. Nothing is asked for while there are none. */
export function useResults(query: string): Results {
  const { employee } = useAuthContext();
  const [employees, setEmployees] = useState<CompanyEmployee[]>([]);
  const [board, setBoard] = useState<TaskBoardResponse>({});
  const isAsked = query !== '';

  useEffect(() => {
    if (!isAsked) return;
    // Whoever fails has told the employee; the others are shown.
    const ignore = () => {};
    taskService.getCompanyEmployees().then(({ data = [] }) => setEmployees(data), ignore);
    boards.load('mine', taskService.getTaskBoard).then(setBoard, ignore);
  }, [isAsked]);

  const list = useMessages(query);
  const { items, rest } = usePagedList(list);

  return useMemo(() => {
    const colleagues = employees.filter((person) => idOf(person) !== employee?.id);
    const people = isAsked ? findPeople(colleagues, query).slice(0, SHOWN) : [];
    const tasks = isAsked ? findTasks(board, query) : [];
    const shownTasks: Result[] = tasks
      .slice(0, SHOWN)
      .map((found) => ({ kind: 'task', key: `task-${found.task.id}`, found }));
    if (tasks.length > SHOWN) shownTasks.push({ kind: 'tasks', key: 'tasks', count: tasks.length });
    return {
      people: people.map((person) => ({ kind: 'person', key: `person-${idOf(person)}`, person })),
      tasks: shownTasks,
      messages: items
        .filter(({ is_deleted }) => !is_deleted)
        .map((message) => ({ kind: 'message', key: `message-${message.id}`, message })),
      rest,
      loadMore: () => void list?.loadMore(),
    };
  }, [isAsked, query, employees, board, items, rest, list, employee?.id]);
}
