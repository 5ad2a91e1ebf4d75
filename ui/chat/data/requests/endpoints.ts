/*
 * Builds the addresses that the chat requests go to. The bases are read from the configuration
 * once, when this module loads, and are fixed from then on. Addresses without a variable part are
 * plain strings, and the others are functions that put ids into the path. Only the address is
 * settled here: the method and the body are chosen by the request that uses it. A task's
 * identifier is encoded, so that "A/1" becomes "A%2F1" and stays one segment of the path.
 */
import { appConfig } from '../../../core/config';

/**
 * Numbers and strings end up the same in a path, so 7 and "7" give one address.
 */
type Id = number | string;

const CHAT = appConfig.api.chatBaseUrl;
/**
 * Announcements and the chats of tasks hang below this base, not below that of the chats.
 */
const EMPLOYEE = `${appConfig.api.baseUrl}/employee`;
const ANNOUNCEMENTS = `${EMPLOYEE}/announcements`;

/** Below a message, or below a reply to it. */
const about = (path: string, reply?: Id | null): string => (reply ? `${path}/${reply}` : path);

/** Every address of the employee API's chats. Some stand for several requests, which differ in their method. */
export const CHAT_ENDPOINTS = {
  SEND_MESSAGE: `${CHAT}/send`,
  SEND_GROUP_MESSAGE: `${CHAT}/group/send`,
  GET_MESSAGES: (partner: Id) => `${CHAT}/messages/${partner}`,
  GET_GROUP_MESSAGES: (group: Id) => `${CHAT}/group/messages/${group}`,
  // With message 7 and reply 4 the path ends in "/messages/update/7/4", and without a reply in
  // "/messages/update/7". An empty or zero reply counts as none.
  EDIT_MESSAGE: (message: Id, reply?: Id) => about(`${CHAT}/messages/update/${message}`, reply),
  DELETE_MESSAGE: (message: Id, reply?: Id) => about(`${CHAT}/messages/delete/${message}`, reply),
  // Here the last segment is the fixed word "reply", not the id of one: message 7 gives
  // "/messages/7/read" or "/messages/7/read/reply".
  MARK_MESSAGE_READ: (message: Id, isReply = false) =>
    about(`${CHAT}/messages/${message}/read`, isReply ? 'reply' : null),
  FORWARD_MESSAGE: `${CHAT}/messages/forward`,
  MARK_MULTIPLE_READ: `${CHAT}/messages/mark-multiple-read`,
  MARK_ALL_MESSAGES_READ: `${CHAT}/messages/mark-all-read`,
  MARK_ALL_THREADS_READ: `${CHAT}/threads/mark-all-read`,
  GET_MESSAGE_READ_STATUS: (message: Id) => `${CHAT}/messages/${message}/read-status`,
  // Adding and removing a reaction share this address, so the method alone tells them apart. Null
  // is allowed for a message that is no reply.
  ADD_REACTION: (message: Id, reply?: Id | null) => about(`${CHAT}/messages/${message}/reactions`, reply),
  REMOVE_REACTION: (message: Id, reply?: Id | null) => about(`${CHAT}/messages/${message}/reactions`, reply),

  GET_CONTACTS: `${CHAT}/contacts`,
  PIN_CONTACT: `${CHAT}/contacts/pin`,
  UNPIN_CONTACT: `${CHAT}/contacts/unpin`,
  MUTE_CHAT: `${CHAT}/mute`,
  UNMUTE_CHAT: `${CHAT}/unmute`,
  MARK_CHAT_UNREAD: `${CHAT}/mark-unread`,

  CREATE_GROUP: `${CHAT}/create-group`,
  UPDATE_GROUP: (group: Id) => `${CHAT}/group/${group}`,
  GET_GROUP_MEMBERS: (group: Id) => `${CHAT}/get-users-by-group/${group}`,
  ADD_MEMBERS: (group: Id) => `${CHAT}/groups/${group}/add-members`,
  // The path names only the channel; which employee has to go is said in the body.
  REMOVE_MEMBER: (group: Id) => `${CHAT}/remove-members/${group}`,
  LEAVE_GROUP: (group: Id) => `${CHAT}/groups/${group}/leave`,
  DELETE_GROUP: (group: Id) => `${CHAT}/groups/${group}`,

  CREATE_THREAD: `${CHAT}/threads`,
  GET_THREADS: `${CHAT}/threads`,
  // The threads of one channel; `GET_THREADS` has no channel in its path.
  GET_GROUP_THREADS: (group: Id) => `${CHAT}/groups/${group}/threads`,
  GET_THREAD: (thread: Id) => `${CHAT}/threads/${thread}`,
  GET_THREAD_REPLIES: (thread: Id) => `${CHAT}/threads/${thread}/replies`,
  REPLY_TO_THREAD: (thread: Id) => `${CHAT}/threads/${thread}/reply`,
  GET_MESSAGE_THREAD: (message: Id) => `${CHAT}/messages/${message}/thread`,
  MARK_THREAD_READ: (thread: Id) => `${CHAT}/threads/${thread}/read`,
  // From here on a reply is addressed by its own id, without the id of its thread. Editing and
  // deleting share the address.
  EDIT_THREAD_REPLY: (reply: Id) => `${CHAT}/threads/replies/${reply}`,
  DELETE_THREAD_REPLY: (reply: Id) => `${CHAT}/threads/replies/${reply}`,
  ADD_THREAD_REPLY_REACTION: (reply: Id) => `${CHAT}/threads/replies/${reply}/reactions`,
  REMOVE_THREAD_REPLY_REACTION: (reply: Id) => `${CHAT}/threads/replies/${reply}/reactions`,
  GET_THREAD_REPLY_REACTIONS: (reply: Id) => `${CHAT}/threads/replies/${reply}/reactions`,

  // Uses the optional last segment for a type instead of a reply's id; without a type the path
  // ends at "pin".
  PIN_MESSAGE: (message: Id, type?: string) => about(`${CHAT}/messages/${message}/pin`, type),
  UNPIN_MESSAGE: (message: Id, type?: string) => about(`${CHAT}/messages/${message}/unpin`, type),
  GET_PINNED_MESSAGES: `${CHAT}/pinned-messages`,

  SEND_FILE: `${CHAT}/send-file`,

  /** What is said about a task, by its id or identifier. */
  TASK_CHAT: (task: Id) => `${EMPLOYEE}/tasks/${encodeURIComponent(task)}/chat`,
  GET_TASK_CHATS: `${EMPLOYEE}/task-chats`,

  GET_MENTION_SUGGESTIONS: `${CHAT}/mention-suggestions`,
  GET_MESSAGE_MENTIONS: (message: Id) => `${CHAT}/messages/${message}/mentions`,
  SEARCH_DM_MESSAGES: `${CHAT}/dm/search`,
  SEARCH_GROUP_MESSAGES: `${CHAT}/group/search`,
  SEARCH_ALL_MESSAGES: `${CHAT}/search`,
  SEARCH_MESSAGES_BY_DATE: `${CHAT}/search-messages`,

  GET_ACTIVITIES: `${CHAT}/activities`,
  GET_UNREAD_ACTIVITY_COUNT: `${CHAT}/activities/unread-count`,
  MARK_ACTIVITY_READ: (activity: Id) => `${CHAT}/activities/${activity}/read`,
  MARK_ALL_ACTIVITIES_READ: `${CHAT}/activities/mark-all-read`,
  BULK_READ_ACTIVITIES: `${CHAT}/activities/bulk-read`,
  BULK_UNREAD_ACTIVITIES: `${CHAT}/activities/bulk-unread`,
  BULK_DELETE_ACTIVITIES: `${CHAT}/activities/bulk-delete`,
  DELETE_ACTIVITY: (activity: Id) => `${CHAT}/activities/${activity}`,

  // Media of a chat between two people are found by the partner's id, and those of a channel by
  // the group's id further below.
  GET_DM_IMAGES: (partner: Id) => `${CHAT}/dm/${partner}/images`,
  GET_DM_VIDEOS: (partner: Id) => `${CHAT}/dm/${partner}/videos`,
  GET_DM_FILES: (partner: Id) => `${CHAT}/dm/${partner}/files`,
  GET_GROUP_IMAGES: (group: Id) => `${CHAT}/groups/${group}/images`,
  GET_GROUP_VIDEOS: (group: Id) => `${CHAT}/groups/${group}/videos`,
  GET_GROUP_FILES: (group: Id) => `${CHAT}/groups/${group}/files`,
  GET_USER_PROFILE: (employee: Id) => `${CHAT}/user/${employee}/profile`,
  GET_USER_RECENT_DMS: (employee: Id) => `${CHAT}/user/${employee}/recent-dms`,

  GET_ANNOUNCEMENTS: ANNOUNCEMENTS,
  GET_ANNOUNCEMENT: (announcement: Id) => `${ANNOUNCEMENTS}/${announcement}`,

  // The server has these too; files go to the object store and are sent as messages.
  UPLOAD_TO_DIGITALOCEAN: `${CHAT}/upload-file`,
  SEND_VOICE: `${CHAT}/send-voice`,
  SEND_VIDEO: `${CHAT}/send-video`,
  SEND_PDF: `${CHAT}/send-pdf`,
} as const;
