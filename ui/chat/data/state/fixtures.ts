/** What the tests of the chats are told with. */
import type { ServerChatMessage } from '../records/server';
import { transformMessage } from '../records/transform-message';
import type { Change, ChatState } from './chats';
import { NO_CHATS } from './chats';
import type { OutboxEntry } from './outbox';

export const INES = 101;
export const OWEN = 103;
/**
 * Carries the ids of both, so it has to change with INES and OWEN: partnerIn finds 103 in it for
 * 101.
 */
export const WITH_OWEN = { conversationId: 'dm_101_103' };
export const CHANNEL = { groupId: 501 };

/** A message of Owen's, a minute later for each number. */
export const serverMessage = (id: number, given: ServerChatMessage = {}): ServerChatMessage => ({
  id,
  sender_id: OWEN,
  sender: { id: OWEN, name: 'Owen Treharne' },
  message: `Message ${id}`,
  created_at: new Date(Date.UTC(2026, 2, 2, 9, id)).toISOString().slice(0, 19).replace('T', ' '),
  ...given,
});

/**
 * Goes through the real transformation, so tests work on rows as the application makes them.
 */
export const message = (id: number, given?: ServerChatMessage) => transformMessage(serverMessage(id, given));

/**
 * The fields given here replace Owen's, while the time still follows from the number.
 */
export const own = (id: number, text: string) =>
  message(id, { sender_id: INES, sender: { id: INES, name: 'Ines Halvorsen' }, message: text });

/** Something that Ines has written to Owen. */
export const entry = (id: string, text: string, given: Partial<OutboxEntry> = {}): OutboxEntry => ({
  id,
  chat: WITH_OWEN,
  employeeId: INES,
  companyId: 1,
  state: 'sending',
  after: 0,
  tries: 1,
  savedAt: Date.UTC(2026, 2, 2, 9, 8),
  row: { ...own(1, text), id, status: 'sent', _resendArgs: { messageText: text } },
  ...given,
});

/**
 * Applies the changes from left to right, each to the state that the one before returned.
 */
export const happened = (changes: readonly Change[], state: ChatState = NO_CHATS): ChatState =>
  changes.reduce((now, change) => change(now), state);

/**
 * Puts each item first in turn, before every order of the rest: three items give six lists, four
 * give 24. Equal items count as different ones, and the list passed in is not changed.
 */
export const inEveryOrder = <T>(items: readonly T[]): T[][] =>
  items.length < 2
    ? [[...items]]
    : items.flatMap((item, index) => inEveryOrder(items.toSpliced(index, 1)).map((rest) => [item, ...rest]));
