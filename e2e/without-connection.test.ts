/** How an employee leaves although the company's server cannot be reached. */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type ApplicationAtCompany, launchAtCompany } from './at-company';
import { INES, signIn } from './sign-in';

let app: ApplicationAtCompany;

beforeAll(async () => {
  app = await launchAtCompany();
});
afterAll(() => app?.stop());

test('anyone can check out and close the window without a connection, and the company hears of it later', async () => {
  const { as, clearFaults, fault } = app.controls;
  const main = await signIn(app);
  const press = (name: string) => main.getByRole('button', { name, exact: true }).click();
  await press('Check in');
  await main.getByText('Working', { exact: true }).waitFor();
  await fault({ path: '*', cut: 'request', times: 0 });

  await press('More attendance actions');
  await main.getByRole('menuitem', { name: 'Check out' }).click();
  await press('Write a new one');
  await main.getByRole('textbox', { name: 'What did you accomplish today?' }).fill('Left in a storm.');
  await press('Submit & Check Out');
  await main.getByText('Checked out without a connection').waitFor();
  await main.getByText('Not checked in').waitFor();
  await app.closeByPerson(main);
  await app.windowGone('index.html');

  await clearFaults();
  const isOut = async () =>
    (await as<{ data: { is_checkedout: boolean } }>(INES, 'GET', '/current-summary')).data.is_checkedout;
  expect(await isOut()).toBe(false);
  await app.restart();
  const next = await signIn(app);
  await expect.poll(isOut).toBe(true);
  await next.getByText('Not checked in').waitFor();
  const saved = await as<{ data: { summary_text: string } }>(INES, 'GET', '/get-today-summary');
  expect(saved.data.summary_text).toBe('<p>Left in a storm.</p>');
});
