import { desktop } from '../core/desktop';
import { sleep } from '../core/request';

/** The public key of the human check, a setting of the build. */
const RECAPTCHA_SITE_KEY: string = import.meta.env.VITE_RECAPTCHA_SITE_KEY ?? '';
const RECAPTCHA_SCRIPT_ID = 'google-recaptcha-v3';

interface Recaptcha {
  ready(callback: () => void): void;
  execute(siteKey: string, options: { action: string }): Promise<string>;
}

declare global {
  interface Window {
    grecaptcha?: Recaptcha;
  }
}

/** The desktop application proves itself by its device; only a browser asks whether a person is there. */
export const isRecaptchaEnabled = (): boolean => !desktop() && RECAPTCHA_SITE_KEY !== '';

let loading: Promise<void> | undefined;

function addScript(): HTMLScriptElement {
  const script = document.createElement('script');
  script.id = RECAPTCHA_SCRIPT_ID;
  script.src = `https://www.google.com/recaptcha/api.js?render=${encodeURIComponent(RECAPTCHA_SITE_KEY)}`;
  script.async = true;
  script.defer = true;
  document.head.append(script);
  return script;
}

/** Loads the script once for the page; a failure stays one. */
export function loadRecaptcha(): Promise<void> {
  loading ??= new Promise((resolve, reject) => {
    if (window.grecaptcha) {
      resolve();
      return;
    }
    const script = document.getElementById(RECAPTCHA_SCRIPT_ID) ?? addScript();
    script.addEventListener('load', () => resolve());
    script.addEventListener('error', () => reject(new Error('Failed to load reCAPTCHA')));
  });
  return loading;
}

/** Nobody waits longer for the maker of the human check. */
const TIME_LIMIT_MS = 8000;

async function requestToken(action: string): Promise<string> {
  await loadRecaptcha();
  const check = window.grecaptcha as Recaptcha;
  await new Promise<void>((resolve) => check.ready(resolve));
  return check.execute(RECAPTCHA_SITE_KEY, { action });
}

/** A token for one attempt, or nothing: the server decides what an attempt without one is worth. */
export async function getRecaptchaToken(action: string): Promise<string | undefined> {
  if (!isRecaptchaEnabled()) return undefined;
  try {
    return await Promise.race([requestToken(action), sleep(TIME_LIMIT_MS).then(() => undefined)]);
  } catch (error) {
    console.error('[recaptcha] failed to get token:', error);
    return undefined;
  }
}
