import { useState } from 'react';
import { sessionToken } from '../core/request';
import {
  forceOtherDeviceApi,
  handoffForceOtherDeviceApi,
  handoffLoginApi,
  holdOwnWork,
  type LoginResult,
  loginApi,
  useAuthContext,
} from '../core/session';
import { AttemptLimit } from './attempt-limit';
import { completeSignIn } from './complete-sign-in';
import { collectDeviceInfo, type DeviceInfo } from './device';
import { clearSessionForHandoff } from './handoff-link';
import { isPasswordRefused, reasonOf } from './refusals';
import { forgetRefused } from './remembered';

/** One for the page: all screens that sign in count together. */
const loginRateLimit = new AttemptLimit();

type OnSuccess = () => void;

interface Credentials {
  email: string;
  password: string;
}

/** Answers the challenge of a `DEVICE_CONFLICT` with the code that the server mailed. */
interface DeviceCode {
  challengeToken: string;
  otp: string;
  onSuccess?: OnSuccess;
}

/** Without an id the server could not tell which device takes the session over. */
async function identifiedDevice(otherwise: string): Promise<DeviceInfo> {
  const device = await collectDeviceInfo();
  if (!device.device_id) throw new Error(otherwise);
  return device;
}

/**
 * Every way in, and the way out. A way in returns true when the employee must now choose a workspace, and false when
 * the sign-in is complete and `onSuccess` has run.
 */
export function useLogin() {
  const { setAuth, clearAuth } = useAuthContext();
  const [loading, setLoading] = useState(false);

  async function whileLoading<T>(work: (startedAt: number) => Promise<T>): Promise<T> {
    setLoading(true);
    try {
      return await work(Date.now());
    } finally {
      setLoading(false);
    }
  }

  /**
   * Takes back what a failed sign-in left: the session that it had begun, never another one, and the remembered password
   * when that is what was refused.
   */
  async function rollBack(failure: unknown, credentials: Credentials, begun?: LoginResult): Promise<void> {
    console.warn('[AUTH-004] Sign-in failed, rolling back');
    if (begun && sessionToken() === begun.token) clearAuth();
    if (!isPasswordRefused(failure)) return;
    await forgetRefused(credentials).catch((error) =>
      console.error('[AUTH-004] The saved credentials could not be cleared:', error),
    );
  }

  async function login(
    { recaptcha_token, ...credentials }: Credentials & { recaptcha_token?: string },
    onSuccess?: OnSuccess,
  ): Promise<boolean> {
    loginRateLimit.count(Date.now());
    return whileLoading(async (startedAt) => {
      let result: LoginResult | undefined;
      try {
        const device = await collectDeviceInfo();
        result = await loginApi({ ...credentials, recaptcha_token, ...device });
        const mustChoose = await completeSignIn(result, { setAuth, credentials, startedAt, onSuccess });
        if (!mustChoose) loginRateLimit.end();
        return mustChoose;
      } catch (failure) {
        const reason = reasonOf(failure);
        console.error('[LOGIN PROCESS] Sign-in failed:', reason);
        if (reason === 'RECAPTCHA_FAILED') loginRateLimit.giveBack();
        else if (reason !== 'DEVICE_CONFLICT') await rollBack(failure, credentials, result);
        throw failure;
      }
    });
  }

  const forceOtherDevice = ({ challengeToken, otp, onSuccess, ...credentials }: DeviceCode & Credentials) =>
    whileLoading(async (startedAt) => {
      try {
        const device = await identifiedDevice(
          'Unable to identify this device. Please retry from the login screen.',
        );
        const code = { challenge_token: challengeToken, otp };
        const result = await forceOtherDeviceApi({ ...credentials, ...device, ...code });
        loginRateLimit.end();
        return await completeSignIn(result, { setAuth, credentials, startedAt, onSuccess });
      } catch (failure) {
        console.error('[FORCE OTHER DEVICE] Failed:', reasonOf(failure));
        throw failure;
      }
    });

  const loginWithHandoff = (handoffToken: string, onSuccess?: OnSuccess) =>
    whileLoading(async (startedAt) => {
      const device = await collectDeviceInfo();
      const result = await handoffLoginApi({ handoff_token: handoffToken, ...device });
      console.log('[HANDOFF LOGIN] Accepted');
      clearSessionForHandoff();
      return completeSignIn(result, { setAuth, startedAt, onSuccess });
    });

  const forceOtherDeviceWithHandoff = ({ challengeToken, otp, onSuccess }: DeviceCode) =>
    whileLoading(async (startedAt) => {
      const device = await identifiedDevice('Unable to identify this device. Please sign in again.');
      const result = await handoffForceOtherDeviceApi({ ...device, challenge_token: challengeToken, otp });
      console.log('[HANDOFF FORCE OTHER DEVICE] Accepted');
      clearSessionForHandoff();
      return completeSignIn(result, { setAuth, startedAt, onSuccess });
    });

  /** Ends the session. Going to the sign-in screen is the caller's next step. */
  const logout = () =>
    whileLoading(async () => {
      try {
        const forgetOwnWork = holdOwnWork();
        clearAuth();
        forgetOwnWork();
      } catch (error) {
        console.error('[LOGOUT] The session could not be cleared:', error);
      }
    });

  return { login, forceOtherDevice, loginWithHandoff, forceOtherDeviceWithHandoff, logout, loading };
}
