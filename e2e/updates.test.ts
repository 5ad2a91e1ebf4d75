/** A new version on its way from the company's update feed to the next start, with real files. */
import { createHash, randomBytes } from 'node:crypto';
import { existsSync, mkdtempSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { expect, onTestFinished, test } from 'vitest';
import type { DesktopBridge } from '../bridge';
import { serve } from '../desktop/utils/test-server';
import { startCompany } from '../standin/company';
import { controlsOf } from '../standin/company/client';
import { launch } from './launch';
import { INES, signIn } from './sign-in';

/**
 * The pages hold the value; this merely gives the compiler its type for the functions that
 * evaluate runs there.
 */
declare const rivive: DesktopBridge;

const ROOT = fileURLToPath(new URL('..', import.meta.url));

/** The built application with a version of its own, as if the one program beside it had brought it. */
function install(version: string) {
  const folder = mkdtempSync(join(tmpdir(), 'rivive-installed-'));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  // The build is linked and not copied, so dist and public have to exist before the test.
  // package.json becomes a file of its own instead, because become() would otherwise change the
  // project's manifest through the link.
  for (const part of ['dist', 'public']) symlinkSync(join(ROOT, part), join(folder, part));
  const program = join(folder, 'Rivive.AppImage');
  // The tests compare the bytes of this file later to learn whether an update has replaced it.
  writeFileSync(program, 'the program of the first version');
  const manifest = JSON.parse(readFileSync(join(ROOT, 'package.json'), 'utf8'));
  const become = (version: string) =>
    writeFileSync(join(folder, 'package.json'), JSON.stringify({ ...manifest, version }));
  become(version);
  return { folder, program, become };
}

/** A feed with one release. The second half of its program comes byte by byte until it may come at once. */
async function publish(version: string) {
  // The shell stops at exit and does not read on into the random bytes that follow. The file
  // `started` appears beside the program and proves that the new version was run.
  const script = '#!/bin/sh\ntouch "$(dirname "$0")/started"\nexit\n';
  const program = Buffer.concat([Buffer.from(script), randomBytes(4_000_000)]);
  const url = `Rivive-${version}.AppImage`;
  const sha512 = createHash('sha512').update(program).digest('base64');
  const release = { version, releaseNotes: 'Quicker', files: [{ url, sha512, size: program.length }] };
  // The request handler and the tests share this object. isDamaged is read once when a request
  // arrives, isSlow at each tick of its timer, so a change of isSlow also reaches a download that
  // is under way.
  const feed = { url: '', program, isSlow: false, isDamaged: false };
  const server = await serve((request, response) => {
    if (request.url?.startsWith('/latest-linux.yml')) return response.end(JSON.stringify(release));
    if (request.url !== `/${url}`) return response.writeHead(404).end();
    // Zeros of the same length keep the size and the Content-Length right, so the damage shows in
    // the hash alone.
    const body = feed.isDamaged ? Buffer.alloc(program.length) : program;
    let sent = Math.floor(body.length / 2);
    response.writeHead(200, { 'Content-Length': body.length }).write(body.subarray(0, sent));
    const timer = setInterval(() => {
      // The arguments are evaluated from left to right, so this sends the one byte at `sent` and
      // moves on. At 50 bytes a second, one percent of some 4,000,000 bytes takes over 13 minutes,
      // so the progress stays at 50.
      if (feed.isSlow) return response.write(body.subarray(sent, ++sent));
      clearInterval(timer);
      response.end(body.subarray(sent));
    }, 20);
  });
  feed.url = server.url;
  return feed;
}

async function start(installed: ReturnType<typeof install>, feed: string) {
  const company = await startCompany();
  onTestFinished(() => company.stop());
  const app = await launch({
    application: installed.folder,
    api: company.url,
    env: {
      APPIMAGE: installed.program,
      RIVIVE_UPDATE_FEED: feed,
      XDG_CACHE_HOME: join(installed.folder, 'cache'),
    },
  });
  onTestFinished(() => app.stop());
  return Object.assign(app, { as: controlsOf(company.url).as });
}

/**
 * The feed answers for latest-linux.yml and the new program is a shell script, so other systems
 * skip these tests.
 */
const onLinux = test.runIf(process.platform === 'linux');

onLinux('an update is offered at the sign-in, downloaded, installed and told of once', async () => {
  const installed = install('1.0.0');
  const feed = await publish('1.0.1');
  feed.isDamaged = true;
  const app = await start(installed, feed.url);
  const page = await app.window('#/login');

  const offer = page.getByRole('region', { name: 'Update Available' });
  await offer.getByText('Version 1.0.1').waitFor();
  await offer.getByText('Update Now').click();
  await offer.getByText('could not be downloaded').waitFor();
  // Both flags change before the click, since the handler picks the body as soon as the request
  // comes in.
  feed.isDamaged = false;
  feed.isSlow = true;
  await offer.getByText('Try Again').click();
  const progress = page.getByRole('progressbar');
  await expect.poll(() => progress.getAttribute('aria-valuenow')).toBe('50');
  feed.isSlow = false;
  await page.getByText('Update Ready!').waitFor();
  await app.ended();
  expect(readFileSync(installed.program).equals(feed.program)).toBe(true);
  // The new program runs apart from the application that has just ended, so its file may appear a
  // little later.
  await expect.poll(() => existsSync(join(installed.folder, 'started'))).toBe(true);

  // The update has replaced the program file alone; the manifest in the folder still says 1.0.0
  // until this call raises it.
  installed.become('1.0.1');
  await app.restart();
  const next = await app.window('#/login');
  await next.waitForLoadState();
  const ask = () => next.evaluate(() => rivive.updater.getJustUpdated());
  expect(await ask()).toEqual({ justUpdated: true, version: '1.0.1', currentVersion: '1.0.1' });
  // The first question uses up the news, while the current version stays known.
  expect(await ask()).toEqual({ justUpdated: false, version: null, currentVersion: '1.0.1' });
});

onLinux(
  'a damaged update is refused, and a sound one waits until the employee may leave',
  async ({ skip }) => {
    const installed = install('1.0.0');
    const feed = await publish('1.0.1');
    const app = await start(installed, feed.url);
    const { shell } = app;
    if (!shell) return skip('Nobody can answer the boxes of Electron');
    const page = await signIn(app);

    await expect
      .poll(() => page.evaluate(() => rivive.updater.checkForUpdates()))
      .toMatchObject({ updateAvailable: true, latestVersion: '1.0.1', releaseNotes: 'Quicker' });
    const download = () => page.evaluate(() => rivive.updater.downloadUpdate());
    feed.isDamaged = true;
    expect(await download()).toEqual({ success: false, error: 'Download failed to start' });
    feed.isDamaged = false;
    expect(await download()).toEqual({ success: true });

    // The status is stored in the same call that asks for the installation, so it is in place by
    // then. A success in the answer does not mean an installation: 'Checked In' gets one too, but
    // a box refuses to close and the program keeps its old bytes.
    const installAs = (status: string) =>
      page.evaluate((current_status) => {
        sessionStorage.setItem('attendance_status', JSON.stringify({ current_status }));
        return rivive.updater.installUpdate();
      }, status);
    expect(await installAs('Checked In')).toEqual({ success: true });
    await expect
      .poll(() => shell.calls('dialog.showMessageBox'))
      .toEqual([[expect.objectContaining({ title: 'Cannot Close App' })]]);
    expect(readFileSync(installed.program, 'utf8')).toBe('the program of the first version');

    await installAs('Not Checked In');
    await app.ended();
    expect(readFileSync(installed.program).equals(feed.program)).toBe(true);
  },
);

onLinux('an employee is led from the news of a version to the restart into it', async ({ skip }) => {
  const installed = install('1.0.0');
  const feed = await publish('1.0.1');
  const app = await start(installed, feed.url);
  if (!app.shell) return skip('Nobody can answer the boxes of Electron');
  const page = await signIn(app);
  const press = (name: string | RegExp) => page.getByRole('button', { name }).click();

  await press(/profile menu/);
  await page.getByRole('menuitem', { name: 'Check for updates' }).click();
  await page.getByRole('dialog', { name: 'Update Available' }).getByText('Quicker').waitFor();
  feed.isDamaged = true;
  await press('Update Now');
  await page.getByText('could not be downloaded').waitFor();
  feed.isDamaged = false;
  feed.isSlow = true;
  await press('Try Again');
  // The work goes on meanwhile.
  await press('Close');
  await press('Check in');
  // The download may finish only now, after the check-in, so that the first press of Restart Now
  // meets an employee at work.
  feed.isSlow = false;

  await press('Restart Now');
  await page.getByRole('region').getByText('Check out before you install the update').waitFor();
  await app.as(INES, 'POST', '/check-out');
  // The check-out was made at the company and not in this window. Until the page has heard of it,
  // another press would be refused like the first.
  await page.getByText('Not checked in').waitFor();
  await press('Restart Now');
  await page.getByRole('dialog', { name: 'Installing Update' }).waitFor();
  await app.ended();

  installed.become('1.0.1');
  await app.restart();
  await (await signIn(app)).getByText('You now have version 1.0.1.').waitFor();
});
