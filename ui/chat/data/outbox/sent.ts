import { forgetOnWorkspaceChange } from '../../../core/data/workspace';
import { rowKeyOf, type TimelineItem } from '../records/message';
import { type ChatId, type ChatState, chatIn, chatKey } from '../state/chats';
import type { OutboxEntry } from '../state/outbox';

/** A message or a reply of the employee that the server has. */
export interface SentMessage {
  chat: ChatId;
  messageId: number;
  text: string;
}

let listener: ((sent: SentMessage) => void) | undefined;
/** Since the page began, or the workspace changed. */
let unheard: SentMessage[] = [];
forgetOnWorkspaceChange(() => {
  unheard = [];
});

/**
 * Calls back once for each message, in the window in which it was written. It may have been refused first and sent again,
 * or have waited for a network through a restart. Returns the operation that stops this.
 */
export function followSent(heard: (sent: SentMessage) => void): () => void {
  listener = heard;
  for (const sent of unheard.splice(0)) heard(sent);
  return () => {
    listener = undefined;
  };
}

/** Tells the pages apart that share the outbox. */
export const PAGE = `rivive-page-${Date.now()}-${Math.random()}`;

export const holdPage = (): void => void navigator.locks?.request(PAGE, () => new Promise<never>(() => {}));

/** Where the page is gone in which a message was written, the one that sent it tells of it. */
async function isToldHere({ page = 'none' }: OutboxEntry, isSender: boolean): Promise<boolean> {
  if (page === PAGE || !isSender) return page === PAGE;
  return (await navigator.locks?.request(page, { ifAvailable: true }, (lock) => lock !== null)) ?? false;
}

/** The message that an entry has become which has left the outbox. One that was given up has left none. */
export function messageOf(
  { chat, id, deliveredAs }: OutboxEntry,
  state: ChatState,
): TimelineItem | undefined {
  // A copy that was found among the chat's messages never had the key of the entry.
  const isIt = (one: TimelineItem) => rowKeyOf(one) === id || one.id === deliveredAs;
  return chatIn(state, chatKey(chat)).timeline.find(isIt);
}

/** To be called when an entry has left the outbox. */
export async function tellOfSent(entry: OutboxEntry, state: ChatState, isSender: boolean): Promise<void> {
  const { chat, row } = entry;
  const message = messageOf(entry, state);
  if (!message || entry.isByAssistant || !(await isToldHere(entry, isSender))) return;
  const sent = { chat, messageId: Number(message.id), text: row.message };
  if (listener) listener(sent);
  else unheard.push(sent);
}
