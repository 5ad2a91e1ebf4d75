/** What somebody meets who works by keyboard, or hears the application: axe-core finds nothing in it. */
import axe, { type RunOptions } from 'axe-core';
import type { Locator, Page } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import { openBrowser, startCompanyWithInterface } from './browser';
import { hasFocus } from './screens';
import { sendSignIn } from './sign-in';

const RULES: RunOptions = {
  runOnly: ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa', 'wcag22aa'],
  rules: {
    'target-size': { enabled: true },
    // Chromium lets the keyboard into whatever scrolls and holds no control.
    'scrollable-region-focusable': { enabled: false },
  },
};

/** An open menu or dialog keeps the focus, so that nobody reaches what lies behind it. */
const OUT_OF_REACH = '[data-aria-hidden=true]';

/** A page that ends with the test, beside a company of its own. */
async function openSignIn(): Promise<Page> {
  const company = await startCompanyWithInterface();
  onTestFinished(() => company.stop());
  const { page, close } = await openBrowser([], { viewport: { width: 1440, height: 900 } });
  onTestFinished(close);
  await page.goto(company.url);
  return page;
}

async function findings(page: Page): Promise<string[]> {
  await page.evaluate(axe.source);
  return page.evaluate(
    async ([rules, exclude]) => {
      // What still fades in is paler than it will be.
      const fading = document.getAnimations().filter(({ effect }) => effect?.getTiming().iterations === 1);
      await Promise.allSettled(fading.map(({ finished }) => finished));
      const { violations } = await (window as unknown as { axe: typeof axe }).axe.run({ exclude }, rules);
      return violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html}`));
    },
    [RULES, OUT_OF_REACH] as const,
  );
}

type Place = [what: string, open: (page: Page) => unknown, sign: (page: Page) => Locator];

const heading = (name: string | RegExp) => (page: Page) =>
  page.getByRole('main').getByRole('heading', { name, exact: true });
const press = (name: string) => (page: Page) => page.getByRole('button', { name }).click();
const go = (path: string) => (page: Page) => page.goto(new URL(path, page.url()).href);

/** By its link in the rail. */
const screen = (name: string, sign: Place[2]): Place => [
  name,
  (page) => page.getByRole('navigation', { name: 'Main' }).getByRole('link', { name }).click(),
  sign,
];

/** Each is opened where the one before it was, and whatever floats is left by Escape. */
const PLACES: Place[] = [
  ['Sign-in', go('/login'), (page) => page.getByLabel('Email Address')],
  ['Home', (page) => sendSignIn(page), heading(/Ines/)],
  screen('Tasks', (page) => page.getByRole('main').getByRole('heading', { level: 1 })),
  screen('Planner', heading('Planner')),
  screen('Timesheet', heading('Timesheet')),
  screen('Summaries', heading('Summaries')),
  screen('Invoice', heading('Invoices')),
  screen('Rivive', (page) => page.getByRole('textbox', { name: 'Message' })),
  screen('Settings', heading('Settings')),
  ['Calendar', go('/calendar'), heading(/Meetings? Today/)],
  ['a task', go('/tasks?taskId=GF-118'), (page) => page.getByRole('article').getByRole('article').first()],
  screen('Chat', (page) => page.getByRole('article').first()),
  ['a dialog', press('Create Channel'), (page) => page.getByRole('dialog', { name: 'Create Channel' })],
  ['a menu', press('Open profile menu'), (page) => page.getByRole('menu')],
  ['the emoji', press('Open emoji picker'), (page) => page.getByRole('option').first()],
  [
    'a panel',
    (page) => page.keyboard.press('ControlOrMeta+f'),
    (page) => page.getByRole('textbox', { name: 'Search messages...' }),
  ],
];

test('whoever works without a mouse, or without the picture, finds everything named and within reach', async () => {
  const page = await openSignIn();
  const found: Record<string, string[]> = {};
  for (const [what, open, sign] of PLACES) {
    await open(page);
    await sign(page).waitFor();
    await expect.poll(() => page.locator('[role=status][aria-busy=true]').count()).toBe(0);
    found[what] = await findings(page);
    await page.keyboard.press('Escape');
  }
  expect(found).toEqual(Object.fromEntries(PLACES.map(([what]) => [what, []])));
});

test('where what was pressed is gone, the keyboard goes on at something that says where it is', async () => {
  const page = await openSignIn();
  const isReached = (place: Locator) => expect.poll(() => hasFocus(place)).toBe(true);
  await sendSignIn(page);
  await isReached(page.getByRole('main', { name: 'Home' }));
  await page.getByRole('link', { name: 'Invoice' }).press('Enter');
  await page.getByRole('button', { name: 'Create Invoice' }).press('Enter');
  await isReached(page.getByRole('heading', { name: 'New Invoice' }));
  await page.getByRole('button', { name: 'Back to the list' }).press('Enter');
  await isReached(page.getByRole('heading', { name: 'Invoices' }));
  // Who comes to an icon by the keyboard is told what it is.
  await page.getByRole('button', { name: 'Notifications' }).focus();
  await page.getByText('Notifications', { exact: true }).waitFor();
});
