/** How the desktop process follows the day of an employee, and what the company hears of it. */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { DesktopBridge } from '../bridge';
import { type ApplicationAtCompany, launchAtCompany } from './at-company';
import { INES, sendSignIn, signIn } from './sign-in';

/**
 * The object exists only in the pages of the app, so it is touched only inside functions handed to
 * evaluate, which run there and not in the test process.
 */
declare const rivive: DesktopBridge;

const JOOST = 'joost.vandermeulen@tarnfield.com';

/**
 * One application serves all the tests in turn. Those for Ines check her out and sign her out at
 * the end, because the next begins with a sign-in.
 */
let app: ApplicationAtCompany;

beforeAll(async () => {
  app = await launchAtCompany();
});
afterAll(() => app?.stop());

/**
 * Goes straight to the server and not through the app, so to the desktop it looks like Ines acting
 * on another device.
 */
const act = (path: string) => app.controls.as(INES, 'POST', path);
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
const shows = (page: Page, status: string) => page.getByText(status, { exact: true }).waitFor();
/**
 * Gives false when the bridge reports no success, so a failed call can't pass for a state.
 */
const engineState = (page: Page) =>
  page.evaluate(async () => {
    const answer = await rivive.tracking.getStatus();
    return answer.success && answer.status.state;
  });
/**
 * Keeps the last part of each path: a request of Ines to /break/start that was answered with 200
 * becomes ['start', INES, 200].
 */
const breaks = async (since?: Date) => {
  const requests = await app.controls.requests('/break/*', since);
  return requests.map(({ path, from, status }) => [path.split('/').pop(), from, status]);
};

/** Somebody who is checked out may leave. */
async function signOut(main: Page): Promise<void> {
  // The void drops the promise of the logout, so evaluate doesn't wait on a page that the logout
  // may take away.
  await main.evaluate(() => void rivive.auth.logout());
  const login = await app.window('#/login');
  await login.waitForLoadState();
  expect(await engineState(login)).toBe('CHECKED_OUT');
}

test('screen and engine follow at once whatever another device does', async () => {
  const main = await signIn(app);
  // An event sent before anybody listens on this channel would be lost, and the first status would
  // never show.
  await expect.poll(() => app.controls.isHeard('private-company_12')).toBe(true);
  for (const [path, status, state] of [
    ['/check-in', 'Working', 'CHECKED_IN'],
    ['/break/start', 'On break', 'BRB'],
    ['/break/end', 'Working', 'CHECKED_IN'],
    ['/check-out', 'Not checked in', 'CHECKED_OUT'],
  ] as const) {
    await act(path);
    await shows(main, status);
    // Asked once and not polled: the engine has to have changed by the time the words are on the
    // screen.
    expect(await engineState(main)).toBe(state);
  }
  await signOut(main);
});

test('a locked screen begins a break that a click ends', async ({ skip }) => {
  const { shell } = app;
  if (!shell) return skip('Nobody can lock the screen or click a notification of Electron');
  const main = await signIn(app);
  // Ines has taken a break in the test before as well; only requests from here on may count below.
  const since = new Date();
  await press(main, 'Check in');
  await shows(main, 'Working');
  await shell.power('lock-screen');
  await shows(main, 'On break');
  await shell.power('unlock-screen');
  await shell.actOnNotification('Screen Lock Detected', 'click');
  await shows(main, 'Working');
  expect(await breaks(since)).toEqual([
    ['start', INES, 200],
    ['end', INES, 200],
  ]);
  await act('/check-out');
  await signOut(main);
});

test('a break that the server refuses is none, and one whose request got lost is told until the server has it', async ({
  skip,
}) => {
  const { shell, controls } = app;
  if (!shell) return skip('Nobody can lock the screen of Electron');
  let main = await signIn(app);
  await press(main, 'Check in');
  await shows(main, 'Working');
  const notices = async () => (await shell.calls('Notification.show')).length;
  const before = await notices();
  await controls.fault({ path: '/break/start', status: 422, body: { message: 'Not now.' } });
  await shell.power('lock-screen');
  await shell.power('unlock-screen');
  // The fault leaves the list once a request has used it up. Checked any earlier, the state could
  // still be CHECKED_IN merely because no refusal had arrived yet.
  await expect.poll(() => controls.faults()).toEqual([]);
  expect([await engineState(main), await notices()]).toEqual(['CHECKED_IN', before]);

  // With times 0 the fault stays until clearFaults, so the start of the break can't get through
  // before the restart or right after it.
  await controls.fault({ path: '/break/start', cut: 'request', times: 0 });
  await shell.power('lock-screen');
  await shows(main, 'On break');
  await app.restart();
  main = await signIn(app);
  await shows(main, 'On break');
  expect(await engineState(main)).toBe('BRB');

  await controls.clearFaults();
  const isOnBreak = async () => {
    const { data } = await controls.as<{ data: { is_break: boolean } }>(INES, 'GET', '/current-summary');
    return data.is_break;
  };
  // Nothing here asks for the break again: the app has to repeat the lost request by itself, and
  // gets up to 30 seconds for it.
  await expect.poll(isOnBreak, { timeout: 30_000 }).toBe(true);
  await press(main, 'Back to work');
  await shows(main, 'Working');
  expect([await isOnBreak(), await engineState(main)]).toEqual([false, 'CHECKED_IN']);
  await act('/check-out');
  await signOut(main);
});

test('a break is taken and ended without a connection', async () => {
  const main = await signIn(app);
  await press(main, 'Check in');
  await shows(main, 'Working');
  // The wildcard cuts the start and the end alike, so screen and engine have to change with no
  // answer from the server.
  await app.controls.fault({ path: '/break/*', cut: 'request', times: 0 });
  await press(main, 'Break');
  await shows(main, 'On break');
  expect(await engineState(main)).toBe('BRB');
  await press(main, 'Back to work');
  await shows(main, 'Working');
  expect(await engineState(main)).toBe('CHECKED_IN');
  await app.controls.clearFaults();
  await act('/check-out');
  await signOut(main);
});

/** Signs somebody in on another device, with the code that was mailed to them. */
async function signInElsewhere(email: string, password: string): Promise<void> {
  const api = await (await app.window('index.html')).evaluate(() => rivive.servers.api);
  const post = async (path: string, fields: object) => {
    const device = { device_id: 'elsewhere', platform: 'desktop_macos', device_model: 'Laptop' };
    const body = JSON.stringify({ email, password, ...device, ...fields });
    const headers = { 'content-type': 'application/json' };
    return (await fetch(`${api}/api/v1/employee/login${path}`, { method: 'POST', headers, body })).json();
  };
  // The first request yields the challenge and has the code mailed, so lastCode can be read only
  // after it.
  const { challenge_token } = await post('', {});
  const otp = await app.controls.lastCode(email);
  expect(await post('/force-other-device', { challenge_token, otp })).toMatchObject({ success: true });
}

test('tracking ends at once for somebody whose account another device has taken over', async ({ skip }) => {
  const { shell, controls } = app;
  if (!shell) return skip('Nobody can lock the screen of Electron');
  const form = await app.window('#/login');
  await sendSignIn(form, JOOST);
  await form.getByText('Verify this device').waitFor();
  await form.keyboard.type(`${await controls.lastCode(JOOST)}`);
  await form.keyboard.press('Enter');
  await app.windowGone('#/login');
  const main = await app.window('index.html');
  await press(main, 'Check in');
  await shows(main, 'Working');
  await signInElsewhere(JOOST, 'kessock-weir');
  await shell.power('lock-screen');
  // Looks the window up anew for each poll, as the page may be replaced when the session ends.
  const trackingState = async () => engineState(await app.window('index.html'));
  await expect.poll(trackingState).toBe('CHECKED_OUT');
});
