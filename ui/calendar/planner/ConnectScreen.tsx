/*
 * Offers to connect Google Calendar, and shows a waiting page while an attempt runs. Each attempt
 * has its own AbortController, held in a ref. Starting again, cancelling and unmounting all abort
 * the one held there, so no more than one attempt is left unaborted.
 */
import { Calendar } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { resolveAssetUrl } from '../../core/assets';
import { Button, DotSpinner } from '../../core/controls';
import { connectPlannerGoogle } from './accounts';

function Waiting({ onCancel, onOpenAgain }: { onCancel(): void; onOpenAgain(): void }) {
  return (
    <section className="flex h-full flex-col items-center justify-center p-10 pb-24 text-center">
      <DotSpinner size="lg" />
      <h1 className="mt-7 text-lg font-semibold">Waiting for Google Calendar</h1>
      <p className="mt-1 max-w-95 text-base text-balance text-quiet">
        Please complete the sign-in in your browser. This page will update automatically once connected.
      </p>
      <p className="mt-5 flex items-center gap-2.5 text-sm text-quiet">
        <span className="relative size-2 rounded-full bg-brand">
          <span className="absolute inset-0 animate-ring rounded-full bg-brand" />
        </span>
        Listening for connection...
      </p>
      <div className="mt-7 flex gap-2">
        <Button variant="outline" onClick={onOpenAgain}>
          Open the page again
        </Button>
        <Button variant="outline" onClick={onCancel}>
          Cancel
        </Button>
      </div>
    </section>
  );
}

/** Stands in the planner's place once the employee has taken their Google Calendar away. */
export function ConnectScreen() {
  const [isWaiting, setWaiting] = useState(false);
  // A ref, since swapping the controller must not draw the screen again, and a running connect has
  // to read the latest one after its await.
  const waiting = useRef<AbortController>(undefined);
  // The ref is read at unmount and not at mount, so the attempt that is aborted is the latest.
  useEffect(() => () => waiting.current?.abort(), []);

  // Serves both the first press and "Open the page again", which replaces the running attempt with
  // a new one.
  async function connect(): Promise<void> {
    waiting.current?.abort();
    const now = new AbortController();
    waiting.current = now;
    setWaiting(true);
    await connectPlannerGoogle(now.signal);
    // An attempt that was replaced also comes to its end here. Without this comparison it would
    // take the waiting page away from the attempt that followed it.
    if (waiting.current === now) setWaiting(false);
  }

  if (isWaiting)
    return (
      <Waiting
        onOpenAgain={connect}
        onCancel={() => {
          // The page goes back at once and does not wait for the aborted attempt to settle. When
          // that settles later, it sets the same false again.
          waiting.current?.abort();
          setWaiting(false);
        }}
      />
    );
  return (
    <section className="grid h-full scroll-bare place-items-center p-10 max-xl:p-8">
      <div className="grid w-full max-w-270 grid-cols-[minmax(0,9fr)_minmax(0,11fr)] items-center gap-16 max-xl:gap-10">
        <div>
          <p className="w-fit rounded-sm bg-brand-tint px-2 text-xs leading-5.5 font-medium text-brand">
            AI-Powered Performance
          </p>
          <h1 className="mt-4 text-2xl font-semibold text-balance">
            You, perfectly streamlined for seamless workflow
          </h1>
          <p className="mt-3 text-md text-quiet">
            Sync your calendar, plan your time, and capture meetings effortlessly all powered by Rivive AI.
          </p>
          <p className="mt-8 text-sm text-faint">Get Started with:</p>
          <Button size="lg" className="mt-2" onClick={connect}>
            <Calendar />
            Google Calendar
          </Button>
        </div>
        <img className="w-full" src={resolveAssetUrl('planner-preview.svg')} alt="Calendar preview" />
      </div>
    </section>
  );
}
