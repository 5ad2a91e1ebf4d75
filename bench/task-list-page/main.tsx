import './page.css';
import '../../ui/tasks/pieces/springs.css';
import { createRoot } from 'react-dom/client';
import { VirtualList } from '../../ui/core/controls';
import { fire } from '../../ui/core/events';
import type { TasksState } from '../../ui/tasks/data/board/state';
import { statusChanged, taskChanged } from '../../ui/tasks/data/board/state';
import { applyChange } from '../../ui/tasks/data/board/store';
import type { Task } from '../../ui/tasks/data/records';
import { taskDisplayId } from '../../ui/tasks/data/status';
import { shortTaskDate } from '../../ui/tasks/data/times';
import { changePriorities } from '../../ui/tasks/screen/bulk/changes';
import { MyTasks } from '../../ui/tasks/screen/TaskLists';
import { useLists } from '../../ui/tasks/screen/use-lists';

const COUNT = 5000;
const PRIORITIES = ['high', 'moderate', 'low', undefined];
const NAMES = ['Ines Halvorsen', 'Tomasz Wrona', 'Greta Oduya'];
const LABELS = [
  { id: 1, name: 'Firmware', color: '#3B82F6' },
  { id: 2, name: 'Field work', color: '#22C55E' },
];

/** The tasks whose rows were drawn since the list was opened or this was emptied: a row reads its title. */
const drawn = new Set<number>();

const taskOf = (id: number): Task => ({
  id,
  identifier: `GF-${id}`,
  get title() {
    drawn.add(id);
    return `Compare the gauges at weir ${id} with the readings by hand`;
  },
  status_key: 'todo',
  task_priority: PRIORITIES[id % PRIORITIES.length],
  created_at: new Date(Date.UTC(2026, 0, 1, 0, id)).toISOString(),
  end_time: '2026-03-12 17:00:00',
  project_id: 41,
  project_name: 'Gauge 4 firmware',
  labels: LABELS.slice(id % 2),
  assigned_members: NAMES.slice(id % 3).map((name, employee_id) => ({ employee_id, name })),
});
const tasks = Array.from({ length: COUNT }, (_, index) => taskOf(index + 1));

const loaded = (state: TasksState): TasksState => ({
  ...state,
  board: 'loaded',
  tasks: new Map(tasks.map((task) => [task.id, task])),
  mine: tasks.map(({ id }) => id),
  columns: { ...state.columns, todo: { rest: 'none', total: COUNT } },
});

const ROUTE = { shows: 'tasks', taskId: '', search: '' } as const;

function Board() {
  const lists = useLists(ROUTE);
  return (
    <div className="scroll-y h-dvh">
      <MyTasks route={ROUTE} lists={lists} />
    </div>
  );
}

/** The words that a row shows, each in its column. */
const wordsOf = (task: Task) =>
  [
    taskDisplayId(task),
    task.title,
    shortTaskDate(task.end_time),
    ...(task.labels ?? []).map(({ name }) => name),
    task.project_name,
    shortTaskDate(task.created_at),
  ].map((word) => <span key={word}>{word}</span>);

const Bare = () => (
  <div className="flex h-dvh flex-col">
    <VirtualList items={tasks} keyOf={({ id }) => id} estimatedHeight={40}>
      {(task) => (
        <p data-key={task.id} className="flex h-10 gap-2.5">
          {wordsOf(task)}
        </p>
      )}
    </VirtualList>
  </div>
);

const nextFrame = () => new Promise(requestAnimationFrame);
const row = (id: number) => document.querySelector(`[data-key="${id}"]`);
/** The newest task of high priority stands at the top, and in the bare list the first. */
const FIRST = { board: COUNT, bare: 1 };

const page = {
  /** Milliseconds from opening a list until its first rows are seen. */
  async open(kind: 'board' | 'bare'): Promise<number> {
    await nextFrame();
    const start = performance.now();
    root.render(kind === 'board' ? <Board /> : <Bare />);
    do await nextFrame();
    while (!row(FIRST[kind]));
    // What a frame draws is seen when the next one begins.
    await nextFrame();
    return performance.now() - start;
  },

  /** The frames that pass until the first row shows that its task has begun. */
  async begin(): Promise<number> {
    await nextFrame();
    applyChange(statusChanged(FIRST.board, 'inProgress'));
    let frames = 0;
    do {
      await nextFrame();
      frames++;
    } while (!row(FIRST.board)?.querySelector('[aria-label^="Status: In progress"]'));
    return frames;
  },

  /** The rows that are drawn anew when a colleague changes one task. */
  async hear(): Promise<number> {
    await nextFrame();
    drawn.clear();
    applyChange(taskChanged(FIRST.board - 4, { labels: [] }));
    await nextFrame();
    await nextFrame();
    return drawn.size;
  },

  /** The frames of more than 50 ms while a thousand tasks get another priority at once, which a server accepts. */
  async changeMany(): Promise<number> {
    const { fetch } = window;
    window.fetch = async () => Response.json({ status: true });
    let isDone = false;
    const some = tasks.slice(0, 1000);
    void changePriorities(some, 'high').finally(() => {
      isDone = true;
    });
    let late = 0;
    for (let before = performance.now(); !isDone; ) {
      await nextFrame();
      const now = performance.now();
      if (now - before > 50) late++;
      before = now;
    }
    window.fetch = fetch;
    return late;
  },

  async close(): Promise<void> {
    root.render(null);
    fire('answers:forget');
    applyChange(loaded);
    await nextFrame();
    await nextFrame();
  },
};

applyChange(loaded);
const root = createRoot(document.getElementById('root') as HTMLElement);
export type TaskListPage = typeof page;
Object.assign(window, { bench: page });
