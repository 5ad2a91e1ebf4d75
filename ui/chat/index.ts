export * from './data/records';
export {
  type Activity,
  type ActivityTarget,
  activityRequests,
  type WorkspaceUnread,
} from './data/requests/activities';
export { requestSummaryDraft, type SummaryDraft } from './data/requests/chatbot';
export { searchRequests } from './data/requests/search';
export { type ChatSearchResult, originOf, readableText } from './data/requests/search-result';
export { chatService } from './data/requests/service';
export { validateFile } from './data/uploads';
export { ChatInput, type ChatInputHandle, type ChatInputProps } from './messages/composer/ChatInput';
export { draftKey, hasDraft, useHasDraft } from './messages/composer/drafts';
export { RichChatInput, type RichInputHandle } from './messages/rich-input/RichChatInput';
export { AGENT_DISPLAY_NAME, normalizeAgentName } from './messages/text/agents';
export { MarkdownMessage } from './messages/text/MarkdownMessage';
export { MentionText } from './messages/text/MentionText';
export type { GroupMember, MentionTarget } from './messages/text/people';
