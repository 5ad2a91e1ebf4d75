/** How an employee leaves although the company's server cannot be reached. */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type ApplicationAtCompany, launchAtCompany } from './at-company';
import { INES, signIn } from './sign-in';

/**
 * Both tests share one application and one company: the second starts in the window that the first
 * left signed in, so they have to run in this order.
 */
let app: ApplicationAtCompany;

beforeAll(async () => {
  app = await launchAtCompany();
});
afterAll(() => app?.stop());

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

/**
 * Asks the company directly and not the page, which shows a check-out before the company knows of
 * it.
 */
async function isOut(): Promise<boolean> {
  const { as } = app.controls;
  return (await as<{ data: { is_checkedout: boolean } }>(INES, 'GET', '/current-summary')).data.is_checkedout;
}

/** Ends a day that begins with a connection and ends without one. */
async function leaveInStorm(main: Page): Promise<void> {
  await press(main, 'Check in');
  await main.getByText('Working', { exact: true }).waitFor();
  // Set after the check-in has shown, so the company knows of that. The fault cuts the requests
  // until clearFaults is called.
  await app.controls.fault({ path: '*', cut: 'request', times: 0 });
  await press(main, 'More attendance actions');
  await main.getByRole('menuitem', { name: 'Check out' }).click();
  await press(main, 'Write a new one');
  await main.getByRole('textbox', { name: 'What did you accomplish today?' }).fill('Left in a storm.');
  await press(main, 'Submit & Check Out');
  await main.getByText('Checked out without a connection').waitFor();
  await main.getByText('Not checked in').waitFor();
}

test('anyone can check out and close the window without a connection, and the company hears of it later', async () => {
  const { as, clearFaults } = app.controls;
  const main = await signIn(app);
  await leaveInStorm(main);
  await app.closeByPerson(main);
  await app.windowGone('index.html');

  await clearFaults();
  // The connection is back, but the window is closed and nothing has delivered the check-out yet.
  // That happens after the restart and the sign-in.
  expect(await isOut()).toBe(false);
  await app.restart();
  const next = await signIn(app);
  await expect.poll(isOut).toBe(true);
  await next.getByText('Not checked in').waitFor();
  const saved = await as<{ data: { summary_text: string } }>(INES, 'GET', '/get-today-summary');
  expect(saved.data.summary_text).toBe('<p>Left in a storm.</p>');
});

test('whoever signs out before the company has heard of their check-out learns of it, and is checked out all the same', async () => {
  const main = await app.window('index.html');
  await leaveInStorm(main);
  await main.getByRole('button', { name: 'Open profile menu' }).click();
  await main.getByRole('menuitem', { name: 'Sign out' }).click();
  await main.getByText('leave Rivive open until there is a connection').waitFor();
  await press(main, 'Sign out');
  await app.window('#/login');
  // The check-out is still waiting, although the main window has given way to the sign-in. Once
  // requests pass again, it has to arrive without a new sign-in.
  expect(await isOut()).toBe(false);
  await app.controls.clearFaults();
  await expect.poll(isOut, { timeout: 30_000 }).toBe(true);
});
