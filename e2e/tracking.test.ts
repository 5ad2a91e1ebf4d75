/** How the desktop process follows the day of an employee, and what the company hears of it. */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { DesktopBridge, TrackingStateChange } from '../bridge';
import { type ApplicationAtCompany, launchAtCompany } from './at-company';
import { INES, signIn } from './sign-in';

declare const rivive: DesktopBridge;
declare const changes: TrackingStateChange[];

let app: ApplicationAtCompany;

beforeAll(async () => {
  app = await launchAtCompany();
});
afterAll(() => app?.stop());

const breaks = async () => {
  const requests = await app.controls.requests('/break/*');
  return requests.map(({ path, from, status }) => [path.split('/').pop(), from, status]);
};

test('a locked screen begins a break that a click ends, and tracking ends with the session', async ({
  skip,
}) => {
  const { shell } = app;
  if (!shell) return skip('Nobody can lock the screen or click a notification of Electron');
  const main = await signIn(app);
  await app.controls.as(INES, 'POST', '/check-in');
  await main.evaluate(() => {
    Object.assign(window, { changes: [] });
    rivive.tracking.onStateChange((change) => changes.push(change));
  });
  const states = () => main.evaluate(() => changes.map(({ state }) => state));

  expect(await main.evaluate(() => rivive.tracking.checkIn())).toMatchObject({ state: 'CHECKED_IN' });
  await shell.power('lock-screen');
  await expect.poll(states).toEqual(['CHECKED_IN', 'BRB']);
  await shell.actOnNotification('Screen Lock Detected', 'click');
  await expect.poll(states).toEqual(['CHECKED_IN', 'BRB', 'CHECKED_IN']);
  expect(await breaks()).toEqual([
    ['start', INES, 200],
    ['end', INES, 200],
  ]);

  await main.evaluate(() => void rivive.auth.logout());
  const login = await app.window('#/login');
  await login.waitForLoadState();
  const status = await login.evaluate(() => rivive.tracking.getStatus());
  expect(status).toMatchObject({ success: true, status: { state: 'CHECKED_OUT' } });
});
