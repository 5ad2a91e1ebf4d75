import type { ReactNode } from 'react';
import { useLocation } from 'react-router';
import { FailedState } from '../controls';
import { fire } from '../events';
import { MissingPart } from '../on-demand';
import { ErrorBoundary } from './ErrorBoundary';

/** Stands around one screen: when that fails, everything around it goes on, and leads elsewhere. */
export function ScreenErrorBoundary({ children }: { children: ReactNode }) {
  const { key } = useLocation();
  return (
    <ErrorBoundary
      resetOn={key}
      drawFallback={({ error, reset }) => (
        <FailedState
          title="Couldn’t show this screen"
          text="The rest of Rivive still works."
          retryLabel="Try again"
          onRetry={() => {
            if (error instanceof MissingPart) return location.reload();
            // Drawn from the same answers it would fail again.
            fire('answers:forget');
            reset();
          }}
          className="h-full justify-center"
        />
      )}
    >
      {children}
    </ErrorBoundary>
  );
}
