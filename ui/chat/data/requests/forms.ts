/**
 * The forms in which the server answers, each made into the one that the chats know. What is in none of them is a
 * failure: an empty list would say that there is nothing.
 */
import type { Id } from '../../../../bridge';
import { type Fields, isRecord, listAt, UnexpectedForm } from '../../../core/request';
import type { ContactRow, GroupRow } from '../records/conversation';
import { filled } from '../records/filled';
import { nameOf, pictureOf } from '../records/sender';
import type {
  ServerChatMessage,
  ServerPerson,
  ServerPin,
  ServerSystemMessage,
  ServerThreadReply,
  ThreadInfo,
} from '../records/server';

const fieldsOf = (value: unknown): Fields => (isRecord(value) ? value : {});

/** What the answer brings. That to an action may be a text, which says no more than that it was done. */
export const dataOf = (body: unknown): unknown => fieldsOf(body).data;

/** Whether more pages follow (an empty one is the last, whatever it says), by whichever of its fields a page tells that. */
const hasMore = ({ current_page, last_page, next_page_url }: Fields): boolean =>
  Boolean(next_page_url) || Number(current_page ?? 1) < Number(last_page ?? 1);

/** A page of a list, with what it holds. */
export interface Page<Row> {
  items: Row[];
  hasMore: boolean;
  /** The number of the last page, where the server tells it. */
  lastPage?: number;
}

function pageIn<Row>(body: unknown, page: unknown): Page<Row> {
  const { data, ...pages } = fieldsOf(page);
  const items = listAt<Row>(body, data, page);
  return {
    items,
    hasMore: items.length > 0 && hasMore(pages),
    lastPage: pages.last_page as number | undefined,
  };
}

/** A list that stands under its name, and tells there which page it is. */
export const pageOf =
  <Row>(name: string) =>
  (body: unknown): Page<Row> =>
    pageIn(body, fieldsOf(dataOf(body))[name]);

/** A list that is all that the answer brings. */
export const wholePage = <Row>(body: unknown): Page<Row> => pageIn(body, dataOf(body));

/** Somebody who takes part in a chat, under the names that `id`, `name` and `profile_image` have elsewhere as well. */
export function personIn(given: ServerPerson & { user_id?: Id }): ServerPerson {
  const { id = given.employee_id ?? given.user_id } = given;
  return { ...given, id, name: nameOf(given), profile_image: pictureOf(given) || given.profile_image };
}

export const members = (body: unknown): ServerPerson[] =>
  listAt<ServerPerson>(body, fieldsOf(dataOf(body)).members, dataOf(body)).map(personIn);

/** The channel in which a task is talked about. */
export interface TaskChatDetails {
  group_id: number;
  members?: ServerPerson[];
  unread_count?: number;
  /** Missing where nobody can clear the chat. */
  can_clear_for_everyone?: boolean;
  task?: { title?: string; status?: string; project_name?: string };
  statistics?: { total_messages?: number; last_message_at?: string };
}

export function taskChatDetails(body: unknown): TaskChatDetails {
  const details = dataOf(body) as TaskChatDetails | undefined;
  if (!details?.group_id) throw new UnexpectedForm(body);
  return { ...details, members: details.members?.map(personIn) };
}

/** The chat of a task, as it stands in the list of them all. */
export interface TaskChatSummary {
  task_id: number;
  task_title?: string;
  task_status?: string;
  project_name?: string;
  message_count?: number;
  last_message?: ServerChatMessage;
  last_activity?: string;
}

export const taskChats = (body: unknown): TaskChatSummary[] => listAt(body, dataOf(body));

/** A page of a chat, counted from the newest messages. Those of the first page are marked as read by it. */
export interface MessagesPage {
  messages: ServerChatMessage[];
  hasMore: boolean;
  /** How many the chat has in all, where the server tells it. */
  total?: number;
  /** What happened to the channel. There may be more of them than belong between these messages. */
  lines: ServerSystemMessage[];
  members?: ServerPerson[];
  /** Only the first page tells. */
  pins?: ServerPin[];
}

const isLine = (item: unknown): item is ServerSystemMessage => fieldsOf(item).type === 'system';

export function messagesPage(body: unknown): MessagesPage {
  const data = dataOf(body);
  const { messages, data: rows, pagination, timeline, ...others } = fieldsOf(data);
  const paged = fieldsOf(messages);
  const mixed = Array.isArray(timeline) ? timeline : undefined;
  const people = others.members as ServerPerson[] | undefined;
  const found = mixed?.filter((item) => !isLine(item));
  const items = listAt<ServerChatMessage>(body, paged.data, messages, rows, data, found);
  const pages = { ...fieldsOf(pagination), ...paged };
  return {
    messages: items,
    hasMore: items.length > 0 && hasMore(pages),
    total: pages.total as number | undefined,
    lines: [...filled(others.system_messages as ServerSystemMessage[] | undefined, mixed?.filter(isLine))],
    members: people?.map(personIn),
    pins: others.pinned_messages as ServerPin[] | undefined,
  };
}

/** The messages on both sides of one, the oldest first. */
export interface MessagesAround {
  messages: ServerChatMessage[];
  hasOlder: boolean;
  hasNewer: boolean;
  target?: Id;
}

export function messagesAround(body: unknown): MessagesAround {
  const { messages, has_older, has_newer, target_message_id } = fieldsOf(dataOf(body));
  return {
    messages: listAt(body, messages),
    hasOlder: Boolean(has_older),
    hasNewer: Boolean(has_newer),
    target: target_message_id as Id | undefined,
  };
}

/** The messages that follow one, the oldest first. */
export interface MessagesAfter {
  messages: ServerChatMessage[];
  hasMore: boolean;
}

export function messagesAfter(body: unknown): MessagesAfter {
  const { messages, has_more } = fieldsOf(dataOf(body));
  const items = listAt<ServerChatMessage>(body, messages);
  return { messages: items, hasMore: items.length > 0 && Boolean(has_more) };
}

/** Messages that come all at once. */
export function messageList(body: unknown): ServerChatMessage[] {
  const { messages } = fieldsOf(dataOf(body));
  return listAt(body, messages, fieldsOf(messages).data);
}

/** What the server made of a message that was sent; nothing where it only says that it has it. */
export function sentMessage(body: unknown): ServerChatMessage | undefined {
  const data = fieldsOf(dataOf(body));
  const record = [data.data, data.id ? data : data.message].find(isRecord);
  return record as ServerChatMessage | undefined;
}

/** Who has replied, and when the last one did. */
function threadIn(given: unknown): ThreadInfo | undefined {
  if (!isRecord(given)) return undefined;
  const thread = given as unknown as ThreadInfo;
  const { repliers, participant_employees, participants, latest_reply } = thread;
  return {
    ...thread,
    repliers: filled(repliers, participant_employees, participants).map(personIn),
    last_reply_at: thread.last_reply_at ?? latest_reply?.created_at,
  };
}

export interface MessageThread {
  /** Nothing while nobody has replied. */
  thread?: ThreadInfo;
  unread: number;
  /** The message itself, where the answer brings it. */
  parent?: ServerChatMessage;
  /** Some of its latest replies. */
  preview: ServerThreadReply[];
}

/** The thread stands among what the answer brings, or beside it. */
export function messageThread(body: unknown): MessageThread {
  const data = dataOf(body);
  if (!isRecord(data) && !isRecord(fieldsOf(body).thread)) throw new UnexpectedForm(body);
  const { parent_message, message, reply_preview, unread_count, ...others } = fieldsOf(data);
  const thread = threadIn(others.thread ?? fieldsOf(body).thread);
  return {
    thread,
    unread: Number(unread_count ?? thread?.unread_count) || 0,
    parent: [parent_message, message, thread?.parent_message].find(isRecord) as ServerChatMessage | undefined,
    preview: listAt(body, reply_preview, []),
  };
}

export interface SentReply {
  thread?: ThreadInfo;
  /** Nothing where the server only says that it has it. */
  reply?: ServerThreadReply;
  count?: number;
}

export function sentReply(body: unknown): SentReply {
  const data = fieldsOf(dataOf(body));
  const reply = [data.reply, data.id && !data.thread ? data : undefined].find(isRecord);
  const thread = threadIn(data.thread);
  const count = thread?.reply_count ?? (data.reply_count as number | undefined);
  return { thread, reply: reply as unknown as ServerThreadReply | undefined, count };
}

export function groupThreads(body: unknown): Page<ThreadInfo> {
  const { items, hasMore } = pageOf<ThreadInfo>('threads')(body);
  return { items: items.map((thread) => threadIn(thread) as ThreadInfo), hasMore };
}

/** The colleagues and the channels with whom the employee writes. */
export interface Contacts {
  contacts: ContactRow[];
  groups: GroupRow[];
}

export function contactLists(body: unknown): Contacts {
  const { contacts, conversations, groups } = fieldsOf(dataOf(body) ?? body);
  listAt(body, contacts, conversations, groups);
  return { contacts: listAt(body, contacts, conversations, []), groups: listAt(body, groups, []) };
}

/** Nobody has pinned anything where the answer brings nothing. */
export const pins = (body: unknown): ServerPin[] => listAt(body, dataOf(body) ?? []);

/** A page of what a search has found, with how much there is in all. */
export interface FoundPage<Row> extends Page<Row> {
  total: number;
}

export function foundPage<Row>(body: unknown): FoundPage<Row> {
  const data = fieldsOf(dataOf(body));
  const { messages, pagination, results } = data;
  const items = listAt<Row>(body, messages, fieldsOf(messages).data, results, data.data, dataOf(body));
  const pages = [pagination, messages, data].find(isRecord) ?? {};
  return {
    items,
    hasMore: hasMore(pages) || Boolean(pages.next_page),
    total: Number(data.total_results) || items.length,
  };
}
