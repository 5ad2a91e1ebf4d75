/** A working day's ways through the interface in a plain browser, where routes are paths and no desktop process helps. */
import type { Locator, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest';
import type { Company } from '../standin/company';
import { controlsOf } from '../standin/company/client';
import { openBrowser, startCompanyWithInterface } from './browser';
import { untilOn } from './screens';
import { INES, sendSignIn } from './sign-in';

/**
 * One company serves all tests of this file, so what a test changes there is met by the tests
 * after it.
 */
let company: Company;
beforeAll(async () => {
  company = await startCompanyWithInterface();
});
afterAll(() => company?.stop());

/**
 * The browser's end is registered before the page loads, so that a failed load does not leave it
 * running.
 */
async function open(path: string): Promise<Page> {
  const { page, close } = await openBrowser();
  onTestFinished(close);
  await page.goto(company.url + path);
  return page;
}

/**
 * Compares the whole address, so a leftover query would keep it waiting until it fails.
 */
const isAt = (page: Page, path: string) => page.waitForURL(company.url + path);
const link = (page: Page, name: string) => page.getByRole('link', { name, exact: true });

test('an address leads to its screen, also after a reload, and a stranger to the sign-in form', async () => {
  const page = await open('/projects/12/tasks');
  await isAt(page, '/login');
  await sendSignIn(page);
  // The address asked for before the sign-in must be remembered through it.
  await isAt(page, '/projects/12/tasks');
  for (const arrive of [() => page.goto(`${company.url}/projects/12/tasks`), () => page.reload()]) {
    await arrive();
    await untilOn(page, 'Tasks');
    // Waits for the signed-in frame before the address is compared, so that a late turn to another
    // route would be noticed.
    await page.getByRole('button', { name: 'Open profile menu' }).waitFor();
    expect(page.url()).toBe(`${company.url}/projects/12/tasks`);
  }
});

test('a task can be found, read and written about in a window as small as a telephone', async () => {
  const page = await open('/tasks');
  await page.setViewportSize({ width: 390, height: 844 });
  await sendSignIn(page);
  const button = (name: string) => page.getByRole('button', { name });
  // Checks that a part is wider than the given number of pixels and ends inside the window. One
  // that starts at 300 and is 100 wide ends at 400, beyond 390, and fails. Without a box the width
  // counts as 0, which fails as well.
  const isWide = async (part: Locator, least: number) => {
    await part.waitFor();
    const { x = 0, width = 0 } = (await part.boundingBox()) ?? {};
    expect(width).toBeGreaterThan(least);
    expect(x + width).toBeLessThanOrEqual(390);
  };
  await isWide(button('Open profile menu'), 20);
  await link(page, 'Home').click();
  await button('Check in').click();
  // Whoever is at work is asked before they change the workspace.
  onTestFinished(() => controlsOf(company.url).as(INES, 'POST', '/check-out'));
  await isWide(button('More attendance actions'), 20);
  await link(page, 'Tasks').click();
  const row = button('Gauge stays silent after a cold restart');
  await isWide(row, 80);
  await row.click();
  for (const name of ['Title', 'Description', 'Message'])
    await isWide(page.getByRole('textbox', { name, exact: true }), 200);
  for (const name of ['Send message', 'Edit in form', 'Close']) await isWide(button(name), 20);
  await link(page, 'Chat').click();
  await button('Conversations').click();
  await isWide(page.getByRole('dialog', { name: 'Conversations' }), 200);
  await page.goto(`${company.url}/invoicing`);
  await button('Create Invoice').click();
  await button('Add Item').click();
  for (const name of ['Name *', 'Description of line 1']) await isWide(page.getByLabel(name), 200);
  await isWide(button('Remove line 1'), 20);
  await page.goto(`${company.url}/calendar`);
  await button('New Meeting').click();
  await isWide(page.getByLabel('Duration in minutes'), 200);
  await page.goto(`${company.url}/tasks`);
  await button('New task C').click();
  await page.getByRole('textbox', { name: 'Task title' }).fill('Ring the doctor');
  await button('Create task').click();
  await page.getByText('Choose a project').waitFor();
  // Measured again after the refused attempt, because the message about the project must not push
  // the button out of the window.
  await isWide(button('Create task'), 80);
});

test('a change of workspace leads home', async () => {
  const page = await open('/login');
  await sendSignIn(page);
  await link(page, 'Timesheet').click();
  await untilOn(page, 'Time Sheet');
  // Playwright matches part of a name unless told to be exact, so this also finds a longer label
  // that contains the word.
  await page.getByRole('button', { name: 'Tarnfield' }).click();
  await page.getByRole('menuitemradio', { name: 'Godavari Rivers' }).click();
  await isAt(page, '/');
  await page.getByRole('button', { name: 'Godavari Rivers' }).waitFor();
});

test('without a network the page says so and stays, and a screen asked for meanwhile opens afterwards', async () => {
  const page = await open('/login');
  await sendSignIn(page);
  const greeting = page.getByRole('heading', { name: 'Ines' });
  await greeting.waitFor();
  const notice = page.getByText('No internet connection. Please check your network.');
  await page.context().setOffline(true);
  await notice.waitFor();
  await link(page, 'Timesheet').click();
  await isAt(page, '/timesheet');
  // The address has already changed, but the old screen stays in sight until the new one can be
  // loaded.
  expect(await greeting.isVisible()).toBe(true);
  await page.context().setOffline(false);
  await notice.waitFor({ state: 'detached' });
  // No second click is made: the screen asked for while offline must open by itself.
  await page.getByText('Work Time').waitFor();
});

test('a page whose script got lost on the way says so', async () => {
  const { page, close } = await openBrowser();
  onTestFinished(close);
  // Set before the first visit, so the page gets its HTML but not its main script. The notice
  // therefore has to work without that script.
  await page.route('**/assets/index-*.js', (route) => route.abort());
  await page.goto(company.url);
  // Moves running animations to their end, so the test need not sit through them before it looks
  // for the notice.
  await page.evaluate(() => {
    for (const animation of document.getAnimations()) animation.finish();
  });
  const notice = page.getByText('please reload the page');
  await notice.waitFor();
  await page.unrouteAll();
  await page.reload();
  await page.getByLabel('Email Address').waitFor();
  expect(await notice.isVisible()).toBe(false);
});

test('a sign-in link opens the workspace once and leaves nothing of itself in the address', async () => {
  const { link: address } = await controlsOf(company.url).handoff(INES);
  // The company's address is cut off because open puts it in front again.
  const path = address.slice(company.url.length);
  const page = await open(path);
  await isAt(page, '/');
  // Going back must not lead to the link: its entry in the history has to be replaced, not
  // followed by another.
  await page.goBack();
  expect(page.url()).not.toContain('handoff=');

  // A second browser with the same link finds it used up, and gets the reason along with the
  // sign-in form.
  const late = await open(path);
  await late.getByText('This sign-in link has expired or was already used.').waitFor();
  await isAt(late, '/login');
});

test('a colleague who types takes nothing away from a page that the browser translates', async () => {
  const page = await open('/chat');
  await sendSignIn(page);
  await page.getByLabel('Conversations').getByRole('button', { name: 'Owen Treharne' }).click();
  const { typing } = controlsOf(company.url);
  const isTyping = (is_typing: boolean) =>
    typing('owen.treharne@tarnfield.com', { receiver_id: 101, is_typing });
  const line = page.getByText(/is typing/);
  // Sends the signal anew at each try, since one sent before the page listens would be lost.
  await expect.poll(() => isTyping(true).then(() => line.count())).toBeGreaterThan(0);
  // A translated text stands in elements of its own.
  await page.evaluate(() => {
    const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
    const found: Node[] = [];
    // Gathers the texts first and replaces them afterwards, because a walker whose current node is
    // taken out of the document cannot go on from there. Elements marked as not to be translated
    // are left alone, as a browser would leave them.
    while (texts.nextNode()) if (texts.currentNode.parentElement?.translate) found.push(texts.currentNode);
    for (const text of found) {
      const translated = document.createElement('font');
      translated.textContent = text.textContent;
      // From here on the interface may still hold text nodes that are no longer in the document.
      // Removing the typing line must cope with that.
      text.parentNode?.replaceChild(translated, text);
    }
  });
  await isTyping(false);
  await line.first().waitFor({ state: 'detached' });
  // The message box is still there, so the removal did not bring the screen down.
  await page.getByRole('textbox', { name: 'Message' }).waitFor();
});

test('tabs share a session: its choice of a workspace, its end, and why it ended', async () => {
  const first = await open('/login');
  // A page of the same context shares cookies and local storage with the first, as two tabs of one
  // browser do.
  const second = await first.context().newPage();
  await second.goto(`${company.url}/login`);
  await sendSignIn(first, 'rosalind.pike@tarnfield.com');
  // Nobody touches the second tab: it has to follow the sign-in of the first, and later its choice
  // of a workspace.
  await Promise.all([first, second].map((page) => isAt(page, '/select-company')));
  await first.getByRole('button', { name: 'Tarnfield' }).click();
  await Promise.all([first, second].map((page) => isAt(page, '/')));
  await second.getByRole('button', { name: 'Open profile menu' }).waitFor();
  // Makes the company refuse the session at the request that the time sheet sends. One tab meets
  // the refusal, yet both must give the reason.
  await controlsOf(company.url).fault({ path: '/get-yearly-summary', status: 401 });
  await link(first, 'Timesheet').click();
  for (const page of [first, second]) await page.getByText('Session expired. Please login again.').waitFor();
});

test('a page hears the company also where the code for it was lost once on its way', async () => {
  const page = await open('/login');
  let isLost = false;
  await page.route('**/assets/*.js', async (route) => {
    const response = await route.fetch();
    // The script is known by what it contains, not by its file name. The first one that matches is
    // dropped, and later requests pass, so a second attempt can succeed.
    if (isLost || !(await response.text()).includes('pusher:subscribe')) return route.fulfill({ response });
    isLost = true;
    return route.abort();
  });
  await sendSignIn(page);
  await expect.poll(() => controlsOf(company.url).isHeard('private-user_101')).toBe(true);
  // Without this the test would also pass if no script had matched and nothing had been lost.
  expect(isLost).toBe(true);
  // The page goes on loading ahead.
  await page.unrouteAll({ behavior: 'ignoreErrors' });
});

test('a screen whose code was lost on its way opens by "Try again"', async () => {
  const page = await open('/login');
  // Blocked before the sign-in, because the page fetches code ahead and might otherwise have the
  // screen before the link is pressed.
  await page.route('**/assets/ChatPage*.js', (route) => route.abort());
  await sendSignIn(page);
  await link(page, 'Chat').click();
  const again = page.getByRole('button', { name: 'Try again' });
  await again.waitFor();
  // The way is free again before the button is pressed, so the retry has to request the code once
  // more and not repeat the remembered failure.
  await page.unrouteAll({ behavior: 'ignoreErrors' });
  await again.click();
  await page.getByRole('textbox', { name: 'Message' }).waitFor();
});

test('a call rings also in a page that is older than the interface at the server', async () => {
  const page = await open('/login');
  // The wait begins before the sign-in, since the dialog's code may be fetched right after it and
  // the response would be missed.
  const ahead = page.waitForResponse('**/assets/IncomingCallDialog*.js');
  await sendSignIn(page);
  await ahead;
  // From now on no script can be fetched, as when the server holds files of other names. The
  // dialog has to open from what was loaded ahead.
  await page.route('**/assets/*.js', (route) => route.abort());
  const controls = controlsOf(company.url);
  // The call is made once the page listens on its channel; an earlier one might pass it by.
  await expect.poll(() => controls.isHeard('private-user_101')).toBe(true);
  await controls.as('hana.sakamoto@tarnfield.com', 'POST', '/calls', { callee_ids: [101] });
  await page.getByRole('button', { name: 'Accept call' }).waitFor();
});
