/*
 * Builds the root of the interface, with the error boundary outermost so that a provider that
 * throws is caught too.
 */
import { PageErrorBoundary } from '../boundaries';
import { AuthProvider } from '../session';
import { TimezoneProvider } from '../time';
import { App } from './App';

export function Root() {
  return (
    <PageErrorBoundary>
      <TimezoneProvider>
        <AuthProvider>
          <App />
        </AuthProvider>
      </TimezoneProvider>
    </PageErrorBoundary>
  );
}
