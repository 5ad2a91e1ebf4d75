/** What the employee has sent, from the click until the server has accepted it. */
import { nameInAddress } from '../records/file-names';
import { contentsOf } from '../records/files';
import type { ChatMessage, TimelineItem } from '../records/message';
import { instantOf } from '../records/times';
import { type Change, type ChatId, type ChatState, chatIn, chatKey, inChat } from './chats';
import { inMessage, newestOf, numberOf, sorted, takingOver, withMessage } from './timeline';

/**
 * `uploading`: its file is not at the server yet. `queued`: waits for the network or its turn. `sending`: a request is
 * under way. `failed`: refused or given up; the employee can send it again.
 */
export type OutboxState = 'uploading' | 'queued' | 'sending' | 'failed';

export interface OutboxEntry {
  /** Also the id of its row. */
  id: string;
  chat: ChatId;
  /** It goes out only for the employee who wrote it, in the company in which they did. */
  employeeId: number;
  companyId: number;
  state: OutboxState;
  /** The page in which it was written, or sent again. */
  page?: string;
  /** What the chat shows, with the text and the options to send in `_resendArgs`. */
  row: ChatMessage;
  /**
   * The newest message of its chat before it was sent: its own copy is newer. Nothing where the chat was not loaded; then
   * its time has to tell.
   */
  after?: number;
  /** The id of the server's copy, where that came before the answer. */
  deliveredAs?: string;
  /** The ids of messages with the same words that others in the outbox have become. */
  others?: readonly string[];
  /** How many requests are made for it until the employee is asked. */
  tries: number;
  /** A request was made and what became of it is not known. */
  isUncertain?: boolean;
  /** When it was written, tried or given up, in milliseconds. */
  savedAt: number;
  /** Why it was not sent, for the employee. */
  reason?: string;
  /** The assistant has sent it in the employee's name. It tells what came of it, and answers no tag of its own. */
  isByAssistant?: boolean;
}

/** The newest message of a chat, or the newest reply in a thread. Nothing is known of what was not loaded. */
export function newestKnown(state: ChatState, chat: ChatId): number | undefined {
  const { latest, timeline } = chatIn(state, chatKey(chat));
  // What has arrived in a chat is newer than all that is not loaded.
  return newestOf(timeline) || (latest === 'none' ? 0 : undefined);
}

/**
 * What waits in a chat, and in the threads of its messages, for the employee to send it again. The chat of a task may be known
 * by its task alone.
 */
export function failedIn(outbox: readonly OutboxEntry[], chat: ChatId): readonly OutboxEntry[] {
  const isThere = (sent: ChatId) =>
    chat.taskId ? sent.taskId === chat.taskId : chatKey({ ...sent, threadOf: undefined }) === chatKey(chat);
  return outbox.filter((entry) => entry.state === 'failed' && isThere(entry.chat));
}

/** The clocks of the server and of this computer are seldom further apart. */
export const CLOCKS_APART = 120_000;

/** The names under which the files of a message are stored; a recording that still uploads has none. */
function namesOf({ _resendArgs, ...row }: ChatMessage): string[] {
  const { keyPath, attachments = [] } = _resendArgs?.options ?? {};
  const sources = _resendArgs
    ? [keyPath, ...attachments.map((file) => file.keyPath)]
    : contentsOf(row).map(({ file_url }) => file_url);
  return [...new Set(sources.filter((source) => source !== undefined).map(nameInAddress))].sort();
}

/** Only a request under way still has an answer to come. */
const isAwaited = ({ state }: OutboxEntry): boolean => state === 'sending' || state === 'uploading';

/** Whether a message was made about when a request ended that has no answer. None is newer than now: this clock may be late. */
const isOfRequest = ({ isUncertain, savedAt }: OutboxEntry, { created_at }: ChatMessage): boolean =>
  isUncertain === true && !(Math.min(instantOf(created_at), Date.now()) > savedAt + CLOCKS_APART);

/** Whether the server's message can be the copy of an entry. Of one that was refused there is none. */
function isCopy(entry: OutboxEntry, message: ChatMessage): boolean {
  const { row, after, others } = entry;
  const wasSent = isAwaited(entry) || isOfRequest(entry, message);
  const isNewer =
    after === undefined
      ? instantOf(message.created_at) > instantOf(row.created_at) - CLOCKS_APART
      : numberOf(message.id) > after;
  if (!wasSent || !isNewer || others?.includes(message.id)) return false;
  if (row.voiceNote && message.voiceNote && !row._resendArgs) return true;
  return (
    row.message.trim() === message.message.trim() && namesOf(row).join('/') === namesOf(message).join('/')
  );
}

/** Takes out an entry that has become a message. No other one with the same words has become that as well. */
const without = (
  outbox: readonly OutboxEntry[],
  entry: OutboxEntry | undefined,
  messageId: string,
): readonly OutboxEntry[] =>
  outbox
    .filter((one) => one !== entry)
    .map((one) =>
      one.row.message === entry?.row.message ? { ...one, others: [...(one.others ?? []), messageId] } : one,
    );

/** Finds the entry of which an own message is the copy, and hides its row. What is being sent comes before what failed. */
export function claimed(
  outbox: readonly OutboxEntry[],
  chat: ChatId,
  message: ChatMessage,
): [outbox: readonly OutboxEntry[], entry?: OutboxEntry] {
  const key = chatKey(chat);
  if (outbox.some(({ deliveredAs }) => deliveredAs === message.id)) return [outbox];
  const copies = outbox.filter(
    (one) => !one.deliveredAs && chatKey(one.chat) === key && isCopy(one, message),
  );
  const entry = copies.find(isAwaited) ?? copies[0];
  if (!entry) return [outbox];
  const delivered = { ...entry, deliveredAs: message.id };
  return [
    isAwaited(entry) ? outbox.with(outbox.indexOf(entry), delivered) : without(outbox, entry, message.id),
    entry,
  ];
}

/** Adds an entry, or takes over what has become of it. */
export const written =
  (entry: OutboxEntry): Change =>
  (state) => {
    const index = state.outbox.findIndex(({ id }) => id === entry.id);
    return { ...state, outbox: index < 0 ? [...state.outbox, entry] : state.outbox.with(index, entry) };
  };

/** Takes a reply out of a thread that has ended, to where it can still be sent from: its chat. */
export const movedToChat =
  (id: string): Change =>
  (state) => {
    const entry = entryOf(state, id);
    if (!entry) return state;
    const chat = { ...entry.chat, threadOf: undefined };
    return written({ ...entry, chat, after: newestKnown(state, chat) })(state);
  };

/** Puts others in the place of an entry. */
export const split =
  (id: string, parts: readonly OutboxEntry[]): Change =>
  (state) => ({
    ...state,
    outbox: state.outbox.flatMap((entry) => (entry.id === id ? parts : [entry])),
  });

export const dropped =
  (id: string): Change =>
  (state) => ({ ...state, outbox: state.outbox.filter((entry) => entry.id !== id) });

/** What the row says. The employee need not watch a message on its way, only know of one that meets with trouble. */
const statusOf = ({ state, isUncertain }: OutboxEntry): string =>
  state === 'failed' ? 'error' : isUncertain ? 'retrying' : 'sent';

export const entryOf = ({ outbox }: ChatState, id: string): OutboxEntry | undefined =>
  outbox.find((entry) => entry.id === id);

/** Shows an entry again beside the message that was taken for its copy. */
const released = (state: ChatState, entry: OutboxEntry, messageId: string): ChatState => {
  const others = [...(entry.others ?? []), messageId];
  const inOwnRow = ({ rowKey, ...message }: ChatMessage) => message;
  return inChat(written({ ...entry, deliveredAs: undefined, others })(state), entry.chat, (chat) =>
    inMessage(chat, messageId, inOwnRow),
  );
};

/** Takes an entry to another state. One whose copy has come is delivered, whatever became of its request. */
export const moved =
  (id: string, to: OutboxState, given: Partial<OutboxEntry>, status?: string): Change =>
  (state) => {
    const entry = entryOf(state, id);
    if (!entry) return state;
    if (to !== 'sending' && entry.deliveredAs) {
      // Refused for certain, it was never made: somebody has written the same on another device.
      const wasMade = given.isUncertain !== false || entry.isUncertain;
      if (wasMade) return { ...state, outbox: without(state.outbox, entry, entry.deliveredAs) };
      return moved(id, to, given, status)(released(state, entry, entry.deliveredAs));
    }
    const next = { ...entry, ...given, state: to };
    const row = { ...entry.row, status: status ?? statusOf(next) };
    return written({ ...next, row })(state);
  };

/**
 * The server has accepted an entry, as this message. Copies that came before may have been taken for those of another
 * entry with the same words: they change places.
 */
export const accepted =
  (id: string, chat: ChatId, message: ChatMessage): Change =>
  (state) => {
    const entry = entryOf(state, id);
    let outbox = without(state.outbox, entry, message.id);
    const taken = entry?.deliveredAs;
    if (taken !== message.id) {
      const index = outbox.findIndex(({ deliveredAs }) => deliveredAs === message.id);
      const holder = outbox[index];
      if (holder) outbox = outbox.with(index, { ...holder, deliveredAs: taken });
      else if (entry && taken)
        [outbox] = claimed(outbox, chat, { ...entry.row, _resendArgs: undefined, id: taken });
    }
    const row = entry ? takingOver(entry.row, message) : message;
    return inChat({ ...state, outbox }, chat, (known) => ({
      ...known,
      timeline: withMessage(known.timeline, row),
    }));
  };

/** Puts a row below the last message that was there when it was written: this computer's clock may be wrong. */
function withFailed(timeline: readonly TimelineItem[], { row, after }: OutboxEntry): readonly TimelineItem[] {
  if (after === undefined) return sorted([...timeline, row]);
  const last = timeline.findLastIndex(({ id }) => numberOf(id) > 0 && numberOf(id) <= after);
  const next = timeline.findIndex(({ id }, index) => index > last && numberOf(id) > 0);
  return timeline.toSpliced(next < 0 ? timeline.length : next, 0, row);
}

/** What a chat shows: its messages, and after them what is still on its way. What failed stands where it was written. */
export function withPending(
  timeline: readonly TimelineItem[],
  outbox: readonly OutboxEntry[],
): readonly TimelineItem[] {
  const rows = outbox.filter(({ deliveredAs }) => !deliveredAs);
  const failed = rows.filter(({ state }) => state === 'failed');
  const pending = rows.filter(({ state }) => state !== 'failed').map(({ row }) => row);
  if (rows.length === 0) return timeline;
  return [...failed.reduce(withFailed, timeline), ...pending];
}
