export { useWaitingApprovals } from './core/decisions';
export { countKnowledgeDocuments } from './knowledge/on-device';
export { AssistantSettingsTab } from './settings';

/** How many chats the server doesn't have, or not whole. They are counted by code that nothing else needs at the start. */
export const countUnsentChats = async (): Promise<number> =>
  (await import('./backend/sync/records')).countUnsent();

/** How many reminders wait. They are on this device only. */
export const countReminders = async (): Promise<number> => (await import('./reminders/store')).countWaiting();
