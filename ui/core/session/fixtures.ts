/*
 * Gives tests a server and a person to work with. `serve` replaces the global `fetch`, looks up
 * each request by its path and records it in the list it returns, so a test can check both what
 * was answered and what was sent. The builders make complete objects from a company id and take
 * overrides, and `signedIn` puts them together into one session whose parts agree. The stub stays
 * until the test removes its globals.
 */
import { vi } from 'vitest';
import type { AuthSession, EmployeeProfile, SessionEmployee, Workspace } from './types';

/** What the employee API answers in a test, by path with or without its query: a body, or a status with a body. */
export type Answers = Record<string, unknown | (() => unknown)>;

/**
 * `serve` recognizes a refusal by this class; any other object is a body under status 200.
 */
export class Refused {
  constructor(
    readonly status: number,
    readonly body: unknown = {},
  ) {}
}

export interface SentRequest {
  method: string;
  path: string;
  token?: string;
  body?: unknown;
}

/**
 * A form becomes a plain object, in which a repeated field keeps its last value. Anything else
 * must be JSON, or the parsing throws.
 */
const sentBody = (body: BodyInit) =>
  body instanceof FormData ? Object.fromEntries(body.entries()) : JSON.parse(String(body));

/** Puts a server in place of the network; returns the list of all that was sent to it. */
export function serve(answers: Answers): SentRequest[] {
  const sent: SentRequest[] = [];
  vi.stubGlobal('fetch', async (address: string, options: RequestInit = {}) => {
    const { pathname, search } = new URL(address);
    // Tests write the short path: `/api/v1/employee/login` is looked up and recorded as `/login`.
    const path = pathname.replace('/api/v1/employee', '');
    const { Authorization } = (options.headers ?? {}) as Record<string, string>;
    // Recorded before the answer is worked out, so requests that are refused or still pending are
    // in the list too. `token` and `body` are left out where there are none, which keeps exact
    // comparisons short.
    sent.push({
      method: options.method ?? 'GET',
      path: path + search,
      ...(Authorization && { token: Authorization.replace('Bearer ', '') }),
      ...(options.body && { body: sentBody(options.body) }),
    });
    // The path with its query wins over the bare one, so one page can be answered apart from the
    // rest.
    const given = answers[path + search] ?? answers[path];
    // A function is called anew for each request, so it can hand out a queue of answers or return
    // a promise that holds the reply back.
    const answer = await (typeof given === 'function' ? given() : given);
    if (answer instanceof Refused) return Response.json(answer.body, { status: answer.status });
    // A path without an answer, or a queue that has run out, still succeeds.
    return Response.json(answer ?? { success: true });
  });
  return sent;
}

export const INES: SessionEmployee = {
  id: 3,
  name: 'Ines Halvorsen',
  email: 'ines@tarnfield.test',
  role: 'employee',
  status: 'active',
};

/**
 * Overrides replace whole fields and are not merged: a `company` given here needs all its own
 * fields.
 */
export function workspace(id: number, more: Partial<Workspace> = {}): Workspace {
  const name = `Company ${id}`;
  return {
    company: { id, name, logo: null, status: 'active' },
    employee: {
      id: 0,
      name: '',
      role: 'employee',
      department: null,
      designation: null,
      profile_image: null,
    },
    workspace_id: id,
    workspace_name: name,
    workspace_logo: null,
    status: 'active',
    is_disabled: false,
    disabled_reason: null,
    joined_at: null,
    ...more,
  };
}

export function profile(company_id: number, more: Partial<EmployeeProfile> = {}): EmployeeProfile {
  return {
    employee: { ...INES, company_id, profile_image: null },
    storageSettings: {
      type: 's3',
      key: 'access-key',
      secret: 'secret-key',
      bucket: `bucket-${company_id}`,
      region: 'r',
      endpoint: 'e',
    },
    otherSettings: { screenshot_interval: 300, ss_image_quality: 60 },
    shifts: [{ time_zone: 'Europe/Oslo' }],
    ...more,
  };
}

/**
 * For company 2 the token is `2|first`, and the employee, the profile and the current workspace
 * all belong to 2. The list holds only workspaces 1 and 2, so another id would be missing from it.
 */
export function signedIn(company_id: number, more: Partial<AuthSession> = {}): AuthSession {
  return {
    token: `${company_id}|first`,
    employee: { ...INES, company_id },
    profileData: profile(company_id),
    workspaces: [workspace(1), workspace(2)],
    currentWorkspace: workspace(company_id),
    ...more,
  };
}
