export { openAssistantWithPrompt } from './hand-over';
export { countKnowledgeDocuments } from './knowledge/on-device';
