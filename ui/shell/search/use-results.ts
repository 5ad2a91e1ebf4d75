/*
 * Gathers what a query finds among people, tasks and messages. People and tasks are loaded as
 * lists and narrowed here with each change of the query, while messages are searched for by
 * request, page by page, after a pause in typing. useResults joins the three into rows with a kind
 * and a key, and builds them anew only when something they depend on changes.
 */
import { useEffect, useMemo, useState } from 'react';
import type { ChatSearchResult } from '../../chat';
import { TIMINGS } from '../../core/config';
import { type LiveList, type Rest, useLiveList } from '../../core/data/live-list';
import { useAnswer } from '../../core/data/queries';
import { loadPart } from '../../core/on-demand';
import type { CompanyEmployee } from '../../core/people';
import { useAuthContext } from '../../core/session';
import { taskService } from '../../tasks';
import { type FoundTask, findPeople, findTasks } from './find';

/** Of the people and of the tasks. */
const SHOWN = 4;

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
  rest: Rest;
  /**
   * Does nothing while there is no list of messages yet.
   */
  loadMore(): void;
}

/** The messages that hold these words, once the employee pauses in typing. */
function useMessages(query: string): LiveList<ChatSearchResult> | null {
  const [found, setFound] = useState<{ query: string; list: LiveList<ChatSearchResult> }>();
  useEffect(() => {
    if (!query) return;
    let isOver = false;
    const timer = setTimeout(async () => {
      const { findMessages } = await loadPart(() => import('./messages'));
      if (isOver) return;
      const list = findMessages(query);
      setFound({ query, list });
      void list.loadMore();
    }, TIMINGS.DEBOUNCE_DELAY);
    // Stopping the timer is not enough: it may have fired already and be waiting for the module to
    // load. isOver then keeps a list for former words from being set or loaded.
    return () => {
      isOver = true;
      clearTimeout(timer);
    };
  }, [query]);
  // Right after 'owe' has become 'owen', found still belongs to 'owe'. Giving null until the new
  // list exists keeps old hits from standing under new words.
  return found?.query === query ? found.list : null;
}

/** What the company knows by these words. Nothing is asked for while there are none. */
export function useResults(query: string): Results {
  const { employee } = useAuthContext();
  const isSearching = query !== '';
  // Anyone who fails has told the employee; the others are shown.
  const { value: colleagues } = useAnswer({
    queryKey: ['search people'],
    queryFn: () => taskService.getCompanyEmployees(),
    staleTime: 0,
    enabled: isSearching,
  });
  const { value: ownTasks } = useAnswer({
    queryKey: ['search tasks'],
    queryFn: () => taskService.getOwnTasks(),
    staleTime: 60_000,
    enabled: isSearching,
  });
  const list = useMessages(query);
  const { items, rest } = useLiveList(list);

  return useMemo(() => {
    // The employee is left out before the cut to SHOWN, so their own entry cannot take up one of
    // the places.
    const others = (colleagues ?? []).filter(({ id }) => id !== employee?.id);
    const people = isSearching ? findPeople(others, query).slice(0, SHOWN) : [];
    // Not cut yet, because the row that leads to all tasks needs the full number.
    const tasks = isSearching ? findTasks(ownTasks ?? [], query) : [];
    const shownTasks: Result[] = tasks
      .slice(0, SHOWN)
      .map((found) => ({ kind: 'task', key: `task-${found.task.id}`, found }));
    // Six matches give four tasks and a fifth row with the count 6; exactly four give no such row.
    if (tasks.length > SHOWN) shownTasks.push({ kind: 'tasks', key: 'tasks', count: tasks.length });
    return {
      people: people.map((person) => ({ kind: 'person', key: `person-${person.id}`, person })),
      tasks: shownTasks,
      messages: items
        .filter(({ is_deleted }) => !is_deleted)
        .map((message) => ({ kind: 'message', key: `message-${message.id}`, message })),
      rest,
      loadMore: () => void list?.loadMore(),
    };
  }, [isSearching, query, colleagues, ownTasks, items, rest, list, employee?.id]);
}
