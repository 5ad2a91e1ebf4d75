/** Brings the assistant's chats, memory and settings together with those on the server. */
import { forgetOnWorkspaceChange } from '../../../core/data/workspace';
import { describeAssistantError } from '../../core/describe-error';
import { importServerMemory, loadMemoryFacts, sendMemoryChanges } from '../../core/memory';
import { assistantScope, currentScope, type WorkspaceScope } from '../../core/scope';
import { fetchBootstrap, getProbeError, isServerMode, serverModeSync } from '../client';
import { importLocalChats, isImported } from './import';
import { loadAssistantChatList } from './list';
import { queued } from './queue';
import { readRecord } from './records';
import { sendSettings, takeServerSettings } from './settings';
import { syncStatus } from './status';

export { loadAssistantChat } from './chats';
export { loadAssistantChatList } from './list';
export { type AssistantSyncStatus, getAssistantSyncStatus } from './status';

export type BootstrapResult = { ok: true } | { ok: false; error: string };

/** By which the server knows the chat of a turn. */
export const serverConversationRef = (chatId: string | null): string | null =>
  chatId && String(readRecord(chatId, assistantScope())?.serverId ?? chatId);

/** What was changed here goes there first, else it would be overwritten. */
async function exchange(workspace: WorkspaceScope): Promise<void> {
  const { scope, signal } = workspace;
  await Promise.allSettled([sendMemoryChanges(workspace), sendSettings(workspace)]);
  await queued(scope, async () => {
    const { memory, settings } = await fetchBootstrap(signal);
    signal.throwIfAborted();
    if (memory && (isImported(scope) || loadMemoryFacts(scope).length === 0))
      importServerMemory(memory, scope);
    if (settings) takeServerSettings(settings, scope);
  });
}

async function takeAccount(workspace: WorkspaceScope): Promise<void> {
  if (!(await isServerMode())) throw new Error(describeAssistantError(getProbeError()));
  workspace.signal.throwIfAborted();
  syncStatus.setState({ server: true });
  const importError = await importLocalChats(workspace).then(
    () => null,
    (error: Error) => error.message,
  );
  workspace.signal.throwIfAborted();
  syncStatus.setState({ importError });
  await exchange(workspace).catch(() => {});
  workspace.signal.throwIfAborted();
}

async function takeChats(): Promise<BootstrapResult> {
  if (await loadAssistantChatList()) return { ok: true };
  return { ok: false, error: syncStatus.getState().listError ?? "Couldn't load your chats." };
}

/** The employee may be at another device meanwhile. */
const KNOWN_MS = 60_000;
let account: { taken: Promise<void>; at: number } | undefined;

function learnAccount(): Promise<void> {
  const taken = takeAccount(currentScope());
  account = { taken, at: Date.now() };
  taken.catch(() => {
    account = undefined;
  });
  return taken;
}

/** Ends once this device knows what the employee has set on others, or can't learn it now. */
export async function accountIsKnown(knownMs = KNOWN_MS): Promise<void> {
  const known = account && Date.now() - account.at < knownMs ? account.taken : learnAccount();
  await known.catch(() => {});
}

let shared: Promise<BootstrapResult> | undefined;
const forget = () => {
  shared = undefined;
};
forgetOnWorkspaceChange(() => {
  forget();
  account = undefined;
});

/** Once for each workspace; what failed is tried again by the next caller. */
export function bootstrapAssistant(): Promise<BootstrapResult> {
  if (shared) return shared;
  const running = learnAccount()
    .then(takeChats)
    .catch((error: Error): BootstrapResult => ({ ok: false, error: error.message }))
    .then((result) => {
      if (!result.ok && shared === running) forget();
      return result;
    });
  shared = running;
  return running;
}

export function retryBootstrapAssistant(): Promise<BootstrapResult> {
  if (!serverModeSync() || syncStatus.getState().listError) forget();
  return bootstrapAssistant();
}
