/**
 * Calls between the page's own world and the world of its preload script. The two share the document, so an event whose
 * name no page can guess carries a call across and back at once; Chromium copies what it carries.
 */

// Taken before any script of the page runs: a page that replaces them later learns nothing from it.
const { apply } = Reflect;
const { dispatchEvent, addEventListener } = EventTarget.prototype;
const { create, getPrototypeOf, keys, freeze, defineProperty, prototype: plain } = Object;
const { isArray } = Array;
const { then } = Promise.prototype;
const OwnPromise = Promise;
const OwnEvent = CustomEvent;
const OwnError = Error;
const readDetail = Object.getOwnPropertyDescriptor(CustomEvent.prototype, 'detail')?.get as () => Message;

type Callable = (...args: unknown[]) => unknown;
type Fields = Record<string, unknown>;

type Message =
  | { kind: 'expose'; name: string; api: unknown }
  | { kind: 'call'; id: number; args: unknown }
  | { kind: 'returned'; value: unknown }
  | { kind: 'thrown'; error: unknown }
  | { kind: 'resolved'; id: number; value: unknown }
  | { kind: 'rejected'; id: number; error: unknown };

export function openWorldChannel(secret: string, here: 'page' | 'preload') {
  const there = here === 'page' ? 'preload' : 'page';
  const functionKey = `${secret}-function`;
  const promiseKey = `${secret}-promise`;
  const functions: Record<number, Callable> = create(null);
  const awaited: Record<number, { resolve: Callable; reject: Callable }> = create(null);
  let lastId = 0;
  /** The answer to the call that is under way. */
  let answer: Message | undefined;

  const post = (message: Message) => {
    apply(dispatchEvent, document, [new OwnEvent(`${secret}-${there}`, { detail: message })]);
  };

  /** Functions and promises stay where they are; the other side gets their number. */
  const lend = (value: unknown): unknown => {
    if (typeof value === 'function') {
      functions[++lastId] = value as Callable;
      return { [functionKey]: lastId };
    }
    if (typeof value !== 'object' || value === null) return value;
    if (value instanceof OwnPromise) {
      const id = ++lastId;
      apply(then, value, [
        (result: unknown) => post({ kind: 'resolved', id, value: lend(result) }),
        (error: unknown) => post({ kind: 'rejected', id, error }),
      ]);
      return { [promiseKey]: id };
    }
    return translate(value, lend);
  };

  const borrow = (value: unknown): unknown => {
    if (typeof value !== 'object' || value === null) return value;
    const { [functionKey]: functionId, [promiseKey]: promiseId } = value as Record<
      string,
      number | undefined
    >;
    if (functionId) return (...args: unknown[]) => call(functionId, args);
    if (promiseId)
      return new OwnPromise((resolve, reject) => {
        awaited[promiseId] = { resolve, reject };
      });
    return translate(value, borrow);
  };

  const call = (id: number, args: unknown[]): unknown => {
    const outer = answer;
    answer = undefined;
    post({ kind: 'call', id, args: lend(args) });
    const given = answer as Message | undefined;
    answer = outer;
    if (given?.kind === 'returned') return borrow(given.value);
    throw given?.kind === 'thrown' ? given.error : new OwnError('The other side of the bridge is gone');
  };

  const receive = (message: Message) => {
    switch (message.kind) {
      case 'expose':
        defineProperty(window, message.name, { value: freezeAll(borrow(message.api)), enumerable: true });
        break;
      case 'call':
        post(perform(message.id, message.args));
        break;
      case 'resolved':
        awaited[message.id]?.resolve(borrow(message.value));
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

  const perform = (id: number, args: unknown): Message => {
    try {
      return {
        kind: 'returned',
        value: lend(apply(functions[id] as Callable, undefined, borrow(args) as [])),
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
    expose: (name: string, api: unknown) => post({ kind: 'expose', name, api: lend(api) }),
  };
}

/** The same list or record with each entry changed. Anything else (a date, bytes, a map) is copied as it stands. */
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

function freezeAll(value: unknown): unknown {
  if (typeof value !== 'object' || value === null || getPrototypeOf(value) !== plain) return value;
  for (const name of keys(value)) freezeAll((value as Fields)[name]);
  return freeze(value);
}
