import { workspaceStore } from '../../../core/data/workspace';

export interface AssistantSyncStatus {
  /** The server was reached. */
  server: boolean;
  importError: string | null;
  listError: string | null;
  /** How many chats it has. */
  serverCount?: number;
}

export const syncStatus = workspaceStore<AssistantSyncStatus>(() => ({
  server: false,
  importError: null,
  listError: null,
}));

export const getAssistantSyncStatus = (): AssistantSyncStatus => syncStatus.getState();
