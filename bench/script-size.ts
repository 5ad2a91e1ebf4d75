import { fileURLToPath } from 'node:url';
import { gzipSync } from 'node:zlib';
import { chromium, type Page } from 'playwright-core';
import { startCompany } from '../standin/company';
import { findChromium } from '../standin/electron/chromium/find';
import type { Row } from './row';

const INTERFACE = fileURLToPath(new URL('../dist/spa', import.meta.url));

/** Counts the kilobytes of script that a page loads until it is quiet, as a server would compress them. */
async function scriptOf(page: Page, address: string): Promise<number> {
  const sizes: Promise<number>[] = [];
  page.on('response', (response) => {
    if (response.request().resourceType() === 'script')
      sizes.push(response.body().then((body) => gzipSync(body).length));
  });
  await page.goto(address, { waitUntil: 'networkidle' });
  page.removeAllListeners('response');
  return (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0) / 1000;
}

export async function scriptSize(): Promise<Row[]> {
  const company = await startCompany({ interfaceFolder: INTERFACE });
  const browser = await chromium.launch({ executablePath: findChromium() });
  const context = await browser.newContext();
  const page = await context.newPage();
  const signIn = await scriptOf(page, `${company.url}/login`);

  const [account] = company.accounts;
  await page.getByLabel('Email Address').fill(account?.email ?? '');
  await page.getByLabel('Password', { exact: true }).fill(account?.password ?? '');
  await page.getByRole('button', { name: 'Login' }).click();
  await page.getByRole('navigation', { name: 'Main' }).waitFor();
  // A page of its own: this one is still loading.
  const home = await scriptOf(await context.newPage(), `${company.url}/`);

  await browser.close();
  await company.stop();
  return [
    { name: 'script of the sign-in form', value: signIn, limit: 130, unit: 'kB' },
    { name: 'script of the first signed-in screen', value: home, limit: 260, unit: 'kB' },
  ];
}
