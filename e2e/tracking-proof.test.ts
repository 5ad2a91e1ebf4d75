/** A working day as the company sees it: two displays, a real browser, and somebody at the mouse. */
import { execFileSync, spawn } from 'node:child_process';
import { copyFileSync, mkdirSync, readdirSync, rmSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium, type Page } from 'playwright-core';
import sharp from 'sharp';
import { afterEach, expect, test } from 'vitest';
import { startCompany } from '../standin/company';
import { type CompanyControls, controlsOf } from '../standin/company/client';
import { CHROMIUM, canWorkOnDisplay, startDisplay } from './display';
import { launch } from './launch';
import { INES, signIn } from './sign-in';

/**
 * Tokyo is eight or nine hours ahead of London. A time written in the zone of the machine would
 * therefore fall far outside the hours of the test, and be noticed.
 */
const MACHINE_ZONE = 'Asia/Tokyo';
const SHIFT_ZONE = 'Europe/London';
/** Browsers are slow to write down what was visited, and this machine may have other things to do. */
const PATIENCE = { timeout: 60_000 };
const PICTURE_EVERY_S = 5;
/**
 * Long enough for four pictures at one every 5 seconds, so silence for this time is no accident.
 */
const SILENCE_MS = 20_000;

/**
 * Whatever is started puts its own end here at once. They run one by one and last first, so that
 * an application stops before the display and the company it depends on.
 */
const ends: (() => unknown)[] = [];
afterEach(async () => {
  for (const end of ends.splice(0).reverse()) await end();
});

/** A person's machine with nothing but a window manager, and one more application that runs. */
async function startMachine() {
  // Two displays of 1920 by 1080 side by side, so the second begins at x = 1920.
  const display = await startDisplay('1920x1080+0+0', '1920x1080+1920+0');
  ends.push(display.stop);
  // Chance letters in its name could make a helper of every program in it.
  const home = join(tmpdir(), `rivive-home-${process.pid}`);
  // Fails if the folder exists, so no test starts with the remains of another.
  mkdirSync(home);
  // Comes after the programs have been killed, since the ends run backwards. The retries help
  // while one of them is still letting go of its files.
  ends.push(() => rmSync(home, { recursive: true, force: true, maxRetries: 20, retryDelay: 50 }));
  const env = { ...process.env, DISPLAY: display.name, HOME: home, TZ: MACHINE_ZONE, RIVIVE_HEADLESS: '0' };
  const run = (program: string, ...args: string[]) => {
    const child = spawn(program, args, { env, stdio: 'ignore' });
    ends.push(() => child.kill());
  };
  // Gives the background a known colour, which the picture of the screen is compared with later.
  execFileSync('xsetroot', ['-solid', 'white'], { env });
  run('openbox');
  // A program counts under the name of its file, so a copy of `sleep` passes for another
  // application. Its 1000 seconds are longer than a test may last.
  copyFileSync('/bin/sleep', join(home, 'Slack'));
  run(join(home, 'Slack'), '1000');
  return { home, env };
}

/** Pages with a title, each at its own address. */
async function startWebsite(): Promise<string> {
  // The address without its slash becomes the title: '/7' answers with 'Page 7'. The browser
  // window can then be found by that title.
  const server = createServer(({ url }, response) => {
    response.setHeader('content-type', 'text/html').end(`<title>Page ${url?.slice(1)}</title>`);
  });
  ends.push(() => server.close());
  // Port 0 lets the system choose a free one, which is known only once the server listens.
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening));
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
}

/** A person's hands and eyes: while they work, the mouse moves. */
async function startWork({ home, env }: Awaited<ReturnType<typeof startMachine>>) {
  // The profile lies in the home of this machine, where Chromium keeps it by default, so its
  // history is found there as on a real one.
  const browser = await chromium.launchPersistentContext(join(home, '.config/chromium'), {
    ...{ headless: false, executablePath: CHROMIUM, args: ['--no-sandbox'], env },
  });
  ends.push(() => browser.close());
  const website = await startWebsite();
  const act = (...args: string[]) => execFileSync('xdotool', args, { env, stdio: 'ignore' });
  // `xdotool` ends with an error when it finds no window or loses it on the way. That becomes
  // false here, so that it can be polled.
  function bringBrowserForward(): boolean {
    try {
      act('search', '--sync', '--onlyvisible', '--name', '^Page .+ - Chromium', 'windowactivate', '--sync');
      return true;
    } catch {
      return false;
    }
  }
  // Lies on the second display. Each touch goes one pixel further, because moving to the same
  // place would be no movement.
  let x = 2000;
  let work: NodeJS.Timeout;
  const person = {
    website,
    touchMouse: () => void act('mousemove', `${++x}`, '500'),
    // Moves the mouse once a second until `rest`. It keeps one timer, so `rest` has to come before
    // it is called again.
    work() {
      work = setInterval(person.touchMouse, 1000);
    },
    rest: () => clearInterval(work),
    // The pages open one after another in the same tab, so the last name given is the one that
    // stays in front.
    async visit(...names: string[]) {
      for (const name of names) await browser.pages()[0]?.goto(`${website}/${name}`);
      // Each click in the application has brought that one forward. Its window may change while it is being found.
      await expect.poll(bringBrowserForward).toBe(true);
    },
  };
  ends.push(person.rest);
  return person;
}

/** What the company has taken of the records that came to a path, in the order of their arrival. */
async function taken({ requests }: CompanyControls, path: string, list: string) {
  // Only what was answered with 200 counts as taken. A refused request is left out, so records
  // that are sent again after it are not counted twice.
  const answered = (await requests(path)).filter(({ status }) => status === 200);
  return answered.flatMap(({ body }) => (body as Record<string, Record<string, string>[]>)[list] ?? []);
}

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

/**
 * The Swedish format puts year, month, day and time in that order with leading zeros, so two such
 * texts can be compared with < and >.
 */
const inShift = (time: number) => new Date(time).toLocaleString('sv', { timeZone: SHIFT_ZONE });

/** A picture is named after the moment in which it was begun. */
const takenAt = (name: string): number =>
  Date.parse(name.replace(/.*screenshot-(.+T\d\d)-(\d\d)-(\d\d)-(\d+Z)\.jpg/, '$1:$2:$3.$4'));

test('the company sees the work of the one who is at work, all of it once, and nothing else', async ({
  skip,
}) => {
  // Asked before anything is started, so a machine without a display has nothing to clean up.
  skip(!canWorkOnDisplay(), 'There is no screen with a browser to work on');
  const begin = Date.now();
  const company = await startCompany();
  ends.push(company.stop);
  const controls = controlsOf(company.url);
  const { fault, file, files, requests } = controls;
  await controls.setTracking({
    screenshot_interval: PICTURE_EVERY_S,
    activity_tracking_interval: 10,
    tracking_frequency: 2,
  });
  const machine = await startMachine();
  const userData = join(machine.home, 'rivive');
  const app = await launch({ api: company.url, env: { ...machine.env, RIVIVE_USER_DATA: userData } });
  ends.push(app.stop);
  const { shell } = app;
  if (!shell) return skip('Nobody can click a notification of Electron');
  const main = await signIn(app);
  const person = await startWork(machine);

  const visits = () => taken(controls, '/web-tracking', 'browsing_data');
  // Sorted, as the order does not matter here, but not freed of duplicates: a visit that arrived
  // twice makes the comparison fail.
  const pages = async () => (await visits()).map(({ url }) => url?.replace(`${person.website}/`, '')).sort();
  const usages = () => taken(controls, '/application-usage', 'usages');
  const pictures = async () =>
    (await files()).map(({ name }) => name).filter((name) => name.includes('screenshot-'));
  const reports = () => requests('/upload-screenshots-urls');
  const notices = async () => (await shell.calls('Notification.show')).map(([{ title }]) => title);

  // Visited before checking in, so it must not appear in any of the lists below.
  await person.visit('at-home');
  person.work();
  await press(main, 'Check in');
  await expect.poll(async () => (await reports()).length, PATIENCE).toBeGreaterThan(1);
  const [picture = ''] = await pictures();
  const { data, info } = await sharp(await file(picture))
    .raw()
    .toBuffer({ resolveWithObject: true });
  // Both displays are in one picture: 2 × 1920 = 3840 wide. The last three bytes are its bottom
  // right pixel, on the second display, where the background is white.
  expect([info.width, info.height, ...data.subarray(-3)]).toEqual([3840, 1080, 255, 255, 255]);

  // A refusal on the way must neither lose a page nor bring one twice: all seven are expected,
  // each once.
  await fault({ path: '/web-tracking', status: 503 });
  const read = ['1', '2', '3', '4', '5', '6', '7'];
  await person.visit(...read);
  await expect.poll(pages, PATIENCE).toEqual(read);

  // The mouse stops, and the break has to begin by itself.
  person.rest();
  await main.getByText('On break', { exact: true }).waitFor(PATIENCE);
  expect(await notices()).toEqual(['BRB Mode Activated']);
  // The private page is visited during the break. Page 7 follows, so that another window title is
  // in front when work goes on; it was already counted, and this second visit must not add to the
  // list.
  await person.visit('private', '7');
  // One movement brings the notice, but the break ends only with the click on it.
  person.touchMouse();
  await expect.poll(notices, PATIENCE).toContain('Activity Detected');
  await shell.actOnNotification('Activity Detected', 'click');
  person.work();
  await main.getByText('Working', { exact: true }).waitFor(PATIENCE);
  const breaks = await requests('/break/*');
  expect(breaks.map(({ path }) => path.split('/').pop())).toEqual(['start', 'end']);
  // The times at which the company received the start and the end of the break.
  const [began = 0, ended = 0] = breaks.map(({ at }) => Date.parse(at));
  // `takenAt` turns the end 'T09-07-02-123Z.jpg' of a name into the time 09:07:02.123. A name of
  // another shape gives NaN, with which the comparison below cannot succeed.
  const pictureTimes = async () => (await pictures()).map(takenAt);
  // A picture begun after the break must have come first, so that any from the break had time to
  // arrive before they are looked for.
  await expect.poll(async () => Math.max(...(await pictureTimes())), PATIENCE).toBeGreaterThan(ended);
  // One may have been on its way when the break began.
  expect((await pictureTimes()).filter((time) => time > began + 2000 && time < ended)).toEqual([]);

  await press(main, 'More attendance actions');
  await main.getByRole('menuitem', { name: 'Check out' }).click();
  await main.getByRole('textbox', { name: 'What did you accomplish today?' }).fill('Read seven pages.');
  // Holds an answer back for 5 seconds, so that checking out falls into the middle of sending.
  await fault({ path: '/application-usage', delayMs: 5000 });
  await person.visit('last');
  // A request without a status is one that has not been answered yet.
  const isSending = async () => (await requests('/application-usage')).some(({ status }) => !status);
  await expect.poll(isSending, PATIENCE).toBe(true);
  await press(main, 'Submit & Check Out');
  await main.getByText('Not checked in').waitFor(PATIENCE);
  // The page visited just before checking out still arrives, and the private one and those at home
  // do not.
  await expect.poll(pages, PATIENCE).toEqual([...read, 'last']);

  await person.visit('at-home-again');
  // Taken after the last visit, so only requests from here on count against the silence.
  const quiet = new Date();
  await new Promise((resolve) => setTimeout(resolve, SILENCE_MS));
  const isTracking = ({ path }: { path: string }) => /tracking|usage|screenshot|break/.test(path);
  expect((await requests('', quiet)).filter(isTracking)).toEqual([]);
  expect(readdirSync(join(userData, 'screenshots'))).toEqual([]);

  const titles = (await usages()).map(({ window_title }) => window_title);
  expect(titles).toEqual(expect.arrayContaining(['Slack', 'Page 7 - Chromium']));
  expect(titles).not.toContain('Page private - Chromium');
  // Each report is compared with the name of its own picture: the same second, told in the zone of
  // the shift, and a count of two displays.
  for (const { body } of await reports()) {
    const { screenshot_urls, ...report } = body as { screenshot_urls: [string] };
    expect(report).toMatchObject({ captured_at: inShift(takenAt(screenshot_urls[0])), devices_count: 2 });
  }
  const stamps = [...(await visits()), ...(await usages())].map(
    (row) => row.visited_at ?? row.recorded_at ?? '',
  );
  // Compared as texts, from the start of the test until now. A time in the zone of the machine
  // would lie hours later and be caught.
  expect(stamps.filter((stamp) => stamp < inShift(begin) || stamp > inShift(Date.now()))).toEqual([]);
}, 300_000);

test('pictures outlast a crash, and a machine whose clock is hours wrong: two of a check-in arrive, once', async ({
  skip,
}) => {
  skip(!canWorkOnDisplay(), 'There is no screen to take pictures of');
  const begin = Date.now();
  const company = await startCompany();
  ends.push(company.stop);
  const { as, clearFaults, fault, files, requests } = controlsOf(company.url);
  const { home, env } = await startMachine();
  const userData = join(home, 'rivive');
  const clock = new URL('./fixtures/late-clock.mjs', import.meta.url);
  // The module with the other clock is loaded by Node before the application itself, so the
  // application meets no other time from its first line on.
  const app = await launch({
    api: company.url,
    env: { ...env, RIVIVE_USER_DATA: userData, NODE_OPTIONS: `--import ${clock}` },
  });
  ends.push(app.stop);
  if (!app.shell) return skip('Electron takes no other clock');
  const kept = () => readdirSync(join(userData, 'screenshots')).filter((name) => name.endsWith('.jpg'));

  // Stays in force until `clearFaults`, so that no picture can be delivered before the crash.
  await fault({ path: '/screenshot-*', status: 503, times: 0 });
  await press(await signIn(app), 'Check in');
  // Counts different addresses, since a picture that is tried again and again must count once.
  const uploads = async () => new Set((await requests('/screenshot-*')).map(({ path }) => path)).size;
  await expect.poll(uploads, PATIENCE).toBe(2);
  // Checked out at the company and not in the application, so that no further pictures belong to
  // this check-in.
  await as(INES, 'POST', '/check-out');
  // This signal cannot be caught, so the application has no chance to save or tidy up anything.
  process.kill(app.pid ?? 0, 'SIGKILL');
  // The old process has to be gone before the new one opens the same user data.
  await app.ended();
  await app.restart();
  // Asked once and without polling: the pictures must have been on the disk at the time of the
  // crash.
  expect(kept()).toHaveLength(2);

  await clearFaults();
  await signIn(app);
  const reports = () => requests('/upload-screenshots-urls');
  await expect.poll(async () => (await reports()).length, PATIENCE).toBe(2);
  await expect.poll(kept, PATIENCE).toEqual([]);
  // Two reports, both accepted, and below two files: nothing was lost and nothing came twice.
  expect((await reports()).map(({ status }) => status)).toEqual([200, 200]);
  const pictures = (await files()).map(({ name }) => name).filter((name) => name.includes('screenshot-'));
  expect(pictures).toHaveLength(2);
  // `begin` comes from the clock of the test. A picture named by a clock hours behind would lie
  // far before it, whereas 10 seconds are allowed.
  for (const picture of pictures) expect(takenAt(picture)).toBeGreaterThan(begin - 10_000);
}, 300_000);

test('nothing reaches the company that was recorded after the employee had left by telephone', async ({
  skip,
}) => {
  skip(!canWorkOnDisplay(), 'There is no screen to take pictures of');
  const company = await startCompany();
  ends.push(company.stop);
  const { as, clearFaults, fault, files, setTracking } = controlsOf(company.url);
  await setTracking({ screenshot_interval: PICTURE_EVERY_S });
  const { home, env } = await startMachine();
  const userData = join(home, 'rivive');
  const app = await launch({ api: company.url, env: { ...env, RIVIVE_USER_DATA: userData } });
  ends.push(app.stop);
  const main = await signIn(app);
  const kept = () => readdirSync(join(userData, 'screenshots')).filter((name) => name.endsWith('.jpg'));
  const sent = async () =>
    (await files()).map(({ name }) => name).filter((name) => name.includes('screenshot-'));
  await press(main, 'Check in');
  await expect.poll(async () => (await sent()).length, PATIENCE).toBe(2);

  // From here on the requests of the application are cut, so it cannot learn that the employee has
  // left.
  await fault({ path: '*', cut: 'request', times: 0 });
  await as(INES, 'POST', '/check-out');
  const end = Date.now();
  // Waits for a picture begun more than one interval, 5 seconds, after the check-out. It shows
  // that the application really went on recording in ignorance.
  const isRecorded = () => kept().some((name) => takenAt(name) > end + PICTURE_EVERY_S * 1000);
  await expect.poll(isRecorded, PATIENCE).toBe(true);
  await clearFaults();
  await main.getByText('Not checked in').waitFor(PATIENCE);
  // The folder must become empty, and the next line tells in which way: the pictures from after
  // the end were deleted and not sent.
  await expect.poll(kept, PATIENCE).toEqual([]);
  expect((await sent()).map(takenAt).filter((time) => time > end)).toEqual([]);
}, 300_000);
