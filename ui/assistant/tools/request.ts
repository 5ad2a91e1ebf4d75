import { forgetOnWorkspaceChange, inThisWorkspace } from '../../core/data/workspace';
import {
  extractValidationErrors,
  isNetworkError,
  OFFLINE_TEXT,
  type RequestOptions,
  RequestTimeout,
  sessionToken,
} from '../../core/request';

const PATIENCE_MS = 15_000;
const NOT_IN_TIME = 'Rivive did not answer in time';
/** What was sent may have been done. */
export const NOT_KNOWN = 'No answer came, so it is not known whether this was done.';

/** A number, or that of a task as people write it: "GF-118" or "#7". */
const ID = /^(?:#|-|[a-z]\w*-)?\d+$/i;

/** An id that may come from the model. No other text may be given to a service, which makes a path of it. */
export function asId(value: unknown): string {
  const id = String(value ?? '');
  if (!ID.test(id)) throw new Error('There is no such id.');
  return id;
}

export function requireAuthToken(): string {
  const token = sessionToken();
  if (!token) throw new Error('The user is not signed in.');
  return token;
}

/**
 * How a tool has the service of an area read: the model is told of a failure in the server's words, and the employee by no
 * notice. The turn's signal ends it.
 */
export function forModel(signal?: AbortSignal): RequestOptions {
  requireAuthToken();
  return {
    signal,
    isQuiet: true,
    endsSession: false,
    _noRetry: true,
    // Whatever the service makes of it, an answer that calls itself no success is a failure here.
    accepts: undefined,
    refusal: ({ data }) => {
      const { message } = (data ?? {}) as { message?: string };
      const faults = Object.values(extractValidationErrors(data) ?? {}).flat();
      return new Error(message || faults.join(' ') || "Rivive's server couldn't do that.");
    },
  };
}

/** What came of a request. A failure is one sentence that the model can pass on. */
async function inWords<Result>(asked: Promise<Result>, isChange: boolean): Promise<Result> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const tooLate = new Promise<never>((_, fail) => {
    timer = setTimeout(() => fail(new RequestTimeout()), PATIENCE_MS);
  });
  try {
    return await inThisWorkspace(Promise.race([asked, tooLate]));
  } catch (error) {
    const { name, message } = error as Error;
    const isLate = name === 'AbortError' || name === 'RequestTimeout';
    const isCut = isNetworkError(error);
    if (isChange && (isLate || isCut) && message !== OFFLINE_TEXT) throw new Error(NOT_KNOWN);
    if (isLate) throw new Error(NOT_IN_TIME);
    if (isCut) throw new Error('Rivive cannot be reached. Check the internet connection.');
    throw error;
  } finally {
    clearTimeout(timer);
  }
}

/** What the service of an area has read. */
export const reading = <Result>(asked: Promise<Result>): Promise<Result> => inWords(asked, false);
/** What the service of an area has changed. */
export const changing = <Result>(asked: Promise<Result>): Promise<Result> => inWords(asked, true);

/** What was begun, by what it is, until a tool has told what came of it. */
interface Begun {
  send(fields: unknown): Promise<unknown>;
  underWay?: Promise<unknown>;
  isAwaited?: boolean;
}
const begun = new Map<string, Begun>();
forgetOnWorkspaceChange(() => begun.clear());

/**
 * Creates something by a function of `creatingOnce`. Where no answer came, the same again waits for what is under way, and
 * then asks the server what it has. What is asked for beside it, as a report for each Friday, is another one.
 */
export async function changingOnce<Fields, Made>(
  key: string,
  begin: () => (fields: Fields) => Promise<Made>,
  fields: Fields,
): Promise<Made> {
  const before = begun.get(key);
  const one: Begun = before && !before.isAwaited ? before : { send: begin() as Begun['send'] };
  begun.set(key, one);
  one.isAwaited = true;
  one.underWay ??= one.send(fields).catch((error) => {
    one.underWay = undefined;
    throw error;
  });
  try {
    const made = await changing(one.underWay);
    if (begun.get(key) === one) begun.delete(key);
    return made as Made;
  } finally {
    one.isAwaited = false;
  }
}
