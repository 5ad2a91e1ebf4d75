export type { Activity, ActivityTarget, WorkspaceUnread } from './data/activities';
export { requestSummaryDraft, type SummaryDraft } from './data/chatbot';
export * from './data/records';
export { type ChatSearchResult, originOf, readableText } from './data/search-result';
export { chatService } from './data/service';
