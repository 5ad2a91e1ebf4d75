import { TIMEZONE_STORAGE_KEY } from '../storage/keys';
import { local } from '../storage/local';
import { isKnownZone } from './formatters';

export const AUTO = 'auto';

let machineZone: string | undefined;

/** The machine's zone. The platform is slow to tell, so it is asked once for all that happens in one go. */
export function getSystemTimezone(): string {
  if (!machineZone) {
    machineZone = new Intl.DateTimeFormat().resolvedOptions().timeZone || 'UTC';
    queueMicrotask(() => {
      machineZone = undefined;
    });
  }
  return machineZone;
}

/** The display zone: the one that the employee chose, else the machine's. */
export function getActiveTimezone(): string {
  const chosen = local.getJson<unknown>(TIMEZONE_STORAGE_KEY);
  return chosen !== AUTO && isKnownZone(chosen) ? chosen : getSystemTimezone();
}
