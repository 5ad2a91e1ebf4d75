/** Passing a message on to other chats. */
import { creatingOnce } from '../../core/request';
import { extractForwardedInfo } from './records/forwarded';
import { isSameId } from './records/sender';
import type { ServerChatMessage } from './records/server';
import { inUtc } from './records/times';
import { transformMessage } from './records/transform-message';
import { type ForwardTarget, messageRequests } from './requests/messages';
import { messageArrived } from './state/messages';
import { CLOCKS_APART } from './state/outbox';
import { applyChange, chatOfMessage, me } from './store';

/** No copy is newer than now. So long the clock of this device may be late. */
const DAY = 86_400_000;

/** Shows copies of a message, as the server answers to anyone who forwards it, each in its own chat. */
export function appendForwardedMessages(messages: readonly ServerChatMessage[] = []): void {
  for (const message of messages) {
    const chat = chatOfMessage(message);
    if (chat) applyChange(messageArrived({ chat, message: transformMessage(message), me: me() }));
  }
}

export interface Forwarding {
  targets: readonly ForwardTarget[];
  caption?: string;
}

/** As it was sent. Should the page end before the answer, the chats may have it. */
export interface SentForwarding {
  fields: Forwarding;
  /** No copy is older. */
  since: string;
}

/**
 * Returns how to pass a message on: once, also where an answer was lost and it is tried again. `left` is what a former page has
 * sent, `keep` is told what is sent now.
 */
export function forwarding(
  messageId: number,
  left?: SentForwarding,
  keep?: (sent: SentForwarding) => void,
): (what: Forwarding) => Promise<void> {
  const since = left?.since ?? inUtc(Date.now() - CLOCKS_APART);
  const isCopy = (message: ServerChatMessage) =>
    isSameId(me(), message.sender_id ?? message.sender?.id) &&
    isSameId(messageId, extractForwardedInfo(message)?.forwardedFrom.messageId);
  const send = async ({ targets, caption }: Forwarding): Promise<readonly ServerChatMessage[]> => {
    const { data } = await messageRequests.forwardMessage(messageId, targets, caption);
    return data?.messages ?? [];
  };
  const steps = {
    create(fields: Forwarding) {
      keep?.({ fields, since });
      return send(fields);
    },
    // The chats get their copies together.
    async find({ targets: [first] }: Forwarding) {
      const end_date = inUtc(Date.now() + DAY);
      const query = { ...first, start_date: since, end_date };
      const copies = (await messageRequests.getMessagesBetweenDates(query)).filter(isCopy);
      return copies.length > 0 ? copies : undefined;
    },
    async change(copies: readonly ServerChatMessage[], { targets, caption }: Forwarding, sent: Forwarding) {
      const keys = sent.targets.map((target) => JSON.stringify(target));
      const added = targets.filter((target) => !keys.includes(JSON.stringify(target)));
      return added.length > 0 ? [...copies, ...(await send({ targets: added, caption }))] : copies;
    },
  };
  const forward = creatingOnce<Forwarding, readonly ServerChatMessage[]>(steps, left?.fields);
  return async (what) => appendForwardedMessages(await forward(what));
}
