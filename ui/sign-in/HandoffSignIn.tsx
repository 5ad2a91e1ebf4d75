/*
 * Turns the link someone arrived with into a session and shows how far that has come. `start`
 * first asks anyone who is signed in, then takes the path for a code or for a token. Success on
 * either path ends in `lead`. A failure sets the view to an error that moves on by itself after a
 * while, except that a code can also run into a device challenge, which opens the verification
 * form and reaches `lead` from there.
 */
import { X } from 'lucide-react';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { confirmDialog } from '../core/controls';
import {
  getProfileApi,
  getWorkspacesApi,
  type SessionEmployee,
  useAuthContext,
  type Workspace,
} from '../core/session';
import { isolated } from '../core/text';
import { navigate } from '../core/window/navigation';
import { HandoffVerification } from './HandoffVerification';
import { HandoffWait } from './HandoffWait';
import { clearSessionForHandoff, type HandoffLink } from './handoff-link';
import { type HandoffProfile, handoffSession } from './handoff-session';
import { challengeOf, type DeviceChallenge, reasonOf } from './refusals';
import { useLogin } from './use-login';

type View =
  | { name: 'working'; status: string }
  | { name: 'device'; challenge: DeviceChallenge }
  /** Leads on to the sign-in screen after so many milliseconds. */
  | { name: 'failed'; error: string; leavesAfter: number };

/**
 * Replaces the history entry, so Back does not return to the handoff.
 */
const lead = (mustChoose: boolean) => navigate(mustChoose ? '/select-company' : '/', { replace: true });

/**
 * A failed listing does not stop the sign-in: the empty list lets `handoffSession` make a
 * workspace from the profile.
 */
async function listedWorkspaces(token: string): Promise<Workspace[]> {
  try {
    return (await getWorkspacesApi(token)).workspaces;
  } catch (error) {
    console.warn('[AuthHandoff] /employee/workspaces failed, falling back:', error);
    return [];
  }
}

/** Anybody can send a link. Anyone who is signed in goes on with their work unless they mean to leave it. */
const mayReplace = (employee: SessionEmployee | null): Promise<boolean> =>
  confirmDialog({
    title: 'Sign in again by this link?',
    text: `You are signed in${employee?.name ? ` as ${isolated(employee.name)}` : ''}. The link ends that session and begins the one that it was made for.`,
    action: 'Sign in by the link',
  });

export function HandoffSignIn({ link }: { link: HandoffLink }) {
  const { setAuth, token, employee } = useAuthContext();
  // Decides three things: whether to ask before the link is used, where a failure leads and what
  // is said there.
  const isSignedIn = token !== null;
  const { loginWithHandoff, forceOtherDeviceWithHandoff } = useLogin();
  const [view, setView] = useState<View>({ name: 'working', status: 'Signing you in…' });
  const started = useRef(false);

  const fail = (error: string, leavesAfter: number) => setView({ name: 'failed', error, leavesAfter });

  async function signInWithCode(code: string): Promise<void> {
    try {
      lead(await loginWithHandoff(code));
    } catch (failure) {
      // A session on another device is no failure yet. It has to be sorted out before the logging
      // and the error view below.
      const challenge = challengeOf(failure);
      if (challenge) {
        setView({ name: 'device', challenge });
        return;
      }
      console.error('[AuthHandoff] Code sign-in failed:', reasonOf(failure));
      fail((failure as Error).message || 'Could not sign you in. Please sign in again.', 3500);
    }
  }

  // The `token` here is the one from the link and hides the `token` of the current session.
  async function signInWithToken(token: string, email: string): Promise<void> {
    setView({ name: 'working', status: 'Loading your profile…' });
    try {
      const profile = (await getProfileApi(token)).data as HandoffProfile;
      // The workspaces are asked for with the link's token as well, since the session here may
      // belong to someone else.
      const session = handoffSession(token, profile, email, await listedWorkspaces(token));
      // Stands after the profile request and `handoffSession`, which can both throw, so a link
      // that fails there leaves the earlier session as it was. The new session is set after the
      // clearing, not before it, or it could be cleared along with the old one.
      clearSessionForHandoff();
      setAuth(session);
      console.log('[AuthHandoff] Auth applied, navigating to dashboard');
      lead(false);
    } catch (failure) {
      console.error('[AuthHandoff] Failed:', failure);
      fail('Could not sign you in automatically. Please log in with the credentials you just set.', 2500);
    }
  }

  // An effect event sees the current `employee` and `isSignedIn` although the effect that calls it
  // has no dependencies.
  const start = useEffectEvent(async () => {
    // React's strict mode runs effects twice in development. The ref outlasts that, so the
    // question is asked once and a code is sent once.
    if (started.current) return;
    started.current = true;
    if (isSignedIn && !(await mayReplace(employee))) return navigate('/', { replace: true });
    // Neither call is awaited, as both catch their own failures and turn them into a view.
    if (link.kind === 'code') signInWithCode(link.code);
    else signInWithToken(link.token, link.email);
  });
  useEffect(() => void start(), []);

  // Taken out as a plain number, so the timer below depends on the delay and not on the identity
  // of the view object.
  const leavesAfter = view.name === 'failed' ? view.leavesAfter : undefined;
  useEffect(() => {
    if (leavesAfter === undefined) return;
    const timer = setTimeout(() => navigate(isSignedIn ? '/' : '/login', { replace: true }), leavesAfter);
    // Without this the redirect would still fire after the screen is gone. It also restarts the
    // wait when `isSignedIn` changes, so that the timer leads to the right place.
    return () => clearTimeout(timer);
  }, [leavesAfter, isSignedIn]);

  switch (view.name) {
    case 'working':
      return <HandoffWait status={view.status} />;
    case 'device':
      return (
        <HandoffVerification
          activeSession={view.challenge.activeSession}
          verify={async (otp) => {
            // A refusal is not caught here. It goes back to the form, which keeps a wrong code to
            // itself and hands anything else to `onRefused`.
            const { challengeToken } = view.challenge;
            lead(await forceOtherDeviceWithHandoff({ challengeToken, otp }));
          }}
          onRefused={(message) =>
            fail(message || 'Could not verify this device. Please sign in again.', 3500)
          }
        />
      );
    case 'failed':
      return (
        <div
          role="alert"
          className="flex min-h-dvh flex-col items-center justify-center bg-ground p-4 text-center"
        >
          <span className="grid size-12 place-items-center rounded-full bg-danger-ink text-white">
            <X className="size-6" />
          </span>
          <p className="mt-4 max-w-75 text-base wrap-anywhere">{view.error}</p>
          <p className="mt-2 text-sm text-faint">
            {isSignedIn ? 'You stay signed in.' : 'Redirecting to login...'}
          </p>
        </div>
      );
  }
}
