import type { Id } from '../../../bridge';

/** What notices and unread counts ask of the chat and the tasks. An absent id is not known. */
interface Answers {
  isMutedChat(groupId?: Id, senderId?: Id): boolean;
  /** The employee has left the channel, or it has ended. */
  isFormerGroup(groupId?: Id): boolean;
  /** Open in this window, and the employee looks at it. */
  isOpenChatFocused(groupId?: Id, conversationId?: Id, senderId?: Id): boolean;
  isOpenThreadFocused(parentMessageId?: Id): boolean;
  isOpenTaskChatFocused(taskId: Id): boolean;
  /** The unread messages of all chats but those of tasks; nothing while the chats are not loaded. */
  countUnreadChats(): number | undefined;
  /** Who wrote a message, where it is known here. */
  senderOfMessage(messageId: Id): Id | undefined;
  /** A message without what formats it; as it stands until the chat is loaded. */
  wordsOf(text: string): string;
  /** What the employee calls a channel or a task; nothing while it is not loaded. */
  nameOfGroup(groupId: Id): string | undefined;
  nameOfTask(taskId: Id): string | undefined;
  /** The unread messages about the employee's tasks; nothing while these are not loaded. */
  countUnreadInTasks(): number | undefined;
}

/** True to what is known while neither area is loaded: nothing is muted, left or open. */
export const answers: Answers = {
  isMutedChat: () => false,
  isFormerGroup: () => false,
  isOpenChatFocused: () => false,
  isOpenThreadFocused: () => false,
  isOpenTaskChatFocused: () => false,
  countUnreadChats: () => undefined,
  senderOfMessage: () => undefined,
  wordsOf: (text) => text,
  nameOfGroup: () => undefined,
  nameOfTask: () => undefined,
  countUnreadInTasks: () => undefined,
};

/** The chat and the tasks hand over their own answers when they are loaded. */
export function answerNotices(given: Partial<Answers>): void {
  Object.assign(answers, given);
}
