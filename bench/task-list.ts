import { openPage } from './page';
import { type Row, undisturbed } from './row';
import type { TaskListPage } from './task-list-page/main';

declare const bench: TaskListPage;

const ROUNDS = 40;

/** A board of 5,000 tasks: its first rows, a task whose status changes, and one that a colleague changes. */
export async function taskList(): Promise<Row[]> {
  const { page, close } = await openPage('task-list-page');
  const opening = { bare: [] as number[], board: [] as number[] };
  let frames = 0;
  let rows = 0;
  for (let round = 0; round < ROUNDS; round++)
    for (const kind of ['bare', 'board'] as const) {
      opening[kind].push(await page.evaluate((what) => bench.open(what), kind));
      if (kind === 'board') {
        rows = Math.max(rows, await page.evaluate(() => bench.hear()));
        frames = Math.max(frames, await page.evaluate(() => bench.begin()));
      }
      await page.evaluate(() => bench.close());
    }
  await page.evaluate(() => bench.open('board'));
  const late = await page.evaluate(() => bench.changeMany());
  await close();
  return [
    {
      name: 'opening a board of 5,000 tasks / as many lines of its words',
      value: undisturbed(opening.board) / undisturbed(opening.bare),
      limit: 1.5,
    },
    { name: 'frames until a changed status shows among them', value: frames, limit: 1, unit: '' },
    { name: 'rows drawn anew for a change that arrives', value: rows, limit: 1, unit: '' },
    { name: 'frames over 50 ms while 1,000 of them get another priority', value: late, limit: 3, unit: '' },
  ];
}
