import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Locator, Page } from 'playwright-core';
import { build } from 'vite';
import { startCompany } from '../standin/company';
import { openBrowser } from './browser';

/** The page that shows every control, in a real browser: built anew, as what is shipped leaves it out. */
export async function openGallery(): Promise<{ page: Page; close(): Promise<void> }> {
  const folder = await mkdtemp(join(tmpdir(), 'rivive-gallery-'));
  // It outranks the mode, and anyone who has just built the application leaves "production" there.
  process.env.NODE_ENV = 'development';
  await build({
    root: 'ui',
    configFile: 'vite.config.ts',
    mode: 'development',
    logLevel: 'warn',
    build: { outDir: folder, minify: false },
  });
  const company = await startCompany({ interfaceFolder: folder });
  const { page, close } = await openBrowser();
  await page.goto(`${company.url}/controls`);
  return {
    page,
    async close() {
      await close();
      await company.stop();
      await rm(folder, { recursive: true });
    },
  };
}

/** The exhibit of this caption. */
export const exhibit = (page: Page, caption: string | RegExp): Locator =>
  page.getByRole('figure').filter({ has: page.locator('figcaption', { hasText: caption }) });
