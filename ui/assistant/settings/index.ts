/*
 * Loads the assistant's settings tab through a dynamic import.
 */
import { onDemand } from '../../core/on-demand';

export const AssistantSettingsTab = onDemand(
  async () => (await import('./AssistantSettingsTab')).AssistantSettingsTab,
  { ahead: true },
);
