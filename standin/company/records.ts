/**
 * Everything that the company's server remembers. It lives in memory and begins anew with a reset, laid around the
 * present moment. A new subject adds a line here and its first data under demo/.
 */
import type { Assistants } from './api/ai/records';
import type { ScriptedAnswer } from './api/ai/script';
import { activities } from './demo/activities';
import { announcements } from './demo/announcements';
import { otherWeeks, type Platform, thisWeek, unread } from './demo/calendar';
import { channels } from './demo/channels';
import { chatFiles } from './demo/chats/files';
import { invoices } from './demo/invoices';
import { type Employee, employees, type Person, people } from './demo/people';
import { pictures } from './demo/pictures';
import { summaries } from './demo/summaries';
import { labels, projects, taskChannel, taskMessages, tasks, trash } from './demo/tasks';
import type { WorkDay } from './demo/work-days';
import { type Workspace, workspaces } from './demo/workspaces';
import { writtenChats } from './demo/written-chats';
import type { StoredObject } from './server/object-store';

export interface Device {
  id: string;
  platform: string;
  model: string;
}

/** One person signed in on one device; it has a token for each workspace entered there. */
export interface Session {
  id: number;
  person: number;
  device: Device;
}

/** Who a bearer token stands for. A first-step token, from before a workspace was chosen, has no employee. */
export interface Token {
  session: Session;
  employee: Employee | null;
}

/** A sign-in that waits for the code that was mailed, since another device is signed in. */
export interface Challenge {
  person: number;
  device: Device;
  code: string;
  expires: Date;
  attemptsLeft: number;
}

export interface Mail {
  to: string;
  subject: string;
  text: string;
  at: Date;
}

export interface Call {
  id: number;
  /** Employee id. */
  initiator: number;
  status: 'ringing' | 'active' | 'completed' | 'rejected' | 'cancelled' | 'missed';
  /** By employee id. */
  participants: Map<number, 'ringing' | 'joined' | 'rejected' | 'missed' | 'left'>;
  started: Date;
  answered?: Date;
}

export type Service = Exclude<Platform, 'manual'>;
export type Connections = Partial<Record<Service, string>>;

/** Joost left his computer in the depot signed in. */
const depotSession: Session = {
  id: 1,
  person: 9,
  device: { id: 'depot', platform: 'desktop_windows', model: 'KILN-LANE-04' },
};

export function openRecords(now: Date) {
  const companies = workspaces();
  const areas = projects(now);
  const work = tasks(now);
  const deleted = trash(now);
  const channelsOfTasks = [...work, ...deleted.map(({ task }) => task)].flatMap((task) => {
    const project = areas.find(({ id }) => id === task.project);
    return project ? taskChannel(task, project.workspace) : [];
  });
  const { messages, ...written } = writtenChats(now);
  return {
    people: people(),
    workspaces: companies,
    employees: employees(now),
    channels: [...channels(now), ...channelsOfTasks],
    ...written,
    messages: [...taskMessages(work, now), ...messages],
    /** By employee id and the id of the chat: `101 group_501`. */
    chatSettings: new Map(
      ['101 group_501', '101 dm_101_102'].map((chat) => [chat, { pinned: true, muted: false }]),
    ),
    activities: activities(now),
    announcements: announcements(now),
    calendar: [...thisWeek(now), ...otherWeeks(now)],
    /** What the outside calendars of employees hold that was not read yet. */
    outsideItems: unread(now),
    /** The addresses of their accounts at other services, by employee id. */
    connections: new Map<number, Connections>([
      [101, { google_meet: 'ines.halvorsen@tarnfield.com' }],
      [107, { zoom: 'rosalind.pike@tarnfield.com' }],
    ]),
    /** By the code in the address where the employee allows the use of an account. */
    permissions: new Map<string, { employee: number; service: Service }>(),
    projects: areas,
    tasks: work,
    trash: deleted,
    labels: labels(),
    invoices: invoices(now),
    summaries: summaries(now),
    /** By employee id, the days worked since the start. */
    workDays: new Map<number, WorkDay[]>(),
    calls: [] as Call[],
    assistants: new Map() as Assistants,
    /** What the assistant's model answers next, before it improvises. */
    script: [] as ScriptedAnswer[],

    tokens: new Map<string, Token>([['1|depot', { session: depotSession, employee: null }]]),
    failedSignIns: new Map<string, Date[]>(),
    challenges: new Map<string, Challenge>(),
    /** By e-mail address. */
    resetCodes: new Map<string, { code: string; expires: Date }>(),
    handoffs: new Map<string, { person: number; expires: Date }>(),
    mails: [] as Mail[],

    /** By bucket and key, as in `tarnfield-files/people/owen.svg`. */
    objects: new Map<string, StoredObject>(
      companies.flatMap(({ storage }) => [
        ...pictures(storage.bucket, now),
        ...chatFiles(storage.bucket, now),
      ]),
    ),
    lastId: 10_000,
  };
}

export type Records = ReturnType<typeof openRecords>;
export type { Employee, Person, Workspace };

/** A record that must be there, because other records point at it. */
export function known<Row extends { id: number }>(rows: Row[], id: number): Row {
  const row = rows.find((candidate) => candidate.id === id);
  if (!row) throw new Error(`There is no record ${id}`);
  return row;
}
