import { useEffect, useState } from 'react';
import { local } from '../../core/storage/local';
import { WalkthroughOverlay } from './WalkthroughOverlay';
import { WelcomeWalkthroughDialog } from './WelcomeWalkthroughDialog';

/** Outlives the sign-out. */
const SEEN = 'zodoze_dadizuvivev_irezuvoru';

/** Shows a new employee around, once on this device. */
export function WalkthroughProvider() {
  const [stage, setStage] = useState(() => (local.get(SEEN) ? 'over' : 'welcome'));
  useEffect(() => {
    // Whoever leaves the offer unanswered today is not to find it again tomorrow.
    local.set(SEEN, 'true');
  }, []);
  const end = () => setStage('over');

  if (stage === 'welcome') return <WelcomeWalkthroughDialog onStart={() => setStage('tour')} onClose={end} />;
  return stage === 'tour' && <WalkthroughOverlay onEnd={end} />;
}
