/** What only a real browser shows of the controls: where things stand, picture by picture. */
import type { Locator, Route } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { exhibit, openGallery } from './gallery';
import { hasFocus } from './screens';

let gallery: Awaited<ReturnType<typeof openGallery>>;
beforeAll(async () => {
  gallery = await openGallery();
});
afterAll(() => gallery?.close());

/** Notes how far an entry is from an edge of its list in the pictures that are painted, until it is asked. */
async function watch(entry: Locator, edge: 'top' | 'bottom'): Promise<() => Promise<number[]>> {
  const notes = await entry.evaluateHandle((element, side) => {
    const root = element.closest('.scroll-y');
    const seen = new Set<number>();
    // An observer that is new to an element tells where that stood when the next picture was painted.
    const next = () => {
      const observer = new IntersectionObserver(
        ([painted]) => {
          observer.disconnect();
          if (painted?.rootBounds)
            seen.add(Math.round(painted.boundingClientRect[side] - painted.rootBounds[side]));
          next();
        },
        { root },
      );
      observer.observe(element);
    };
    next();
    return seen;
  }, edge);
  return () => notes.evaluate((seen) => [...seen]);
}

test('nothing moves under a reader of the long list, however late the pictures of other entries come', async () => {
  const { page } = gallery;
  const waiting: Route[] = [];
  await page.route('**/*?reading=*', (route) => waiting.push(route));
  const release = async (reading: number) => {
    await expect
      .poll(() => waiting.some((route) => route.request().url().endsWith(`=${reading}`)))
      .toBe(true);
    await Promise.all(waiting.splice(0).map((route) => route.continue()));
    const picture = readingOf(reading).locator('img');
    await expect
      .poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalHeight))
      .toBeGreaterThan(0);
    // Its size is known before it is painted: what is watched from here on begins with it in its place.
    await page.evaluate(
      () => new Promise((painted) => requestAnimationFrame(() => requestAnimationFrame(painted))),
    );
  };
  const figure = exhibit(page, /readings$/);
  const list = figure.locator('.scroll-y');
  const readingOf = (number: number) => list.getByRole('article', { name: `Reading ${number}`, exact: true });
  const press = (name: string) => figure.getByRole('button', { name }).click();
  await figure.scrollIntoViewIfNeeded();

  // At the end: a new entry, its picture, and a composer that takes half of the room.
  await press('A new one');
  const atEnd = await watch(readingOf(10_000), 'bottom');
  await release(10_000);
  await press('Write');
  await figure.getByText('Somebody writes').waitFor();
  await press('Write');
  expect(await atEnd()).toEqual([0]);

  // At the very start, where there is nothing above to hold on to.
  await list.evaluate((viewport) => {
    viewport.scrollTop = 0;
  });
  await release(9000);
  const atStart = await watch(readingOf(9001), 'top');
  await press('Fifty older ones');
  await release(8995);
  expect(await atStart()).toHaveLength(1);

  // Back at the same place after another conversation.
  await press('Reading 9400');
  await readingOf(9400).waitFor();
  await release(9400);
  const place = async () => (await readingOf(9400).boundingBox())?.y;
  const left = await place();
  await press('Come back');
  await expect.poll(place).toBe(left);
});

test('an emoji is found and chosen by keys alone', async () => {
  const { page } = gallery;
  await page.getByRole('button', { name: 'Open emoji picker' }).click();
  const picker = page.getByRole('dialog', { name: 'Emoji' }).last();
  await picker.getByRole('combobox').fill('tea');
  await expect
    .poll(() => picker.getByRole('option', { selected: true }).getAttribute('title'))
    .toBe('bubble tea');
  await page.keyboard.press('ArrowRight');
  await page.keyboard.press('Enter');
  await page.getByText('Chosen: ☕').waitFor();
  expect(await picker.isVisible()).toBe(false);

  await page.getByRole('button', { name: 'Open emoji picker' }).click();
  await picker.getByRole('button', { name: 'Food' }).press('Enter');
  await page.keyboard.press('ArrowRight');
  await page.keyboard.press('Enter');
  await page.getByText('Chosen: 🍈').waitFor();
});

test('a refused form leads to its first wrong field, and a list that is narrowed stays where it opened', async () => {
  const { page } = gallery;
  await page.setViewportSize({ width: 1280, height: 700 });
  await page.getByRole('button', { name: 'Open a form' }).click();
  const form = page.getByRole('dialog', { name: 'New visit' });
  await form.getByRole('button', { name: 'Plan' }).click();
  const first = form.getByRole('textbox', { name: 'Place' });
  await expect.poll(() => hasFocus(first)).toBe(true);
  expect(await form.getByRole('alert').allTextContents()).toEqual([
    'Please fill this in.',
    'Please fill this in.',
  ]);

  const hours = form.getByLabel('Hours');
  await hours.click();
  await page.keyboard.type('8');
  expect(await hours.inputValue()).toBe('8');

  await form.getByRole('button', { name: 'Time zone' }).click();
  const list = page.getByRole('dialog', { name: 'Time zone' });
  await list.getByRole('option', { selected: true }).waitFor();
  const place = () => list.evaluate(({ dataset, clientHeight }) => `${dataset.side} ${clientHeight}`);
  const opened = await place();
  await page.keyboard.type('tokyo');
  await expect.poll(() => list.getByRole('option').count()).toBe(1);
  expect(await place()).toBe(opened);
});
