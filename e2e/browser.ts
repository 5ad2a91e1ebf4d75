import { fileURLToPath } from 'node:url';
import { type BrowserContextOptions, chromium, type Page } from 'playwright-core';
import { type Company, startCompany } from '../standin/company';
import { findChromium } from '../standin/electron/chromium/find';

/** The company's server, which also gives the built interface to browsers. */
export const startCompanyWithInterface = (): Promise<Company> =>
  startCompany({ interfaceFolder: fileURLToPath(new URL('../dist/spa', import.meta.url)) });

/** A page of a plain browser that knows nobody yet. Chromium's switches give it a microphone, for one. */
export async function openBrowser(
  args: string[] = [],
  machine: BrowserContextOptions = {},
): Promise<{ page: Page; close(): Promise<void> }> {
  const browser = await chromium.launch({ executablePath: findChromium(), args });
  return { page: await browser.newPage(machine), close: () => browser.close() };
}
