import type { AuthContextValue } from '../core/session';
import { enterWantedRoute, navigate } from '../core/window/navigation';
import { getRecaptchaToken } from './human-check';
import { challengeOf, type DeviceChallenge, errorCode, signInErrorText } from './refusals';
import { rememberChoice } from './remembered';
import type { SignInFields } from './use-sign-in-fields';
import { waysIn } from './ways-in';

const lead = (mustChoose: boolean) => mustChoose && navigate('/select-company');

/** Sends the sign-in form. Answers why it was refused: in words, or with what this device has to answer. */
export async function signInByForm(
  session: AuthContextValue,
  { email, password, remember }: SignInFields,
): Promise<string | DeviceChallenge> {
  async function attempt(): Promise<void> {
    const recaptcha_token = await getRecaptchaToken('login');
    lead(await waysIn(session).login({ email, password, recaptcha_token }, enterWantedRoute));
  }
  try {
    await rememberChoice(remember);
    await attempt().catch((failure) => {
      // A token of the human check can be too old by the time it arrives; a fresh one decides.
      if (errorCode(failure) !== 'RECAPTCHA_FAILED') throw failure;
      return attempt();
    });
    return '';
  } catch (failure) {
    return challengeOf(failure) ?? signInErrorText(failure);
  }
}

/** Lets this device take over by the code that was mailed. */
export async function verifyDevice(
  session: AuthContextValue,
  { email, password }: SignInFields,
  { challengeToken }: DeviceChallenge,
  otp: string,
): Promise<void> {
  const code = { challengeToken, otp, onSuccess: enterWantedRoute };
  lead(await waysIn(session).forceOtherDevice({ email, password, ...code }));
}
