/*
 * Puts an alert in the place of a failed section, with a button that clears the error kept by
 * ErrorBoundary and draws the same children again. If the cause persists, they throw again and the
 * alert returns.
 */
import { RotateCcw, TriangleAlert } from 'lucide-react';
import { Button } from '../controls';
import { type BoundaryProps, ErrorBoundary, ErrorDetails } from './ErrorBoundary';

/** Stands around one section of a screen; the rest of the screen stays usable. */
export function SectionErrorBoundary(props: BoundaryProps) {
  return (
    <ErrorBoundary
      {...props}
      drawFallback={({ error, errorInfo, reset }) => {
        // React hands over the component stack only in componentDidCatch, after
        // getDerivedStateFromError has set the error, so errorInfo can still be null on the first
        // drawing. The details then hold the message alone until the stack arrives.
        const components = errorInfo?.componentStack;
        return (
          <section
            role="alert"
            className="flex min-h-50 flex-col items-center justify-center rounded-lg border border-danger-line bg-danger-tint p-6 text-center text-danger-ink"
          >
            <TriangleAlert className="size-6" />
            <h2 className="mt-3 text-base font-semibold">Something went wrong</h2>
            <p className="mt-1 text-sm text-balance">
              An unexpected error occurred. Please try again or refresh the page.
            </p>
            {props.showDetails && error && (
              <ErrorDetails
                title="Error details"
                text={components ? `${error.message}\n\nComponent Stack:${components}` : error.message}
              />
            )}
            <Button variant="outline" className="mt-4" onClick={reset}>
              <RotateCcw className="size-3.5" />
              Try Again
            </Button>
          </section>
        );
      }}
    />
  );
}
