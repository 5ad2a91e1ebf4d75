import { Component, type ErrorInfo, type ReactNode } from 'react';

export interface BoundaryProps {
  children: ReactNode;
  /** Takes the place of the built-in fallback. */
  fallback?: ReactNode;
  onError?(error: Error, errorInfo: ErrorInfo): void;
  /** Lets the built-in fallback show the failure's message. */
  showDetails?: boolean;
}

interface BoundaryState {
  hasError: boolean;
  error: Error | null;
  errorInfo: ErrorInfo | null;
}

interface ErrorBoundaryProps extends BoundaryProps {
  /** Another value begins the children anew after a failure. */
  resetOn?: unknown;
  drawFallback(failure: BoundaryState & { reset(): void }): ReactNode;
}

const NO_ERROR: BoundaryState = { hasError: false, error: null, errorInfo: null };

/** Catches what its children throw while they are drawn, and draws a fallback until it is reset. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, BoundaryState> {
  override state = NO_ERROR;

  static getDerivedStateFromError(error: Error): Partial<BoundaryState> {
    return { hasError: true, error };
  }

  override componentDidCatch(error: Error, errorInfo: ErrorInfo): void {
    this.setState({ errorInfo });
    this.props.onError?.(error, errorInfo);
  }

  override componentDidUpdate(before: ErrorBoundaryProps, { hasError }: BoundaryState): void {
    if (hasError && before.resetOn !== this.props.resetOn) this.reset();
  }

  readonly reset = () => this.setState(NO_ERROR);

  override render(): ReactNode {
    if (!this.state.hasError) return this.props.children;
    return this.props.fallback ?? this.props.drawFallback({ ...this.state, reset: this.reset });
  }
}

export function ErrorDetails({ title, text }: { title: string; text: string }) {
  return (
    <details className="mt-4 w-full text-left text-xs text-quiet">
      <summary className="w-fit">{title}</summary>
      <pre className="scroll-y mt-2 max-h-40 rounded-md bg-sunken p-3 font-mono whitespace-pre-wrap select-text">
        {text}
      </pre>
    </details>
  );
}
