/** How the windows follow the employee's day: signing in, refusing to leave while at work, signing out, quitting. */
import { chromium, type Page } from 'playwright-core';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import type { DesktopBridge } from '../bridge';
import { expectMode } from '../desktop/utils/test-file-mode';
import { serve } from '../desktop/utils/test-server';
import { type Application, launch } from './launch';

declare const rivive: DesktopBridge;

/**
 * beforeEach replaces both for each test. A test that restarts the application has to fetch
 * `login` anew, since the old page is gone.
 */
let app: Application;
let login: Page;
/** What the pages asked of the employee API. */
let requests: string[];

beforeEach(async () => {
  requests = [];
  const { url } = await serve((request, answer) => {
    requests.push(`${request.method} ${request.url}`);
    // The browser refuses answers to requests with credentials when the allowed origin is '*', so
    // the caller's own origin is sent back. The star is left for requests without an Origin
    // header.
    answer.setHeader('access-control-allow-origin', request.headers.origin ?? '*');
    answer.setHeader('access-control-allow-credentials', 'true');
    answer.setHeader('access-control-allow-headers', 'authorization, content-type');
    // Preflights and /up succeed and the rest gets 503: the server seems reachable but has no
    // data, so the tests must not count on any from it.
    answer.writeHead(request.method === 'OPTIONS' || request.url?.startsWith('/up') ? 204 : 503).end();
  });
  app = await launch({ api: url });
  login = await app.window('#/login');
  await login.waitForLoadState();
});
afterEach(() => app?.stop());

/** Nothing that a page does after it gave way to another window can be relied on, its answer included. */
const giveWay = (page: Page, member: 'loginSuccess' | 'logout') =>
  page.evaluate((name) => void rivive.auth[name](), member);

async function signIn(): Promise<Page> {
  // The form is not used: a token in the storage and loginSuccess are enough to get the main
  // window. The token comes first, because the page may be gone after loginSuccess.
  await login.evaluate(() => localStorage.setItem('authToken', '12|abc'));
  await giveWay(login, 'loginSuccess');
  await app.windowGone('#/login');
  const main = await app.window('index.html');
  await main.waitForLoadState();
  return main;
}

const attend = (page: Page, status: string) =>
  page.evaluate(
    (current_status) => sessionStorage.setItem('attendance_status', JSON.stringify({ current_status })),
    status,
  );

test('the sign-in window gives way to the main window, which stays while its employee is at work', async () => {
  const main = await signIn();
  await attend(main, 'Working');
  // Without a shell this gives undefined, hence the checks of app.shell below. The calls add up
  // over the test: one refusal, then two, then three boxes.
  const boxes = () => app.shell?.calls('dialog.showMessageBox');
  const refusal = [expect.objectContaining({ title: 'Cannot Close App' })];
  // Neither a mail address nor another screen and back to the first is a way out.
  await main.evaluate(() => location.assign('mailto:ines@tarnfield.com'));
  await app.closeByPerson(main);
  if (app.shell) await expect.poll(boxes).toEqual([refusal]);
  await main.evaluate(() => {
    location.hash = '#/chat';
  });
  await main.evaluate(() => history.back());
  // Going back may still be under way when evaluate returns, so the test waits for the address
  // before it tries to close again.
  await main.waitForURL(({ hash }) => !hash.includes('chat'));
  await app.closeByPerson(main);
  if (app.shell) {
    await expect.poll(boxes).toEqual([refusal, refusal]);
    await app.shell.clickMenuItem('quit');
    await expect.poll(boxes).toHaveLength(3);
  }
  expect(await main.evaluate(() => sessionStorage.getItem('attendance_status'))).toContain('Working');

  // Signing out is possible even with the status Working, unlike closing. Closing the sign-in
  // window that follows ends the application.
  await giveWay(main, 'logout');
  const again = await app.window('#/login');
  await app.closeByPerson(again);
  await app.ended();
});

test('anyone who signs out at once finds the sign-in window again', async () => {
  // The wait begins before the calls, or the close could be missed.
  const gone = login.waitForEvent('close');
  // Neither call is awaited, so the logout arrives while the change to the main window may still
  // be going on.
  await login.evaluate(() => {
    void rivive.auth.loginSuccess();
    void rivive.auth.logout();
  });
  await gone;
  const again = await app.window('#/login');
  expect(await again.evaluate(() => typeof rivive)).toBe('object');
});

test('a quit takes the sign-in window along', async ({ skip }) => {
  const { shell } = app;
  if (!shell) return skip('Nobody can use the menu of Electron');
  await shell.clickMenuItem('quit');
  await app.ended();
});

test('a quit goes on by itself when nobody is at work, and the server hears that the employee has gone', async ({
  skip,
}) => {
  const { shell } = app;
  if (!shell) return skip('Nobody can use the menu of Electron');
  const main = await signIn();
  await attend(main, 'Not Checked In');
  await shell.clickMenuItem('quit');
  await app.ended();
  // Looked at after the application has ended, so the request must have gone out before that. The
  // 503 it gets does not hold up the quit.
  expect(requests).toContain('POST /api/v1/employee/presence/offline');
});

test('a conversation in a window of its own closes with the session, however that ends', async () => {
  const main = await signIn();
  const openChat = async () => {
    await main.evaluate(() => rivive.window.openChat({ isGroup: true, groupId: 42 }));
    await (await app.window('#/popout-chat')).waitForLoadState();
  };
  await main.evaluate(() => rivive.tracking.setToken('in one workspace'));
  await openChat();
  await main.evaluate(() => rivive.tracking.setToken('in another'));
  await app.windowGone('#/popout-chat');

  await openChat();
  // The listener is there before both calls. The first names a token that has been replaced and
  // must do nothing: had it ended the session, the promise would have resolved with 'in one
  // workspace'.
  const ended = await main.evaluate(
    () =>
      new Promise((resolve) => {
        rivive.auth.onSessionEnded(resolve);
        void rivive.auth.endSession('in one workspace');
        void rivive.auth.endSession('in another');
      }),
  );
  expect(ended).toEqual({ token: 'in another' });
  await app.windowGone('#/popout-chat');

  await openChat();
  await giveWay(main, 'logout');
  await app.windowGone('#/popout-chat');
});

test('a page reads no file of the machine and runs no script from outside', async () => {
  const main = await signIn();
  const { url } = await serve((_, answer) =>
    answer.setHeader('content-type', 'text/javascript').end('window.isHacked = true'),
  );
  const attempts = await main.evaluate(
    async ([file, script]) => {
      const load = (src: string) =>
        new Promise((resolve) => {
          const element = document.createElement('script');
          Object.assign(element, { src, onload: () => resolve('ran'), onerror: () => resolve('refused') });
          document.head.append(element);
        });
      // Each attempt turns its failure into a value, so one refusal does not hide the next. The
      // browser resolves a plain ../ itself but passes %2f on, which leaves it to the application
      // to refuse the path.
      return {
        read: await fetch(file).then(
          (answer) => answer.text(),
          () => 'refused',
        ),
        policy: (await fetch('index.html')).headers.get('content-security-policy'),
        above: await fetch('..%2f..%2fpackage.json').then(
          (answer) => answer.ok,
          () => false,
        ),
        scripts: [await load(file), await load(script), await load('https://www.gstatic.com/recaptcha/x.js')],
      };
    },
    [new URL('../package.json', import.meta.url).href, url] as const,
  );
  expect(attempts).toEqual({
    read: 'refused',
    policy: expect.stringContaining("frame-ancestors 'none'"),
    above: false,
    scripts: ['refused', 'refused', 'refused'],
  });
});

test('only the interface has the desktop bridge, and links leave it', async ({ skip }) => {
  const main = await signIn();
  const { url } = await serve((_, answer) => answer.end('<title>Outside</title>'));
  const answers = await main.evaluate(
    async (outside) => [
      await rivive.window.openChat({ isGroup: true, groupId: 42, chatName: 'Design' }),
      await rivive.window.openUrl(`${outside}/page`),
      await rivive.window.openUrl('file:///etc/passwd'),
    ],
    url,
  );
  expect(answers).toEqual([
    { success: true },
    { success: true },
    { success: false, error: expect.any(String) },
  ]);
  // Each window is found by a part of its address. The conversation is a page of the interface and
  // gets the bridge; the page from outside does not.
  const bridge = async (part: string) => (await app.window(part)).evaluate(() => typeof rivive);
  expect(await bridge('#/popout-chat?chatName=Design&isGroup=true&groupId=42')).toBe('object');
  expect(await bridge(`${url}/page`)).toBe('undefined');

  if (!app.shell) return skip('Electron would open the links');
  await main.evaluate(() => {
    window.open('https://example.com/new');
    location.assign('https://example.com/here');
  });
  await expect
    .poll(() => app.shell?.calls('shell.openExternal'))
    .toEqual([['https://example.com/new'], ['https://example.com/here']]);
  expect(main.url()).toContain('index.html');
});

test('a page that dies comes back, also right after it was loaded, and at once for a second start', async ({
  skip,
}) => {
  const { shell } = app;
  if (!shell) return skip('Nobody can start Electron a second time');
  const [, devtools = ''] = /DevTools listening on (ws:\S+)/.exec(app.output()) ?? [];
  // Splitting at the mark gives one piece more than there are marks: two loads give three pieces,
  // and minus one that is 2.
  const loads = () => app.output().split('[LOGIN] document ready').length - 1;
  /** A page that has died stays dead for anyone who was connected to it. */
  const comesBack = async (before: number) => {
    await expect.poll(loads).toBeGreaterThan(before);
    // Whoever connects while the page is taking the place of the dead one never hears of it.
    const page = await vi.waitFor(
      async () => {
        const browser = await chromium.connectOverCDP(devtools);
        // Registered at once, so that connections which find no page are closed after the test as
        // well.
        onTestFinished(() => browser.close());
        const found = browser.contexts().flatMap((context) => context.pages())[0];
        return found ?? Promise.reject(new Error('No page yet'));
      },
      { timeout: 10_000, interval: 500 },
    );
    await page.getByLabel('Email Address').waitFor();
    return page;
  };
  const crash = async (page: Page) => {
    // Counted before the crash, because the page may be loaded again before the test gets to look.
    const before = loads();
    const session = await page.context().newCDPSession(page);
    // A page that crashes cannot answer, so a rejection is swallowed. No await stands between this
    // and the wait for the event, which therefore cannot be missed.
    void session.send('Page.crash').catch(() => {});
    await page.waitForEvent('crash');
    return before;
  };
  // First the page from the start dies, then one that has just come back. After the third crash a
  // second start is reported, which must bring the page back too.
  const again = await comesBack(await crash(login));
  const once = await comesBack(await crash(again));
  const before = await crash(once);
  await shell.call('second-instance');
  await comesBack(before);
});

test('a remembered sign-in survives a restart, in a file for its owner only', async () => {
  await login.evaluate(() => rivive.auth.saveCredentials('ines@tarnfield.com', 'kessock-weir'));
  // The path is taken from what the application printed. The mode 0o600 lets the owner read and
  // write and gives nobody else any access.
  const [, file = ''] = /saved to: (.+)/.exec(app.output()) ?? [];
  expectMode(file, 0o600);
  await app.restart();
  login = await app.window('#/login');
  await login.waitForLoadState();
  expect(await login.evaluate(() => rivive.auth.loadCredentials())).toEqual({
    success: true,
    email: 'ines@tarnfield.com',
    password: 'kessock-weir',
  });
});
