/**
 * Synchronous calls between the page's main world and the preload script's isolated world. Both share the document, so an
 * event with a secret name carries each call and its result; Chromium copies what an event carries.
 */

// Saved before the page's scripts run, so that a page that replaces them learns nothing.
const { apply } = Reflect;
const { dispatchEvent, addEventListener } = EventTarget.prototype;
const { create, getPrototypeOf, keys, freeze, defineProperty, prototype: plain } = Object;
const { isArray } = Array;
const { then } = Promise.prototype;
const { get: getOf, set: setOf } = WeakMap.prototype;
const OwnPromise = Promise;
const OwnEvent = CustomEvent;
const OwnError = Error;
const readDetail = Object.getOwnPropertyDescriptor(CustomEvent.prototype, 'detail')?.get as () => Message;

type Callable = (...args: unknown[]) => unknown;
type Fields = Record<string, unknown>;

type Message =
  | { kind: 'expose'; name: string; api: unknown }
  | { kind: 'call'; id: number; args: unknown }
  | { kind: 'find'; path: string }
  | { kind: 'returned'; value: unknown }
  | { kind: 'thrown'; error: unknown }
  | { kind: 'resolved'; id: number; value: unknown }
  | { kind: 'rejected'; id: number; error: unknown };

export function openWorldChannel(secret: string, here: 'page' | 'preload') {
  const there = here === 'page' ? 'preload' : 'page';
  const functionKey = `${secret}-function`;
  const ownFunctionKey = `${secret}-own-function`;
  const promiseKey = `${secret}-promise`;
  const functions: Record<number, Callable> = create(null);
  /** The functions of the other side, with their numbers there. */
  const foreign = new WeakMap<Callable, number>();
  const awaited: Record<number, { resolve: Callable; reject: Callable }> = create(null);
  let lastId = 0;
  /** The result of the running call. */
  let answer: Message | undefined;

  const post = (message: Message) => {
    apply(dispatchEvent, document, [new OwnEvent(`${secret}-${there}`, { detail: message })]);
  };

  /** Functions and promises are sent by number. The other side's own functions come back to it as they were. */
  const toMessage = (value: unknown): unknown => {
    if (typeof value === 'function') {
      const id = apply(getOf, foreign, [value]);
      if (id) return { [ownFunctionKey]: id };
      functions[++lastId] = value as Callable;
      return { [functionKey]: lastId };
    }
    if (typeof value !== 'object' || value === null) return value;
    if (value instanceof OwnPromise) {
      const id = ++lastId;
      apply(then, value, [
        (result: unknown) => post({ kind: 'resolved', id, value: toMessage(result) }),
        (error: unknown) => post({ kind: 'rejected', id, error }),
      ]);
      return { [promiseKey]: id };
    }
    return translate(value, toMessage);
  };

  const fromMessage = (value: unknown): unknown => {
    if (typeof value !== 'object' || value === null) return value;
    const {
      [functionKey]: functionId,
      [ownFunctionKey]: ownId,
      [promiseKey]: promiseId,
    } = value as Record<string, number | undefined>;
    if (ownId) return functions[ownId];
    if (functionId) {
      const caller = (...args: unknown[]) => request({ kind: 'call', id: functionId, args: toMessage(args) });
      apply(setOf, foreign, [caller, functionId]);
      return caller;
    }
    if (promiseId)
      return new OwnPromise((resolve, reject) => {
        awaited[promiseId] = { resolve, reject };
      });
    return translate(value, fromMessage);
  };

  const request = (message: Message): unknown => {
    const outer = answer;
    answer = undefined;
    post(message);
    const result = answer as Message | undefined;
    answer = outer;
    if (result?.kind === 'returned') return fromMessage(result.value);
    throw result?.kind === 'thrown' ? result.error : new OwnError('The other side of the bridge is gone');
  };

  const receive = (message: Message) => {
    switch (message.kind) {
      case 'expose':
        defineProperty(window, message.name, {
          value: freezeAll(fromMessage(message.api)),
          enumerable: true,
        });
        break;
      case 'call':
        post(perform(functions[message.id] as Callable, message.args));
        break;
      case 'find':
        post(perform(() => find(message.path), []));
        break;
      case 'resolved':
        awaited[message.id]?.resolve(fromMessage(message.value));
        delete awaited[message.id];
        break;
      case 'rejected':
        awaited[message.id]?.reject(message.error);
        delete awaited[message.id];
        break;
      default:
        answer = message;
    }
  };

  const perform = (run: Callable, args: unknown): Message => {
    try {
      return {
        kind: 'returned',
        value: toMessage(apply(run, undefined, fromMessage(args) as [])),
      };
    } catch (error) {
      return { kind: 'thrown', error };
    }
  };

  apply(addEventListener, document, [
    `${secret}-${here}`,
    (event: Event) => receive(apply(readDetail, event, [])),
  ]);

  return {
    expose: (name: string, api: unknown) => post({ kind: 'expose', name, api: toMessage(api) }),
    /** Gets `Object.is`, for one, from the other world. */
    find: (path: string) => request({ kind: 'find', path }),
  };
}

/** A copy of a list or record with each entry changed. Other values (dates, bytes, maps) stay as they are. */
function translate(value: object, change: (entry: unknown) => unknown): unknown {
  if (isArray(value)) {
    const list: unknown[] = [];
    for (let i = 0; i < value.length; i++) list[i] = change(value[i]);
    return list;
  }
  const kind = getPrototypeOf(value);
  if (kind !== null && kind !== plain) return value;
  const names = keys(value);
  const record: Fields = {};
  for (let i = 0; i < names.length; i++) {
    const name = names[i] as string;
    record[name] = change((value as Fields)[name]);
  }
  return record;
}

const find = (path: string): unknown =>
  path.split('.').reduce((value: unknown, name) => (value as Fields)[name], globalThis);

function freezeAll(value: unknown): unknown {
  if (typeof value !== 'object' || value === null || getPrototypeOf(value) !== plain) return value;
  for (const name of keys(value)) freezeAll((value as Fields)[name]);
  return freeze(value);
}
