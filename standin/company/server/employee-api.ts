import { Hono } from 'hono';
import { forEmployees, forPersons, open } from '../api';
import type { Records } from '../records';
import {
  type Context,
  type EmployeeContext,
  type Endpoint,
  type Endpoints,
  type PersonContext,
  Refusal,
  readFields,
  refuse,
  senderOf,
} from './endpoints';

/** What all parts of the server share. A reset puts new records in. */
export interface Office {
  records: Records;
  /** Origin of this server. */
  url: string;
  /** Milliseconds by which the company's clock is ahead of the true time. */
  clockOffset: number;
  now(): Date;
  emit: Context['emit'];
  /** Sends an event as it stands, in no dialect. */
  send: Context['emit'];
}

function signedIn(context: Context): PersonContext {
  if (!context.person) throw new Refusal(401, 'Unauthenticated.');
  return context as PersonContext;
}

function inWorkspace(context: Context): EmployeeContext {
  if (!signedIn(context).me) throw new Refusal(401, 'Choose a workspace first.');
  return context as EmployeeContext;
}

/** Answers as its endpoints do, or as `speak` has them answer. */
export function employeeApi(
  office: Office,
  speak = <C extends Context>(_: string, endpoint: Endpoint<C>): Endpoint<C> => endpoint,
): Hono {
  const api = new Hono();
  const serve = <C extends Context>(endpoints: Endpoints<C>, admit: (context: Context) => C) => {
    for (const [route, endpoint] of Object.entries(endpoints)) {
      const answer = speak(route, endpoint);
      const [method = '', path = ''] = route.split(' ');
      api.on(method, path, async (c) => {
        const context = admit({
          records: office.records,
          now: office.now(),
          url: office.url,
          emit: office.emit,
          params: c.req.param(),
          query: c.req.query(),
          lists: c.req.queries(),
          body: (await readFields(c.req)) ?? {},
          ...senderOf(office.records, c.req),
        });
        const result = await answer(context);
        return result instanceof Response ? result : c.json(result);
      });
    }
  };
  serve(open, (context) => context);
  serve(forPersons, signedIn);
  serve(forEmployees, inWorkspace);
  api.onError(refuse);
  return api;
}
