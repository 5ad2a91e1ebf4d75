/** An employee's day, from the check-in to the summary that ends it. */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type Company, startCompany } from '../standin/company';
import { controlsOf } from '../standin/company/client';
import { type Application, launch } from './launch';
import { INES, signIn } from './sign-in';

let company: Company;
let app: Application;

beforeAll(async () => {
  company = await startCompany();
  app = await launch({ api: company.url });
});
afterAll(async () => {
  await app?.stop();
  await company?.stop();
});

async function savedSummary(): Promise<string> {
  const { as } = controlsOf(company.url);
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
