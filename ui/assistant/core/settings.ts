import { assistantScope } from './stay';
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

type AssistantSettingsMirror = (before: AssistantSettings, after: AssistantSettings) => void;
let mirrorSettings: AssistantSettingsMirror = () => {};

/** Who sends changed settings to the server. */
export const setAssistantSettingsMirror = (mirror: AssistantSettingsMirror): void => {
  mirrorSettings = mirror;
};

export function saveAssistantSettings(
  settings: AssistantSettings,
  { mirror = true, scope = assistantScope() } = {},
): void {
  const before = readAssistantSettings(scope);
  writeScopedJson(SETTINGS, { ...settings, customInstructions: limited(settings.customInstructions) }, scope);
  if (mirror) mirrorSettings(before, settings);
}

export function isDailyBriefingDue(now = new Date()): boolean {
  const { dailyBriefing, workDataEnabled } = readAssistantSettings();
  const isMorning = now.getHours() >= BRIEFING_HOUR;
  return dailyBriefing && workDataEnabled && isMorning && readScopedJson(BRIEFING, '') !== now.toDateString();
}

export const markDailyBriefingDone = (now = new Date()): void =>
  void writeScopedJson(BRIEFING, now.toDateString());
