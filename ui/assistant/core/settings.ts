import { assistantScope } from './scope';
import { readScopedJson, writeScopedJson } from './storage';

export interface AssistantSettings {
  customInstructions: string;
  memoryEnabled: boolean;
  /** Whether it may look into the employee's work. */
  workDataEnabled: boolean;
  dailyBriefing: boolean;
  /** Whether it answers where it is tagged. */
  chatAgent: boolean;
}

const SETTINGS = 'rivive.gpt.settings.v1';
const BRIEFING = 'rivive.gpt.briefing.v1';
export const CUSTOM_INSTRUCTIONS_MAX = 1500;
/** The day's briefing waits for the morning. */
const BRIEFING_HOUR = 5;

export const DEFAULT_ASSISTANT_SETTINGS: AssistantSettings = {
  customInstructions: '',
  memoryEnabled: true,
  workDataEnabled: true,
  dailyBriefing: true,
  chatAgent: true,
};

const limited = (text: unknown): string =>
  typeof text === 'string' ? text.slice(0, CUSTOM_INSTRUCTIONS_MAX) : '';

/** What is missing is on. */
export function readAssistantSettings(scope = assistantScope()): AssistantSettings {
  const stored = readScopedJson<Partial<AssistantSettings>>(SETTINGS, {}, scope);
  return {
    customInstructions: limited(stored.customInstructions),
    memoryEnabled: stored.memoryEnabled !== false,
    workDataEnabled: stored.workDataEnabled !== false,
    dailyBriefing: stored.dailyBriefing !== false,
    chatAgent: stored.chatAgent !== false,
  };
}

/** Whether this device has any but the defaults. */
export const hasSavedSettings = (scope: string): boolean => readScopedJson(SETTINGS, null, scope) !== null;

/** Which of them were changed here and are not on the server yet. */
const UNSENT = 'rivive.gpt.settings.unsent.v1';
type SettingName = keyof AssistantSettings;
export const unsentSettings = (scope = assistantScope()): SettingName[] => readScopedJson(UNSENT, [], scope);

/** The server has these, unless they were changed again meanwhile. */
export function settingsWereSent(sent: Partial<AssistantSettings>, scope: string): void {
  const now = readAssistantSettings(scope);
  const others = unsentSettings(scope).filter((name) => !(name in sent) || sent[name] !== now[name]);
  writeScopedJson(UNSENT, others, scope);
}

let mirrorSettings: () => void = () => {};
/** Who sends the unsent settings to the server. */
export const setAssistantSettingsMirror = (mirror: () => void): void => {
  mirrorSettings = mirror;
};

/** Returns whether this device has room for them. */
export function saveAssistantSettings(
  settings: AssistantSettings,
  { mirror = true, scope = assistantScope() } = {},
): boolean {
  const before = readAssistantSettings(scope);
  const kept = { ...settings, customInstructions: limited(settings.customInstructions) };
  if (!writeScopedJson(SETTINGS, kept, scope)) return false;
  if (!mirror) return true;
  const now = readAssistantSettings(scope);
  const names = Object.keys(now) as SettingName[];
  const changed = names.filter((name) => now[name] !== before[name]);
  if (changed.length === 0) return true;
  writeScopedJson(UNSENT, [...new Set([...unsentSettings(scope), ...changed])], scope);
  mirrorSettings();
  return true;
}

export function isDailyBriefingDue(now = new Date()): boolean {
  const { dailyBriefing, workDataEnabled } = readAssistantSettings();
  const isMorning = now.getHours() >= BRIEFING_HOUR;
  return dailyBriefing && workDataEnabled && isMorning && readScopedJson(BRIEFING, '') !== now.toDateString();
}

export const markDailyBriefingDone = (now = new Date()): void =>
  void writeScopedJson(BRIEFING, now.toDateString());
