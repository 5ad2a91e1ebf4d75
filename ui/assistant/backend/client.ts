/** The assistant's part of the employee API. It keeps what the assistant knows, and speaks to the model. */
import { createStore } from 'zustand/vanilla';
import { appConfig } from '../../core/config';
import { forgetOnWorkspaceChange, inThisWorkspace, StaleAnswer } from '../../core/data/workspace';
import {
  type Answer,
  listAt,
  type Reading,
  type RequestOptions,
  request,
  sessionToken,
} from '../../core/request';
import type { ModelFeature } from '../core/types';

const AI_PATH = '/employee/ai';
const MOST_OPS = 100;
/** What hangs for longer is lost, and would hold up all that waits for it. */
const LONGEST_MS = 60_000;

interface AiReply {
  status?: boolean;
  code?: string;
  message?: string;
  data?: unknown;
}

export class AiApiError extends Error {
  override name = 'AiApiError';

  constructor(
    readonly status: number,
    readonly code: string | null,
    message: string,
    readonly body: unknown = null,
  ) {
    super(message);
  }
}

/** Where the server does not say why. */
export const REFUSED = "Rivive AI couldn't do that.";

const ERROR_TEXTS: Record<string, string> = {
  ai_rate_limited: 'Give it a few seconds and try again.',
  ai_upstream_unavailable: "Couldn't reach Rivive AI. Try again.",
  ai_not_configured: "Rivive AI isn't available right now.",
  ai_model_not_allowed: "Rivive AI couldn't handle that request.",
};

/** Whether the server will never accept this request, however often it is sent. Some refusals come with the status 200. */
export const isRefusal = (error: unknown): boolean =>
  error instanceof AiApiError &&
  error.status < 500 &&
  ![401, 403, 408, 429].includes(error.status) &&
  !(error.code && error.code in ERROR_TEXTS);

/** Whether the server has no such address. */
export const isMissing = (error: unknown): boolean =>
  error instanceof AiApiError && (error.status === 404 || error.status === 405);

/** What the employee is told of a failure, or nothing where the caller knows better. */
export const aiErrorMessage = (code: string | null | undefined, status?: number): string | null =>
  ERROR_TEXTS[code ?? ''] ?? (status === 429 ? (ERROR_TEXTS.ai_rate_limited as string) : null);

function errorOf({ status, data }: Answer): AiApiError {
  const { code, message } = (data ?? {}) as AiReply;
  return new AiApiError(status, code ?? null, message || REFUSED, data ?? null);
}

/** The whole answer. It fails with an `AiApiError` where the server said no. */
async function ask<Body = AiReply>(
  path: string,
  options: RequestOptions & Reading<Body> = {},
): Promise<Body> {
  if (!sessionToken()) throw new AiApiError(401, null, 'Not signed in.');
  const answer = request<Body>(`${AI_PATH}${path}`, {
    refusal: errorOf,
    accepts: (body) => (body as AiReply | undefined)?.status !== false,
    evenOffline: true,
    endsSession: false,
    timeout: LONGEST_MS,
    ...options,
  });
  return inThisWorkspace(answer);
}

export async function aiFetch<Data = unknown>(
  method: RequestOptions['method'],
  path: string,
  body?: object,
  signal?: AbortSignal,
): Promise<Data> {
  const reply = await ask(path, { method, body, signal });
  return (reply.data ?? reply) as Data;
}

export interface AiBackendState {
  model?: string;
}

interface Backend {
  isServerMode: boolean;
  /** Why it could not be reached. */
  probeError: unknown;
  state: AiBackendState | null;
}

/** Whether the assistant can work, and what its server says of itself. */
const backend = createStore<Backend>(() => ({ isServerMode: false, probeError: null, state: null }));
let probe: Promise<boolean> | null = null;
forgetOnWorkspaceChange(() => {
  probe = null;
  backend.setState(backend.getInitialState(), true);
});

export const serverModeSync = (): boolean => backend.getState().isServerMode;
export const getProbeError = (): unknown => backend.getState().probeError;
/** Has `listener` called whenever the server answers after it could not be reached. */
export const onServerReached = (listener: () => void): (() => void) =>
  backend.subscribe((now, before) => {
    if (now.isServerMode && !before.isServerMode) listener();
  });
export const getBackendState = (): AiBackendState | null => backend.getState().state;

async function probeAiBackend(): Promise<boolean> {
  try {
    await fetchBootstrap();
    return true;
  } catch (probeError) {
    if (probeError instanceof StaleAnswer) return false;
    console.warn('[Rivive AI] server check failed:', probeError);
    probe = null;
    backend.setState({ probeError });
    return false;
  }
}

/** Whether the assistant's server has answered. It is asked until it has, once at a time. */
export async function isServerMode(): Promise<boolean> {
  if (serverModeSync()) return true;
  probe ??= probeAiBackend();
  return probe;
}

/** The token of each turn that goes on: it is closed where it began, also when the employee has left the company. */
const turnTokens = new Map<string, string | null>();

export function newTurnId(): string {
  const turnId = `t_${crypto.randomUUID()}`;
  turnTokens.set(turnId, sessionToken());
  return turnId;
}

/** What every request to the model goes with. */
export interface ModelTurn {
  turnId: string;
  feature: ModelFeature;
  conversationRef?: string | number;
}

/** Where the model is reached, and by what. */
export const proxyModelFields = ({ turnId, feature, conversationRef }: ModelTurn) => ({
  baseUrl: `${appConfig.api.baseUrl}${AI_PATH}/openai`,
  headers: {
    Authorization: `Bearer ${sessionToken() ?? ''}`,
    'X-Rivive-Turn': turnId,
    'X-Rivive-Feature': feature,
    ...(conversationRef !== undefined && { 'X-Rivive-Conversation': String(conversationRef) }),
  },
});

/** Tells the server that a turn is over. Never fails. */
export async function closeTurn(turnId: string, stopped = false): Promise<void> {
  const token = turnTokens.get(turnId);
  turnTokens.delete(turnId);
  await ask(`/turns/${encodeURIComponent(turnId)}/close`, { method: 'POST', body: { stopped }, token }).catch(
    () => {},
  );
}

/** A fact as the server keeps it. */
export interface ServerFact {
  id: number;
  client_id?: string;
  scope?: string;
  category?: string;
  subject?: string;
  value?: string;
  source?: string;
  origin?: string;
  created_at?: string;
  updated_at?: string;
  last_used_at?: string;
  use_count?: number;
}

export interface ServerSettings {
  /** Null for none. */
  custom_instructions?: string | null;
  memory_enabled?: boolean;
  work_data_enabled?: boolean;
  daily_briefing?: boolean;
  chat_agent?: boolean;
}

export interface Bootstrap {
  memory?: ServerFact[];
  settings?: ServerSettings;
  ai?: AiBackendState;
}

/** What the server has of the employee, with which it also says that it is there. */
export async function fetchBootstrap(signal?: AbortSignal): Promise<Bootstrap> {
  const payload = await aiFetch<Bootstrap>('GET', '/bootstrap', undefined, signal);
  backend.setState({ isServerMode: true, probeError: null, state: payload.ai ?? null });
  return payload;
}

export const putSettings = (changes: ServerSettings, signal?: AbortSignal): Promise<unknown> =>
  aiFetch('PUT', '/settings', changes, signal);

export interface ServerConversation {
  id: number;
  client_id?: string;
  title?: string;
  preview?: string;
  created_at?: string;
  updated_at?: string;
}

/** A message as the server keeps it; the sync gives it its further fields. */
export interface ServerAssistantMessage {
  id?: number;
  client_id?: string;
  role?: string;
  content?: string;
  [field: string]: unknown;
}

const conversation = (id: string) => `/conversations/${encodeURIComponent(id)}`;

/** A list may stand in the answer's data or one deeper, with what is told of it beside it. */
interface ListReply {
  data?: unknown;
  meta?: { last_page?: number };
  has_more?: boolean;
}

function conversationsIn(reply: unknown): { items: ServerConversation[]; lastPage: number } {
  const { data, meta } = reply as ListReply;
  const inner = (data ?? {}) as ListReply;
  const items = listAt<ServerConversation>(reply, data, inner.data);
  return { items, lastPage: Number((meta ?? inner.meta)?.last_page) || 1 };
}

function messagesIn(reply: unknown): { messages: ServerAssistantMessage[]; hasMore: boolean } {
  const { data, has_more } = reply as ListReply;
  const inner = (data ?? {}) as ListReply;
  const messages = listAt<ServerAssistantMessage>(reply, reply, data, inner.data);
  return { messages, hasMore: (has_more ?? inner.has_more) === true };
}

export const conversationsApi = {
  list: (page = 1, perPage = 50, signal?: AbortSignal) =>
    ask(`/conversations?page=${page}&per_page=${perPage}`, { signal, read: conversationsIn }),
  create: (client_id: string, title?: string, signal?: AbortSignal) =>
    aiFetch<ServerConversation>('POST', '/conversations', { client_id, title }, signal),
  rename: (id: string, title: string, signal?: AbortSignal) =>
    aiFetch('PATCH', conversation(id), { title }, signal),
  remove: (id: string, signal?: AbortSignal) => aiFetch('DELETE', conversation(id), undefined, signal),
  /** The newest messages, or those before one, the oldest first. */
  messages(id: string, before?: number | string, limit = 50, signal?: AbortSignal) {
    const query = `?limit=${limit}${before === undefined ? '' : `&before=${encodeURIComponent(before)}`}`;
    return ask(`${conversation(id)}/messages${query}`, { signal, read: messagesIn });
  },
  saveMessages: (id: string, messages: readonly ServerAssistantMessage[], signal?: AbortSignal) =>
    aiFetch('POST', `${conversation(id)}/messages`, { messages }, signal),
  deleteAfter: (id: string, messageId: string, signal?: AbortSignal) =>
    aiFetch(
      'DELETE',
      `${conversation(id)}/messages?after=${encodeURIComponent(messageId)}`,
      undefined,
      signal,
    ),
  vote: (messageId: string, vote: 'up' | 'down' | null) =>
    aiFetch('PATCH', `/messages/${encodeURIComponent(messageId)}`, { vote }),
};

export type MemoryOp =
  | {
      op: 'add';
      client_id: string;
      scope: string;
      category: string;
      subject: string;
      value: string;
      source?: string;
      origin: string;
    }
  | { op: 'update'; id: string; value: string; source?: string; origin: string }
  | { op: 'delete'; id: string };

/** Returns the operations that the server refused, because they hold something that must not be kept. */
export async function applyMemoryOps(ops: readonly MemoryOp[], signal?: AbortSignal): Promise<MemoryOp[]> {
  const sent = ops.slice(0, MOST_OPS);
  if (sent.length === 0) return [];
  try {
    await aiFetch('POST', '/memory/ops', { ops: sent }, signal);
    return [];
  } catch (error) {
    if (!(error instanceof AiApiError) || error.code !== 'ai_sensitive_value') throw error;
    const { rejected } = (error.body ?? {}) as { rejected?: unknown };
    const refused = new Set(Array.isArray(rejected) ? rejected : sent.length === 1 ? [0] : []);
    if (refused.size === 0) throw error;
    const rest = sent.filter((_, index) => !refused.has(index));
    if (rest.length > 0) await aiFetch('POST', '/memory/ops', { ops: rest }, signal);
    return sent.filter((_, index) => refused.has(index));
  }
}

/** Sends what an earlier version kept on this device only. */
export const importLocal = (batch: object, signal?: AbortSignal): Promise<unknown> =>
  aiFetch('POST', '/import', batch, signal);
