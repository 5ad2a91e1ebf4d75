/*
 * Carries the session down the component tree, with one hook that bears a missing provider and one
 * that throws.
 */
import { createContext, useContext } from 'react';
import type { AuthContextValue } from './types';

export const AuthContext = createContext<AuthContextValue | null>(null);

/** The session, or null where no provider stands above. */
export const useOptionalAuthContext = (): AuthContextValue | null => useContext(AuthContext);

export function useAuthContext(): AuthContextValue {
  const session = useOptionalAuthContext();
  // Throwing here spares callers a null check.
  if (!session) throw new Error('useAuthContext must be used within an AuthProvider');
  return session;
}
