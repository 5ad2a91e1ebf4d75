import type { ReactNode } from 'react';
import { ErrorBoundary } from './ErrorBoundary';

interface PartErrorBoundaryProps {
  /** As in "This message could not be shown". */
  what: string;
  /** What it is drawn from: after a change it is tried again. */
  of: unknown;
  children: ReactNode;
}

/** Stands around one of many that are alike: the one that fails says so in its place, and the others stay. */
export const PartErrorBoundary = ({ what, of, children }: PartErrorBoundaryProps) => (
  <ErrorBoundary
    resetOn={of}
    drawFallback={() => <p className="py-1 text-sm text-faint italic">This {what} could not be shown</p>}
  >
    {children}
  </ErrorBoundary>
);
