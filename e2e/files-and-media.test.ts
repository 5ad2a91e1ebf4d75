/** What a page asks of the desktop process when the employee saves, copies, plays or looks up something. */
import { execFileSync, spawnSync } from 'node:child_process';
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest';
import type { DesktopBridge } from '../bridge';
import { serve } from '../desktop/utils/test-server';
import { type Application, launch } from './launch';

declare const rivive: DesktopBridge;

/** One pixel. */
const PNG =
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==';

const api = 'http://127.0.0.1:9';
let app: Application;
let page: Page;
let folder: string;

beforeAll(async () => {
  folder = mkdtempSync(join(tmpdir(), 'rivive-files-'));
  app = await launch({ api });
  page = await app.window('#/login');
  await page.waitForLoadState();
});
afterAll(async () => {
  await app?.stop();
  rmSync(folder, { recursive: true, force: true });
});

test('a file is saved where the employee chose, and nowhere else', async ({ skip }) => {
  const { shell } = app;
  if (!shell) return skip('Nobody can answer the save dialog of Electron');
  const path = join(folder, 'report.pdf');
  writeFileSync(path, 'the last report');
  const write = (to: string) =>
    page.evaluate((path) => rivive.invoke('fs:writeFile', path, new Uint8Array([0, 1, 255])), to);
  const ask = () =>
    page.evaluate(() =>
      rivive.invoke('dialog:showSaveDialog', {
        defaultPath: 'report.pdf',
        filters: [{ name: 'All Files', extensions: ['*'] }],
      }),
    );

  await shell.choose({ saveDialog: '' });
  expect(await ask()).toMatchObject({ canceled: true });
  expect(await write(path)).toMatchObject({ success: false });
  expect(readFileSync(path, 'utf8')).toBe('the last report');

  await shell.choose({ saveDialog: path });
  expect(await ask()).toEqual({ canceled: false, filePath: path });
  expect(await write(path)).toEqual({ success: true });
  expect([...readFileSync(path)]).toEqual([0, 1, 255]);
  expect(await write(join(folder, 'other.pdf'))).toMatchObject({ success: false });
  expect(readdirSync(folder)).toEqual(['report.pdf']);

  expect(await page.evaluate((path) => rivive.invoke('path:basename', path), path)).toBe('report.pdf');
  await page.evaluate((path) => rivive.shell.showItemInFolder(path), path);
  expect(await shell.calls('shell.showItemInFolder')).toEqual([[path]]);
});

test('web and mail addresses open outside, others do not', async ({ skip }) => {
  const { shell } = app;
  if (!shell) return skip('Electron would open them');
  const open = (url: string) => page.evaluate((url) => rivive.shell.openExternal(url), url);
  expect(await open('HTTPS://example.com/')).toEqual({ success: true });
  expect(await open('mailto:ines@example.com')).toEqual({ success: true });
  expect(await open('file:///etc/passwd')).toMatchObject({ success: false });
  expect(await shell.calls('shell.openExternal')).toEqual([
    ['HTTPS://example.com/'],
    ['mailto:ines@example.com'],
  ]);
});

test('a film from a phone becomes one that every player shows', async ({ skip }) => {
  if (spawnSync('ffmpeg', ['-version']).error) return skip('ffmpeg is not installed');
  const mov = join(folder, 'film.mov');
  const sources = ['-f', 'lavfi', '-i', 'testsrc=size=64x48', '-f', 'lavfi', '-i', 'sine'];
  execFileSync('ffmpeg', ['-v', 'error', ...sources, '-t', '0.5', '-c:v', 'mpeg4', mov]);
  const convert = () =>
    page.evaluate(
      async (film) => {
        const answer = await rivive.video.convertMovToMp4(
          Uint8Array.from(atob(film), (c) => c.charCodeAt(0)),
        );
        return answer.success ? String.fromCharCode(...answer.data) : answer.error;
      },
      readFileSync(mov, 'base64'),
    );
  for (const mp4 of await Promise.all([convert(), convert()])) {
    expect(mp4.slice(4, 8)).toBe('ftyp');
    expect(mp4).toContain('avc1');
    // The index comes before the pictures.
    expect(mp4.indexOf('moov')).toBeLessThan(mp4.indexOf('mdat'));
  }
});

test('a picture is copied from an address, a data text and bytes', async () => {
  const { url } = await serve((request, answer) => {
    if (request.url === '/moved') answer.writeHead(302, { location: '/picture' }).end();
    else answer.end(Buffer.from(PNG, 'base64'));
  });
  const answers = await page.evaluate(
    async ([png, url]) => {
      const bytes = Uint8Array.from(atob(png), (c) => c.charCodeAt(0));
      const serialised = { type: 'Buffer', data: [...bytes] } as unknown as Uint8Array;
      const { writeImage, writeImageBuffer, writeImageFromUrl } = rivive.clipboard;
      return {
        copied: [
          await writeImage(`data:image/png;base64,${png}`),
          await writeImageBuffer(bytes),
          await writeImageBuffer(serialised),
          await writeImageFromUrl(`${url}/picture`),
        ],
        refused: [
          await writeImage(''),
          await writeImage('data:text/plain,picture'),
          await writeImage('data:image/png;base64,AAAA'),
          await writeImageBuffer(undefined as unknown as Uint8Array),
          await writeImageBuffer('picture' as unknown as Uint8Array),
          await writeImageBuffer(new Uint8Array(4)),
          await writeImageFromUrl(`${url}/moved`),
        ].map((answer) => !answer.success && answer.error),
      };
    },
    [PNG, url] as const,
  );
  expect(answers).toEqual({
    copied: Array(4).fill({ success: true }),
    refused: [
      'Invalid data URL: not a string',
      'Invalid data URL format',
      'Failed to create image from data URL',
      'No image buffer provided',
      'Invalid image buffer type',
      'Failed to create image from buffer',
      'HTTP 302: Found',
    ],
  });
  if (app.shell) expect(await app.shell.calls('clipboard.write')).toEqual(Array(4).fill([['image/png']]));
});

test('the menus over a picture and over a text field offer what can be done there', async ({ skip }) => {
  const { shell } = app;
  if (!shell) return skip('Nobody can choose from a menu of Electron');
  const { url } = await serve((_, answer) => answer.end(Buffer.from(PNG, 'base64')));
  await page.bringToFront();
  const showImageMenu = () =>
    page.evaluate(
      (imageUrl) =>
        rivive.invoke('contextMenu:showImageMenu', {
          imageUrl,
          items: [
            { label: 'Copy Image', action: 'copy-image' },
            { label: 'Download Image', action: 'download-image' },
          ],
        }),
      url,
    );
  const copies = (await shell.calls('clipboard.write')).length;
  expect(await showImageMenu()).toEqual({ success: true, action: null });
  await shell.choose({ popupMenu: 'Download Image' });
  expect(await showImageMenu()).toEqual({ success: true, action: 'download-image' });
  await shell.choose({ popupMenu: 'Copy Image' });
  expect(await showImageMenu()).toEqual({ success: true, action: 'copy-image' });
  await expect.poll(async () => (await shell.calls('clipboard.write')).length).toBe(copies + 1);

  const showInputMenu = (menu: { hasSelection: boolean }) =>
    page.evaluate((menu) => rivive.contextMenu.showInputMenu(menu), menu);
  await showInputMenu({ hasSelection: true });
  await showInputMenu({ hasSelection: false });
  const menus = await shell.calls('Menu.popup');
  expect(menus.slice(-2)).toEqual([[['cut', 'copy', 'paste', 'selectAll']], [['paste']]]);
  await expect(showInputMenu(undefined as never)).rejects.toThrow('contextMenu:showInputMenu');
});

test('a link shows what its page says, and leads to no server inside the network', async () => {
  const { url } = await serve(({ url }, answer) => {
    if (url === '/endless') answer.write('<meta '.repeat(40_000));
    else
      answer.end(`<meta property="og:title" content="Don't panic"><meta content='/p.png' name="og:image">`);
  });
  const atCompany = await launch({ api: url });
  onTestFinished(() => atCompany.stop());
  const read = async ({ window }: Application, link: string) =>
    (await window('#/login')).evaluate((link) => rivive.notification.fetchOgMetadata(link), link);
  expect(await read(atCompany, url)).toEqual({
    success: true,
    data: { title: "Don't panic", description: null, image: '/p.png', siteName: null },
  });
  expect(await read(atCompany, `${url}/endless`)).toMatchObject({ success: true, data: { title: null } });
  expect(await read(app, url)).toEqual({ success: false });
  expect(await read(app, 'not an address')).toEqual({ success: false });
});

test('a voice note is read by the service that the settings name', async () => {
  const { url } = await serve((request, answer) =>
    request.resume().on('end', () => answer.end(`{"text":"${request.headers.authorization}"}`)),
  );
  const env = { RIVIVE_SPEECH_HOST: url, RIVIVE_SPEECH_KEY: 'key-of-the-test' };
  const withSpeech = await launch({ api, env });
  onTestFinished(() => withSpeech.stop());
  const page = await withSpeech.window('#/login');
  await page.waitForLoadState();
  const transcribe = () => rivive.notification.transcribe(new Uint8Array([1, 2, 3]));
  expect(await page.evaluate(transcribe)).toEqual({ success: true, text: 'Bearer key-of-the-test' });
  expect(withSpeech.output()).not.toContain('key-of-the-test');
});
