import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { chromium } from 'playwright-core';
import { build } from 'vite';
import { startCompany } from '../standin/company';
import { findChromium } from '../standin/electron/chromium/find';

/** Builds the page in a folder beside this file, with the interface's own settings, and opens it. */
export async function openPage(folder: string) {
  const outDir = await mkdtemp(join(tmpdir(), 'rivive-bench-'));
  await build({
    configFile: fileURLToPath(new URL('../vite.config.ts', import.meta.url)),
    root: fileURLToPath(new URL(folder, import.meta.url)),
    publicDir: false,
    logLevel: 'error',
    build: { outDir },
  });
  const company = await startCompany({ interfaceFolder: outDir });
  const browser = await chromium.launch({ executablePath: findChromium() });
  const page = await browser.newPage({ viewport: { width: 1440, height: 900 } });
  await page.goto(`${company.url}/`);
  return {
    page,
    async close(): Promise<void> {
      await browser.close();
      await company.stop();
      await rm(outDir, { recursive: true });
    },
  };
}
