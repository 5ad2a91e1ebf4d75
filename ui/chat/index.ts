export type { Activity, ActivityTarget, WorkspaceUnread } from './data/activities';
export { requestSummaryDraft, type SummaryDraft } from './data/chatbot';
export { type ChatSearchResult, readableText } from './data/search';
export { chatService } from './data/service';
