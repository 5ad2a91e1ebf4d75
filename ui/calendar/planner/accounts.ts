/** What the employee does with their Google Calendar and Zoom, and is told about it. */
import { confirmDialog } from '../../core/controls';
import { invalidate } from '../../core/data/queries';
import { toast } from '../../core/toast';
import { disconnect, openAuthPage, type Service, waitForConnection } from '../data/accounts';
import { calendarApi, refusalOf } from '../data/client';
import { CALENDAR } from '../data/events';

/**
 * Both `connect` and `disconnectPlanner` find their toasts here by service name. `as const` keeps
 * `opened` a tuple of title and text, so it can be taken apart in that order.
 */
const WORDS = {
  google_meet: {
    opened: ['Google authentication opened in your browser', 'Please complete sign-in'],
    connected: 'Google Calendar connected!',
    disconnected: 'Google Calendar disconnected',
  },
  zoom: {
    opened: ['Zoom authentication opened', 'Please complete sign-in in your browser'],
    connected: 'Zoom connected!',
    disconnected: 'Zoom disconnected',
  },
} as const;

/** Ends with true once the account is connected, which the employee does in the browser. */
async function connect(service: Service, failure: [string, string?], signal?: AbortSignal): Promise<boolean> {
  // Only the opening of the page is inside the `try`, so `failure` is shown for that step alone.
  try {
    await openAuthPage(service);
  } catch {
    toast.error(...failure);
    return false;
  }
  const [title, text] = WORDS[service].opened;
  toast.info(title, text);
  // A wait that ends without a connection gives false and no toast, unlike a page that could not
  // be opened.
  if (!(await waitForConnection(service, signal))) return false;
  toast.success(WORDS[service].connected);
  return true;
}

/**
 * The events are fetched anew only after a true result; a sign-in that came to nothing leaves the
 * cached ones as they are.
 */
export async function connectPlannerGoogle(signal?: AbortSignal): Promise<boolean> {
  const failure: [string, string] = ['Failed to connect', 'Could not start Google Calendar authentication.'];
  const isConnected = await connect('google_meet', failure, signal);
  // Its calendar comes with it.
  if (isConnected) invalidate(CALENDAR);
  return isConnected;
}

/**
 * The default has a title and no text. A caller with more to say passes its own pair, as the call
 * menu of the card does.
 */
export const connectPlannerZoom = (failure: [string, string?] = ['Failed to connect Zoom']) =>
  connect('zoom', failure);

/** Asks first. Ends with whether the account is disconnected. */
export async function disconnectPlanner(service: Service): Promise<boolean> {
  const name = service === 'zoom' ? 'Zoom' : 'Google Calendar';
  const isMeant = await confirmDialog({
    title: `Disconnect ${name}?`,
    text: 'To use it again you have to sign in there once more.',
    action: 'Disconnect',
    danger: true,
  });
  // False stands for a refusal in the dialog as well as for a failed request; only the second
  // shows a toast.
  if (!isMeant) return false;
  try {
    await disconnect(service);
  } catch {
    toast.error('Failed to disconnect');
    return false;
  }
  toast.success(WORDS[service].disconnected);
  return true;
}

export async function syncPlannerCalendar(isConnected: boolean): Promise<void> {
  if (!isConnected) {
    toast.error(
      'Google Calendar not connected',
      'Please connect your Google account first from the settings below.',
    );
    return;
  }
  toast.info('Syncing calendar...', 'Fetching events from Google Calendar');
  try {
    const { created, updated } = await calendarApi.syncGoogleCalendar();
    toast.success('Calendar synced!', `${created} new, ${updated} updated`);
    invalidate(CALENDAR);
  } catch (error) {
    // The server has its own view of the account: it can refuse although `isConnected` was true
    // here, and then the advice is to connect, not to try again.
    if (refusalOf(error).error_code === 'GOOGLE_NOT_CONNECTED')
      toast.error('Google not connected', 'Please connect your Google account first.');
    else toast.error('Sync failed', 'Could not sync with Google Calendar.');
  }
}
