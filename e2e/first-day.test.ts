/** The first day of a new employee, with the keyboard. */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type ApplicationAtCompany, launchAtCompany } from './at-company';
import { hasFocus, untilOn } from './screens';
import { signIn } from './sign-in';

let app: ApplicationAtCompany;
let page: Page;

beforeAll(async () => {
  app = await launchAtCompany();
  page = await signIn(app);
});
afterAll(() => app?.stop());

const welcome = () => page.getByRole('region', { name: 'Welcome to Rivive' });

test('the employee is shown around what is there, once', async () => {
  await welcome().getByRole('button', { name: 'Show me around' }).press('Enter');
  const seen: (string | null)[] = [];
  const card = page.getByRole('dialog');
  do {
    seen.push(await card.getByRole('heading').textContent());
    await page.keyboard.press('Enter');
  } while (await card.count());
  expect(seen).toEqual(['Your Attendance', 'Your Screens', 'Search', 'Your Activity', 'Your Profile']);

  await page.getByRole('button', { name: /profile menu/ }).press('Enter');
  await page.getByRole('menuitem', { name: 'Sign out' }).press('Enter');
  const gone = page.waitForEvent('close');
  await page.getByRole('button', { name: 'Sign out' }).click();
  // On its way out this window shows the form as well.
  await gone;
  page = await signIn(app);
  // What is loaded after the sign-in is there once the shortcuts answer.
  await expect
    .poll(async () => {
      await page.keyboard.press('Alt+2');
      return page.title();
    })
    .toContain('Chat');
  expect(await welcome().count()).toBe(0);
});

test('shortcuts lead to the pages, but not while somebody types or answers a question', async () => {
  await page.keyboard.press('Alt+1');
  await untilOn(page, 'Dashboard');
  await page.keyboard.press('Control+f');
  const search = page.getByRole('combobox');
  expect(await hasFocus(search)).toBe(true);
  await page.keyboard.press('Alt+3');
  await page.keyboard.press('Escape');
  expect(page.url()).toMatch(/#\/$/);

  await page.getByRole('button', { name: /profile menu/ }).press('Enter');
  await page.keyboard.press('Alt+3');
  await page.keyboard.press('Escape');
  expect(page.url()).toMatch(/#\/$/);
  await page.keyboard.press('Alt+3');
  await untilOn(page, 'Tasks');
  await page.keyboard.press('Control+/');
  const overview = page.getByRole('dialog', { name: 'Keyboard shortcuts' });
  await overview.waitFor();
  await page.keyboard.press('Escape');
  // It gives the focus back on its way out.
  await overview.waitFor({ state: 'detached' });
});

test('the keyboard stays on the rail, and goes on in the work where its place is gone', async () => {
  const settings = page.getByRole('link', { name: 'Settings' });
  await settings.press('Enter');
  await page.getByRole('tab', { name: 'Preferences' }).waitFor();
  expect(await hasFocus(settings)).toBe(true);

  await page.keyboard.press('Alt+1');
  await page.getByRole('link', { name: 'View all' }).press('Enter');
  await untilOn(page, 'Tasks');
  expect(await hasFocus(page.getByRole('main'))).toBe(true);
});
