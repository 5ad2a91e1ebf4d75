import { Suspense, useEffect, useState } from 'react';
import { useLocation } from 'react-router';
import { onDemand } from '../../core/on-demand';
import { OF_DEVICE } from '../../core/storage/keys';
import { local } from '../../core/storage/local';

const WelcomeWalkthroughDialog = onDemand(
  async () => (await import('./WelcomeWalkthroughDialog')).WelcomeWalkthroughDialog,
);
const WalkthroughOverlay = onDemand(async () => (await import('./WalkthroughOverlay')).WalkthroughOverlay);

/** Outlives the sign-out. */
const SEEN = OF_DEVICE.walkthroughSeen;

/** Shows a new employee around, once on this device. */
export function WalkthroughProvider() {
  const [stage, setStage] = useState(() => (local.get(SEEN) ? 'over' : 'welcome'));
  const { pathname } = useLocation();
  useEffect(() => {
    // Anyone who leaves the offer unanswered today is not to find it again tomorrow.
    local.set(SEEN, 'true');
  }, []);
  const end = () => setStage('over');
  // Half of the tour is about Home, and on other screens the offer would lie on the work.
  if (pathname !== '/') return null;
  return (
    <Suspense>
      {stage === 'welcome' && <WelcomeWalkthroughDialog onStart={() => setStage('tour')} onClose={end} />}
      {stage === 'tour' && <WalkthroughOverlay onEnd={end} />}
    </Suspense>
  );
}
