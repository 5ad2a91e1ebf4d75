/** What the system around the application shows for it, and what the employee does with that. */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { DesktopBridge, NativeNotificationOptions } from '../bridge';
import { type Application, launch } from './launch';

declare const rivive: DesktopBridge;

let app: Application;
let page: Page;

beforeAll(async () => {
  app = await launch({ api: 'http://127.0.0.1:9' });
  page = await app.window('#/login');
  await page.waitForLoadState();
});
afterAll(() => app?.stop());

/** Shows a notification and waits for what the page hears when the person has acted on it. */
async function hear(
  options: NativeNotificationOptions,
  member: 'onClicked' | 'onReply',
  act: () => Promise<void>,
) {
  const heard = page.evaluate(
    (member) => new Promise((resolve) => rivive.notification[member](resolve)),
    member,
  );
  expect(await page.evaluate((options) => rivive.notification.show(options), options)).toEqual({
    success: true,
  });
  await act();
  return heard;
}

test('a click on a message and a reply to it reach the first window, and those who still listen', async ({
  skip,
}) => {
  const { shell } = app;
  if (!shell) return skip('Nobody can act on a notification of Electron');
  await page.evaluate(() => {
    const listener = () => Object.assign(window, { wasHeard: true });
    rivive.events.on('notification:clicked', listener);
    rivive.events.removeListener('notification:clicked', listener);
  });
  await page.evaluate(() => rivive.window.openChat({ isGroup: true }));
  const message = { title: 'Hana Sakamoto', body: 'Tea?', groupId: 4, isGroup: true, messageId: 9 };
  expect(await hear(message, 'onClicked', () => shell.actOnNotification('Hana Sakamoto', 'click'))).toEqual({
    groupId: 4,
    isGroup: true,
    messageId: 9,
  });
  expect(await page.evaluate(() => 'wasHeard' in window)).toBe(false);
  const reply = () => shell.actOnNotification('Hana Sakamoto', { reply: 'With milk ' });
  expect(await hear(message, 'onReply', reply)).toEqual({
    groupId: 4,
    isGroup: true,
    messageId: 9,
    message: 'With milk ',
  });
});

test('a finished download leads to its file', async ({ skip }) => {
  const { shell } = app;
  if (!shell) return skip('Nobody can act on a notification of Electron');
  const file = { fileName: 'report.pdf', filePath: '/home/ines/Downloads/report.pdf' };
  await page.evaluate((file) => rivive.notification.showDownload(file), file);
  await shell.actOnNotification('Download Complete', 'click');
  expect(await shell.calls('Notification.show')).toContainEqual([
    expect.objectContaining({ body: file.fileName }),
  ]);
  expect(await shell.calls('shell.showItemInFolder')).toEqual([[file.filePath]]);
});

test('the icon counts and calls for attention', async () => {
  const answers = await page.evaluate(async () => [
    await rivive.app.setBadgeCount(25),
    await rivive.app.flashFrame(true),
    await rivive.notification.setBadgeCount(3),
    await rivive.notification.clearAll(),
  ]);
  expect(answers).toEqual([{ success: true, count: 25 }, ...Array(3).fill({ success: true })]);
  if (!app.shell) return;
  expect(await app.shell.calls('app.setBadgeCount')).toEqual([[25]]);
  expect(await app.shell.calls('BrowserWindow.flashFrame')).toEqual([[true]]);
});

test('computations run on as many threads as there are processors', async () => {
  const { stats, results, refused } = await page.evaluate(async () => {
    const { execute, executeParallel, getStats } = rivive.worker;
    const all = executeParallel('CALCULATE_STATS', Array(40).fill([1, 2, 6]));
    return { stats: await getStats(), results: await all, refused: await execute('NOTHING', 1) };
  });
  expect(stats).toMatchObject({ stats: { totalWorkers: await page.evaluate(() => rivive.cpuCores) } });
  expect(results).toEqual({
    success: true,
    results: Array(40).fill({ mean: 3, median: 2, min: 1, max: 6, sum: 9, count: 3 }),
  });
  expect(refused).toEqual({ success: false, error: 'Unknown task type: NOTHING' });
});
