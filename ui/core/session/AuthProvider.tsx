import { type ReactNode, useEffect, useMemo, useState } from 'react';
import { useStore } from 'zustand';
import { appConfig } from '../config';
import { desktop } from '../desktop';
import { listen } from '../events';
import { local } from '../storage/local';
import { afterTyping } from '../window/after-typing';
import { AuthContext } from './context';
import { createSession, sessionStore } from './session';
import { readSession } from './stored-session';
import type { SessionEmployee } from './types';

/** Whether another window has put a session of the same person there, at the same company. */
function isSamePlace(employee: SessionEmployee | null): boolean {
  const stored = readSession().employee;
  return employee !== null && employee.id === stored?.id && employee.company_id === stored.company_id;
}

/** Holds the session of the page and publishes it to everything inside. */
export function AuthProvider({ children }: { children: ReactNode }) {
  const [session] = useState(createSession);
  const state = useStore(sessionStore);
  const { loading, token, currentWorkspace, profileData } = state;
  const picture = profileData?.employee?.profile_image;

  useEffect(() => session.restore(), [session]);

  useEffect(() => {
    // Requests take their token from storage: once another window puts its own session there, this page would show one
    // workspace and write into the other. Once it signs out, nobody is to be found signed in here. In a browser the page
    // begins at home: an address of the other workspace leads nowhere, and nobody signs in a second time.
    const begin = () => (desktop() ? location.reload() : location.replace('/'));
    const followOtherWindow = () => {
      const token = local.get(appConfig.storage.authToken) || null;
      if (token === session.getState().token) return;
      // The same person has signed in once more: all goes on where it was.
      if (token && isSamePlace(session.getState().employee)) afterTyping(() => location.reload());
      // Without a session nothing can be written into the wrong one.
      else if (token) begin();
      else afterTyping(begin);
    };
    window.addEventListener('storage', followOtherWindow);
    const ends = [
      desktop()?.auth.onSessionEnded(({ token }) => session.expire(token)),
      () => window.removeEventListener('storage', followOtherWindow),
      listen('auth:unauthorized', () => {
        console.log('🔒 [AUTH CONTEXT] Unauthorized event received - clearing auth');
        session.expire();
      }),
      listen('auth:token-expired', () => {
        console.log('🔑 [AUTH CONTEXT] Token expired event received - clearing auth');
        session.expire();
      }),
      listen('imageCache:storage-settings-ready', () => void session.resolvePicture()),
      listen('profile-updated', session.noteProfileChange),
      listen('pusher:resumed', () => void session.refreshAtBoot()),
    ];
    return () => {
      for (const end of ends) end?.();
    };
  }, [session]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each of the three may be the one that was missing.
  useEffect(() => void session.refreshAtBoot(), [session, loading, token, currentWorkspace]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new picture needs a new address.
  useEffect(() => void session.resolvePicture(), [session, picture]);

  const value = useMemo(() => {
    const { setAuth, clearAuth, refreshProfile, switchWorkspace } = session;
    const isAuthenticated = Boolean(state.token && state.employee);
    return { ...state, isAuthenticated, setAuth, clearAuth, refreshProfile, switchWorkspace };
  }, [session, state]);

  return <AuthContext value={value}>{children}</AuthContext>;
}
