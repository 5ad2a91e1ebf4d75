/** The controls under `/_/`, by which a person or a test watches the company and makes things happen in it. */
import { Hono, type Context as HonoContext } from 'hono';
import type { ScriptedAnswer } from '../api/ai/script';
import { employeeAt, personAt } from '../api/people';
import { employmentsOf, issueToken, newSecret } from '../api/sign-in';
import { accounts } from '../demo/accounts';
import { type Choice, type Dialect, FORMS } from '../dialect';
import { openRecords } from '../records';
import { minutesAfter } from '../time';
import { calendarExamples } from './calendar-examples';
import { chatControls, chatExamples } from './chat-controls';
import type { Office } from './employee-api';
import { type Body, found, Refusal, readFields, refuse, texts } from './endpoints';
import { type Fault, type Faults, matchesPath } from './faults';
import type { Journal } from './journal';
import type { Realtime } from './realtime';
import { taskExamples } from './task-examples';

export interface Machinery {
  office: Office;
  journal: Journal;
  faults: Faults;
  realtime: Realtime;
  dialect: Dialect;
  /** In the plain dialect. */
  api: Hono;
}

/**
 * The first part is the help that `GET /_/` shows. The second gets an empty body when none was
 * sent; what it returns is sent as JSON, a Response goes out untouched, and nothing at all becomes
 * `{success: true}`.
 */
export type Control = [about: string, act: (c: HonoContext, body: Body) => unknown];

/**
 * Keys are a method and a path below `/_`. Every act reads `office.records` afresh, because a
 * reset replaces them.
 */
const controlsOf = ({
  office,
  journal,
  faults,
  realtime,
  dialect,
  api,
}: Machinery): Record<string, Control> => ({
  'GET /requests': [
    'The requests received, with their bodies. ?since=<ISO time> &path=<end of the path, * for anything>',
    (c) =>
      journal
        .requestsSince(c.req.query('since') ?? '')
        .filter(({ path }) => matchesPath(c.req.query('path') ?? '', path)),
  ],

  'GET /channels': [
    'The realtime channels, with the number of those who listen to each',
    () => realtime.listeners(),
  ],
  'GET /events': [
    'The realtime events sent by the server, in their order. ?since=<ISO time> &channel=<end of its name, * for anything>',
    (c) =>
      journal
        .eventsSince(c.req.query('since') ?? '')
        .filter(({ channel }) => matchesPath(c.req.query('channel') ?? '', channel)),
  ],
  'POST /emit': [
    '{channel, event, data}: sends an event to everyone on a realtime channel, as it stands here',
    (_, body) => {
      const { channel, event } = texts(body, 'channel', 'event');
      // Uses `send` and not `emit`, so that no dialect changes what the caller wrote.
      office.send(channel, event, body.data ?? {});
    },
  ],

  'GET /endpoints': [
    'The requests of the employee API',
    () => [...new Set(api.routes.map(({ method, path }) => `${method} ${path}`))],
  ],
  'ALL /as/:email/*': [
    'Any of these requests, made by a colleague: POST /_/as/owen.treharne@tarnfield.com/presence/away',
    async (c) => {
      const { records } = office;
      const employee = employeeAt(records, c.req.param('email') ?? '');
      const device = { id: 'controls', platform: 'web', model: '' };
      // Signs the colleague in for this one request. The token names the employment as well, which
      // the endpoints for employees demand.
      const token = issueToken(records, { id: ++records.lastId, person: employee.person, device }, employee);
      // `/_/as/<email>/presence/away` splits into an empty text, `_`, `as`, the address and the
      // rest, so the path proper starts at index 4.
      const path = c.req.path.split('/').slice(4).join('/');
      try {
        // The await matters: without it the token would be deleted while the request is still
        // under way, and the API might find no sender. The call stays within the process and goes
        // to the API in the plain dialect. A GET must not have a body, or building the request
        // fails.
        return await api.request(`/${path}${new URL(c.req.url).search}`, {
          method: c.req.method,
          headers: { authorization: `Bearer ${token}`, 'content-type': c.req.header('content-type') ?? '' },
          body: c.req.method === 'GET' ? undefined : await c.req.arrayBuffer(),
        });
      } finally {
        records.tokens.delete(token);
      }
    },
  ],

  'POST /faults': [
    '{path, method?, times?, delayMs?, status?, body?, cut?}: delays, fails or cuts the next request, or as many as `times` says (0: all). `cut` is "request", or "answer" to carry it out first. The realtime service is /app/*',
    (_, body) => {
      texts(body, 'path');
      // A form carries its numbers as texts.
      const numbers = ['times', 'delayMs', 'status'].filter((name) => name in body);
      // Converts only the fields that are there, so `status=503` becomes 503 while an absent
      // `times` stays absent and doesn't turn into NaN.
      const fault = { ...body, ...Object.fromEntries(numbers.map((name) => [name, Number(body[name])])) };
      // Catches misspelt fields too: `delay=1` names none of the three and is refused.
      if (!('delayMs' in fault || 'status' in fault || 'cut' in fault))
        throw new Refusal(422, 'Say what is to happen: delayMs, status or cut.');
      faults.order(fault as unknown as Fault);
    },
  ],
  'GET /faults': ['The faults that are still waiting', () => faults.waiting],
  'POST /weather': [
    '{seed?, path?, delayMs?, refuse?, cut?, eventsMs?}: bad luck for many requests. Each waits up to delayMs; these shares (0.2: every fifth) are refused, or cut before or after they are carried out. Realtime events come up to eventsMs late. The same seed hits the same requests',
    (_, { seed = 1, path = '/api/*', delayMs = 0, refuse = 0, cut = 0, eventsMs = 0 }) =>
      faults.change({
        seed: `${seed}`,
        path: `${path}`,
        delayMs: Number(delayMs),
        refuse: Number(refuse),
        cut: Number(cut),
        eventsMs: Number(eventsMs),
      }),
  ],
  'POST /dialect': [
    '{seed?, forms?}: answers and tells in other forms that clients have to understand. The same seed chooses the same ones, 0 the plain ones; forms chooses single ones: {"first page of messages": "data.data"}. These controls go on in plain forms',
    (_, body) => dialect.choose(body as Choice),
  ],
  'GET /dialect': ['What is said in other forms than the plain ones at present', () => dialect.spoken],
  'DELETE /faults': ['Forgets the faults, and clears the weather', () => faults.clear()],
  'POST /cut': ['Breaks every realtime connection', () => realtime.cut()],

  ...chatControls(office),
  'POST /model': [
    '{answers: [{text, reasoning, calls: [{name, arguments}], status, message, code, pace}]}: what the assistant’s model answers next, one for each request',
    (_, { answers }) => {
      // Takes a single answer as well as a list: both end up flat, behind those already waiting.
      office.records.script.push(...([answers].flat() as ScriptedAnswer[]));
    },
  ],

  'GET /mails': ['The mails sent, with their codes', () => office.records.mails],
  'POST /handoffs': [
    '{email}: a sign-in link that works once',
    (_, body) => {
      const { email } = texts(body, 'email');
      const person = personAt(office.records, email);
      const handoff_token = newSecret();
      // The ten minutes count on the company's clock, so moving that clock can make a link expire.
      office.records.handoffs.set(handoff_token, {
        person: person.id,
        expires: minutesAfter(office.now(), 10),
      });
      // The token stands behind the `#`, a part of the address that browsers don't send to a
      // server.
      return { handoff_token, link: `${office.url}/auth/handoff#handoff=${handoff_token}` };
    },
  ],

  'GET /objects': [
    'The files in the object store',
    () =>
      [...office.records.objects].map(([name, { type, bytes, modified }]) => ({
        name,
        type,
        size: bytes.length,
        modified,
      })),
  ],
  'GET /objects/*': [
    'One of these files, without a signature: GET /_/objects/tarnfield-files/people/owen.svg',
    (c) => {
      // What is left of the path is the whole key, the store's name included:
      // `tarnfield-files/people/owen.svg`.
      const object = office.records.objects.get(decodeURIComponent(c.req.path.slice('/_/objects/'.length)));
      if (!object) throw new Refusal(404, 'There is no such file.');
      return new Response(object.bytes.slice(), { headers: { 'content-type': object.type } });
    },
  ],

  'POST /tracking': [
    'Changes how work is watched, by fields of the profile’s otherSettings: {screenshot_interval: 30}',
    (_, body) => {
      for (const workspace of office.records.workspaces)
        workspace.tracking = { ...workspace.tracking, ...body };
    },
  ],
  'POST /workspace': [
    '{id, name?, logo?}: gives a workspace another name or logo, the key of a picture in its store',
    (_, body) => {
      const workspace = found(office.records.workspaces, body.id);
      if ('name' in body) workspace.name = texts(body, 'name').name;
      // A logo left out stays as it is, while an empty or null one removes it.
      if ('logo' in body) workspace.logo = `${body.logo ?? ''}` || null;
      const { id, name, logo } = workspace;
      // Sends the state after the change, so an event for a new name alone carries the present
      // logo as well.
      office.emit(`private-company_${id}`, 'company_profile_updated', { company_id: id, name, logo });
    },
  ],
  'POST /clock': [
    '{offsetMs}: moves the company’s clock away from the true time',
    (_, body) => {
      // A negative number sets the clock back; a missing or unreadable one returns it to the true
      // time.
      office.clockOffset = Number(body.offsetMs) || 0;
    },
  ],
  'POST /reset': [
    'Begins anew: first data, true time, nobody signed in',
    () => {
      // Comes first because the new records are opened with the time of `office.now()`.
      office.clockOffset = 0;
      // Tokens live in the records, so this signs everybody out.
      office.records = openRecords(office.now());
      faults.clear();
      dialect.reset();
      journal.clear();
      // Connections opened before the reset belong to sign-ins that no longer exist, so clients
      // have to connect again.
      realtime.cut();
    },
  ],
});

/**
 * Turns the table into routes and into the guide at `/`, so a control added there is served and
 * explained without further work.
 */
export function controls(machinery: Machinery): Hono {
  const app = new Hono();
  const table = Object.entries(controlsOf(machinery));
  app.get('/', (c) => {
    const { records, url } = machinery.office;
    const guide = {
      about: 'The company’s server, as it plays locally.',
      example: `curl ${url}/_/as/owen.treharne@tarnfield.com/chat/send -d '{"receiver_id": 101, "message": "Tea?"}'`,
      asAColleague: { ...chatExamples, ...taskExamples, ...calendarExamples },
      accounts,
      forms: FORMS,
      controls: Object.fromEntries(table.map(([route, [about]]) => [route.replace(' /', ' /_/'), about])),
      employeeIds: Object.fromEntries(
        records.people.flatMap((person) => {
          // Somebody with several employments is listed with the first, and somebody with none is
          // left out.
          const [first] = employmentsOf(records, person);
          return first ? [[person.email, first.id]] : [];
        }),
      ),
    };
    // Written with indents and a final line break, to be read in a terminal.
    return c.body(`${JSON.stringify(guide, null, 2)}\n`, 200, { 'content-type': 'application/json' });
  });
  for (const [route, [, act]] of table) {
    const [method = '', path = ''] = route.split(' ');
    app.on(method, path, async (c) => {
      // Hono keeps a body once it is read, which lets the control for colleagues read it again and
      // pass it on.
      const result = await act(c, (await readFields(c.req)) ?? {});
      return result instanceof Response ? result : c.json(result ?? { success: true });
    });
  }
  // Stands after the table to get only what no control has answered, including a known path asked
  // with the wrong method.
  app.all('*', () => {
    throw new Refusal(404, 'There is no such control: GET /_/ tells which there are.');
  });
  // Turns a Refusal thrown by a control into its status and message, and any other error into a
  // 500.
  app.onError(refuse);
  return app;
}
