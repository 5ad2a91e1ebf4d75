import { forgetOnWorkspaceChange, inThisWorkspace } from '../../core/data/workspace';
import {
  extractValidationErrors,
  isNetworkError,
  OFFLINE_TEXT,
  RequestTimeout,
  request,
  sessionToken,
} from '../../core/request';

const PATIENCE_MS = 15_000;
const NOT_IN_TIME = 'Rivive did not answer in time';
/** What was sent may have been done. */
export const NOT_KNOWN = 'No answer came, so it is not known whether this was done.';

/** A number, or that of a task as people write it: "GF-118" or "#7". */
const ID = /^(?:#|-|[a-z]\w*-)?\d+$/i;

/** An id that may come from the model. No other text may stand in a path. */
export function asId(value: unknown): string {
  const id = String(value ?? '');
  if (!ID.test(id)) throw new Error('There is no such id.');
  return id;
}

/**
 * An address whose values may come from the model: in the path only ids, and in the query each of them stays one value,
 * whatever it holds. `apiPath\`/employee/tasks/${id}/activity\``
 */
export const apiPath = (parts: TemplateStringsArray, ...values: (string | number)[]): string =>
  parts.reduce((path, part, index) => {
    const value = values[index - 1];
    return path + encodeURIComponent(path.includes('?') ? String(value) : asId(value)) + part;
  });

export function requireAuthToken(): string {
  const token = sessionToken();
  if (!token) throw new Error('The user is not signed in.');
  return token;
}

/** What came of a request. A failure is one sentence that the model can pass on. */
async function inWords<Result>(
  asked: Promise<Result>,
  isChange: boolean,
  signal?: AbortSignal,
): Promise<Result> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const tooLate = new Promise<never>((_, fail) => {
    timer = setTimeout(() => fail(new RequestTimeout()), PATIENCE_MS);
  });
  try {
    return await inThisWorkspace(Promise.race([asked, tooLate]));
  } catch (error) {
    const { name, message } = error as Error;
    const isLate = signal?.aborted || name === 'RequestTimeout';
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
const begun = new Map<string, { send(fields: unknown): Promise<unknown>; underWay?: Promise<unknown> }>();
forgetOnWorkspaceChange(() => begun.clear());

/**
 * Creates something by a function of `creatingOnce`. Where no answer came, the same again waits for what is under way, and
 * then asks the server what it has.
 */
export async function changingOnce<Fields, Made>(
  key: string,
  begin: () => (fields: Fields) => Promise<Made>,
  fields: Fields,
): Promise<Made> {
  const one = begun.get(key) ?? { send: begin() as (given: unknown) => Promise<unknown> };
  begun.set(key, one);
  one.underWay ??= one.send(fields).catch((error) => {
    one.underWay = undefined;
    throw error;
  });
  const made = await changing(one.underWay);
  begun.delete(key);
  return made as Made;
}

/**
 * The body of an answer, where no service asks for it. Nothing is remembered: the employee, a colleague or another window may
 * have changed it a moment ago. `read` finds what was asked for in the answer. It fails where that is not there: nothing
 * found is an answer, too.
 */
export async function assistantGet<Body = unknown>(
  path: string,
  signal?: AbortSignal,
  read?: (answer: unknown) => Body,
): Promise<Body> {
  requireAuthToken();
  const asked = request<Body>(path, {
    signal,
    read,
    endsSession: false,
    refusal: ({ data }) => {
      const { message } = (data ?? {}) as { message?: string };
      const faults = Object.values(extractValidationErrors(data) ?? {}).flat();
      return new Error(message || faults.join(' ') || "Rivive's server couldn't do that.");
    },
  });
  return inWords(asked, false, signal);
}
