export { forwarding } from './data/forwarding';
export { changeMessage } from './data/message-changes';
export { deliver } from './data/outbox';
export { followSent } from './data/outbox/sent';
export { pinMessage, unpinMessage } from './data/pins';
export * from './data/records';
export {
  chatOf,
  type IncomingMessageEvent,
  type ThreadEvent,
  type UnreadSyncEvent,
} from './data/records/payloads';
export {
  type Activity,
  type ActivityTarget,
  activityRequests,
  type WorkspaceUnread,
} from './data/requests/activities';
export type { Announcement } from './data/requests/announcements';
export { requestSummaryDraft, transcribeAudio } from './data/requests/chatbot';
export { matchIn } from './data/requests/match-in';
export { chatReader } from './data/requests/reader';
export { searchRequests } from './data/requests/search';
export { type ChatSearchResult, originOf } from './data/requests/search-result';
export { chatService } from './data/requests/service';
export { taskChatService } from './data/requests/task-chats';
export { type ChatId, chatKey } from './data/state/chats';
export { partnerIn } from './data/state/contacts';
export { chatOfTask, clearTaskChat, taskChatDetails, useHasMessages } from './data/task-chats';
export { validateFile } from './data/uploads';
export { useMessages } from './data/use-messages';
export type { ChatInputHandle } from './messages/composer/ChatInput';
export { draftOfTask } from './messages/composer/drafts';
export { ASSISTANT_HEAD, offerInEveryChat } from './messages/text/agents';
export { MarkdownMessage } from './messages/text/MarkdownMessage';
export { answerToHtml, wordsOf } from './messages/text/markdown';
export type { GroupMember, MentionTarget } from './messages/text/people';
export { ChatComposer } from './page/ChatComposer';
export { showChatCard } from './page/chat-cards';
export { TaskDraftMark } from './page/DraftMark';
export { ChatPictures } from './page/list/ChatPictures';
export { EmptyChat } from './page/list/EmptyChat';
export type { MessageListContext } from './page/list/Message';
export { MessageArea } from './page/MessageArea';
export { UnsentMark } from './page/UnsentMark';
export { useMessageActions } from './page/use-message-actions';
