export { requestSummaryDraft, type SummaryDraft } from './data/chatbot';
