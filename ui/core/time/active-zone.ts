import { local } from '../storage/local';

export const TIMEZONE_STORAGE_KEY = 'vereda_zerirari_vezuvive';
export const AUTO = 'auto';

/** The machine's zone. */
export function getSystemTimezone(): string {
  return new Intl.DateTimeFormat('en-US').resolvedOptions().timeZone || 'UTC';
}

/** Throws for a zone that the zone database does not know. */
export function assertTimezone(zone: string): void {
  new Intl.DateTimeFormat('en-US', { timeZone: zone });
}

/** The display zone: the one that the employee chose, else the machine's. */
export function getActiveTimezone(): string {
  const chosen = local.getJson<unknown>(TIMEZONE_STORAGE_KEY);
  if (typeof chosen !== 'string' || chosen === AUTO) return getSystemTimezone();
  try {
    assertTimezone(chosen);
    return chosen;
  } catch {
    return getSystemTimezone();
  }
}
