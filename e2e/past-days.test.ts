/** How an employee looks back on the days before, in summaries that others may have written into. */
import type { Locator, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type ApplicationAtCompany, launchAtCompany } from './at-company';
import { signIn } from './sign-in';

let app: ApplicationAtCompany;
let main: Page;

beforeAll(async () => {
  app = await launchAtCompany();
  main = await signIn(app);
});
afterAll(() => app?.stop());

const open = (screen: string) => main.getByRole('link', { name: screen, exact: true }).click();

/** What is written into a summary, and what the page may hold of it. */
const TRICKS: [written: string, shown: string][] = [
  ['<p onclick="ran()" style="color:red">A</p>', '<p>A</p>'],
  ['<img src="x" onerror="ran()">B', 'B'],
  ['B<script>ran()</script>', 'Bran()'],
  ['<iframe srcdoc="<script>parent.ran()</script>"></iframe>C', 'C'],
  ['<template><img src="x" onerror="ran()"></template>D', 'D'],
  // What a parser reads in another way the second time.
  ['<noscript><p title="</noscript><img src=x onerror=ran()>">E</p></noscript>', '<p>E</p>'],
  ['F<svg></p><style><a id="</style><img src=x onerror=ran()>">', 'F<p></p>&lt;a id=""&gt;'],
  [
    "<p class='\"><img src=x onerror=ran()>'>G</p>",
    '<p class="&quot;&gt;&lt;img src=x onerror=ran()&gt;">G</p>',
  ],
  ['H<plaintext><img src=x onerror=ran()>', 'H&lt;img src=x onerror=ran()&gt;'],
  // Fields that hide their form's properties, and pictures those of the document.
  [
    '<form><input name="childNodes"><input name="attributes"><input name="tagName"><p>I</p></form>',
    '<p>I</p>',
  ],
  ['<img name="body"><img name="querySelectorAll"><p>J</p>', '<p>J</p>'],
  ['<a href="&#106;avascript&colon;ran()">K</a>', '<a href="#">K</a>'],
  ['<a href="\u0001 java&Tab;script:ran()">L</a>', '<a href="#">L</a>'],
  ['<a href="VBScript:ran()">M</a><a href="file:///etc/passwd">N</a>', '<a href="#">M</a><a href="#">N</a>'],
  ['<svg><a xlink:href="javascript:ran()"><text>O</text></a></svg>', '<a>O</a>'],
  ['<p class="fixed inset-0 z-banner">P</p>', '<p class="fixed inset-0 z-banner">P</p>'],
];

test('nothing that is written into a summary acts on the page, and its links open outside', async () => {
  const link = '<a href="https://example.com/plan" target="_self" rel="opener">The plan</a>';
  const data = [...TRICKS.map(([written]) => written), link].map((summary_text, id) => ({
    id,
    summary_text,
    submitted_at_formatted: 'Monday',
  }));
  const { fault } = app.controls;
  // However often they are asked for: a connection that comes late has everything loaded again.
  await fault({ path: '/get-summaries', status: 200, body: { success: true, data }, times: 0 });
  await open('Summaries');
  await main.getByRole('link', { name: 'The plan' }).waitFor();
  const texts = main.locator('section > ul > li > :last-child');
  const shown = await texts.evaluateAll((boxes) => boxes.map((box) => box.innerHTML));
  expect(shown.slice(0, -1)).toEqual(TRICKS.map(([, shown]) => shown));

  // Electron would open the link.
  const { shell } = app;
  if (shell) {
    await main.getByRole('link', { name: 'The plan' }).click();
    await expect.poll(() => shell.calls('shell.openExternal')).toEqual([['https://example.com/plan']]);
  }
  await main.getByRole('link', { name: 'K', exact: true }).click();
  expect(main.url()).toContain('/summary');
  // Whatever lies over the navigation would take this click.
  await open('Timesheet');
});

/** Whether the number in front of an entry has room in what cuts off all that stands beside it. */
const isNumberWhole = (entry: Locator): Promise<boolean> =>
  entry.evaluate((item) => {
    const number = item.appendChild(document.createElement('span'));
    number.textContent = '10.\u00a0';
    const box = item.closest('.contain-paint, .scroll-y') as Element;
    const room = item.getBoundingClientRect().left - box.getBoundingClientRect().left;
    const { width } = number.getBoundingClientRect();
    number.remove();
    return width <= room;
  });

test('the numbers of a long list show whole, in a summary and in an announcement', async () => {
  const html = '<ol start="10"><li>Gauge</li></ol>';
  const { fault, clearFaults } = app.controls;
  await clearFaults();
  const answers = {
    '/get-summaries': { id: 1, summary_text: html, submitted_at_formatted: 'Monday' },
    '/announcements': { id: 1, title: 'Ten steps', description: html },
  };
  for (const [path, answer] of Object.entries(answers))
    await fault({ path, status: 200, body: { success: true, data: [answer] }, times: 0 });
  await open('Summaries');
  await main.reload();
  const entry = main.getByRole('listitem').filter({ hasText: /^Gauge$/ });
  expect(await isNumberWhole(entry)).toBe(true);
  await open('Home');
  await main.getByRole('button', { name: 'Ten steps' }).click();
  expect(await isNumberWhole(entry)).toBe(true);
  expect(await entry.locator('..').getAttribute('start')).toBe('10');
  await main.keyboard.press('Escape');
  await clearFaults();
});

test('the month is counted again when the employee checks in', async () => {
  const last = async (path: string) => (await app.controls.requests(path)).at(-1)?.at ?? '';
  await open('Timesheet');
  await main.getByRole('button', { name: 'Check In' }).click();
  await expect.poll(() => last('/check-in')).not.toBe('');
  await expect.poll(async () => (await last('/get-yearly-summary')) > (await last('/check-in'))).toBe(true);
  await main.getByRole('button', { name: 'Previous month' }).click();
  await main.getByRole('heading', { name: 'Week 1' }).waitFor();
});
