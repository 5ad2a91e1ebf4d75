import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { mockDesktop } from '../core/mock-desktop';

/** The build's setting and the one load of a page make a fresh module for each test. */
async function page() {
  vi.resetModules();
  return import('./human-check');
}

const script = () => document.getElementById('google-recaptcha-v3');

beforeEach(() => vi.stubEnv('VITE_RECAPTCHA_SITE_KEY', 'site-key'));

afterEach(() => {
  vi.unstubAllEnvs();
  script()?.remove();
  delete window.grecaptcha;
  delete window.rivive;
});

it('gives a token for the action', async () => {
  const execute = vi.fn(async () => 'token');
  window.grecaptcha = { ready: (callback) => callback(), execute };
  const { getRecaptchaToken } = await page();
  expect(await getRecaptchaToken('login')).toBe('token');
  expect(execute).toHaveBeenCalledWith('site-key', { action: 'login' });
});

it('gives none in the desktop application and loads nothing there', async () => {
  mockDesktop();
  const { getRecaptchaToken } = await page();
  expect(await getRecaptchaToken('login')).toBeUndefined();
  expect(script()).toBeNull();
});

it('gives none for the rest of the page once the script has failed', async () => {
  const append = vi.spyOn(document.head, 'append').mockImplementation((element) => {
    queueMicrotask(() => (element as HTMLElement).dispatchEvent(new Event('error')));
  });
  const { getRecaptchaToken } = await page();
  expect(await getRecaptchaToken('login')).toBeUndefined();
  expect(await getRecaptchaToken('login')).toBeUndefined();
  expect(append).toHaveBeenCalledOnce();
  append.mockRestore();
});

it('keeps nobody waiting for a check that never answers', async () => {
  vi.useFakeTimers();
  window.grecaptcha = { ready: (callback) => callback(), execute: () => new Promise(() => {}) };
  const { getRecaptchaToken } = await page();
  const token = getRecaptchaToken('login');
  await vi.advanceTimersByTimeAsync(8000);
  expect(await token).toBeUndefined();
  vi.useRealTimers();
});
