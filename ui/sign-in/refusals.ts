import { isNetworkError, RequestError, RequestTimeout } from '../core/request';
import { type ActiveSession, SignInError } from '../core/session';

/** The account is signed in elsewhere; the code that was just mailed lets this device take over. */
export interface DeviceChallenge {
  challengeToken: string;
  activeSession?: ActiveSession;
  /** Seconds that the code lives. */
  expiresIn?: number;
}

/** For refusals that the server did not explain. */
const TEXTS: Record<string, string> = {
  ACCOUNT_DISABLED:
    'Your account has been disabled. Please contact your HR department or company administrator.',
  ACCOUNT_INACTIVE: 'Your account is inactive. Please contact your administrator.',
  PLATFORM_NOT_ALLOWED: 'This platform is not allowed by your employer.',
};

const SERVER_TROUBLE = 'The server has a problem. Try again in a minute.';

export const errorCode = (failure: unknown): string | undefined =>
  failure instanceof SignInError ? failure.errorCode : undefined;

/** The server knows the account, or says that it doesn't, and the password is not its own. */
export const isPasswordRefused = (failure: unknown): boolean =>
  failure instanceof SignInError && failure.statusCode === 401 && !failure.errorCode;

/** What a log may say of a failure. */
export const reasonOf = (failure: unknown): string => errorCode(failure) || (failure as Error).message;

export function statusOf(failure: unknown): number | undefined {
  if (failure instanceof SignInError) return failure.statusCode;
  return failure instanceof RequestError ? failure.status : undefined;
}

/** What is said of a failure that has nothing to do with what was asked for. */
export function troubleText(failure: unknown): string | undefined {
  if ((statusOf(failure) ?? 0) >= 500) return SERVER_TROUBLE;
  if (isNetworkError(failure) || failure instanceof RequestTimeout) return (failure as Error).message;
  return undefined;
}

const ownMessage = (failure: unknown): string =>
  troubleText(failure) ?? (failure instanceof Error ? failure.message : '');

/** What the sign-in form says of a refused sign-in. */
export function signInErrorText(failure: unknown): string {
  const own = ownMessage(failure);
  if (!(failure instanceof SignInError)) return own || 'Login failed. Please try again.';
  const { errorCode = '', message, statusCode, activePlatform = 'unknown' } = failure;
  if (errorCode === 'RECAPTCHA_FAILED') {
    return "We couldn't confirm you're human. Please wait a moment and try again.";
  }
  if (own !== `HTTP error! status: ${statusCode}`) return own;
  if (errorCode === 'MULTI_PLATFORM_NOT_ALLOWED')
    return `You are already logged in on another device (${activePlatform}).`;
  return TEXTS[errorCode] ?? message;
}

export function challengeOf(failure: unknown): DeviceChallenge | undefined {
  if (!(failure instanceof SignInError) || !failure.challengeToken) return undefined;
  const { challengeToken, activeSession, otpExpiresIn } = failure;
  return { challengeToken, activeSession, expiresIn: otpExpiresIn };
}

/** The challenge is spent or was never this device's: only a new sign-in brings a new one. */
const ENDS_CHALLENGE = [
  'CHALLENGE_INVALID',
  'OTP_EXPIRED',
  'CHALLENGE_DEVICE_MISMATCH',
  'OTP_ATTEMPTS_EXCEEDED',
];

export type RefusedCode =
  /** The code is to be typed again. */
  | { next: 'retype'; error: string }
  /** Something else went wrong; the code may still be right. */
  | { next: 'retry'; error: string }
  | { next: 'sign-in'; error: string };

export function afterRefusedCode(failure: unknown): RefusedCode {
  const code = errorCode(failure) ?? '';
  const message = ownMessage(failure);
  if (code === 'OTP_INVALID') return { next: 'retype', error: 'Incorrect code. Please re-enter.' };
  if (ENDS_CHALLENGE.includes(code) || (failure instanceof SignInError && failure.statusCode === 401)) {
    return { next: 'sign-in', error: message || 'Verification failed. Please try logging in again.' };
  }
  return { next: 'retry', error: message || 'Failed to verify device. Please try again.' };
}
