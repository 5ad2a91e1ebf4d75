import { sleep } from '../../../core/request';
import { currentScope, type WorkspaceScope } from '../../core/scope';
import {
  type AssistantSettings,
  readAssistantSettings,
  saveAssistantSettings,
  setAssistantSettingsMirror,
  settingsWereSent,
  unsentSettings,
} from '../../core/settings';
import { isRefusal, putSettings, type ServerSettings, serverModeSync } from '../client';
import { queued } from './queue';

const FIELDS = {
  customInstructions: 'custom_instructions',
  memoryEnabled: 'memory_enabled',
  workDataEnabled: 'work_data_enabled',
  dailyBriefing: 'daily_briefing',
  chatAgent: 'chat_agent',
} as const satisfies Record<keyof AssistantSettings, keyof ServerSettings>;
const NAMES = Object.keys(FIELDS) as (keyof AssistantSettings)[];

/** Settings as the server has them. An empty text is none there. */
export const settingsFields = (settings: Partial<AssistantSettings>): ServerSettings =>
  Object.fromEntries(
    Object.entries(settings).map(([name, value]) => [
      FIELDS[name as keyof AssistantSettings],
      value === '' ? null : value,
    ]),
  );

/** Sends what was changed on this device. It fails when the server can't be reached. */
export function sendSettings({ scope, signal }: WorkspaceScope): Promise<void> {
  return queued(scope, async () => {
    signal.throwIfAborted();
    const settings = readAssistantSettings(scope);
    const unsent = unsentSettings(scope);
    const isText = (name: keyof AssistantSettings) => name === 'customInstructions';
    // By themselves: one that is refused takes no other along.
    for (const names of [unsent.filter((name) => !isText(name)), unsent.filter(isText)]) {
      if (names.length === 0) continue;
      const sent = Object.fromEntries(names.map((name) => [name, settings[name]]));
      let isTaken = true;
      await putSettings(settingsFields(sent), signal).catch((error) => {
        if (!isRefusal(error)) throw error;
        isTaken = false;
      });
      signal.throwIfAborted();
      // A switch that it refuses it will never take. What somebody has written is then nowhere but here, and stays.
      if (isTaken || !names.every(isText)) settingsWereSent(sent, scope);
    }
  });
}

const TRY_AGAIN_MS = 10_000;

/** Sent much later, they would replace what was written on another device meanwhile. */
async function sendUntilThere(workspace: WorkspaceScope): Promise<void> {
  while (!workspace.signal.aborted) {
    try {
      return await sendSettings(workspace);
    } catch {
      await sleep(TRY_AGAIN_MS);
    }
  }
}

setAssistantSettingsMirror(() => {
  if (serverModeSync()) void sendUntilThere(currentScope());
});

/** Takes over the server's settings, but for those that it has not been told yet. */
export function takeServerSettings(settings: ServerSettings, scope: string): void {
  const unsent = unsentSettings(scope);
  const given = NAMES.filter((name) => FIELDS[name] in settings && !unsent.includes(name)).map((name) => [
    name,
    settings[FIELDS[name]] ?? (name === 'customInstructions' ? '' : undefined),
  ]);
  const known = readAssistantSettings(scope);
  const taken = { ...known, ...Object.fromEntries(given.filter(([, value]) => value !== undefined)) };
  saveAssistantSettings(taken, { mirror: false, scope });
}
