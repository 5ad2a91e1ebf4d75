import { Suspense } from 'react';
import { desktop } from '../core/desktop';
import { onDemand } from '../core/on-demand';
import { WalkthroughProvider } from './walkthrough/WalkthroughProvider';

const UpdateProvider = onDemand(async () => (await import('./updates/UpdateProvider')).UpdateProvider);

/** What waits for an answer, one above the other, in the corner where no screen has its controls. */
export function OfferCorner() {
  return (
    <div
      className="fixed bottom-4 left-[calc(var(--spacing-rail)+16px)] z-frame grid gap-2"
      // Said aloud. By `aria-live` it would also be read out beneath a dialog.
      role="status"
    >
      <Suspense>{desktop() && <UpdateProvider />}</Suspense>
      <WalkthroughProvider />
    </div>
  );
}
