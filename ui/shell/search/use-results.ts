import { useEffect, useMemo, useState } from 'react';
import { type ChatSearchResult, chatService } from '../../chat';
import { TIMINGS } from '../../core/config';
import { ModuleCache } from '../../core/module-cache';
import { PagedList, type PagedState, usePagedList } from '../../core/paged-list';
import { useAuthContext } from '../../core/session';
import { type CompanyEmployee, type TaskBoardResponse, taskService } from '../../tasks';
import { type FoundTask, findPeople, findTasks } from './find';

const PAGE_SIZE = 20;
/** Of the people and of the tasks. */
const SHOWN = 4;

const boards = new ModuleCache<'mine', TaskBoardResponse>({ maxAge: 60_000 });

const messagesOf = (query: string) =>
  new PagedList<ChatSearchResult>({
    size: PAGE_SIZE,
    async ask(page, per_page) {
      const { data = {} } = await chatService.searchAllMessages({ type: 'all', per_page, page, query });
      const { messages = [], pagination } = data;
      return { items: messages, hasMore: (pagination?.current_page ?? 1) < (pagination?.last_page ?? 1) };
    },
  });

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

  const list = useMemo(() => messagesOf(query), [query]);
  const { items, rest } = usePagedList(list);
  useEffect(() => {
    if (!isAsked) return;
    const timer = setTimeout(list.loadMore, TIMINGS.DEBOUNCE_DELAY);
    return () => clearTimeout(timer);
  }, [list, isAsked]);

  return useMemo(() => {
    if (!isAsked) return { people: [], tasks: [], messages: [], rest, loadMore: list.loadMore };
    const idOf = ({ id, employee_id }: CompanyEmployee) => id ?? employee_id;
    const colleagues = employees.filter((person) => idOf(person) !== employee?.id);
    const people = findPeople(colleagues, query).slice(0, SHOWN);
    const tasks = findTasks(board, query);
    return {
      people: people.map((person) => ({ kind: 'person', key: `person-${idOf(person)}`, person })),
      tasks: [
        ...tasks
          .slice(0, SHOWN)
          .map((found): Result => ({ kind: 'task', key: `task-${found.task.id}`, found })),
        ...(tasks.length > SHOWN ? [{ kind: 'tasks', key: 'tasks', count: tasks.length } as const] : []),
      ],
      messages: items
        .filter(({ is_deleted }) => !is_deleted)
        .map((message) => ({ kind: 'message', key: `message-${message.id}`, message })),
      rest,
      loadMore: list.loadMore,
    };
  }, [isAsked, query, employees, board, items, rest, list, employee?.id]);
}
