/*
 * Takes a password sign-in from the form to the wanted route, with detours for a device check, a
 * password reset and an application update. The typed fields are held here and not in the views,
 * so they outlast a change of view and the device check can sign in with them again. signIn saves
 * the remember choice, attempt fetches a token and calls login, and a failure leads either to the
 * device view or back to the form with a text. Until the update stage is 'ready', the update
 * screen takes the place of all this.
 */
import { Download } from 'lucide-react';
import { Suspense, startTransition, useState } from 'react';
import { onDemand } from '../core/on-demand';
import { EXPIRED_TEXT } from '../core/request';
import { useAuthContext } from '../core/session';
import { enterWantedRoute, navigate } from '../core/window/navigation';
import { SignInCard } from './Card';
import { getRecaptchaToken } from './human-check';
import { challengeOf, type DeviceChallenge, errorCode, signInErrorText } from './refusals';
import { rememberChoice } from './remembered';
import { SignInForm } from './SignInForm';
import { useLogin } from './use-login';
import { useSignInFields } from './use-sign-in-fields';
import { useUpdates } from './use-updates';

// Most sign-ins see none of these.
const DeviceVerification = onDemand(async () => (await import('./DeviceVerification')).DeviceVerification);
const PasswordReset = onDemand(async () => (await import('./reset/PasswordReset')).PasswordReset);
const OfferCard = onDemand(async () => (await import('../core/controls/OfferCard')).OfferCard);
const UpdateScreen = onDemand(async () => (await import('./UpdateScreen')).UpdateScreen);

/**
 * The error belongs to the sign-in view alone, so it is gone once another view opens.
 */
type View =
  { name: 'sign-in'; error: string } | { name: 'device'; challenge: DeviceChallenge } | { name: 'reset' };

const chooseWorkspace = () => navigate('/select-company');

export function LoginPage() {
  const { login, forceOtherDevice, loading } = useLogin();
  const { updates, download, postpone } = useUpdates();
  const [fields, changeFields] = useSignInFields();
  const { hasExpired } = useAuthContext();
  // hasExpired counts for the first render only; later errors come through backToSignIn.
  const [view, setView] = useState<View>({ name: 'sign-in', error: hasExpired ? EXPIRED_TEXT : '' });
  const [submitting, setSubmitting] = useState(false);
  const { email, password } = fields;

  // Without an argument this clears the error. DeviceVerification gets the function itself, so a
  // text it passes to onBack appears in the form; PasswordReset gets a wrapper that passes none.
  const backToSignIn = (error = '') => setView({ name: 'sign-in', error });
  /** The form stays until the other view has been loaded. */
  const open = (other: View) => startTransition(() => setView(other));

  async function attempt(): Promise<void> {
    const recaptcha_token = await getRecaptchaToken('login');
    // A truthy result means that a workspace must still be chosen; otherwise moving on is left to
    // the enterWantedRoute callback.
    if (await login({ email, password, recaptcha_token }, enterWantedRoute)) chooseWorkspace();
  }

  async function signIn(): Promise<void> {
    // Clearing the old error first makes the same text, coming a second time, a change again,
    // which the focus effect of SignInForm depends on.
    backToSignIn();
    setSubmitting(true);
    try {
      await rememberChoice(fields.remember);
      await attempt().catch((failure) => {
        // A token of the human check can be too old by the time it arrives; a fresh one decides.
        if (errorCode(failure) !== 'RECAPTCHA_FAILED') throw failure;
        // There is one repetition at most: if this attempt fails too, even with the same code, the
        // outer catch handles it.
        return attempt();
      });
    } catch (failure) {
      // A failure that carries a device challenge is a further step and not an error, so it is
      // looked for before any text is made.
      const challenge = challengeOf(failure);
      if (challenge) open({ name: 'device', challenge });
      else backToSignIn(signInErrorText(failure));
    } finally {
      setSubmitting(false);
    }
  }

  // Nothing is caught here: a rejection goes back to whoever called verify, the device view.
  async function verifyDevice({ challengeToken }: DeviceChallenge, otp: string): Promise<void> {
    if (await forceOtherDevice({ email, password, challengeToken, otp, onSuccess: enterWantedRoute }))
      chooseWorkspace();
  }

  // submitting also spans the remember choice and the token, which come before login; verifyDevice
  // does not set it, so there only loading counts.
  const signingIn = loading || submitting;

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
          <OfferCard
            icon={<Download />}
            title="Update Available"
            text={`Version ${updates.newVersion} ${updates.hasFailed ? 'could not be downloaded' : 'is ready to install'}`}
            action={updates.hasFailed ? 'Try Again' : 'Update Now'}
            onAccept={download}
            onDecline={postpone}
            className="fixed top-2 right-2 z-toast"
          />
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
              email={email}
              verify={(otp) => verifyDevice(view.challenge, otp)}
              onBack={backToSignIn}
            />
          )}
          {view.name === 'reset' && <PasswordReset address={email} onBack={() => backToSignIn()} />}
        </Suspense>
      </SignInCard>
    </>
  );
}
