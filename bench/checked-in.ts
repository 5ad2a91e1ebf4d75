import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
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

interface Process {
  parent: number;
  /** Milliseconds of a processor, for all of its threads together. */
  used: number;
}

function readProcess(id: number): Process {
  const [, fields = ''] = readFileSync(`/proc/${id}/stat`, 'utf8').split(') ');
  const [, parent, ...rest] = fields.split(' ').map(Number);
  const [user = 0, system = 0] = rest.slice(9);
  return { parent: parent ?? 0, used: (user + system) * TICK_MS };
}

/** What a process has used, with all that it has started: its windows' pages, and what draws them. */
function usedByAll(root: number): number {
  const running = new Map<number, Process>();
  for (const id of readdirSync('/proc').map(Number).filter(Boolean)) {
    try {
      running.set(id, readProcess(id));
    } catch {
      // It has just ended.
    }
  }
  const belongs = (id: number): boolean => id === root || (id > 1 && belongs(running.get(id)?.parent ?? 0));
  return [...running].reduce((sum, [id, { used }]) => (belongs(id) ? sum + used : sum), 0);
}

const minute = () => new Promise((resolve) => setTimeout(resolve, MINUTE_MS));

/** Percent of one processor that a minute takes. */
async function measure(read: () => number): Promise<number> {
  const before = read();
  await minute();
  return ((read() - before) / MINUTE_MS) * 100;
}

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
  const id = app.pid ?? 0;
  const quiet = await measure(() => usedByAll(id));
  await main.evaluate(() => rivive.tracking.captureImmediate());
  const withPicture = await measure(() => readProcess(id).used);

  await browser.close();
  await app.stop();
  await display.stop();
  await company.stop();
  rmSync(home, { recursive: true, force: true, maxRetries: 20, retryDelay: 50 });
  return [
    {
      name: 'a checked-in minute of the whole application, pages included / a minute of one processor',
      value: quiet,
      limit: 2,
      unit: '%',
    },
    {
      name: 'a checked-in minute of the desktop process, with a picture / a minute of one processor',
      value: withPicture,
      limit: 1,
      unit: '%',
    },
  ];
}
