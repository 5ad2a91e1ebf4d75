import { expect, it } from 'vitest';
import { RequestError } from '../core/request';
import { SignInError } from '../core/session';
import { afterRefusedCode, signInErrorText } from './refusals';

const refusal = (error_code: string | undefined, message = '', status = 422) =>
  new SignInError(message || `HTTP error! status: ${status}`, status, { error_code });

it.each([
  [refusal('ACCOUNT_DISABLED', 'Ask Rosalind.'), 'Ask Rosalind.'],
  [refusal('ACCOUNT_INACTIVE'), 'Your account is inactive. Please contact your administrator.'],
  [
    refusal('RECAPTCHA_FAILED', 'score 0.1'),
    "We couldn't confirm you're human. Please wait a moment and try again.",
  ],
  [refusal(undefined, '', 503), 'The server has a problem. Try again in a minute.'],
  [
    new SignInError('HTTP error! status: 422', 422, {
      error_code: 'MULTI_PLATFORM_NOT_ALLOWED',
      active_platform_label: 'Windows',
    }),
    'You are already logged in on another device (Windows).',
  ],
  [
    new RequestError('HTTP error! status: 502', { status: 502, data: undefined }),
    'The server has a problem. Try again in a minute.',
  ],
  [new Error('Too many login attempts.'), 'Too many login attempts.'],
  [new Error(''), 'Login failed. Please try again.'],
])('says of %s what the employee can use', (failure, text) => expect(signInErrorText(failure)).toBe(text));

it.each([
  [refusal('OTP_INVALID', 'no', 401), 'retype'],
  [refusal('OTP_EXPIRED'), 'sign-in'],
  [refusal('OTP_ATTEMPTS_EXCEEDED'), 'sign-in'],
  [refusal(undefined, 'The email or password is incorrect.', 401), 'sign-in'],
  [refusal(undefined, '', 500), 'retry'],
  [new Error('Request timeout - Please check your connection'), 'retry'],
])('after %s the next step is to %s', (failure, next) => expect(afterRefusedCode(failure).next).toBe(next));
