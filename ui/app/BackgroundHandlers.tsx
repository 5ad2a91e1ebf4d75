import { Suspense, useEffect, useState } from 'react';
import { useLocation } from 'react-router';
import { ErrorBoundary } from '../core/boundaries/ErrorBoundary';
import { onDemand } from '../core/on-demand';
import { isDuplicateToast } from '../core/request';
import { useAuthContext } from '../core/session';
import { toast } from '../core/toast';
import { whenAtRest } from '../core/window/at-rest';
import { isMainWindow } from '../core/window/kind';
import { BACKGROUND } from './background';

const handlers = BACKGROUND.filter(({ windows }) => windows === 'every' || isMainWindow).map(
  (handler, number) => ({ ...handler, number, Handler: onDemand(handler.load) }),
);

const STOPPED = 'A part of Rivive has stopped. It starts again with the next screen.';

/** Several that fail together, as without the server, are told of once. */
function tellFailure(): void {
  if (!isDuplicateToast(STOPPED)) toast.error('Something went wrong', STOPPED);
}

/** Mounts what the areas do in the background. One that fails takes nothing else along. */
export function BackgroundHandlers() {
  const { loginCompleted } = useAuthContext();
  const { key: screen } = useLocation();
  const [isAtRest, setAtRest] = useState(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: after a sign-in there is a first screen to load again
  useEffect(() => {
    const begin = () => setAtRest(true);
    const giveUp = whenAtRest(begin);
    // Whoever mentions somebody already waits for one of them: the assistant.
    const press = ({ key }: KeyboardEvent) => key === '@' && begin();
    window.addEventListener('keydown', press);
    return () => {
      giveUp();
      window.removeEventListener('keydown', press);
      setAtRest(false);
    };
  }, [loginCompleted]);
  return handlers
    .filter(({ atOnce, signedOut }) => (atOnce || isAtRest) && (signedOut || loginCompleted))
    .map(({ number, Handler }) => (
      <ErrorBoundary key={number} resetOn={screen} onError={tellFailure} drawFallback={() => null}>
        <Suspense>
          <Handler />
        </Suspense>
      </ErrorBoundary>
    ));
}
