/** An employee's day, from the check-in to the summary that ends it. */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type ApplicationAtCompany, launchAtCompany } from './at-company';
import { INES, signIn } from './sign-in';

let app: ApplicationAtCompany;

beforeAll(async () => {
  app = await launchAtCompany();
});
afterAll(() => app?.stop());

async function savedSummary(): Promise<string> {
  const { as } = app.controls;
  const { data } = await as<{ data: { summary_text: string } }>(INES, 'GET', '/get-today-summary');
  return data.summary_text;
}

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

test('whoever signs out at work is asked for the summary first, may stay, and finds it again later', async () => {
  const main = await signIn(app);
  const signOut = async () => {
    await main.getByRole('button', { name: 'Open profile menu' }).click();
    await main.getByRole('menuitem', { name: 'Sign out' }).click();
    await main.getByRole('alertdialog').getByRole('button', { name: 'Sign out' }).click();
    await main.getByRole('dialog', { name: 'Daily Summary' }).waitFor();
  };
  await press(main, 'Check in');
  await main.getByText('Working', { exact: true }).waitFor();
  await signOut();
  await main.getByRole('textbox', { name: 'What did you accomplish today?' }).fill('Left early.');
  await press(main, 'Cancel');
  await main.getByRole('dialog').waitFor({ state: 'detached' });

  await main.reload();
  await signOut();
  const gone = main.waitForEvent('close');
  await press(main, 'Submit & Check Out');
  await gone;
  await app.window('#/login');
  expect(await savedSummary()).toBe('<p>Left early.</p>');
});

test('a day with a break ends with a summary, and then the window closes', async () => {
  const main = await signIn(app);
  await press(main, 'Check in');
  await main.getByText('00:00:02').waitFor();
  await press(main, 'Break');
  await press(main, 'Back to work');
  await main.getByText('Working', { exact: true }).waitFor();
  await app.closeByPerson(main);

  await press(main, 'More attendance actions');
  await main.getByRole('menuitem', { name: 'Check out' }).click();
  await press(main, 'Write with Rivive');
  await main.getByRole('button', { name: 'Written with Rivive' }).waitFor();
  await main.keyboard.press('Enter');
  await main.keyboard.type('Called the harbour.');
  await press(main, 'Submit & Check Out');
  await main.getByText('Not checked in').waitFor();
  expect(await savedSummary()).toMatch(/<strong>Worked<\/strong>.*<li><p>Called the harbour.<\/p><\/li>/);

  await app.closeByPerson(main);
  await app.windowGone('index.html');
});
