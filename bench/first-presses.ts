/*
 * Times the first opening of Chat, Tasks and the emoji picker after a page load, and sets each
 * against going back to Home. Each start waits for the page to rest, presses through the three in
 * a fixed order and then loads the page anew. The medians over all starts are divided by the
 * median way Home, so the speed of the machine largely cancels out.
 */
import type { Page } from 'playwright-core';
import { openBrowser, startCompanyWithInterface } from '../e2e/browser';
import { sendSignIn } from '../e2e/sign-in';
import { median, type Row } from './row';

const STARTS = 7;
/** By then the page is at rest, and has loaded ahead what it does not show. */
const QUIET_MS = 6000;

/** Milliseconds from a press on what a selector finds to the picture with what another one finds. */
const timePress = (page: Page, pressed: string, shown: string): Promise<number> =>
  page.evaluate(
    async ([button, answer]) => {
      // Press and search both happen inside the page, so the time holds no round trips to the test
      // process.
      const element = document.querySelector(button) as HTMLElement;
      const from = performance.now();
      element.click();
      // Looks once per frame and waits for at least one, even if the answer is in the document at
      // once.
      do await new Promise(requestAnimationFrame);
      while (!document.querySelector(answer));
      // A frame callback runs before its picture is painted. The timeout puts the reading into a
      // later task.
      await new Promise((drawn) => setTimeout(drawn));
      return performance.now() - from;
    },
    [pressed, shown] as const,
  );

/**
 * Matches the end of the address, so it works whatever host the company runs on.
 */
const linkTo = (path: string) => `a[href$="${path}"]`;

/** The first presses of a day, each against the way back to Home, which is drawn by then. */
export async function firstPresses(): Promise<Row[]> {
  const company = await startCompanyWithInterface();
  const { page, close } = await openBrowser([], { viewport: { width: 1440, height: 900 } });
  await page.goto(`${company.url}/login`);
  await sendSignIn(page);
  // Home is timed twice in each start, so it gathers 14 values where the others get 7.
  const times = { chat: [] as number[], tasks: [] as number[], emoji: [] as number[], home: [] as number[] };
  const goHome = async () => {
    times.home.push(await timePress(page, linkTo('/'), '[aria-label="Work time"]'));
    await page.waitForTimeout(500);
  };
  for (let start = 0; start < STARTS; start++) {
    await page.getByRole('button', { name: 'Open profile menu' }).waitFor();
    await page.waitForTimeout(QUIET_MS);
    times.chat.push(await timePress(page, linkTo('/chat'), '[aria-label="Conversations"] button'));
    await page.waitForTimeout(1000);
    await goHome();
    times.tasks.push(await timePress(page, linkTo('/tasks'), '[aria-label="Select task"]'));
    await page.waitForTimeout(1000);
    await goHome();
    // This second visit to Chat is not timed. It only leads to a chat whose composer has the emoji
    // button.
    await page.locator(linkTo('/chat')).click();
    await page.getByLabel('Conversations').getByRole('button', { name: 'depot-move' }).first().click();
    await page.getByRole('article').first().waitFor();
    await page.waitForTimeout(1000);
    // Waits for a button inside the dialog, so an empty picker doesn't count as open.
    times.emoji.push(
      await timePress(
        page,
        '[aria-label="Open emoji picker"]',
        '[role=dialog][aria-label="Emoji"] button[id]',
      ),
    );
    // A fresh load drops what the page holds in memory, so the next round's presses are first ones
    // again.
    await page.goto(company.url);
  }
  await close();
  await company.stop();
  const against = (name: string, values: number[], limit: number): Row => ({
    name: `${name} / the way back to Home`,
    value: median(values) / median(times.home),
    limit,
  });
  return [
    against('opening Chat for the first time', times.chat, 3),
    against('opening Tasks for the first time', times.tasks, 2.5),
    against('opening the emoji picker for the first time', times.emoji, 1.5),
  ];
}
