import { fileURLToPath } from 'node:url';
import { type BrowserContextOptions, chromium, type Page } from 'playwright-core';
import { onTestFinished } from 'vitest';
import { type Company, startCompany } from '../standin/company';
import { findChromium } from '../standin/electron/chromium/find';
import { sendSignIn } from './sign-in';

/** The company's server, which also gives the built interface to browsers. */
export const startCompanyWithInterface = (): Promise<Company> =>
  startCompany({ interfaceFolder: fileURLToPath(new URL('../dist/spa', import.meta.url)) });

/** A page of a plain browser that knows nobody yet. Chromium's switches give it a microphone, for one. */
export async function openBrowser(
  args: string[] = [],
  machine: BrowserContextOptions = {},
): Promise<{ page: Page; close(): Promise<void> }> {
  const browser = await chromium.launch({ executablePath: findChromium(), args });
  const context = await browser.newContext(machine);
  return { page: await context.newPage(), close: () => browser.close() };
}

/** A browser of their own for a colleague at the company, until the test ends. */
export async function openFor(
  email: string,
  { url }: Company,
  machine?: BrowserContextOptions,
): Promise<Page> {
  const { page, close } = await openBrowser([], { viewport: { width: 1440, height: 900 }, ...machine });
  onTestFinished(close);
  await enter(page, url, email);
  return page;
}

/** Signs a colleague in at a page that knows nobody yet. */
export async function enter(page: Page, url: string, email: string): Promise<void> {
  await page.goto(`${url}/login`);
  await sendSignIn(page, email);
  await page.getByRole('button', { name: 'Open profile menu' }).waitFor();
}
