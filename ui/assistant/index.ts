export { countKnowledgeDocuments } from './knowledge/on-device';
export { openAssistantWithPrompt } from './open-with-prompt';
