/**
 * The company's server as it plays locally: the employee API, the realtime service, the object store and speech-to-text
 * on one port of this machine, with a demo company in memory. `GET /_/` describes how to watch and steer it.
 */
import type { Server } from 'node:http';
import type { AddressInfo, Socket } from 'node:net';
import { setTimeout as sleep } from 'node:timers/promises';
import { createAdaptorServer, type HttpBindings } from '@hono/node-server';
import { Hono } from 'hono';
import { cors } from 'hono/cors';
import { REALTIME_APP } from './api/sign-in';
import { accounts } from './demo/accounts';
import { choiceIn, Dialect } from './dialect';
import type { Told } from './dialect/events';
import { openRecords } from './records';
import { mayAsk } from './server/askers';
import { mayEnter } from './server/channels';
import { connectPage } from './server/connect-page';
import { controls } from './server/controls';
import { employeeApi, type Office } from './server/employee-api';
import { Refusal, readFields, refuse, senderOf, texts } from './server/endpoints';
import { Faults } from './server/faults';
import { icons } from './server/icons';
import { interfaceFile } from './server/interface';
import { Journal } from './server/journal';
import { objectStore } from './server/object-store';
import { Realtime } from './server/realtime';
import { speech } from './server/speech';
import { website } from './server/website';

export interface Company {
  /** Origin of the employee API and the object store, without a trailing slash. */
  url: string;
  /** `host:port` of the realtime service. */
  realtime: string;
  /** Address of the service that draws the icons of projects. */
  icons: string;
  accounts: { email: string; password: string }[];
  stop(): Promise<void>;
}

/** How the realtime service knows an employee. */
const memberId = (employee: number) => `employee_${employee}`;

/**
 * Breaks a connection in the middle of an answer. Browsers quietly repeat a request whose connection breaks before one
 * has begun, also where it was carried out.
 */
async function breakOff(socket: Socket): Promise<void> {
  await new Promise((sent) => socket.write('(the line is dead)', sent));
  socket.destroy();
}

export async function startCompany(
  options: { port?: number; interfaceFolder?: string } = {},
): Promise<Company> {
  const realtime = new Realtime(REALTIME_APP.app_key);
  const faults = new Faults();
  const journal = new Journal();
  const dialect = new Dialect(choiceIn(process.env.RIVIVE_DIALECT));
  const deliver = ({ channel, event, data, except, lateMs }: Told) => {
    const exceptUser = except ? memberId(except) : undefined;
    faults.deliver(channel, () => realtime.emit(channel, event, data, { exceptUser }), lateMs);
  };
  const office: Office = {
    url: '',
    clockOffset: 0,
    records: openRecords(new Date()),
    now: () => new Date(Date.now() + office.clockOffset),
    emit: (channel, event, data, except) => {
      journal.noteEvent(channel, event, data);
      dialect.tell({ channel, event, data, except }, office.records).forEach(deliver);
    },
    send: (channel, event, data, except) => {
      journal.noteEvent(channel, event, data);
      deliver({ channel, event, data, except });
    },
  };

  const app = new Hono<{ Bindings: HttpBindings }>({ strict: false });
  app.onError(refuse);
  app.use(async (c, next) => {
    if (!mayAsk(c.env.incoming.headers))
      throw new Refusal(403, 'The demo company answers this machine only.');
    await next();
  });
  // Pages come from the application, from the development server or from here, and all may send cookies.
  app.use(cors({ origin: (origin) => origin, credentials: true, exposeHeaders: ['ETag'], maxAge: 600 }));
  app.route('/_', controls({ office, journal, faults, realtime, dialect, api: employeeApi(office) }));

  app.use(async (c, next) => {
    const entry = await journal.note(c.req, office.records);
    const fault = faults.take(c.req.method, c.req.path);
    if (fault?.delayMs) await sleep(fault.delayMs, undefined, { ref: false });
    if (fault?.cut !== 'request' && !fault?.status) await next();
    if (fault?.cut) {
      entry.cut = fault.cut;
      await breakOff(c.env.incoming.socket);
      // Nobody hears it any more, and without one the server would complain.
      c.res = new Response();
      return;
    }
    if (fault?.status) c.res = Response.json(fault.body ?? { success: false }, { status: fault.status });
    entry.status = c.res.status;
  });
  app.get('/up', (c) => c.body(null));
  app.route('/', website);
  app.route('/', connectPage(office));
  app.route('/icons', icons);
  app.route('/', speech);
  app.route(
    '/api/v1/employee',
    employeeApi(office, (route, endpoint) => dialect.speak(route, endpoint)),
  );
  app.post('/api/broadcasting/auth', async (c) => {
    const { socket_id, channel_name } = texts((await readFields(c.req)) ?? {}, 'socket_id', 'channel_name');
    const { me, person } = senderOf(office.records, c.req);
    if (!me || !person) throw new Refusal(401, 'Unauthenticated.');
    if (!mayEnter(channel_name, me, person, office.records))
      throw new Refusal(403, 'This channel is not yours.');
    const user_info = { name: person.name, avatar: person.picture, presence_status: me.presence };
    return c.json(realtime.authorise(socket_id, channel_name, { user_id: memberId(me.id), user_info }));
  });
  app.all('*', async (c) => {
    const object = await objectStore(office.records, c.req);
    if (object) return object;
    if (options.interfaceFolder && c.req.method === 'GET' && !c.req.path.startsWith('/api/'))
      return interfaceFile(options.interfaceFolder, c.req.path, office.url);
    throw new Refusal(404, `There is no ${c.req.method} ${c.req.path}.`);
  });

  const server = createAdaptorServer({ fetch: app.fetch, overrideGlobalObjects: false }) as Server;
  server.on('upgrade', async (request, socket, head) => {
    // A client may give up while it waits.
    socket.on('error', () => {});
    if (!mayAsk(request.headers)) return void socket.destroy();
    const fault = faults.take('GET', new URL(request.url ?? '', office.url).pathname);
    if (fault?.delayMs) await sleep(fault.delayMs, undefined, { ref: false });
    if (fault?.status) socket.end(`HTTP/1.1 ${fault.status} Refused\r\nConnection: close\r\n\r\n`);
    else if (fault?.cut) socket.destroy();
    else realtime.accept(request, socket, head);
  });
  await new Promise<void>((listening, failed) => {
    server.once('error', failed);
    server.listen(options.port ?? 0, '127.0.0.1', listening);
  });
  const host = `127.0.0.1:${(server.address() as AddressInfo).port}`;
  office.url = `http://${host}`;

  return {
    url: office.url,
    realtime: host,
    icons: `${office.url}/icons`,
    accounts: accounts.map(({ email, password }) => ({ email, password })),
    async stop() {
      realtime.cut();
      server.closeAllConnections();
      await new Promise((closed) => server.close(closed));
    },
  };
}
