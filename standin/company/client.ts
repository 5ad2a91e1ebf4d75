/** The controls of a running company, for tests: `const company = controlsOf(api)`. */
import type { ScriptedAnswer } from './api/ai/script';
import type { TrackingSettings } from './demo/workspaces';
import type { Choice } from './dialect';
import type { Mail } from './records';
import type { Fault, Weather } from './server/faults';
import type { ReceivedRequest, SentEvent } from './server/journal';

export type { Fault, Mail, ReceivedRequest, SentEvent };

export interface StoredFile {
  /** Bucket and key. */
  name: string;
  type: string;
  size: number;
}

export type CompanyControls = ReturnType<typeof controlsOf>;

/** Takes the origin of the employee API. */
export function controlsOf(api: string) {
  async function ask(method: string, path: string, body?: object): Promise<Response> {
    const answer = await fetch(`${api}/_${path}`, {
      method,
      headers: { 'content-type': 'application/json' },
      body: body && JSON.stringify(body),
    });
    if (!answer.ok) throw new Error(`${method} /_${path}: ${answer.status} ${await answer.text()}`);
    return answer;
  }
  const list = async <Row>(path: string): Promise<Row[]> => (await ask('GET', path)).json();
  const tell = async (method: string, path: string, body?: object): Promise<void> => {
    await ask(method, path, body);
  };

  return {
    /** The requests received since a moment, to paths that end so; `*` stands for anything. */
    requests: (path = '', since: Date = new Date(0)) =>
      list<ReceivedRequest>(`/requests?${new URLSearchParams({ path, since: since.toISOString() })}`),
    /** Whether somebody listens to a realtime channel: what is sent before reaches nobody. */
    isHeard: async (channel: string): Promise<boolean> =>
      channel in (await (await ask('GET', '/channels')).json()),
    /** The events sent by the server, to channels whose names end so. */
    events: (channel = '') => list<SentEvent>(`/events?${new URLSearchParams({ channel })}`),
    emit: (channel: string, event: string, data: object = {}) =>
      tell('POST', '/emit', { channel, event, data }),
    /** Makes a request of the employee API as this colleague: `as(owen, 'POST', '/presence/away')`. */
    as: async <Answer = unknown>(
      email: string,
      method: string,
      path: string,
      body?: object,
    ): Promise<Answer> => (await ask(method, `/as/${email}${path}`, body)).json(),
    /** Delays, fails or cuts coming requests; `/app/*` is the realtime service. */
    fault: (fault: Fault) => tell('POST', '/faults', fault),
    /** Troubles by chance for many requests, the same ones for the same seed, until the faults are cleared. */
    weather: (weather: Partial<Weather>) => tell('POST', '/weather', weather),
    /** Has the company answer and tell in other forms: those of a seed, or single ones by their names. */
    dialect: (choice: Choice) => tell('POST', '/dialect', choice),
    /** Those that no request has met yet. */
    faults: () => list<Fault>('/faults'),
    clearFaults: () => tell('DELETE', '/faults'),
    /** A colleague, by address, types in a chat, or stops. */
    typing: (from: string, where: { group_id?: number; receiver_id?: number; is_typing?: boolean }) =>
      tell('POST', '/typing', { from, ...where }),
    /** Gives Ines many more conversations and messages; open windows see them when they load again. */
    load: (load: { conversations?: number; messages?: number; seed?: string } = {}) =>
      tell('POST', '/load', load),
    /** What the assistant's model answers next, one for each request; else it improvises. */
    model: (...answers: ScriptedAnswer[]) => tell('POST', '/model', { answers }),
    cutRealtime: () => tell('POST', '/cut'),
    mails: () => list<Mail>('/mails'),
    /** The 6-digit code in the last mail to this address. */
    lastCode: async (email: string) => {
      const mails = await list<Mail>('/mails');
      return mails.findLast(({ to }) => to === email)?.text.match(/\d{6}/)?.[0];
    },
    /** A sign-in link that works once. */
    handoff: async (email: string): Promise<{ handoff_token: string; link: string }> =>
      (await ask('POST', '/handoffs', { email })).json(),
    files: () => list<StoredFile>('/objects'),
    file: async (name: string) => new Uint8Array(await (await ask('GET', `/objects/${name}`)).arrayBuffer()),
    /** Changes the company's tracking settings; employees get them with their next profile. */
    setTracking: (settings: Partial<TrackingSettings>) => tell('POST', '/tracking', settings),
    /** Gives a workspace another name or logo. */
    setWorkspace: (change: { id: number; name?: string; logo?: string }) =>
      tell('POST', '/workspace', change),
    moveClock: (offsetMs: number) => tell('POST', '/clock', { offsetMs }),
    reset: () => tell('POST', '/reset'),
  };
}
