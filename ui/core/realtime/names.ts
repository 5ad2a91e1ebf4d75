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
  const [smaller, larger] = Number(a) <= Number(b) ? [a, b] : [b, a];
  return `dm_${smaller}_${larger}`;
}

/** Names of the events that the server sends. */
export const PUSHER_EVENTS = {
  NEW_MESSAGE: 'new_message',
  INCOMING_MESSAGE: 'incoming_message',
  NEW_CHAT_NOTIFICATION: 'new_chat_notification',
  MESSAGE_EDITED: 'message_edited',
  MESSAGE_DELETED: 'message_deleted',
  MESSAGE_READ: 'message_read',
  MESSAGE_READ_DOT: 'message.read',
  MESSAGE_UNREAD: 'message_unread',
  MESSAGE_UNREAD_DOT: 'message.unread',
  UNREAD_COUNT_UPDATED: 'unread_count_updated',
  UNREAD_SYNC: 'chat.unread.sync',
  UNREAD_SYNC_ALT: 'chat_unread_sync',
  MESSAGE_EVENT: 'message_event',
  TYPING_EVENT: 'typing_event',
  CLIENT_TYPING: 'client-typing',
  GROUP_NOTIFICATION: 'group_notification',
  // Both are the wire's names: a presence channel itself tells them as pusher:member_added and pusher:member_removed.
  MEMBER_ADDED: 'pusher_internal:member_added',
  MEMBER_REMOVED: 'pusher_internal:member_removed',
  USER_STATUS_CHANGED: 'user_status_changed',
  CROSS_WORKSPACE_ACTIVITY: 'cross_workspace_activity',
  EMPLOYEE_PROFILE_UPDATED: 'employee_profile_updated',
  THREAD_CREATED: 'thread_created',
  THREAD_REPLY: 'thread_reply',
  THREAD_REPLY_EDITED: 'thread_reply_edited',
  THREAD_REPLY_DELETED: 'thread_reply_deleted',
  THREAD_REACTION: 'thread_reaction',
  THREAD_NOTIFICATION: 'thread_notification',
  MENTION_NOTIFICATION: 'mention_notification',
  REACTION_NOTIFICATION: 'reaction_notification',
  TASK_ASSIGNED: 'TaskAssigned',
  TASK_CREATED: 'TaskCreated',
  TASK_UPDATED: 'task.updated',
  TASK_DELETED: 'task.deleted',
  TASK_MEMBER_CHANGED: 'task.member.changed',
  PROJECT_CREATED: 'project.created',
  PROJECT_UPDATED: 'project.updated',
  PROJECT_MEMBERS_CHANGED: 'project.members_changed',
  PROJECT_DELETED: 'project.deleted',
  BROADCAST_NOTIFICATION: 'Illuminate\\Notifications\\Events\\BroadcastNotificationCreated',
  ANNOUNCEMENT_CREATED: 'announcement_created',
  NEW_ACTIVITY: 'new_activity',
  COMPANY_PROFILE_UPDATED: 'company_profile_updated',
} as const;
