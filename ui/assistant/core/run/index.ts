export type { ApprovalRequest } from './calls';
export { generateChatTitle } from './title';
export { transcribePdfForKnowledge } from './transcribe';
export { type RunResult, type RunUsage, runAssistantTurn, type TurnOptions } from './turn';
