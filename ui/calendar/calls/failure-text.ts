/*
 * Words a failed attempt to call: a microphone failure, recognised by the error's name or else by
 * its code, gets a fixed sentence, and everything else goes to apiErrorText with the caller's
 * fallback.
 */
import { apiErrorText } from '../../core/request';

const MICROPHONE: Record<string, string> = {
  NotAllowedError: 'Allow Rivive to use the microphone, then try again.',
  PERMISSION_DENIED: 'Allow Rivive to use the microphone, then try again.',
  NotFoundError: 'No microphone was found.',
  DEVICE_NOT_FOUND: 'No microphone was found.',
};

/** Why a call could not begin, for the employee. */
export function failureText(error: unknown, otherwise: string): string {
  const { name = '', code = '' } = (error ?? {}) as { name?: string; code?: string };
  return MICROPHONE[name] ?? MICROPHONE[code] ?? apiErrorText(error, otherwise);
}
