/** Messages as the server keeps them: without pictures and PDFs, and without what tools were given and said. */
import type { AssistantAttachment, AssistantMessage, ToolStep } from '../../core/types';
import type { ServerAssistantMessage } from '../client';

/**
 * Attachments after the twentieth are left out of what is sent. The hash is taken from the sent
 * form, so a difference in one of those does not count as a change of the message.
 */
const MOST_ATTACHMENTS = 20;
const LONGEST_TEXT = 100_000;

interface ServerAttachment {
  name: string;
  kind?: AssistantAttachment['kind'];
  mime_type?: string;
  size?: number;
  text?: string;
}
/**
 * The input of a step is not sent, and a status may be missing; on the way back they become an
 * empty object and 'done'.
 */
type ServerStep = Omit<ToolStep, 'input' | 'status'> & { status?: ToolStep['status'] };

/**
 * Each field added here is optional, so whoever reads one must cope with its absence.
 */
interface Fields extends ServerAssistantMessage {
  reasoning?: string;
  thought_ms?: number;
  stopped?: boolean;
  vote?: AssistantMessage['vote'] | null;
  turn_id?: string;
  attachments?: ServerAttachment[];
  tools?: ServerStep[];
}
/** A message of this device always has its own id. */
export type SentMessage = Fields & { client_id: string };

/** The order of the fields counts: `assistantMessageHash` reads them as text. */
export function toServerAssistantMessage(message: AssistantMessage): SentMessage {
  const { id, role, content, reasoning, thoughtMs, stopped, vote, turnId, attachments, tools } = message;
  // Empty reasoning, a missing turn id and empty lists are left out altogether, while vote and a
  // step's error are always present, as null when there is none. A thoughtMs of 0 is still a
  // number and is kept.
  return {
    client_id: id,
    role,
    content: content ?? '',
    ...(reasoning && { reasoning }),
    ...(typeof thoughtMs === 'number' && { thought_ms: thoughtMs }),
    ...(stopped && { stopped }),
    vote: vote ?? null,
    ...(turnId && { turn_id: turnId }),
    ...(attachments?.length && {
      attachments: attachments.slice(0, MOST_ATTACHMENTS).map(({ name, kind, mimeType, size, text }) => ({
        name,
        kind,
        mime_type: mimeType,
        size,
        ...(text && { text: text.slice(0, LONGEST_TEXT) }),
      })),
    }),
    ...(tools?.length && {
      tools: tools.map(({ id: step, name, status, preview, summary, error, document }) => ({
        id: step,
        name,
        status,
        ...(preview && { preview }),
        ...(summary && { summary }),
        error: error ?? (null as unknown as undefined),
        ...(document && { document }),
      })),
    }),
  };
}

/** By which this device knows a message. */
export const localIdOf = ({ client_id, id }: ServerAssistantMessage): string => client_id || `s${id}`;

export function fromServerAssistantMessage(message: ServerAssistantMessage): AssistantMessage {
  const { role, content, reasoning, thought_ms, stopped, vote, turn_id, attachments, tools } =
    message as Fields;
  // A message with a client_id keeps it. One that has only the server's id 42 becomes 's42' and
  // its first attachment 's42-a0', so reading the same message twice gives the same ids.
  const id = localIdOf(message);
  return {
    id,
    role: role === 'user' ? 'user' : 'assistant',
    content: content ?? '',
    ...(reasoning && { reasoning }),
    ...(typeof thought_ms === 'number' && { thoughtMs: thought_ms }),
    ...(stopped && { stopped: true }),
    ...(vote && { vote }),
    ...(turn_id && { turnId: turn_id }),
    ...(attachments?.length && {
      attachments: attachments.map(({ name, kind = 'text', mime_type = '', size = 0, text }, index) => ({
        id: `${id}-a${index}`,
        name,
        kind,
        mimeType: mime_type,
        size,
        ...(text && { text }),
      })),
    }),
    ...(tools?.length && {
      tools: tools.map(({ id: step, name, status = 'done', preview, summary, error, document }) => ({
        id: step,
        name,
        input: {},
        status,
        ...(preview && { preview }),
        ...(summary && { summary }),
        ...(error && { error }),
        ...(document && { document }),
      })),
    }),
  };
}

/** Tells whether a message has changed since it was sent. */
export function assistantMessageHash(message: ServerAssistantMessage): string {
  const text = JSON.stringify(message);
  let hash = 0;
  // The bitwise OR wraps the sum to a signed 32-bit integer at each step, so long texts cannot
  // push it beyond exact numbers. For the text 'ab' it goes from 97 to 31 * 97 + 98 = 3105, which
  // gives '2:3105'.
  for (let index = 0; index < text.length; index++) hash = (31 * hash + text.charCodeAt(index)) | 0;
  return `${text.length}:${hash}`;
}

export const hashOf = (message: AssistantMessage): string =>
  assistantMessageHash(toServerAssistantMessage(message));
