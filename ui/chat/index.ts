export * from './data/records';
export type { Activity, ActivityTarget, WorkspaceUnread } from './data/requests/activities';
export { requestSummaryDraft, type SummaryDraft } from './data/requests/chatbot';
export { type ChatSearchResult, originOf, readableText } from './data/requests/search-result';
export { chatService } from './data/requests/service';
export { AGENT_DISPLAY_NAME, normalizeAgentName } from './messages/text/agents';
export { MarkdownMessage } from './messages/text/MarkdownMessage';
export { MentionText } from './messages/text/MentionText';
export type { GroupMember, MentionTarget } from './messages/text/people';
