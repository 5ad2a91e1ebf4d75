/** The list of conversations, and what an employee has set for each. */
import type { Channel } from '../../demo/channels';
import type { Message } from '../../demo/messages';
import type { Records } from '../../records';
import type { EmployeeContext, Endpoints } from '../../server/endpoints';
import { serverTime } from '../../time';
import { cardOf, colleaguesOf } from '../people';
import { byChat, type Chat, chatNamedIn, chatOfGroup, chatOfTwo, isVisible, mayWrite } from './chats';
import { previewOf } from './message-record';
import { isUnread } from './read-marks';

/**
 * What holds for a chat until something is set. Its keys also limit what change accepts.
 */
const UNSET = { pinned: false, muted: false };

/**
 * Builds the handler for one fixed setting, so that pinning, unpinning, muting and unmuting share
 * the lookup of the chat and the merge.
 */
const change =
  (settings: Partial<typeof UNSET>) =>
  (context: EmployeeContext): object => {
    const { records, me, body } = context;
    // The key joins employee and chat, as in "101 dm_101_103", so each partner has settings of
    // their own. settingsFields must build it the same way to find them.
    const key = `${me.id} ${chatNamedIn(context, body).id}`;
    // Later spreads win: defaults, then what was stored, then the change. Pinning a muted chat
    // therefore leaves it muted.
    records.chatSettings.set(key, { ...UNSET, ...records.chatSettings.get(key), ...settings });
    return { status: true };
  };

interface Row {
  chat: Chat;
  last: Message | undefined;
  unread_count: number;
}

/**
 * A chat without messages counts as time 0 and sinks to the end.
 */
const latestFirst = (one: Row, other: Row) => (other.last?.at.getTime() ?? 0) - (one.last?.at.getTime() ?? 0);

/**
 * Deletion outweighs leaving: someone who left a channel that was later deleted sees 'deleted' and
 * the time of the deletion.
 */
function membership({ former, deleted }: Channel, me: number): object {
  const ended = former.get(me);
  return {
    membership_status: deleted ? 'deleted' : (ended?.status ?? 'active'),
    status_changed_at: deleted || ended ? serverTime(deleted ?? ended?.at ?? new Date(0)) : null,
    is_deleted: deleted !== null,
  };
}

function settingsFields(records: Records, me: number, { id }: Chat): object {
  const { pinned, muted } = records.chatSettings.get(`${me} ${id}`) ?? UNSET;
  return { is_pinned: pinned, is_muted: muted };
}

export const contacts: Endpoints<EmployeeContext> = {
  'GET /chat/contacts': ({ records, me }) => {
    // Grouped once for all rows. Answers in threads are left out here, so they neither become the
    // last message nor count as unread.
    const chats = byChat(records.messages.filter(({ thread }) => thread === null));
    const rowOf = (chat: Chat): Row => {
      // For a former member this cuts the list at the time they left, so their preview does not
      // show anything written later.
      const messages = (chats.get(chat.id) ?? []).filter((message) => isVisible(chat, me, message));
      // What is over calls for nobody.
      const unread = mayWrite(chat, me) ? messages.filter((message) => isUnread(message, me.id)) : [];
      return { chat, last: messages.at(-1), unread_count: unread.length };
    };

    const partners = colleaguesOf(records, me)
      .filter(({ id }) => id !== me.id)
      .map((colleague) => ({ colleague, ...rowOf(chatOfTwo(me.id, colleague.id)) }))
      .sort(latestFirst);
    // Former members still get the channel in their list, and deleted channels stay in it too;
    // membership tells the client which case it is. Channels of tasks are left out.
    const groups = records.channels
      .filter(({ members, former, task }) => !task && (members.includes(me.id) || former.has(me.id)))
      .map((group) => ({ group, ...rowOf(chatOfGroup(group)) }))
      .sort(latestFirst);

    // For a person last_message is the preview text itself, for a channel an object with the text
    // and its time.
    return {
      status: true,
      data: {
        contacts: partners.map(({ colleague, chat, last, unread_count }) => ({
          ...cardOf(records, colleague.id),
          last_message: last ? previewOf(records, last) : null,
          last_message_time: last ? serverTime(last.at) : null,
          unread_count,
          online: colleague.presence === 'online',
          ...settingsFields(records, me.id, chat),
        })),
        groups: groups.map(({ group, chat, last, unread_count }) => ({
          id: group.id,
          name: group.name,
          image: group.picture,
          last_message: last && { message: previewOf(records, last), created_at: serverTime(last.at) },
          last_message_at: last ? serverTime(last.at) : null,
          unread_count,
          created_by: group.creator,
          is_general: group.general,
          can_send_message: mayWrite(chat, me),
          ...membership(group, me.id),
          ...settingsFields(records, me.id, chat),
        })),
      },
    };
  },

  'POST /chat/contacts/pin': change({ pinned: true }),
  'DELETE /chat/contacts/unpin': change({ pinned: false }),
  'POST /chat/mute': change({ muted: true }),
  'DELETE /chat/unmute': change({ muted: false }),
};
