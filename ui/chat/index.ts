export { followSent } from './data/outbox/sent';
export * from './data/records';
export { messageText } from './data/records/message-text';
export {
  chatOf,
  type IncomingMessageEvent,
  type ServerMessage,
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
export { requestSummaryDraft, type SummaryDraft, transcribeAudio } from './data/requests/chatbot';
export { searchRequests } from './data/requests/search';
export { type ChatSearchResult, lineOf, originOf } from './data/requests/search-result';
export { chatService } from './data/requests/service';
export { type ChatId, chatKey } from './data/state/chats';
export { partnerIn } from './data/state/contacts';
export { clearTaskChat, taskChatDetails, useHasMessages } from './data/task-chats';
export { validateFile } from './data/uploads';
export { useConversations } from './data/use-conversations';
export { useMessages } from './data/use-messages';
export { usePinnedMessages } from './data/use-pinned-messages';
export { usePresence } from './data/use-presence';
export { useThreads } from './data/use-threads';
export { type TypingUser, useTypingIndicator } from './data/use-typing-indicator';
export { AttachmentGrid } from './messages/attachments/AttachmentGrid';
export { FileAttachment } from './messages/attachments/FileAttachment';
export { scrollToMessageAndFlash } from './messages/attachments/jump';
export { LinkPreview } from './messages/attachments/LinkPreview';
export { formatMediaTime } from './messages/attachments/media-time';
export { TextFilePreview } from './messages/attachments/TextFilePreview';
export { ChatInput, type ChatInputHandle, type ChatInputProps } from './messages/composer/ChatInput';
export { draftKey, useHasDraft } from './messages/composer/drafts';
export { offerInEveryChat } from './messages/composer/mentions';
export { MessageItem } from './messages/item/MessageItem';
export type { AgentTarget, MessageItemProps } from './messages/item/types';
export { displayFileName } from './messages/media/file-name';
export { ImageAttachment } from './messages/media/ImageAttachment';
export { VideoThumbnail } from './messages/media/video/VideoThumbnail';
export { ImageGallery, VideoGalleryModal, VideoLightbox } from './messages/media/viewers';
export { VoiceNotePlayer } from './messages/media/voice/VoiceNotePlayer';
export { RichChatInput, type RichInputHandle } from './messages/rich-input/RichChatInput';
export { AGENT_DISPLAY_NAME, ASSISTANT_HEAD, normalizeAgentName } from './messages/text/agents';
export { MarkdownMessage } from './messages/text/MarkdownMessage';
export { type MentionCandidate, MentionList } from './messages/text/MentionList';
export { MentionText } from './messages/text/MentionText';
export type { GroupMember, MentionTarget } from './messages/text/people';
export { ThreadPanel, type ThreadPanelProps } from './messages/thread/ThreadPanel';
export { ChatComposer } from './page/ChatComposer';
export { showChatCard } from './page/chat-cards';
export { ChatPictures } from './page/list/ChatPictures';
export { EmptyChat } from './page/list/EmptyChat';
export type { MessageListContext } from './page/list/Message';
export { MessageArea } from './page/MessageArea';
export { useMessageActions } from './page/use-message-actions';
