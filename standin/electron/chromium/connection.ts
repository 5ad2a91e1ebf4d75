import { EventEmitter } from 'node:events';
import type { Readable, Writable } from 'node:stream';
// The package does not export these types.
import type { Protocol } from '../../../node_modules/playwright-core/types/protocol';

export type { Protocol };

type Commands = Protocol.CommandParameters;
type Answers = Protocol.CommandReturnValues;
type Events = { [Method in keyof Protocol.Events]: [Protocol.Events[Method]] } & { ended: [] };

/** The commands and events of one page, or of the browser itself. */
export class Session extends EventEmitter<Events> {
  readonly #write: (method: string, params?: object) => Promise<unknown>;

  constructor(write: (method: string, params?: object) => Promise<unknown>) {
    super();
    this.#write = write;
  }

  send<Method extends keyof Commands>(method: Method, params?: Commands[Method]): Promise<Answers[Method]> {
    return this.#write(method, params) as Promise<Answers[Method]>;
  }
}

/** A command failed, usually because its page was closed or replaced meanwhile. */
export class CommandError extends Error {}

/** For commands whose page may be closed by now. */
export function ignoreRefusal(error: unknown): void {
  if (!(error instanceof CommandError)) throw error;
}

interface Pending {
  method: string;
  resolve(result: unknown): void;
  reject(error: Error): void;
}

interface Message {
  id?: number;
  method?: string;
  params?: unknown;
  sessionId?: string;
  result?: unknown;
  error?: { message: string };
}

/** The DevTools protocol over a pair of pipes: JSON messages, each ended by a zero byte. */
export class Connection {
  readonly browser = this.#newSession();
  readonly #sessions = new Map<string, Session>();
  readonly #pending = new Map<number, Pending>();
  readonly #output: Writable;
  #lastId = 0;
  #unfinished: Buffer[] = [];

  constructor(output: Writable, input: Readable) {
    this.#output = output;
    // The pipe breaks when the browser exits; `close` follows.
    output.on('error', () => {});
    input.on('data', (chunk: Buffer) => this.#receive(chunk));
    input.on('close', () => this.#close());
  }

  /** The session of a target, created with its first event. */
  session(id: string): Session {
    const session = this.#sessions.get(id) ?? this.#newSession(id);
    this.#sessions.set(id, session);
    return session;
  }

  end(id: string): void {
    this.#sessions.get(id)?.emit('ended');
    this.#sessions.delete(id);
  }

  #newSession(sessionId?: string): Session {
    return new Session((method, params) => {
      const id = ++this.#lastId;
      this.#output.write(`${JSON.stringify({ id, method, params, sessionId })}\0`);
      return new Promise((resolve, reject) => this.#pending.set(id, { method, resolve, reject }));
    });
  }

  #receive(chunk: Buffer): void {
    let start = 0;
    for (let end = chunk.indexOf(0); end >= 0; end = chunk.indexOf(0, start)) {
      const text = Buffer.concat([...this.#unfinished, chunk.subarray(start, end)]).toString();
      this.#unfinished = [];
      start = end + 1;
      this.#dispatch(JSON.parse(text));
    }
    if (start < chunk.length) this.#unfinished.push(chunk.subarray(start));
  }

  #dispatch({ id, method, params, sessionId, result, error }: Message): void {
    if (id !== undefined) {
      const pending = this.#pending.get(id);
      this.#pending.delete(id);
      if (error) pending?.reject(new CommandError(`${pending.method}: ${error.message}`));
      else pending?.resolve(result);
      return;
    }
    const session = sessionId ? this.session(sessionId) : this.browser;
    (session as EventEmitter).emit(method ?? '', params);
  }

  #close(): void {
    for (const { method, reject } of this.#pending.values())
      reject(new CommandError(`${method}: Chromium has ended`));
    this.#pending.clear();
  }
}
