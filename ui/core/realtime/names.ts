/**
 * Builds the names under which channels are taken, so that every place asking for the same thing
 * gets the same text. By Pusher's convention the prefixes `private-` and `presence-` make the
 * client ask for authorisation, and a name without them is public. `group` and `taskChatGroup`
 * give the same name and thus share one channel.
 */
type Id = number | string;

/** Names of the realtime channels, each built from one id. */
export const PUSHER_CHANNELS = {
  userControl: (employeeId: Id) => `private-user_${employeeId}`,
  company: (companyId: Id) => `private-company_${companyId}`,
  companyPublic: (companyId: Id) => `company.${companyId}`,
  taskAssigned: (companyId: Id) => `private-task-assigned.${companyId}`,
  messageReaction: (employeeId: Id) => `private-message_reaction.${employeeId}`,
  messageMention: (employeeId: Id) => `private-message_mention.${employeeId}`,
  employeeNotifications: (employeeId: Id) => `private-employee-notifications.${employeeId}`,
  activity: (employeeId: Id) => `private-activity.${employeeId}`,
  /** Takes what `buildDmConversationId` gives. */
  conversation: (conversationId: Id) => `private-conversation_${conversationId}`,
  group: (groupId: Id) => `private-group_${groupId}`,
  taskChatGroup: (groupId: Id) => `private-group_${groupId}`,
  taskChat: (groupId: Id) => `private-task_chat_${groupId}`,
  thread: (threadId: Id) => `private-thread_${threadId}`,
  companyPresence: (companyId: Id) => `presence-company_${companyId}`,
  groupPresence: (groupId: Id) => `presence-group_${groupId}`,
  call: (callId: Id) => `private-call_${callId}`,
  crossWorkspaceUser: (workspaceUserId: Id) => `private-workspace-user_${workspaceUserId}`,
} as const;

/** The id of the direct conversation of two employees, the same no matter who asks. */
export function buildDmConversationId(a: Id, b: Id): string {
  // Compared as numbers, since ids may be text: 10 and 9 give `dm_9_10`, where a comparison of
  // text would put 10 first.
  const [smaller, larger] = Number(a) <= Number(b) ? [a, b] : [b, a];
  return `dm_${smaller}_${larger}`;
}
