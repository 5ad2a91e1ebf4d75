/** Which requests came and which events went out, for anyone who watches a test or a session. */
import type { HonoRequest } from 'hono';
import type { Records } from '../records';
import { Refusal, readFields, senderOf } from './endpoints';

export interface ReceivedRequest {
  at: string;
  method: string;
  path: string;
  query: Record<string, string>;
  /** E-mail address of the employee whose token the request carried. */
  from: string | null;
  /** Fields of a JSON or form request; of any other body only its size is kept. */
  body: unknown;
  /** Null until it is answered. */
  status: number | null;
  /** Where the connection was broken on purpose: with the answer, the request was carried out. */
  cut?: 'request' | 'answer';
}

export interface SentEvent {
  at: string;
  channel: string;
  event: string;
  data: unknown;
}

const KEPT = 5000;

const readable = (fields: Record<string, unknown>) =>
  Object.fromEntries(
    Object.entries(fields).map(([name, value]) => [
      name,
      value instanceof File ? { file: value.name, bytes: value.size } : value,
    ]),
  );

async function bodyOf(request: HonoRequest): Promise<unknown> {
  const { byteLength } = await request.arrayBuffer();
  if (!byteLength) return null;
  try {
    const fields = await readFields(request);
    return fields ? readable(fields) : { bytes: byteLength };
  } catch {
    return request.text();
  }
}

function since<Entry extends { at: string }>(moment: string, entries: Entry[]): Entry[] {
  const from = moment ? Date.parse(moment) : 0;
  if (Number.isNaN(from))
    throw new Refusal(422, `This is no ISO time: ${moment}. In an address a + is written as %2B.`);
  return entries.filter(({ at }) => Date.parse(at) >= from);
}

export class Journal {
  private received: ReceivedRequest[] = [];
  private sent: SentEvent[] = [];

  async note(request: HonoRequest, records: Records): Promise<ReceivedRequest> {
    const entry: ReceivedRequest = {
      at: new Date().toISOString(),
      method: request.method,
      path: request.path,
      query: request.query(),
      from: senderOf(records, request).person?.email ?? null,
      body: null,
      status: null,
    };
    this.received.push(entry);
    if (this.received.length > KEPT) this.received.shift();
    if (request.method !== 'GET' && request.method !== 'HEAD') entry.body = await bodyOf(request);
    return entry;
  }

  noteEvent(channel: string, event: string, data: unknown): void {
    this.sent.push({ at: new Date().toISOString(), channel, event, data });
    if (this.sent.length > KEPT) this.sent.shift();
  }

  requestsSince = (moment: string) => since(moment, this.received);
  eventsSince = (moment: string) => since(moment, this.sent);

  clear(): void {
    this.received = [];
    this.sent = [];
  }
}
