/** Every screen reads the same in whichever forms the company's server says things. */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Company } from '../standin/company';
import { controlsOf } from '../standin/company/client';
import { choiceIn } from '../standin/company/dialect';
import { enter, openBrowser, startCompanyWithInterface } from './browser';
import { INES } from './sign-in';

const { RIVIVE_DIALECT } = process.env;

let company: Company;
let browser: Awaited<ReturnType<typeof openBrowser>>;
beforeAll(async () => {
  if (!RIVIVE_DIALECT) return;
  company = await startCompanyWithInterface();
  // Tall enough for all messages of a page.
  browser = await openBrowser([], { viewport: { width: 1280, height: 5000 } });
  await enter(browser.page, company.url, INES);
});
afterAll(async () => {
  await browser?.close();
  await company?.stop();
});

/** What stands there, but for how long ago it was. */
const textOf = async (page: Page) =>
  (await page.getByRole('main').innerText()).replace(/New Messages\n|Just now|\d+ ?[mhd](in)? ago/g, '');

async function open(page: Page, screen: string): Promise<void> {
  const path = screen.startsWith('/') ? screen : '/chat';
  await page.goto(company.url + path, { waitUntil: 'networkidle' });
  if (path === screen) return;
  await page.getByLabel('Conversations').getByRole('button', { name: screen }).click();
  // The page opens with the chat that was chosen.
  await page.reload({ waitUntil: 'networkidle' });
}

/** Paths, and the names of chats. */
const SCREENS = [
  '/tasks',
  // Nobody has written about this one; what is unread there would change while it is looked at.
  '/tasks?taskId=902',
  '/projects/41/overview',
  '/planner',
  'Owen Treharne',
  'gauge-firmware',
  'depot-move',
];

test.runIf(RIVIVE_DIALECT).each(SCREENS)('%s', async (screen) => {
  const { page } = browser;
  const { dialect } = controlsOf(company.url);
  await dialect({});
  // The first look takes the marks from what is new.
  await open(page, screen);
  await open(page, screen);
  let plain = '';
  const isSettled = async () => {
    const before = plain;
    plain = await textOf(page);
    return plain === before;
  };
  await expect.poll(isSettled, { interval: 1500 }).toBe(true);
  await dialect(choiceIn(RIVIVE_DIALECT));
  await open(page, screen);
  await expect.poll(() => textOf(page), { timeout: 10_000 }).toBe(plain);
});
