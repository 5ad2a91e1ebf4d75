/** An incoming call rings in a window of its own, and a call that goes on is ended with the application. */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import type { DesktopBridge, RingWindowRequest } from '../bridge';
import { type Company, startCompany } from '../standin/company';
import { type CompanyControls, controlsOf } from '../standin/company/client';
import { type Application, launch } from './launch';

/**
 * The callbacks given to `evaluate` run inside the page, and this global is looked up there. The
 * declaration gives the compiler a type and creates nothing in the test process.
 */
declare const rivive: DesktopBridge;

let company: Company;
let controls: CompanyControls;
let app: Application;
let main: Page;

beforeEach(async () => {
  company = await startCompany();
  controls = controlsOf(company.url);
  app = await launch({ api: company.url });
  const login = await app.window('#/login');
  await login.waitForLoadState();
  // `void` drops the promise, so `evaluate` does not wait for an answer from a window that is
  // about to go. The wait for its end comes in the next line.
  await login.evaluate(() => void rivive.auth.loginSuccess());
  await app.windowGone('#/login');
  main = await app.window('index.html');
  await main.waitForLoadState();
});
afterEach(async () => {
  // A start that failed halfway leaves these unset, hence the `?.`. The application stops first,
  // while its server still answers.
  await app?.stop();
  await company?.stop();
});

/**
 * `Partial` lets a test leave out fields, even `callId`. The answer of the bridge comes back to
 * the caller.
 */
const ring = (request: Partial<RingWindowRequest>) =>
  main.evaluate((request) => rivive.app.showRingWindow(request as RingWindowRequest), request);

/** A request of the employee API, made from outside the application. */
async function post(path: string, body: object, token = '') {
  const headers = { 'content-type': 'application/json', authorization: `Bearer ${token}` };
  const url = `${company.url}/api/v1/employee${path}`;
  return (await fetch(url, { method: 'POST', headers, body: JSON.stringify(body) })).json();
}

/**
 * Resolves with the first choice made after the call. Call it before the press and await it
 * afterwards: awaited first, it would wait for a press that never comes.
 */
const nextChoice = () => main.evaluate(() => new Promise((choose) => rivive.app.onRingAction(choose)));

test('a call rings above everything else until it is answered in the main window', async () => {
  await ring({ callId: 41, callerName: 'Owen Treharne' });
  await app.window('callId=41');
  // The second ring takes the place of the first: the window of 41 has to go although nobody
  // answered it.
  await ring({ callId: 42, callerName: 'Hana Sakamoto', isGroup: true });
  const window = await app.window('callId=42');
  await app.windowGone('callId=41');
  if (app.shell)
    expect(await app.shell.calls('BrowserWindow.setAlwaysOnTop')).toContainEqual([true, 'screen-saver']);

  const choice = nextChoice();
  await window.getByRole('heading', { name: 'Hana Sakamoto' }).waitFor();
  // The window may be gone before the click is over.
  const click = window.getByRole('button', { name: 'Accept call' }).click();
  await click.catch(() => {});
  expect(await choice).toEqual({ action: 'accept', callId: 42 });
  await app.windowGone('#/call-ring');
});

test('the keyboard answers as well, and nothing rings for a call that is not known', async () => {
  await ring({ callId: 43 });
  const window = await app.window('callId=43');
  await window.getByText('Unknown').waitFor();
  const choice = nextChoice();
  // Keys do not count at once, and the window may be gone before the key comes up again.
  const press = () => window.keyboard.press('Escape').catch(() => {});
  // Each round presses Escape again until the window has closed, so an early key that did not
  // count does no harm.
  await expect.poll(() => press().then(() => window.isClosed())).toBe(true);
  expect(await choice).toEqual({ action: 'decline', callId: 43 });

  await ring({ callId: 44 });
  await app.window('callId=44');
  // A request without `callId` is refused, and the window that still rang for 44 goes as well.
  expect(await ring({ callerName: 'Owen' })).toEqual({ success: false, error: 'callId required' });
  await app.windowGone('#/call-ring');
});

test('a quit ends the call at the server', async ({ skip }) => {
  const { shell } = app;
  if (!shell) return skip('Nobody can use the menu of Electron');
  const [ines] = company.accounts;
  const { token } = await post('/login', {
    ...ines,
    platform: 'desktop_macos',
    device_id: 'mac-of-the-test',
  });
  const owen = await controls.as<{ data: { employee: { id: number } } }>(
    'owen.treharne@tarnfield.com',
    'GET',
    '/profile',
  );
  const { data } = await post('/calls', { callee_ids: [owen.data.employee.id] }, token);

  // The application learns here which call is going on, with the token and address needed to end
  // it. The call itself was made from outside.
  await main.evaluate((call) => rivive.app.setActiveCall(call), {
    callId: data.call.id,
    token,
    apiBase: `${company.url}/api/v1`,
  });
  await ring({ callId: 45 });
  await app.window('callId=45');
  await shell.clickMenuItem('quit');
  await app.ended();
  // The list has one element, so a second request to end the call would fail the test as much as
  // none.
  expect(await controls.requests('/calls/*/end')).toEqual([
    expect.objectContaining({
      path: `/api/v1/employee/calls/${data.call.id}/end`,
      from: ines?.email,
      status: 200,
    }),
  ]);
});
