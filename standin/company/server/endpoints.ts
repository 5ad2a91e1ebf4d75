/** The one way in which the employee API answers: tokens, bodies and refusals are settled here. */
import type { Context as HonoContext, HonoRequest } from 'hono';
import type { ContentfulStatusCode } from 'hono/utils/http-status';
import { type Employee, known, type Person, type Records, type Token } from '../records';

export type Body = Record<string, unknown>;

/** What an endpoint is given. */
export interface Context {
  records: Records;
  now: Date;
  /** Origin of this server. */
  url: string;
  /** Named parts of the path: `id` of `/billing-invoices/:id`. */
  params: Record<string, string>;
  query: Record<string, string>;
  /** The same with every value of a name that comes several times. */
  lists: Record<string, string[]>;
  /** Of a JSON or form request. */
  body: Body;
  /** Sends an event to everyone on a realtime channel, its cause included unless that employee is excepted. */
  emit(channel: string, event: string, data: object, except?: number): void;
  /** The sender, where the request carries a token. */
  person?: Person;
  /** The sender's employment in the token's workspace. */
  me?: Employee;
  token?: Token;
}

export type PersonContext = Context & { person: Person; token: Token };
export type EmployeeContext = PersonContext & { me: Employee };

type Route = `${'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'} /${string}`;

/** An object is sent as JSON. */
export type Endpoint<C> = (context: C) => object | Promise<object>;

/** A subject's endpoints. */
export type Endpoints<C> = Record<Route, Endpoint<C>>;

/** Thrown by an endpoint that says no. */
export class Refusal extends Error {
  constructor(
    readonly status: ContentfulStatusCode,
    message: string,
    /** Further fields of the answer, such as `error_code`. */
    readonly more: object = {},
  ) {
    super(message);
  }
}

/** Refuses with the faults of single fields. */
export const invalid = (errors: Record<string, string[]>) =>
  new Refusal(422, Object.values(errors).flat()[0] ?? 'The given data was invalid.', { errors });

/** The named fields of a body as texts; refuses when one is missing. */
export function texts<Name extends string>(body: Body, ...names: Name[]): Record<Name, string> {
  const missing = names.filter((name) => typeof body[name] !== 'string' || !body[name].trim());
  if (missing.length) {
    const fault = (name: Name) => [`The ${name.replaceAll('_', ' ')} field is required.`];
    throw invalid(Object.fromEntries(missing.map((name) => [name, fault(name)])));
  }
  return body as Record<Name, string>;
}

/** The record that a request names; refuses when there is none. */
export function found<Row extends { id: number }>(rows: Row[], id: unknown): Row {
  const row = rows.find((candidate) => candidate.id === Number(id));
  if (!row) throw new Refusal(404, 'Not found.');
  return row;
}

/** One page of a list, with the page numbers as the API gives them. */
export function page<Row>(rows: Row[], number: string | undefined, size: number) {
  const current_page = Math.max(1, Number(number) || 1);
  return {
    data: rows.slice((current_page - 1) * size, current_page * size),
    current_page,
    last_page: Math.max(1, Math.ceil(rows.length / size)),
    total: rows.length,
  };
}

const PLAIN_FORM = 'application/x-www-form-urlencoded';
const FORM = new RegExp(`^(multipart/form-data|${PLAIN_FORM})`);

/** The fields of a JSON or form request; null for a body of any other kind. */
export async function readFields(request: HonoRequest): Promise<Body | null> {
  const type = request.header('content-type') ?? '';
  // Unless it is told otherwise, curl says of everything that it is a form.
  const isJson =
    type.startsWith('application/json') || (type === PLAIN_FORM && (await request.text()).startsWith('{'));
  if (!isJson && FORM.test(type)) {
    const form = new Response(await request.arrayBuffer(), { headers: { 'content-type': type } });
    return Object.fromEntries(await form.formData());
  }
  if (!isJson) return null;
  const text = await request.text();
  try {
    return text ? JSON.parse(text) : {};
  } catch {
    throw new Refusal(400, 'The body is not JSON.');
  }
}

/** What the token of a request says about its sender. */
export function senderOf(records: Records, request: HonoRequest): Pick<Context, 'token' | 'person' | 'me'> {
  const token = records.tokens.get(request.header('authorization')?.replace('Bearer ', '') ?? '');
  if (!token) return {};
  return { token, person: known(records.people, token.session.person), me: token.employee ?? undefined };
}

export const refusalBody = ({ message, more }: Refusal) => ({ success: false, message, ...more });

export function refuse(error: Error, c: HonoContext): Response {
  if (error instanceof Refusal) return c.json(refusalBody(error), error.status);
  console.error(error);
  return c.json({ success: false, message: 'Server Error' }, 500);
}
