/** What the company hears of the applications that an employee uses and the pages that they visit. */
import { spawn } from 'node:child_process';
import { copyFileSync, existsSync, mkdirSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import type { DesktopBridge } from '../bridge';
import { startCompany } from '../standin/company';
import { controlsOf } from '../standin/company/client';
import { launch } from './launch';
import { INES, signIn } from './sign-in';

declare const rivive: DesktopBridge;

const CHROMIUM = '/usr/lib/chromium/chromium';
const ends: (() => unknown)[] = [];
afterEach(async () => {
  for (const end of ends.splice(0).reverse()) await end();
});

test('applications and visited pages reach the company, from the check-in on, each page once', async ({
  skip,
}) => {
  skip(!existsSync(CHROMIUM), 'There is no browser to visit pages with');
  const company = await startCompany();
  ends.push(company.stop);
  const { as, requests } = controlsOf(company.url);

  // Chance letters in its name could make a helper of every program in it.
  const home = join(tmpdir(), `rivive-home-${process.pid}`);
  mkdirSync(home);
  ends.push(() => rmSync(home, { recursive: true, force: true, maxRetries: 5 }));
  const env = { ...process.env, HOME: home };
  copyFileSync('/bin/sleep', join(home, 'Slack'));
  const slack = spawn(join(home, 'Slack'), ['100']);
  ends.push(() => slack.kill());
  const browser = await chromium.launchPersistentContext(join(home, '.config/chromium'), {
    executablePath: CHROMIUM,
    args: ['--no-sandbox'],
    env,
  });
  ends.push(() => browser.close());
  const [page] = browser.pages();
  const visit = (name: string) => page?.goto(`${company.url}/${name}`);

  const app = await launch({ api: company.url, env });
  ends.push(app.stop);
  const main = await signIn(app);
  await visit('at-home');
  await as(INES, 'POST', '/check-in');
  await main.evaluate(() => rivive.tracking.checkIn());
  // Nothing is watched in the first breath after the check-in.
  await new Promise((resolve) => setTimeout(resolve, 1000));
  await visit('one');
  await visit('two');

  // The histories are read every half a minute.
  const status = () => main.evaluate(() => rivive.tracking.getStatus());
  await expect.poll(status, { timeout: 40_000 }).toMatchObject({ status: { totalUrls: 2 } });
  await main.evaluate(() => rivive.tracking.checkout());
  const sent = async (path: string) => (await requests(path)).map(({ body }) => body);
  expect(await sent('/web-tracking')).toMatchObject([
    { browsing_data: [{ url: `${company.url}/two` }, { url: `${company.url}/one` }] },
  ]);
  expect(JSON.stringify(await sent('/application-usage'))).toContain('"application":"slack"');
}, 90_000);
