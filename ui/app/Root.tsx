/*
 * Nests the app in its providers, with the error boundary outermost so that it also catches what
 * the providers throw while rendering.
 */
import { PageErrorBoundary } from '../core/boundaries';
import { AuthProvider } from '../core/session';
import { TimezoneProvider } from '../core/time';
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
