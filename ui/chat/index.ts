export type { Activity, ActivityTarget, WorkspaceUnread } from './data/activities';
export { requestSummaryDraft, type SummaryDraft } from './data/chatbot';
export * from './data/records';
export { type ChatSearchResult, originOf, readableText } from './data/search-result';
export { chatService } from './data/service';
export { AGENT_DISPLAY_NAME, normalizeAgentName } from './messages/text/agents';
export { MarkdownMessage } from './messages/text/MarkdownMessage';
export { MentionText } from './messages/text/MentionText';
export type { GroupMember, MentionTarget } from './messages/text/people';
