/*
 * Measures the chat page in a company with many chats, always as a ratio of two figures taken in
 * the same browser. One part switches between two long chats and compares that with inserting
 * their rows as HTML. The other scrolls the open chat while messages arrive elsewhere, then
 * compares the heap after 1,000 and after 10,000 such messages. The switching has to run first: it
 * leaves a long chat open, and the scrolling needs one.
 */
import type { ElementHandle, Page } from 'playwright-core';
import { openBrowser, startCompanyWithInterface } from '../e2e/browser';
import { INES, sendSignIn } from '../e2e/sign-in';
import { controlsOf } from '../standin/company/client';
import { median, type Row } from './row';

const OWEN = 'owen.treharne@tarnfield.com';
const PICTURE = {
  type: 'image',
  file_url: 'VAVIRORORO/demo/ardle-bridge.jpg',
  file_name: 'ardle-bridge.jpg',
};
/** Depot move, and lunch. */
const LONG_CHATS = [505, 507];
/** Of each, in messages. */
const LENGTH = 70;
/**
 * The two chats take turns. After the warm-up 20 rounds are left for each median.
 */
const ROUNDS = 30;
/** Until then the page compiles what it runs. */
const WARM_UP = 10;

/**
 * A name given as a string also matches as part of a longer one, so several buttons may fit and
 * the first is taken.
 */
const entry = (page: Page, name: string) =>
  page.getByLabel('Conversations').getByRole('button', { name }).first();

async function openChat(page: Page, name: string): Promise<void> {
  await entry(page, name).click();
  await page.getByRole('region', { name }).getByRole('article').first().waitFor();
}

/** The rows of the open chat as a browser would get them ready-made. */
async function rowsAsHtml(page: Page): Promise<string> {
  // Keyed by message id, so a row that is met again after a scroll step replaces its entry and
  // doesn't count twice.
  const rows = new Map<string, string>();
  const list = page.getByRole('region', { name: 'Messages', exact: true }).locator('.scroll-y');
  // Only part of the chat is in the document at a time, so the rows are gathered while scrolling
  // up. The loop ends at 70 different ids and would never end in a shorter chat.
  while (rows.size < LENGTH) {
    await list.evaluate((viewport) => {
      // Half a view at a time leaves an overlap between steps, so that no row is jumped over.
      viewport.scrollTop -= viewport.clientHeight / 2;
    });
    // Gives the list time to draw the rows of its new position before they are read.
    await page.waitForTimeout(100);
    for (const [key, html] of await list.evaluate((viewport) =>
      [...viewport.querySelectorAll<HTMLElement>('[data-index]')].map((row) => [
        row.querySelector('[data-message-id]')?.getAttribute('data-message-id') ?? '',
        row.innerHTML,
      ]),
    ))
      rows.set(key as string, html as string);
  }
  // Goes back to the newest message, so that the chat is left at its end for the timed changes.
  await list.evaluate((viewport) => {
    viewport.scrollTop = viewport.scrollHeight;
  });
  return [...rows.values()].reverse().join('');
}

/** Milliseconds until a change is laid out and all that follows from it is done: a press, or rows as HTML. */
const changeTime = (page: Page, button: ElementHandle | null, html = ''): Promise<number> =>
  page.evaluate(
    async ([element, rows]) => {
      const place = document.createElement('div');
      place.className = 'fixed inset-0 overflow-auto';
      // The empty container is put in before the clock starts, so only filling it and laying it
      // out are timed.
      if (rows) document.body.append(place);
      const from = performance.now();
      (element as HTMLElement | null)?.click();
      if (rows) {
        place.innerHTML = rows;
        place.scrollTop = place.scrollHeight;
      }
      // Asking for a rectangle forces the layout now, which makes it part of the measured time.
      document.body.getBoundingClientRect();
      // A message to itself lets the page run work that was queued by the change. Unlike nested
      // timeouts, a message channel has no minimum delay that would add to the figure.
      await new Promise((done) => {
        const channel = new MessageChannel();
        channel.port1.onmessage = done;
        channel.port2.postMessage(null);
      });
      // Lays out once more, for whatever that queued work has changed.
      document.body.getBoundingClientRect();
      const taken = performance.now() - from;
      place.remove();
      return taken;
    },
    [button, html] as const,
  );

/** Changing between two chats that were seen before, against swapping their rows as ready-made HTML. */
async function changing(page: Page): Promise<Row> {
  const chats = ['depot-move', 'lunch'];
  const html: string[] = [];
  for (const name of chats) {
    await openChat(page, name);
    html.push(await rowsAsHtml(page));
  }
  // Both ways are timed in the same round, so a slow spell of the machine touches both.
  const times = { page: [] as number[], html: [] as number[] };
  for (let round = 0; round < ROUNDS; round++) {
    // Gathering the rows left the second chat open, so round 0 goes to the first one and every
    // round is a real change.
    const next = round % 2;
    // Found before the clock starts, so that the search for the button isn't counted.
    const button = await entry(page, chats[next] as string).elementHandle();
    times.page.push(await changeTime(page, button));
    // Lets what the press started settle, so that it doesn't run into the timing of the HTML.
    await page.waitForTimeout(150);
    times.html.push(await changeTime(page, null, html[next]));
  }
  return {
    name: 'changing to a chat of 70 messages that was seen before / swapping its rows as HTML',
    value: median(times.page.slice(WARM_UP)) / median(times.html.slice(WARM_UP)),
    limit: 2,
  };
}

const FRAMES_MS = 4000;
/**
 * One message every 50 ms is 20 a second, which makes 4000 / 50 = 80 messages during one scrolling
 * run.
 */
const PAUSE = 50;

/** Lets messages arrive in other chats as the realtime service tells of them, from this number on. */
const arrive = (page: Page, chats: readonly number[], from: number, count: number, pause: number) =>
  page.evaluate(
    async ([groups, first, many, ms]) => {
      for (let id = first; id < first + many; id++) {
        // Consecutive ids go round the chats in turn: with 200 of them, ids 1,000,000 and
        // 1,000,200 reach the same chat.
        const group_id = groups[id % groups.length];
        const created_at = new Date().toISOString();
        const sender = { id: 103, name: 'Owen Treharne' };
        const message = { id, group_id, sender_id: 103, sender, message: `Message ${id}`, created_at };
        const detail = {
          message_id: id,
          group_id,
          sender_id: 103,
          message,
          message_preview: message.message,
        };
        window.dispatchEvent(new CustomEvent('pusher:incoming_message', { detail }));
        // With a pause it waits after each message. Without one it still yields at every hundredth
        // id, so that the page can work in between and isn't held by one endless task.
        if (ms || id % 100 === 0) await new Promise((done) => setTimeout(done, ms));
      }
    },
    [chats, from, count, pause] as const,
  );

/** How many pictures the browser draws of the open chat while it is scrolled up and down. */
const framesWhileScrolling = (page: Page): Promise<number> =>
  page.evaluate(async (duration) => {
    const list = document.querySelector('[aria-label=Messages] .scroll-y') as HTMLElement;
    let frames = 0;
    // Stops by time and not by count, so a page that draws slowly returns fewer frames.
    for (const from = performance.now(); performance.now() - from < duration; frames++) {
      await new Promise(requestAnimationFrame);
      // The sine keeps the position between 0.1 and 0.9 of the range, clear of both ends. One full
      // swing takes 2π × 60, about 377 frames.
      list.scrollTop = (list.scrollHeight - list.clientHeight) * (0.5 + 0.4 * Math.sin(frames / 60));
    }
    return frames;
  }, FRAMES_MS);

async function heap(page: Page): Promise<number> {
  const session = await page.context().newCDPSession(page);
  // Garbage is collected first, so the figure holds what the page still refers to and not what
  // happens to await collection.
  await session.send('HeapProfiler.collectGarbage');
  const { usedSize } = await session.send('Runtime.getHeapUsage');
  await session.detach();
  return usedSize;
}

/** Two hundred other chats in which somebody writes all the time. */
async function amongOthers(page: Page, chats: readonly number[]): Promise<Row[]> {
  const quiet = await framesWhileScrolling(page);
  // The scrolling and the messages run at the same time in the page. Only the frame count is kept.
  const [busy] = await Promise.all([
    framesWhileScrolling(page),
    arrive(page, chats, 1_000_000, FRAMES_MS / PAUSE, PAUSE),
  ]);
  // Each call has its own range of ids, so none repeats a message. With the 9,000 further down,
  // this makes 10,000 between the quiet start and the second heap reading.
  await arrive(page, chats, 1_100_000, 1000, 0);
  const few = await heap(page);
  await arrive(page, chats, 1_200_000, 9000, 0);
  const many = await heap(page);
  return [
    {
      name: 'pictures while an open chat is scrolled in silence / with 20 messages a second',
      value: quiet / busy,
      limit: 1.1,
    },
    { name: 'memory after 10,000 messages in 200 chats / after 1,000', value: many / few, limit: 1.2 },
  ];
}

/** The chat page as somebody uses it all day. */
export async function chatPage(): Promise<Row[]> {
  const company = await startCompanyWithInterface();
  const { as, load } = controlsOf(company.url);
  for (const group_id of LONG_CHATS)
    for (let number = 1; number <= LENGTH; number++)
      await as(OWEN, 'POST', '/chat/group/send', {
        group_id,
        message: `Line ${number} of the long story. `.repeat(1 + (number % 5)),
        ...(number % 5 === 0 && PICTURE),
      });
  // They stay in sight, whatever is written elsewhere.
  for (const group_id of LONG_CHATS) await as(INES, 'POST', '/chat/contacts/pin', { group_id });
  // Fills the company with the other chats, which come on top of the two long ones.
  await load({ conversations: 200, messages: 2000 });
  const { page, close } = await openBrowser();
  await page.setViewportSize({ width: 1440, height: 900 });
  await page.goto(`${company.url}/login`);
  await sendSignIn(page);
  await page.getByRole('link', { name: 'Chat' }).click();
  const { data } = await as<{ data: { groups: { id: number }[] } }>(INES, 'GET', '/chat/contacts');
  // The bound leaves out 505 and 507, so no message arrives in the chat that is being scrolled.
  const others = data.groups.map(({ id }) => id).filter((id) => id > 600);
  // The elements are awaited in order. The last round of changing, number 29, leaves lunch open
  // for the scrolling.
  const rows = [await changing(page), ...(await amongOthers(page, others))];
  await close();
  await company.stop();
  return rows;
}
