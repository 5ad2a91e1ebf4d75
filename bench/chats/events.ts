/** Runs inside a page: the same events into the store of the chats and into plain maps. */

import type { IncomingMessageEvent } from '../../ui/chat';
import { followEvents } from '../../ui/chat/data/events';
import { groupConversationOf } from '../../ui/chat/data/records/conversation';
import type { ChatMessage } from '../../ui/chat/data/records/message';
import { transformMessage } from '../../ui/chat/data/records/transform-message';
import { chatStore } from '../../ui/chat/data/store';
import { fire } from '../../ui/core/events';

/**
 * The known and the new events go evenly round the chats: 50 of each for every chat, 100 in the
 * end.
 */
const CHATS = 200;
const KNOWN = 10_000;
const EVENTS = 10_000;

/**
 * Everything follows from the id, so both sides get equal input. Id 201 goes to chat 2 from sender
 * 2, dated 201 seconds after the base time.
 */
const eventOf = (id: number): IncomingMessageEvent => {
  const group_id = 1 + (id % CHATS);
  const created_at = new Date(Date.UTC(2026, 0, 5) + id * 1000).toISOString();
  const sender = { id: 1 + (id % 40), name: `Colleague ${id % 40}`, profile_image: 'people/one.png' };
  const message = { id, group_id, sender_id: sender.id, sender, message: `Message ${id}`, created_at };
  return { message_id: id, group_id, sender_id: sender.id, message, message_preview: message.message };
};

const known = Array.from({ length: KNOWN }, (_, index) => eventOf(index + 1));
const events = Array.from({ length: EVENTS }, (_, index) => eventOf(KNOWN + index + 1));
const groups = Array.from({ length: CHATS }, (_, index) => ({ id: index + 1, name: `Channel ${index}` }));

const timed = (work: () => void): number => {
  const from = performance.now();
  work();
  return performance.now() - from;
};

/** Keeps of each message what the store keeps: its row, and the chat's preview, count and place. */
function intoMaps(): number {
  // Built anew on each call, so a round begins with empty chats.
  const timelines = new Map(groups.map(({ id }) => [id, new Map<string, ChatMessage>()]));
  const lists = new Map(groups.map(({ id }) => [id, { text: '', time: '', unread: 0 }]));
  const receive = ({ message = {}, message_preview: text = '' }: IncomingMessageEvent) => {
    const id = Number(message.group_id);
    const row = transformMessage(message);
    const timeline = timelines.get(id);
    // Drops a message for an unknown chat and one whose id is there already, so that a repeat
    // doesn't raise the unread count.
    if (!timeline || timeline.has(row.id)) return;
    timeline.set(row.id, row);
    const { unread = 0 } = lists.get(id) ?? {};
    // A map keeps an existing key in its old place. Deleting it first moves the chat to the end,
    // where the latest one belongs.
    lists.delete(id);
    lists.set(id, { text, time: row.created_at, unread: unread + 1 });
  };
  const heard = (event: Event) => receive((event as CustomEvent).detail);
  // Sent through the window, so that the cost of dispatching an event is in this figure too.
  const tell = (detail: IncomingMessageEvent) =>
    window.dispatchEvent(new CustomEvent('message-for-maps', { detail }));
  window.addEventListener('message-for-maps', heard);
  // Fills the chats before the clock starts, so that the timed events meet timelines with content.
  known.forEach(tell);
  const taken = timed(() => events.forEach(tell));
  // Without this each further round would add one more listener, and earlier rounds' maps would go
  // on taking events.
  window.removeEventListener('message-for-maps', heard);
  return taken;
}

function intoStore(): number {
  followEvents();
  // The second argument replaces the whole state instead of merging. Messages of an earlier round
  // have the same ids and must be gone, or the count below would not hold.
  chatStore.setState({ ...chatStore.getInitialState(), groups: groups.map(groupConversationOf) }, true);
  const receive = (event: IncomingMessageEvent) => fire('pusher:incoming_message', event);
  known.forEach(receive);
  const taken = timed(() => events.forEach(receive));
  // Counted after the clock has stopped. Anything but 20,000 means that events were lost or
  // doubled, and such a time would say nothing.
  const count = chatStore.getState().chats.reduce((sum, { timeline }) => sum + timeline.length, 0);
  if (count !== KNOWN + EVENTS) throw new Error(`${count} messages are in the store`);
  return taken;
}

Object.assign(window, { measureChats: () => ({ maps: intoMaps(), store: intoStore() }) });
