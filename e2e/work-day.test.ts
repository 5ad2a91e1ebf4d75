/** An employee's day, from the check-in to the summary that ends it. */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type ApplicationAtCompany, launchAtCompany } from './at-company';
import { INES, signIn } from './sign-in';

/**
 * The tests share one application and build on each other: the second finds the summary 'Left
 * early.' that the first has saved, so their order matters.
 */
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

test('anyone who signs out at work is asked for the summary first, may stay, and finds it again later', async () => {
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

  // Cancel means staying at work, but the text has to be kept nonetheless. The reload makes sure
  // that it does not merely live in the page's memory.
  await main.reload();
  await signOut();
  // Waits from before the press, since the window may close at once.
  const gone = main.waitForEvent('close');
  await press(main, 'Submit & Check Out');
  await gone;
  await app.window('#/login');
  expect(await savedSummary()).toBe('<p>Left early.</p>');
});

test('a summary that was submitted elsewhere is replaced only by the one who has seen it', async () => {
  const main = await signIn(app);
  const leave = async () => {
    await press(main, 'More attendance actions');
    await main.getByRole('menuitem', { name: 'Check out' }).click();
  };
  const text = main.getByRole('textbox', { name: 'What did you accomplish today?' });
  await press(main, 'Check in');
  await leave();
  // Nobody waits for the popup before they write.
  await main.keyboard.type('Came back.');
  // The words typed before the saved summary had loaded end up below it, as a line of their own:
  // 'Left early.' and then 'Came back.'
  await expect.poll(() => text.innerText()).toMatch(/early\.\nCame back\.$/);
  await text.fill('A draft.');
  await press(main, 'Cancel');

  const { as, fault } = app.controls;
  const { data } = await as<{ data: { shifts: { pivot: { shift_id: number } }[] } }>(INES, 'GET', '/profile');
  const shift_id = `${data.shifts[0]?.pivot.shift_id}`;
  // The saved summary changes behind the application's back, so the draft was begun on a text that
  // is now out of date.
  await as(INES, 'POST', '/write-summary', { shift_id, summary_text: '<p>From the telephone.</p>' });
  // No clearFaults follows, yet Retry has to succeed: the fault is meant for a single request.
  await fault({ path: '/get-today-summary', status: 500 });
  await leave();
  await main.getByText('Couldn’t load today’s summary').waitFor();
  // As long as the saved summary cannot be shown, nobody may replace it.
  expect(await main.getByRole('button', { name: 'Submit & Check Out' }).isDisabled()).toBe(true);
  await press(main, 'Retry');
  // The saved text is shown first, and the draft takes its place by a deliberate press.
  await expect.poll(() => text.textContent()).toBe('From the telephone.');
  await press(main, 'Use the draft');
  await expect.poll(() => text.textContent()).toBe('A draft.');
  await press(main, 'Submit & Check Out');
  await main.getByText('Not checked in').waitFor();
  expect(await savedSummary()).toBe('<p>A draft.</p>');

  await main.getByRole('button', { name: 'Open profile menu' }).click();
  await main.getByRole('menuitem', { name: 'Sign out' }).click();
  const gone = main.waitForEvent('close');
  await press(main, 'Sign out');
  await gone;
  await app.window('#/login');
});

test('a day with a break ends with a summary, and then the window closes', async () => {
  const main = await signIn(app);
  await press(main, 'Check in');
  // The lookahead turns away the seconds 00 and 01: 00:00:01 does not match and 00:00:02 does, so
  // some work has been counted before the break.
  await main.getByText(/^00:\d\d:(?!0[01])\d\d$/).waitFor();
  await press(main, 'Break');
  await press(main, 'Back to work');
  await main.getByText('Working', { exact: true }).waitFor();
  // Still at work, so the window has to stay: the next steps use the same page.
  await app.closeByPerson(main);

  await press(main, 'More attendance actions');
  await main.getByRole('menuitem', { name: 'Check out' }).click();
  await press(main, 'Write with Rivive');
  await main.getByRole('button', { name: 'Written with Rivive' }).waitFor();
  // Enter after the written list starts another item, which is why the line is expected in a list
  // item of its own.
  await main.keyboard.press('Enter');
  await main.keyboard.type('Called the harbour.');
  await press(main, 'Submit & Check Out');
  await main.getByText('Not checked in').waitFor();
  expect(await savedSummary()).toMatch(/<strong>Worked<\/strong>.*<li><p>Called the harbour.<\/p><\/li>/);

  await app.closeByPerson(main);
  await app.windowGone('index.html');
});
