import type { Readable } from 'node:stream';
import { chromium } from 'playwright-core';

/** Waits until the sign-in form can be used, and returns the address at which the windows can be inspected. */
export async function signInIsReady(output: Readable | null): Promise<string> {
  const devtools = await new Promise<string>((resolve) => {
    let text = '';
    output?.on('data', (part) => {
      text += part;
      const address = /DevTools listening on (ws:\S+)/.exec(text)?.[1];
      if (address) resolve(address);
    });
  });
  const browser = await chromium.connectOverCDP(devtools);
  const [context] = browser.contexts();
  // The sign-in window is the first and only one.
  const page = context?.pages()[0] ?? (await context?.waitForEvent('page'));
  await page?.getByLabel('Email Address').waitFor();
  await browser.close();
  return devtools;
}
