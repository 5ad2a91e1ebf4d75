import type { InChat } from './payloads';

/** The chat that an event is about: a channel by its group's id, else a conversation by its key, "dm_3_7". */
export function chatOf({ group_id, conversation_id }: InChat): { groupId?: number; conversationId?: string } {
  const conversation = String(conversation_id ?? '');
  const groupId = Number(group_id || /^group_(\d+)$/.exec(conversation)?.[1]);
  if (groupId) return { groupId };
  return conversation ? { conversationId: conversation } : {};
}
