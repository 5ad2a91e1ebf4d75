import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import type { DesktopBridge } from '../bridge';
import { CHROMIUM, canWorkOnDisplay, startDisplay } from '../e2e/display';
import { launch } from '../e2e/launch';
import { signIn } from '../e2e/sign-in';
import { startCompany } from '../standin/company';
import type { Row } from './row';

declare const rivive: DesktopBridge;

const MINUTE_MS = 60_000;
/** The system counts in hundredths of a second. */
const TICK_MS = 10;

/** Milliseconds of a processor that a process has used, all of its threads together. */
function timeUsedBy(pid: number | undefined): number {
  const [, fields = ''] = readFileSync(`/proc/${pid}/stat`, 'utf8').split(') ');
  const [user, system] = fields.split(' ').slice(11);
  return (Number(user) + Number(system)) * TICK_MS;
}

const minute = () => new Promise((resolve) => setTimeout(resolve, MINUTE_MS));

/** What it costs to follow an employee with the settings that a company begins with, pictures included. */
export async function checkedIn(): Promise<Row[]> {
  if (!canWorkOnDisplay()) return [];
  const company = await startCompany();
  const display = await startDisplay('1920x1080+0+0', '1920x1080+1920+0');
  const home = mkdtempSync(join(tmpdir(), 'rivive-bench-'));
  const env = { ...process.env, DISPLAY: display.name, HOME: home };
  const app = await launch({ api: company.url, env });
  const main = await signIn(app);
  const browser = await chromium.launchPersistentContext(join(home, '.config/chromium'), {
    headless: false,
    executablePath: CHROMIUM,
    args: ['--no-sandbox'],
    env,
  });
  await browser.pages()[0]?.goto(company.url);

  await main.getByRole('button', { name: 'Check in', exact: true }).click();
  // The first minute also loads what all the others use.
  await minute();
  const before = timeUsedBy(app.pid);
  await main.evaluate(() => rivive.tracking.captureImmediate());
  await minute();
  const used = timeUsedBy(app.pid) - before;

  await browser.close();
  await app.stop();
  await display.stop();
  await company.stop();
  rmSync(home, { recursive: true, force: true, maxRetries: 20, retryDelay: 50 });
  return [
    {
      name: 'a checked-in minute of the desktop process / a minute of one processor',
      value: (used / MINUTE_MS) * 100,
      limit: 1,
      unit: '%',
    },
  ];
}
