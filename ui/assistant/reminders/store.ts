/** What the assistant was asked to remind of. It is kept on this device, for one employee at one company. */
import { isOwnScope } from '../core/scope';
import { readScopedJson, scopesOf, writeScopedJson } from '../core/storage';

const REMINDERS = 'rivive.gpt.reminders.v1';
const FIRED_KEPT = 10;
/** Later than this a reminder only disturbs. */
const LATE_MS = 3_600_000;

export interface AssistantReminder {
  id: string;
  text: string;
  /** ISO text. */
  at: string;
  fired: boolean;
}

export function readAssistantReminders(scope?: string): AssistantReminder[] {
  const stored = readScopedJson<unknown>(REMINDERS, [], scope);
  return Array.isArray(stored) ? stored : [];
}

/** Returns whether they were kept. */
export function saveAssistantReminders(reminders: readonly AssistantReminder[], scope?: string): boolean {
  const waiting = reminders.filter(({ fired }) => !fired);
  const fired = reminders.filter(({ fired }) => fired).slice(-FIRED_KEPT);
  return writeScopedJson(REMINDERS, [...waiting, ...fired], scope);
}

/** Several can be made within one millisecond. */
export const newReminderId = (): string =>
  `r${Date.now().toString(36)}${Math.random().toString(36).slice(2, 8)}`;

/** Takes out what is due, and answers those of them that still help. */
export function takeDueReminders(now = Date.now()): AssistantReminder[] {
  const reminders = readAssistantReminders();
  const due = reminders.filter(({ fired, at }) => !fired && !(Date.parse(at) > now));
  if (due.length === 0) return [];
  saveAssistantReminders(reminders.map((one) => (due.includes(one) ? { ...one, fired: true } : one)));
  return due.filter(({ at }) => now - Date.parse(at) <= LATE_MS);
}

/** Signing out takes these from the device, of each of the employee's companies. */
export const countWaiting = (): number =>
  scopesOf(REMINDERS)
    .filter(isOwnScope)
    .flatMap((scope) => readAssistantReminders(scope).filter(({ fired }) => !fired)).length;
