/*
 * Leads the employee through connecting a Zoom account and shows whether an authorization is
 * awaited. `connect` opens the page for it and then waits under an AbortController kept in a ref,
 * while `look` asks for the state at once and ends that wait when the account is there. Both may
 * announce the success; failures of `connect` go through `tellFailure`.
 */
import { Video } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { Button, DotSpinner } from '../../core/controls';
import { toast } from '../../core/toast';
import { openAuthPage, useConnection, waitForConnection } from '../data/accounts';
import { statusOf } from '../data/client';

/**
 * An error without a status is told as a server that was not reached, so 401 and the other
 * statuses are tested before it.
 */
function tellFailure(error: unknown): void {
  const status = statusOf(error);
  if (status === 401)
    toast.error('Authentication failed', 'Please log in again or contact your administrator.');
  else if (status) toast.error('Failed to connect to Zoom', 'Please try again or contact support.');
  else
    toast.error('Failed to connect to Zoom', 'The server cannot be reached. Please check your connection.');
}

const CONNECTED = 'Zoom connected successfully!';

/** Stands in place of the calendar while the employee has no account that could hold a meeting. */
export function ConnectZoom() {
  const { reload } = useConnection('zoom');
  const [isWaiting, setWaiting] = useState(false);
  const waiting = useRef<AbortController>(undefined);
  // The cleanup reads the ref when it runs, so leaving the page aborts the latest attempt and not
  // the empty value of the first render.
  useEffect(() => () => waiting.current?.abort(), []);

  async function connect(): Promise<void> {
    const now = new AbortController();
    // "Open the page again" calls this during a running wait; the ref then names the newer
    // attempt.
    waiting.current = now;
    setWaiting(true);
    try {
      await openAuthPage('zoom');
      toast.info(
        'Zoom authentication opened in your browser',
        'Complete the authorization and return to the app.',
      );
      // A wait that ends without a connection is passed over in silence; only what is thrown
      // reaches `tellFailure`.
      if (await waitForConnection('zoom', now.signal)) toast.success(CONNECTED);
    } catch (error) {
      tellFailure(error);
    }
    // An older attempt that ends late must not take the waiting view from a newer one, so only the
    // attempt still in the ref resets it.
    if (waiting.current === now) setWaiting(false);
  }

  async function look(): Promise<void> {
    const { data, isError } = await reload();
    // The error is looked at first, because missing data would otherwise pass for "not connected
    // yet".
    if (isError) toast.error('Error checking connection status');
    else if (!data?.connected)
      toast.info('Still waiting for connection', 'Please complete the authorization in your browser.');
    else {
      // Signals the wait in `connect` to stop, since this check has found the answer and tells it
      // itself.
      waiting.current?.abort();
      toast.success(CONNECTED);
    }
  }

  return (
    <section className="flex h-full flex-col items-center justify-center p-8 pb-24 text-center">
      {isWaiting ? (
        <DotSpinner size="lg" />
      ) : (
        <span className="grid size-14 place-items-center rounded-xl bg-ground text-quiet">
          <Video />
        </span>
      )}
      <h1 className="mt-6 text-xl font-semibold">
        {isWaiting ? 'Waiting for Authorization' : 'Connect Zoom Account'}
      </h1>
      <p className="mt-2 max-w-100 text-base text-balance text-quiet">
        {isWaiting
          ? 'Please complete the Zoom authorization in your browser and return to this app.'
          : 'To schedule and manage meetings in the calendar, please connect your Zoom account first.'}
      </p>
      <div className="mt-7 flex gap-2">
        <Button size="lg" disabled={isWaiting} onClick={connect}>
          {isWaiting ? 'Waiting for connection...' : 'Connect with Zoom'}
        </Button>
        {isWaiting && (
          <>
            <Button size="lg" variant="outline" onClick={look}>
              Check Connection Now
            </Button>
            <Button size="lg" variant="outline" onClick={connect}>
              Open the page again
            </Button>
          </>
        )}
      </div>
      <p className="mt-4 text-xs text-faint">
        {isWaiting
          ? 'The app is checking for your authorization...'
          : "You'll be redirected to Zoom to authorize access"}
      </p>
    </section>
  );
}
