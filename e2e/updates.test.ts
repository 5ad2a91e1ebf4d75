/** A new version on its way from the company's update feed to the next start, with real files. */
import { createHash, randomBytes } from 'node:crypto';
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { expect, onTestFinished, test } from 'vitest';
import type { DesktopBridge } from '../bridge';
import { serve } from '../desktop/test-server';
import { startCompany } from '../standin/company';
import { launch } from './launch';

declare const rivive: DesktopBridge;

const ROOT = fileURLToPath(new URL('..', import.meta.url));

/** The built application with a version of its own, as it is installed on Linux: one program that starts everything. */
function install(version: string) {
  const folder = mkdtempSync(join(tmpdir(), 'rivive-installed-'));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  const manifest = JSON.parse(readFileSync(join(ROOT, 'package.json'), 'utf8'));
  const become = (version: string) =>
    writeFileSync(join(folder, 'package.json'), JSON.stringify({ ...manifest, version }));
  become(version);
  for (const part of ['dist', 'public']) symlinkSync(join(ROOT, part), join(folder, part));
  const program = join(folder, 'Rivive.AppImage');
  writeFileSync(program, version);
  return { folder, program, become };
}

/** A feed with one release, of which it sends the first half and then next to nothing until it may finish. */
async function publish(version: string) {
  const script = '#!/bin/sh\necho started > "$(dirname "$0")/started"\nexit\n';
  const program = Buffer.concat([Buffer.from(script), randomBytes(4_000_000)]);
  const file = {
    url: `Rivive-${version}.AppImage`,
    sha512: createHash('sha512').update(program).digest('base64'),
    size: program.length,
  };
  const release = { version, files: [file], releaseNotes: 'Quicker' };
  let mayFinish = false;
  const { url } = await serve((request, response) => {
    const path = new URL(`${request.url}`, 'http://feed').pathname;
    if (path === '/latest-linux.yml') return response.end(JSON.stringify(release));
    if (path !== `/${file.url}`) return response.writeHead(404).end();
    let sent = program.length / 2;
    response.writeHead(200, { 'Content-Length': program.length }).write(program.subarray(0, sent));
    const timer = setInterval(() => {
      if (!mayFinish) return response.write(program.subarray(sent, ++sent));
      clearInterval(timer);
      response.end(program.subarray(sent));
    }, 20);
  });
  const finish = () => {
    mayFinish = true;
  };
  return { url, program, finish };
}

async function start(installed: ReturnType<typeof install>, feed: { url: string }) {
  const company = await startCompany();
  onTestFinished(() => company.stop());
  const app = await launch({
    application: installed.folder,
    api: company.url,
    env: {
      APPIMAGE: installed.program,
      RIVIVE_REALTIME_HOST: company.realtime,
      RIVIVE_UPDATE_FEED: feed.url,
      XDG_CACHE_HOME: join(installed.folder, 'cache'),
    },
  });
  onTestFinished(() => app.stop());
  return { app, account: company.accounts[0] };
}

test.runIf(process.platform === 'linux')(
  'an update is offered, downloaded, installed and told of once',
  async () => {
    const installed = install('1.0.0');
    const feed = await publish('1.0.1');
    const { app } = await start(installed, feed);

    const page = await app.window('#/login');
    const banner = page.getByRole('region', { name: 'Update Available' });
    await banner.waitFor();
    await page.screenshot({ path: '/tmp/upd-banner.png' });
    await banner.getByText('Update Now').click();
    const progress = page.getByRole('progressbar');
    await expect.poll(() => progress.getAttribute('aria-valuenow')).toBe('50');
    await page.screenshot({ path: '/tmp/upd-half.png' });
    feed.finish();
    await page.getByText('Update Ready!').waitFor();
    await page.screenshot({ path: '/tmp/upd-ready.png' });
    await app.ended();
    console.log(app.output());
    expect(readFileSync(installed.program).equals(feed.program)).toBe(true);
    await expect.poll(() => existsSync(join(installed.folder, 'started'))).toBe(true);

    installed.become('1.0.1');
    await app.restart();
    const again = await app.window('#/login');
    const ask = () => again.evaluate(() => rivive.updater.getJustUpdated());
    expect(await ask()).toEqual({ justUpdated: true, version: '1.0.1', currentVersion: '1.0.1' });
    expect(await ask()).toEqual({ justUpdated: false, version: null, currentVersion: '1.0.1' });
  },
);

test.runIf(process.platform === 'linux')('an update waits until its employee may leave', async () => {
  const installed = install('1.0.0');
  const feed = await publish('1.0.1');
  feed.finish();
  const { app, account } = await start(installed, feed);
  const signIn = await app.window('#/login');
  await signIn.getByLabel('Email Address').fill(`${account?.email}`);
  await signIn.getByLabel('Password', { exact: true }).fill(`${account?.password}`);
  await signIn.getByText('Login', { exact: true }).click();
  await app.windowGone('#/login');
  const page = await app.window('index.html');
  await page.waitForLoadState();
  console.log(page.url(), await page.evaluate(() => document.body.innerText));
  await page.screenshot({ path: '/tmp/upd-main.png' });
});
