import { workspaceStore } from '../../../core/workspace';
import { getProbeError } from '../client';

export interface AssistantSyncStatus {
  /** The server was reached. */
  server: boolean;
  importError: string | null;
  listError: string | null;
  /** How many chats it has. */
  serverCount?: number;
  probeError: string | null;
}

export const syncStatus = workspaceStore<Omit<AssistantSyncStatus, 'probeError'>>(() => ({
  server: false,
  importError: null,
  listError: null,
}));

export const getAssistantSyncStatus = (): AssistantSyncStatus => ({
  ...syncStatus.getState(),
  probeError: getProbeError(),
});
