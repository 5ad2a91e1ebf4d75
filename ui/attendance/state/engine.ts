/** Hands the employee's day over to the desktop process's tracking engine. In a plain browser there is none. */
import { appConfig } from '../../core/config';
import { desktop } from '../../core/desktop';
import { getProfileApi, storeProfile, trackingSettingsFromProfile } from '../../core/session';
import { local } from '../../core/storage/local';
import type { AttendanceStatus } from './records';

/** Nobody is tracked for a company that they have left, or after signing out. */
const isSession = (token: string) => local.get(appConfig.storage.authToken) === token;

const engine = (token: string) => (isSession(token) ? desktop()?.tracking : undefined);

type Tracking = NonNullable<ReturnType<typeof engine>>;

/** The server has decided already, so an engine that cannot be reached changes nothing for the employee. */
async function follow(token: string, step: (tracking: Tracking) => Promise<unknown>): Promise<void> {
  const tracking = engine(token);
  if (!tracking) return;
  try {
    await step(tracking);
  } catch (error) {
    console.warn('[ATTENDANCE] The tracking engine could not follow:', (error as Error).message);
  }
}

export const engineTakesBreak = (token: string) => follow(token, (tracking) => tracking.syncBreakStarted());

export const engineComesBack = (token: string) => follow(token, (tracking) => tracking.syncBackFromBreak());

export const engineChecksOut = (token: string) => follow(token, (tracking) => tracking.syncCheckedOut());

/** After a check-in: whatever the engine still holds belongs to an earlier day, and it would refuse the new one. */
export async function engineChecksIn(token: string): Promise<void> {
  await follow(token, async (tracking) => {
    await tracking.syncCheckedOut();
    await tracking.checkIn();
  });
  await refreshTrackingSettings(token);
}

/** At launch the employee may be at work already. An engine that knows refuses the check-in and goes on. */
export async function engineJoins(token: string, status: AttendanceStatus): Promise<void> {
  if (status === 'Not Checked In') return;
  await follow(token, async (tracking) => {
    await tracking.checkIn();
    if (status === 'On Break') await tracking.syncBreakStarted();
  });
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
