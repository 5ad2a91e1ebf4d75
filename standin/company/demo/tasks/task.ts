/** What a task consists of. */

const STATUSES = ['todo', 'in_progress', 'done', 'canceled'] as const;
export type Status = (typeof STATUSES)[number];
export const isStatus = (text: unknown): text is Status => STATUSES.some((status) => status === text);

/** What somebody did to a task or a project. */
export interface Change {
  id: number;
  /** `created` for the first one. */
  action: string;
  /** Employee id. */
  by: number;
  messages: string[];
  at: Date;
}

/** The time that an employee has worked on a task. */
export interface Timer {
  id: number;
  employee: number;
  minutes: number;
  /** Since when it runs. */
  since: Date | null;
}

export interface Task {
  id: number;
  /** A task without one is personal: only its single member sees it. */
  project: number | null;
  /** Within its project. */
  number: number | null;
  /** `GF-118`; personal tasks have none, nor have those of a project without a key. */
  identifier: string | null;
  title: string;
  /** Markdown. */
  description: string;
  status: Status;
  priority: 'high' | 'moderate' | 'low' | null;
  start: Date | null;
  due: Date | null;
  created: Date;
  /** Employee id, as those of the members. */
  creator: number;
  members: number[];
  /** Those who joined its chat without working on it. */
  followers: number[];
  /** Ids. */
  labels: number[];
  /** Id of the channel in which it is talked about. */
  chat: number | null;
  /** By employee id, the last message of the chat that they no longer want to see. */
  cleared: Map<number, number>;
  timers: Timer[];
  /** The oldest first. */
  history: Change[];
}

/** A deleted task, until it is removed for good. */
export interface TrashEntry {
  id: number;
  task: Task;
  at: Date;
  by: number;
}

export const newTask = (
  given: Pick<Task, 'id' | 'title' | 'created' | 'creator' | 'members'> & Partial<Task>,
): Task => ({
  project: null,
  number: null,
  identifier: null,
  description: '',
  status: 'todo',
  priority: null,
  start: null,
  due: null,
  followers: [],
  labels: [],
  chat: null,
  cleared: new Map(),
  timers: [],
  history: [
    { id: 1, action: 'created', by: given.creator, messages: ['created the task'], at: given.created },
  ],
  ...given,
});
