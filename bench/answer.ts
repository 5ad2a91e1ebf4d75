import type { Page } from 'playwright-core';
import { openBrowser, startCompanyWithInterface } from '../e2e/browser';
import { sendSignIn } from '../e2e/sign-in';
import { controlsOf } from '../standin/company/client';
import type { Row } from './row';

const PARTS = 40;
/**
 * Thirteen words seven times over make 91 for each part, so 40 parts hold 3,640 before headings,
 * code, tables and lists are added.
 */
const WORDS = 'The river rose in the night and the gauge told nobody about it. '.repeat(7);
const CODE = '```ts\nconst level: number = await read();\nif (level > 3) warn(level);\n```';
const TABLE = '| Gauge | Level |\n|---|--:|\n| Ardle Bridge | 1.42 m |\n| Lower Ardle | 0.98 m |';
const LIST = '- Ardle Bridge\n- Lower Ardle';
/** Four thousand words, with code and tables among them. */
const ANSWER = Array.from(
  { length: PARTS },
  (_, part) => `## Part ${part + 1}\n\n${WORDS}\n\n${[CODE, TABLE, LIST][part % 3]}`,
).join('\n\n');
/** Milliseconds from one word to the next: a hundred a second. */
const PACE = 10;

/** Seconds for which the page itself keeps a processor busy. */
async function busy(page: Page, work: () => Promise<void>): Promise<number> {
  const client = await page.context().newCDPSession(page);
  // With thread ticks the durations count processor time of the thread, so the pauses between
  // words don't add to them.
  await client.send('Performance.enable', { timeDomain: 'threadTicks' });
  const read = async () => {
    const { metrics } = await client.send('Performance.getMetrics');
    // The metric is a running total, hence the two readings and their difference. If it is absent,
    // NaN spreads into the final ratio instead of passing for zero.
    return metrics.find(({ name }) => name === 'TaskDuration')?.value ?? Number.NaN;
  };
  const before = await read();
  await work();
  return (await read()) - before;
}

/** The same words in a bare page, each drawn when it comes. */
const writeBare = (page: Page): Promise<void> =>
  page.evaluate(
    async ([text, pace]) => {
      const lines = document.createElement('div');
      const place = document.createElement('div');
      // Its end stays in sight.
      place.className = 'flex h-dvh flex-col-reverse overflow-auto whitespace-pre-wrap';
      place.append(lines);
      document.body.replaceChildren(place);
      // Blank lines part the blocks. Code and tables have single line breaks only, so each stays
      // whole in one paragraph.
      for (const block of text.split('\n\n')) {
        const line = document.createElement('p');
        lines.append(line);
        // Each match keeps the white space behind its word, so the pieces put together give the
        // block again, line breaks included.
        for (const word of block.match(/\S+\s*/g) ?? []) {
          await new Promise((next) => setTimeout(next, pace));
          line.append(word);
        }
      }
    },
    [ANSWER, PACE] as const,
  );

/** A long answer of the assistant, while it is written. */
export async function answer(): Promise<Row[]> {
  const company = await startCompanyWithInterface();
  const { page, close } = await openBrowser([], { viewport: { width: 1440, height: 900 } });
  // The answer counts as written once no Stop button is left. Called before that button appears,
  // this returns at once, so callers first wait for a sign that writing has begun.
  const written = async () => {
    while (await page.getByRole('button', { name: 'Stop' }).count()) await page.waitForTimeout(500);
  };
  await page.goto(`${company.url}/login`);
  await sendSignIn(page);
  await page.getByRole('link', { name: 'Rivive' }).click();
  const field = page.getByRole('textbox', { name: 'Message' });
  await field.waitFor();
  // In the morning it begins with the day.
  await page.waitForTimeout(2000);
  await written();

  // Set only after the morning's answer has ended, so that the long text goes to the question
  // below.
  await controlsOf(company.url).model({ text: ANSWER, pace: PACE });
  await field.fill('Tell me of the river');
  await page.keyboard.press('Enter');
  await page.getByText('Part 1', { exact: true }).waitFor();
  // The handle keeps hold of the very array that the observer fills, so its length can be read
  // later. Tasks from before this point are not counted.
  const slow = await page.evaluateHandle(() => {
    const tasks: PerformanceEntry[] = [];
    new PerformanceObserver((list) => tasks.push(...list.getEntries())).observe({ type: 'longtask' });
    return tasks;
  });
  const formatted = await busy(page, written);
  // Read before the bare run, whose own long tasks would otherwise land in the same array.
  const longTasks = await slow.evaluate(({ length }) => length);
  const bare = await busy(page, () => writeBare(page));
  await close();
  await company.stop();
  return [
    {
      name: 'tasks over 50 ms while the assistant writes 4,000 words, a hundred a second',
      value: longTasks,
      limit: 0,
      unit: '',
    },
    { name: 'drawing them as they come / in a bare page', value: formatted / bare, limit: 2 },
  ];
}
