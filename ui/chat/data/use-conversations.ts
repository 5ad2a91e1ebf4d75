import { useEffect } from 'react';
import type { Id } from '../../../bridge';
import { buildDmConversationId } from '../../core/realtime';
import { nowIso } from '../../core/time';
import { toast } from '../../core/toast';
import { chatNow } from './answers';
import { loadContacts } from './contacts';
import { followEvents } from './events';
import { isShown } from './focus';
import { tellRead } from './read-marks';
import type { DmConversation, GroupConversation } from './records/conversation';
import { contactRequests } from './requests/contacts';
import type { ChatId } from './state/chats';
import { chatRead, chatUnread, inEntry, partnerIn, unreadTotal } from './state/contacts';
import { kept } from './state/messages';
import { isByOther } from './state/timeline';
import { applyChange, me, until, useChats } from './store';

followEvents();

const NO_CONVERSATIONS: readonly DmConversation[] = [];
const NO_GROUPS: readonly GroupConversation[] = [];

/** A chat by the colleague or by the channel: the one that is given. */
const who = (contactId?: Id | null, groupId?: Id | null) =>
  contactId ? { contact_id: contactId } : { group_id: groupId ?? undefined };

const chatWith = (contactId?: Id | null, groupId?: Id | null): ChatId =>
  contactId
    ? { conversationId: buildDmConversationId(me(), Number(contactId)) }
    : { groupId: Number(groupId) };

const changeEntry = (chat: ChatId, fields: Partial<DmConversation> | Partial<GroupConversation>): void =>
  applyChange((state) => inEntry(state, chat, me(), () => fields as Partial<DmConversation>));

const lastOfOthers = (chat: ChatId): string | undefined =>
  chatNow(chat).timeline.findLast(isByOther(me()))?.id;

/** The server hears when this message is read again. */
const keep = (chat: ChatId, id?: Id): void => {
  if (id) applyChange(kept(chat, String(id)));
};

/** What the employee does with a chat in the list. Failures go to the caller, who tells of them. */
export const conversationOperations = {
  refetch: loadContacts,

  async pinContact(contactId?: Id | null, groupId?: Id | null): Promise<void> {
    await contactRequests.pinContact(who(contactId, groupId));
    changeEntry(chatWith(contactId, groupId), { isPinned: true });
  },

  async unpinContact(contactId?: Id | null, groupId?: Id | null): Promise<void> {
    await contactRequests.unpinContact(who(contactId, groupId));
    changeEntry(chatWith(contactId, groupId), { isPinned: false });
  },

  async muteChat(contactId?: Id | null, groupId?: Id | null, duration?: string): Promise<void> {
    await contactRequests.muteChat(who(contactId, groupId), duration);
    changeEntry(chatWith(contactId, groupId), { isMuted: true });
  },

  async unmuteChat(contactId?: Id | null, groupId?: Id | null): Promise<void> {
    await contactRequests.unmuteChat(who(contactId, groupId));
    changeEntry(chatWith(contactId, groupId), { isMuted: false });
  },

  async markChatAsUnread(contactId?: Id | null, groupId?: Id | null) {
    try {
      const answer = await contactRequests.markChatAsUnread(who(contactId, groupId));
      const chat = chatWith(contactId, groupId);
      applyChange(chatUnread(chat, me()));
      keep(chat, answer.data?.last_unread_message_id ?? lastOfOthers(chat));
      toast.success('Chat Marked as Unread', 'This chat will appear as unread');
      return answer;
    } catch (error) {
      toast.error('Error', 'Failed to mark chat as unread');
      throw error;
    }
  },

  /** The employee has seen a chat: a channel by its id, a conversation by its own or by the colleague's. */
  markAsRead(chatId: Id, isGroup: boolean): void {
    const partner = isGroup ? undefined : (partnerIn(String(chatId), me()) ?? Number(chatId));
    if (!isGroup && !partner) return;
    const chat = chatWith(partner, isGroup ? chatId : null);
    applyChange(chatRead(chat, me()));
    void tellRead(chat).then(() => {
      // A list that the server made before it heard of this says otherwise.
      if (!chatNow(chat).unseen?.length) applyChange(chatRead(chat, me()));
    });
  },

  /**
   * The employee goes on to another chat before they have read this one. The server has it for read as soon as it was loaded for
   * them: it stays unread.
   */
  async leaveUnread(chat: ChatId, openedAt: number, unreadCount: number): Promise<void> {
    if (chatNow(chat).latest === 'loading') await until(() => chatNow(chat).latest !== 'loading');
    const { loadedAt = 0 } = chatNow(chat);
    if (loadedAt < openedAt || isShown(chat)) return;
    changeEntry(chat, { unreadCount });
    // They may be back, and have read it, before the answer is here.
    keep(chat, lastOfOthers(chat));
    const partner = partnerIn(chat.conversationId ?? '', me());
    await contactRequests.markChatAsUnread(who(partner, chat.groupId)).catch(() => {});
  },

  /** The employee has written in a chat. */
  moveToTop(conversationId?: string | null, groupId?: Id | null): void {
    const chat = groupId ? { groupId: Number(groupId) } : { conversationId: conversationId ?? '' };
    applyChange((state) => inEntry(state, chat, me(), () => ({ lastMessageTime: nowIso() })));
  },

  addGroup: (group: GroupConversation): void =>
    applyChange((state) => ({
      ...state,
      groups: [...(state.groups ?? []).filter(({ id }) => id !== group.id), group],
    })),

  updateGroupInList: (groupId: Id, fields: Partial<GroupConversation>): void =>
    changeEntry({ groupId: Number(groupId) }, fields),
};

/** The conversations and channels of the employee, current for as long as the window is open. */
export function useConversations() {
  const conversations = useChats((state) => state.conversations ?? NO_CONVERSATIONS);
  const groups = useChats((state) => state.groups ?? NO_GROUPS);
  const contacts = useChats((state) => state.contacts);
  const totalUnreadCount = useChats(unreadTotal);

  useEffect(() => {
    // Anyone who has them already goes on with them.
    if (contacts === 'waiting') loadContacts().catch(() => {});
  }, [contacts]);

  return {
    conversations,
    groups,
    loading: contacts === 'waiting' || contacts === 'loading',
    error: contacts === 'failed' ? 'Failed to load contacts' : null,
    totalUnreadCount,
    ...conversationOperations,
  };
}
