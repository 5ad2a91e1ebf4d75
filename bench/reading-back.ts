import { readFileSync } from 'node:fs';
import type { Page } from 'playwright-core';
import sharp from 'sharp';
import { openBrowser, startCompanyWithInterface } from '../e2e/browser';
import { sendSignIn } from '../e2e/sign-in';
import { controlsOf } from '../standin/company/client';
import type { Row } from './row';

const OWEN = 'owen.treharne@tarnfield.com';
const DEPOT_MOVE = 505;
const LENGTH = 300;
const DIAGRAM = '```mermaid\nflowchart TD\n  River --> Gauge\n  Gauge --> Alarm\n  Alarm --> Post\n```';
/** Pixels of one picture to the next, slowly and in a hurry. */
const STEPS = [25, 100];

/** Scrolls to the first message, and answers by how many pixels the text has jumped at most. */
const jumpsWhileScrollingUp = (page: Page, step: number): Promise<number> =>
  page.evaluate(async (usual) => {
    const list = document.querySelector('[aria-label=Messages] .scroll-y') as HTMLElement;
    let most = 0;
    for (let waited = 0; waited < 60; ) {
      const { top, bottom } = list.getBoundingClientRect();
      const seen = [...list.querySelectorAll('article')]
        .map((message) => ({ message, end: message.getBoundingClientRect().bottom }))
        .filter(({ end }) => end > top && end + usual < bottom);
      const moved = Math.min(usual, list.scrollTop);
      list.scrollTop -= moved;
      // A browser tells of a reader's scrolling before anything else happens.
      list.dispatchEvent(new Event('scroll'));
      await new Promise(requestAnimationFrame);
      await new Promise((drawn) => setTimeout(drawn));
      const last = seen.findLast(({ message }) => message.isConnected);
      if (last)
        most = Math.max(most, Math.abs(last.message.getBoundingClientRect().bottom - last.end - moved));
      waited = moved ? 0 : waited + 1;
    }
    return Math.round(most);
  }, step);

const PHOTOGRAPHS = 60;
/** So many of them are looked at in full. */
const LOOKED_AT = 8;
const LUNCH = 507;

/** Twelve million pixels, as a telephone takes them. */
const takePhotograph = (): Promise<Buffer> =>
  sharp({
    create: {
      width: 400,
      height: 300,
      channels: 3,
      background: '#567',
      noise: { type: 'gaussian', mean: 128, sigma: 60 },
    },
  })
    .resize(4000, 3000)
    .jpeg()
    .toBuffer();

/** MiB that the largest page of the browser holds, its share of common libraries included. */
async function memoryOf(page: Page): Promise<number> {
  const session = await page.context().browser()?.newBrowserCDPSession();
  const { processInfo } = (await session?.send('SystemInfo.getProcessInfo')) ?? { processInfo: [] };
  const held = processInfo
    .filter(({ type }) => type === 'renderer')
    .map(({ id }) => Number(/^Pss:\s+(\d+)/m.exec(readFileSync(`/proc/${id}/smaps_rollup`, 'utf8'))?.[1]));
  return Math.max(...held) / 1024;
}

/** What the page holds when somebody has read back to the first of many photographs, and looked at some. */
async function photographs(): Promise<Row[]> {
  if (process.platform !== 'linux') return [];
  const company = await startCompanyWithInterface();
  const { as } = controlsOf(company.url);
  for (let number = 1; number <= PHOTOGRAPHS; number++) {
    const file_name = `photograph-${number}.jpg`;
    await as(OWEN, 'POST', '/chat/group/send', {
      group_id: LUNCH,
      message: `Picture ${number}`,
      type: 'image',
      file_url: `VAVIRORORO/demo/${file_name}`,
      file_name,
    });
  }
  const { page, close } = await openBrowser([], { viewport: { width: 1440, height: 900 } });
  const body = await takePhotograph();
  const headers = { 'access-control-allow-origin': '*' };
  await page.route(/photograph-\d+\.jpg/, (route) =>
    route.fulfill({ body, headers, contentType: 'image/jpeg' }),
  );
  await page.goto(`${company.url}/login`);
  await sendSignIn(page);
  await page.getByRole('link', { name: 'Chat' }).click();
  await page.getByLabel('Conversations').getByRole('button', { name: 'lunch' }).first().click();
  const list = page.locator('[aria-label="Messages"] .scroll-y');
  while (!(await page.getByText('Picture 1', { exact: true }).count())) {
    await list.evaluate((viewport) => viewport.scrollBy(0, -viewport.clientHeight / 2));
    await page.waitForTimeout(500);
  }
  for (let number = 1; number <= LOOKED_AT; number++) {
    await page.getByAltText(`photograph-${number}.jpg`).click();
    await page.getByRole('dialog').getByAltText(`photograph-${number}.jpg`).waitFor();
    await page.waitForTimeout(1000);
    await page.keyboard.press('Escape');
    await page.getByRole('dialog').waitFor({ state: 'detached' });
  }
  // The browser lets go of a picture a few seconds after it was last seen.
  await page.waitForTimeout(10_000);
  const value = await memoryOf(page);
  await close();
  await company.stop();
  return [{ name: `a page after ${PHOTOGRAPHS} photographs`, value, limit: 350, unit: 'MiB' }];
}

/** A long channel, read from its end to its beginning over a slow connection. */
export async function readingBack(): Promise<Row[]> {
  const company = await startCompanyWithInterface();
  const { as, fault } = controlsOf(company.url);
  for (let number = 1; number <= LENGTH; number++)
    await as(OWEN, 'POST', '/chat/group/send', {
      group_id: DEPOT_MOVE,
      message: number % 25 ? `Line ${number} of the long story. `.repeat(1 + (number % 5)) : DIAGRAM,
    });
  await fault({ path: '/chat/group/messages/*', delayMs: 300, times: 0 });
  const { page, close } = await openBrowser([], { viewport: { width: 1440, height: 900 } });
  const jumps: number[] = [];
  await page.goto(`${company.url}/login`);
  await sendSignIn(page);
  for (const step of STEPS) {
    await page.getByRole('link', { name: 'Chat' }).click();
    await page.getByLabel('Conversations').getByRole('button', { name: 'depot-move' }).first().click();
    await page.getByRole('region', { name: 'depot-move' }).getByRole('article').first().waitFor();
    jumps.push(await jumpsWhileScrollingUp(page, step));
    await page.reload();
  }
  await close();
  await company.stop();
  return [
    {
      name: 'how far the text jumps while older messages load above it',
      value: Math.max(...jumps),
      limit: 0,
      unit: 'px',
    },
    ...(await photographs()),
  ];
}
