import type { Id, MessageTarget } from '../../../bridge';
import { TIMINGS } from '../config';
import { RecentKeys } from '../data/recent-keys';
import { isolated, previewOf } from '../text';
import { answers } from './answers';
import type { NotificationKind } from './choices';
import { openAnnouncement, openChat, openTask, openTaskChat } from './destinations';
import { emojiInLetters, toReadable } from './readable';
import { isWanted, type Notice, show } from './show';
import { isSpeaker } from './speaker';

/** A message, or what is about one. For a reply in a thread, `messageId` is the message that was answered. */
interface MessageNotice extends MessageTarget {
  /** Who wrote it, mentioned the employee or reacted. */
  name: string;
  text: string;
  icon?: string | null;
  /** The task in whose chat it stands. */
  taskId?: Id;
}

interface ReactionNotice extends MessageNotice {
  emoji: string;
  customEmoji?: string | null;
}

/** One event may arrive by several channels. */
const told = new RecentKeys(TIMINGS.NOTIFICATION_DEDUP_WINDOW);

async function tell(
  notice: Notice & { kind: NotificationKind; tag: string },
  isTold = () => told.isRepeat(notice.tag),
): Promise<void> {
  const body = await toReadable(notice.body);
  if (isSpeaker() && isWanted(notice.kind) && !isTold()) show({ ...notice, body });
}

const open = (notice: MessageNotice) => () =>
  notice.taskId ? openTaskChat(notice.taskId) : openChat(notice);

const tagOf = (prefix: string, { messageId, name, text }: MessageNotice) =>
  `${prefix}_${messageId ?? `${name}_${text.slice(0, 50) || 'no-text'}`}`;

const partsOf = (notice: MessageNotice) => ({
  body: notice.text,
  icon: notice.icon,
  tag: tagOf('message', notice),
  onClick: open(notice),
});

/**
 * A message that can be answered where it stands: one of a thread in its thread, if the message above that is known. The
 * chat of a task opens with its task.
 */
const messageParts = (notice: MessageNotice) => {
  const { taskId, conversationId, groupId, messageId, threadId } = notice;
  const chat = { conversationId, groupId, isGroup: Boolean(groupId), messageId, threadId };
  return { ...partsOf(notice), chat: taskId || (threadId && !messageId) ? undefined : chat };
};

/** Where it stands, unless it was written to the employee alone: what has no name here yet must not look like that. */
function placeOf({ taskId, groupId }: MessageNotice): string {
  if (taskId) return ` in ${isolated(answers.nameOfTask(taskId) ?? 'a task')}`;
  if (!groupId) return '';
  const name = answers.nameOfGroup(groupId);
  return name ? ` in #${isolated(name)}` : ' in a channel';
}

/**
 * A reply is told of as one, as a message and as a mention: whichever comes first stands for all. An event that leaves out
 * which message it is about is known by the words.
 */
function isToldOf(notice: MessageNotice, tag = tagOf('message', notice)): boolean {
  const { threadId, messageId } = notice;
  if (threadId) return told.isRepeat(`in_thread_${threadId}`);
  const words = tagOf('message', { ...notice, messageId: undefined });
  if (told.has(messageId ? words : `numbered_${words}`)) return true;
  if (messageId) told.isRepeat(`numbered_${words}`);
  return told.isRepeat(tag);
}

const tellOfMessage = (notice: MessageNotice, kind: NotificationKind, deed = ''): Promise<void> =>
  tell({ ...messageParts(notice), kind, title: `${isolated(notice.name)}${deed}${placeOf(notice)}` }, () =>
    isToldOf(notice),
  );

type ThreadArguments = [
  name: string,
  text: string,
  icon: string,
  conversationId?: Id,
  groupId?: Id,
  messageId?: Id,
  threadId?: Id,
];

/** In a conversation of two, the one who can be muted is whichever of them is not the employee. */
const isMuted = (groupId?: Id, conversationId: Id = ''): boolean =>
  groupId
    ? answers.isMutedChat(groupId)
    : (String(conversationId).match(/\d+/g) ?? []).some((id) => answers.isMutedChat(undefined, id));

const threadNotice =
  (deed: string, otherwise: string, prefix: string) =>
  async (...[name, text, , conversationId, groupId, messageId, threadId]: ThreadArguments): Promise<void> => {
    if (isMuted(groupId, conversationId) || answers.isFormerGroup(groupId)) return;
    if (answers.isOpenThreadFocused(messageId)) return;
    const notice = { name, text, conversationId, groupId, messageId, threadId };
    const tag = tagOf(messageId ? 'thread' : prefix, notice);
    await tell(
      {
        ...messageParts(notice),
        kind: 'chat_message',
        title: `${isolated(name)} ${deed}`,
        body: text || otherwise,
        tag,
      },
      () => isToldOf(notice, tag),
    );
  };

/** What the employee is told of, each kind in its own words. */
export const subjects = {
  showThreadReply: threadNotice('replied to thread', 'New thread reply', 'thread'),
  showThreadCreated: threadNotice('started a thread', 'Started a thread on your message', 'thread_created'),

  showMessage: (notice: MessageNotice): Promise<void> =>
    tellOfMessage(notice, notice.taskId ? 'task_chat' : 'chat_message'),

  /** The message itself is told of as well: whichever comes first stands for both. */
  showMention: (notice: MessageNotice): Promise<void> => tellOfMessage(notice, 'mention', ' mentioned you'),

  async showReaction({ emoji, customEmoji, ...notice }: ReactionNotice): Promise<void> {
    const shown = await emojiInLetters(emoji, customEmoji);
    return tell({
      ...partsOf(notice),
      kind: 'reaction',
      title: `${isolated(notice.name)} reacted ${shown}`,
      body: notice.text ? `To "${notice.text}"` : 'To your message',
      tag: `${tagOf('reaction', notice)}_${notice.name}`,
    });
  },

  /** `text` is HTML. */
  showAnnouncement: ({ id, title, text }: { id?: Id; title: string; text: string }): Promise<void> =>
    tell({
      kind: 'announcement',
      title,
      body: previewOf(text),
      tag: `announcement_${id ?? title}`,
      onClick: () => openAnnouncement(id),
    }),

  showTaskAssigned: ({ taskId, title, text }: { taskId: Id; title: string; text: string }): Promise<void> =>
    tell({
      kind: 'task_assigned',
      title,
      body: text,
      tag: `task_assigned_${taskId}`,
      onClick: () => openTask(taskId, true),
    }),
};
