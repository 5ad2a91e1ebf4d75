import { useEffect, useState } from 'react';
import type { BridgeResult, DesktopBridge } from '../../bridge';
import { desktop } from '../core/desktop';
import { OF_DEVICE } from '../core/storage/keys';
import { local } from '../core/storage/local';

const REMEMBER_KEY = OF_DEVICE.rememberMe;

export const isRemembered = () => local.get(REMEMBER_KEY) === 'true';

/** The bridge answers a failure; anyone who depends on it needs it thrown. */
export async function mustSucceed(answer: Promise<BridgeResult> | undefined): Promise<void> {
  const result = await answer;
  if (result && !result.success) throw new Error(result.error);
}

export const forgetCredentials = () => mustSucceed(desktop()?.auth.clearCredentials());

/** Keeps the choice of the sign-in form. Who does not want to be remembered is forgotten before anything is sent. */
export async function rememberChoice(remember: boolean): Promise<void> {
  if (remember) {
    local.set(REMEMBER_KEY, 'true');
    return;
  }
  local.remove(REMEMBER_KEY);
  await forgetCredentials();
}

/** A browser has its own password store; only the desktop process keeps credentials for us. */
export async function saveCredentialsIfRemembered(email: string, password: string): Promise<void> {
  const bridge = desktop();
  if (!bridge) return;
  if (!isRemembered()) {
    console.log('🔐 [AUTH-010] "Remember me" not set — skipping credential save');
    return;
  }
  const answer = await bridge.auth.saveCredentials(email, password);
  if (answer.success) console.log('✅ [AUTH-010] Credentials saved in encrypted storage');
  else console.error('❌ [AUTH-010] Credential save FAILED:', answer.error || 'unknown error');
}

interface SavedCredentials {
  email: string;
  password: string;
}

/** What is remembered of this employee. */
async function savedOf(email: string): Promise<Partial<SavedCredentials> | undefined> {
  const saved = await desktop()?.auth.loadCredentials();
  return saved?.success && saved.email?.toLowerCase() === email.toLowerCase() ? saved : undefined;
}

/** Anyone who is remembered is remembered with the password that holds now. */
export async function renewSavedPassword(email: string, password: string): Promise<void> {
  const saved = await savedOf(email);
  if (saved?.email) await mustSucceed(desktop()?.auth.saveCredentials(saved.email, password));
}

/** Forgets a sign-in that the server refuses. Another account or a mistyped password says nothing of the remembered one. */
export async function forgetRefused({ email, password }: SavedCredentials): Promise<void> {
  const saved = await savedOf(email);
  if (saved?.password === password) await forgetCredentials();
}

const NONE: SavedCredentials = { email: '', password: '' };

async function loadCredentials(bridge: DesktopBridge): Promise<SavedCredentials> {
  try {
    const answer = await bridge.auth.loadCredentials();
    if (answer.success && answer.email && answer.password) {
      console.log('✅ Credentials loaded and auto-filled');
      return { email: answer.email, password: answer.password };
    }
    console.log('No saved credentials found');
  } catch (error) {
    console.error('Saved credentials could not be loaded:', error);
  }
  return NONE;
}

/** Loads what was remembered once, when the screen is first shown. In a browser there is never anything. */
export function useSavedCredentials(): SavedCredentials & { isLoaded: boolean } {
  const [saved, setSaved] = useState({ ...NONE, isLoaded: !desktop() });
  useEffect(() => {
    const bridge = desktop();
    if (!bridge) {
      console.warn('Credentials are saved in the desktop application only');
      return;
    }
    let shown = true;
    loadCredentials(bridge).then((credentials) => {
      if (shown) setSaved({ ...credentials, isLoaded: true });
    });
    return () => {
      shown = false;
    };
  }, []);
  return saved;
}
