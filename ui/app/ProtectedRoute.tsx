/*
 * Decides from the session whether the nested screens, a spinner, the sign-in form or the choice
 * of a workspace is drawn.
 */
import { useEffect } from 'react';
import { Navigate, Outlet } from 'react-router';
import { DotSpinner } from '../core/controls';
import { useAuthContext } from '../core/session';

/** Shows its screens to a signed-in employee, and the way in to everyone else. */
export function ProtectedRoute() {
  const { loading, token, workspaces, currentWorkspace } = useAuthContext();
  // A missing token counts only once loading is over; otherwise a reload would lead to the login
  // before the session is known.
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
  if (!token) return <Navigate to="/login" replace />;
  // With an empty list there is nothing to choose, so the screens open even without a current
  // workspace.
  const mustChoose = workspaces.length > 0 && !currentWorkspace;
  return mustChoose ? <Navigate to="/select-company" replace /> : <Outlet />;
}
