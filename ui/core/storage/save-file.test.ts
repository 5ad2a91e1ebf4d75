/*
 * Checks both ways of saving a file: through the desktop bridge, which asks for a place and then
 * writes, and as a browser download when there is no bridge. A fake bridge answers by channel
 * name, and each test that needs one installs it anew.
 */
import { afterEach, expect, it, vi } from 'vitest';
import type { DesktopBridge } from '../../../bridge';
import { saveFile } from './save-file';

// The download tests below rely on this: a bridge left behind would send them to the save dialog.
afterEach(() => {
  delete window.rivive;
});

function asking(answers: Record<string, object>) {
  const invoke = vi.fn(async (channel: string) => answers[channel]);
  window.rivive = { invoke } as unknown as DesktopBridge;
  return invoke;
}

const report = new Blob(['abc']);

it('writes where the employee chose', async () => {
  const invoke = asking({
    'dialog:showSaveDialog': { canceled: false, filePath: '/home/ines/report.pdf' },
    'fs:writeFile': { success: true },
  });
  expect(await saveFile(report, 'No. 7/26.pdf', { name: 'PDF', extensions: ['pdf'] })).toEqual({
    name: 'report.pdf',
    path: '/home/ines/report.pdf',
  });
  // The slash is replaced only in the proposed name. The name that is returned comes from the path
  // the employee chose.
  expect(invoke.mock.calls).toEqual([
    [
      'dialog:showSaveDialog',
      { defaultPath: 'No. 7_26.pdf', filters: [{ name: 'PDF', extensions: ['pdf'] }] },
    ],
    ['fs:writeFile', '/home/ines/report.pdf', new Uint8Array([97, 98, 99])],
  ]);
});

it('writes nothing for who turned away, and fails where nothing could be asked or written', async () => {
  const invoke = asking({ 'dialog:showSaveDialog': { canceled: true } });
  expect(await saveFile(report, 'report.pdf')).toBeUndefined();
  expect(invoke).toHaveBeenCalledTimes(1);

  // The error has to be looked at before `canceled`, or a dialog that failed would pass for an
  // employee who turned away.
  asking({ 'dialog:showSaveDialog': { canceled: true, error: 'No window' } });
  await expect(saveFile(report, 'report.pdf')).rejects.toThrow('No window');

  asking({
    'dialog:showSaveDialog': { canceled: false, filePath: '/full' },
    'fs:writeFile': { success: false, error: 'No space left' },
  });
  await expect(saveFile(report, 'report.pdf')).rejects.toThrow('No space left');
});

// The last row is about bytes: 100 letters of 3 bytes and the ending make 304, over the limit of
// 240. Less 4 for ".pdf", 236 bytes remain, which hold 78 whole letters and 2 bytes of another;
// that broken one is dropped.
it.each([
  ['report.pdf', 'report.pdf'],
  ['con.pdf', 'con_.pdf'],
  ['Console.pdf', 'Console.pdf'],
  ['plan. .', 'plan'],
  [`${'会'.repeat(100)}.pdf`, `${'会'.repeat(78)}.pdf`],
])('is a download in a browser, of %s as %s', async (name, accepted) => {
  const click = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => {});
  expect(await saveFile(report, name)).toEqual({ name: accepted });
  // The link has left the page by now, but the spy still holds the element on which `click` was
  // called.
  expect(click.mock.contexts[0]).toMatchObject({ download: accepted });
  expect(document.querySelector('a')).toBeNull();
  click.mockRestore();
});
