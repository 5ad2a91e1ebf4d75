/*
 * Fills the window with an alert when something below throws while it is drawn, and leaves the
 * catching and the state to ErrorBoundary. The caller's props go through unchanged, so a given
 * fallback replaces this alert and onError still hears of the failure. Of its two buttons, one
 * clears the caught error and draws the children again, the other reloads the page.
 */
import { RefreshCw, TriangleAlert } from 'lucide-react';
import { Button } from '../controls';
import { type BoundaryProps, ErrorBoundary, ErrorDetails } from './ErrorBoundary';

/** Stands around the whole interface, so that a failure never leaves an empty window. */
export function PageErrorBoundary(props: BoundaryProps) {
  // BoundaryProps has no resetOn, so a change of props alone does not bring the children back.
  return (
    <ErrorBoundary
      {...props}
      drawFallback={({ error, reset }) => (
        <main role="alert" className="grid h-dvh place-items-center bg-ground p-6">
          <div className="flex w-full max-w-100 flex-col items-center text-center">
            <span className="grid size-12 place-items-center rounded-full bg-danger-tint text-danger-ink">
              <TriangleAlert className="size-6" />
            </span>
            <h1 className="mt-5 text-lg font-semibold">Oops! Something went wrong</h1>
            <p className="mt-2 text-base text-balance text-quiet">
              We encountered an unexpected error. Don't worry, your data is safe. Please try refreshing the
              page.
            </p>
            {props.showDetails && error && <ErrorDetails title="Technical details" text={error.message} />}
            <div className="mt-6 flex gap-2">
              <Button variant="outline" onClick={reset}>
                Try Again
              </Button>
              <Button onClick={() => location.reload()}>
                <RefreshCw className="size-3.5" />
                Refresh Page
              </Button>
            </div>
          </div>
        </main>
      )}
    />
  );
}
