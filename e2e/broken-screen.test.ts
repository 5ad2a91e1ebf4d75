/** A screen that cannot be drawn leaves everything around it at work. */
import { expect, onTestFinished, test } from 'vitest';
import { launchAtCompany } from './at-company';
import { untilOn } from './screens';
import { signIn } from './sign-in';

test('an employee at work goes on, checks out or tries again when an answer breaks a screen', async () => {
  const app = await launchAtCompany();
  onTestFinished(app.stop);
  const main = await signIn(app);
  await main.getByRole('button', { name: 'Check in' }).click();
  const failure = main.getByRole('alert').filter({ hasText: 'Couldn’t show this screen' });
  const open = (screen: string) => main.getByRole('link', { name: screen, exact: true }).click();
  // No text, but something that cannot be drawn.
  const data = [{ id: 1, summary_text: 'Gauges', submitted_at_formatted: {} }];
  // The answer has status 200 and reports success, so the request itself does not fail and the
  // trouble begins when the screen is drawn.
  await app.controls.fault({ path: '/get-summaries', status: 200, body: { success: true, data } });

  await open('Summaries');
  await failure.waitFor();
  // The button lies outside the broken screen and must still work, or the employee could not end
  // the day.
  expect(await main.getByRole('button', { name: 'Check Out' }).isEnabled()).toBe(true);
  await open('Settings');
  await main.getByRole('tab', { name: 'Preferences' }).waitFor();
  await open('Summaries');
  await untilOn(main, 'Summary');
  // Coming back to the screen has shown the failure again. Trying again must fetch new data, since
  // drawing the same answer would break once more.
  await failure.getByRole('button', { name: 'Try again' }).click();
  await main.getByText('Cold chamber results with Hana').waitFor();
  expect(await failure.count()).toBe(0);
  // Still checked in after the recovery: the failure must not have cost the state around the
  // screen.
  await expect.poll(() => main.getByRole('button', { name: 'Check Out' }).isEnabled()).toBe(true);
});
