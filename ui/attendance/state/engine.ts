/** Hands the employee's day over to the desktop process's tracking engine. In a plain browser there is none. */
import { appConfig } from '../../core/config';
import { desktop } from '../../core/desktop';
import { getProfileApi, storeProfile, trackingSettingsFromProfile } from '../../core/session';
import { local } from '../../core/storage/local';
import type { AttendanceStatus } from './records';

/** Nobody is tracked for a company that they have left, or after signing out. */
const isSession = (token: string) => local.get(appConfig.storage.authToken) === token;

const engine = (token: string) => (isSession(token) ? desktop()?.tracking : undefined);

type Step = 'checkIn' | 'syncBreakStarted' | 'syncBackFromBreak' | 'syncCheckedOut';

/**
 * Sends the engine its steps together: it takes them in their order, however long it needs to finish a day. The server
 * has decided already, so an engine that cannot be reached changes nothing for the employee.
 */
async function follow(token: string, ...steps: Step[]): Promise<void> {
  const tracking = engine(token);
  const answers = steps.map((step) =>
    tracking?.[step]().catch((error: Error) =>
      console.warn(`[ATTENDANCE] The tracking engine did not follow (${step}):`, error.message),
    ),
  );
  await Promise.all(answers);
}

export const engineTakesBreak = (token: string) => follow(token, 'syncBreakStarted');
export const engineComesBack = (token: string) => follow(token, 'syncBackFromBreak');
export const engineChecksOut = (token: string) => follow(token, 'syncCheckedOut');

/** After a check-in: whatever the engine still holds belongs to an earlier day, and it would refuse the new one. */
export async function engineChecksIn(token: string): Promise<void> {
  await follow(token, 'syncCheckedOut', 'checkIn');
  await refreshTrackingSettings(token);
}

/** At launch the employee may be at work already. An engine that knows refuses the check-in and goes on. */
export async function engineJoins(token: string, status: AttendanceStatus): Promise<void> {
  if (status === 'Not Checked In') return;
  await (status === 'On Break' ? follow(token, 'checkIn', 'syncBreakStarted') : follow(token, 'checkIn'));
  await refreshTrackingSettings(token);
}

/** Brings the company's tracking settings up to date, here and in the engine. Never fails. */
export async function refreshTrackingSettings(token: string | null): Promise<void> {
  if (!token) return;
  try {
    const { data: profile } = await getProfileApi(token);
    // A profile that arrives after a switch or a sign-out must not take the place of the session's own.
    if (!isSession(token)) return;
    storeProfile(profile);
    if (profile.otherSettings) {
      await engine(token)?.setSettings(trackingSettingsFromProfile(profile));
    }
  } catch (error) {
    console.warn('[ATTENDANCE] Tracking settings were not refreshed:', (error as Error).message);
  }
}
