import { type ReactNode, useEffect } from 'react';
import { Navigate } from 'react-router';
import { DotSpinner } from '../core/controls';
import { useAuthContext } from '../core/session';

/** Shows its screen to a signed-in employee, and the way in to everyone else. */
export function ProtectedRoute({ children }: { children: ReactNode }) {
  const { loading, token } = useAuthContext();
  const refused = !loading && !token;
  useEffect(() => {
    if (refused) console.log('🔒 [ProtectedRoute] No token found - redirecting to login');
  }, [refused]);
  if (loading) {
    return (
      <div className="grid h-dvh place-content-center gap-5 bg-ground text-center">
        <DotSpinner size="lg" />
        <p className="text-base text-quiet">Loading...</p>
      </div>
    );
  }
  return token ? children : <Navigate to="/login" replace />;
}
