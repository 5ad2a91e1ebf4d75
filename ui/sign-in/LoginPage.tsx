import { Suspense, startTransition, useState } from 'react';
import { loadPart, onDemand } from '../core/on-demand';
import { EXPIRED_TEXT } from '../core/request';
import { useAuthContext } from '../core/session';
import { loadAhead } from '../core/window/ahead';
import { SignInCard } from './Card';
import type { DeviceChallenge } from './refusals';
import { SignInForm } from './SignInForm';
import { useSignInFields } from './use-sign-in-fields';
import { useUpdates } from './use-updates';

// Most sign-ins see none of these.
const DeviceVerification = onDemand(async () => (await import('./DeviceVerification')).DeviceVerification);
const PasswordReset = onDemand(async () => (await import('./reset/PasswordReset')).PasswordReset);
const UpdateOffer = onDemand(async () => (await import('./UpdateOffer')).UpdateOffer);
const UpdateScreen = onDemand(async () => (await import('./UpdateScreen')).UpdateScreen);

type View =
  { name: 'sign-in'; error: string } | { name: 'device'; challenge: DeviceChallenge } | { name: 'reset' };

type Sending = typeof import('./by-form');
let sending: Sending | undefined;
/** What sends the form comes while somebody fills it in. */
const loadSending = async () => {
  sending = await import('./by-form');
  return sending;
};
loadAhead(loadSending);

export function LoginPage() {
  const session = useAuthContext();
  const { updates, download, postpone } = useUpdates();
  const [fields, changeFields] = useSignInFields();
  const [view, setView] = useState<View>({ name: 'sign-in', error: session.hasExpired ? EXPIRED_TEXT : '' });
  const [signingIn, setSigningIn] = useState(false);

  const backToSignIn = (error = '') => setView({ name: 'sign-in', error });
  /** The form stays until the other view has been loaded. */
  const open = (other: View) => startTransition(() => setView(other));

  async function whileSigningIn<T>(send: (sending: Sending) => Promise<T>): Promise<T> {
    setSigningIn(true);
    try {
      return await send(sending ?? (await loadPart(loadSending)));
    } finally {
      setSigningIn(false);
    }
  }

  async function signIn(): Promise<void> {
    backToSignIn();
    const refusal = await whileSigningIn(({ signInByForm }) => signInByForm(session, fields)).catch(
      () => 'Login failed. Please reload the page.',
    );
    if (typeof refusal === 'string') backToSignIn(refusal);
    else open({ name: 'device', challenge: refusal });
  }

  if (updates.stage.name !== 'ready') {
    return (
      <Suspense>
        <UpdateScreen updates={updates} />
      </Suspense>
    );
  }
  return (
    <>
      <Suspense>
        {updates.offered && updates.newVersion && (
          <UpdateOffer updates={updates} onAccept={download} onDecline={postpone} />
        )}
      </Suspense>
      <SignInCard signingIn={signingIn}>
        <Suspense>
          {view.name === 'sign-in' && (
            <SignInForm
              fields={fields}
              onChange={changeFields}
              error={view.error}
              disabled={signingIn}
              onSubmit={signIn}
              onForgotten={() => open({ name: 'reset' })}
            />
          )}
          {view.name === 'device' && (
            <DeviceVerification
              challenge={view.challenge}
              email={fields.email}
              verify={(otp) =>
                whileSigningIn(({ verifyDevice }) => verifyDevice(session, fields, view.challenge, otp))
              }
              onBack={backToSignIn}
            />
          )}
          {view.name === 'reset' && <PasswordReset address={fields.email} onBack={() => backToSignIn()} />}
        </Suspense>
      </SignInCard>
    </>
  );
}
