/*
 * Runs saveAttachments against a faked network and desktop bridge, and compares the notices it
 * gives and the archive it writes. The fakes are set up afresh before each test, so a test may
 * replace one for itself.
 */
import { unzipSync } from 'fflate';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { DesktopBridge } from '../../../../bridge';
import { saveAttachments } from './save-attachments';

const fetched = vi.fn<(address: string) => Promise<Response>>();
const invoke = vi.fn();
const bridge = { invoke, notification: { showDownload: vi.fn() }, shell: { showItemInFolder: vi.fn() } };

beforeEach(() => {
  vi.stubGlobal('fetch', fetched);
  // An address ending in "gone" answers 404; others return their last character as the body.
  fetched.mockImplementation(async (address) =>
    address.endsWith('gone') ? new Response('<Error/>', { status: 404 }) : new Response(address.slice(-1)),
  );
  vi.spyOn(console, 'error').mockImplementation(() => {});
  window.rivive = bridge as unknown as DesktopBridge;
  // Channels other than the write answer like a save dialog in which a path was chosen.
  invoke.mockImplementation(async (channel) =>
    channel === 'fs:writeFile' ? { success: true } : { filePath: '/home/ines/saved.zip' },
  );
});
afterEach(() => {
  delete window.rivive;
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  invoke.mockReset();
  fetched.mockReset();
});

async function save(...files: [path: string, name: string][]) {
  const notify = vi.fn();
  await saveAttachments(
    files.map(([path, name]) => ({ file_url: `https://files.test/${path}`, file_name: name })),
    notify,
  );
  return notify.mock.calls.map(([{ title, description }]) => `${title}: ${description}`);
}

// Names that differ only in case count as equal, hence "Image (2).png". Folders and the leading
// dot are dropped from the last name.
test('several files become one archive, in which none takes another’s place', async () => {
  expect(
    await save(['1', 'image.png'], ['gone', 'b.pdf'], ['2', 'Image.png'], ['3', '../../.profile']),
  ).toEqual([
    'Creating ZIP...: Preparing 4 files for download',
    'Download complete: Downloaded 3 files as ZIP (1 failed)',
  ]);
  // The dialog is asked first and the bytes are written second; the suggested name counts all four
  // files, including the failed one.
  const [dialog, written] = invoke.mock.calls;
  expect(dialog?.[1].defaultPath).toBe('image_4files.zip');
  expect(Object.keys(unzipSync(written?.[2]))).toEqual(['image.png', 'Image (2).png', 'profile']);
});

test.each([
  ['the store refuses the only file', () => {}, 'gone', 'Failed to download file: 404 '],
  [
    'the disk is full',
    () =>
      invoke.mockImplementation(async (channel) =>
        channel === 'fs:writeFile' ? { success: false, error: 'ENOSPC' } : { filePath: '/full' },
      ),
    '1',
    'ENOSPC',
  ],
])('it is told when %s', async (_, prepare, path, reason) => {
  // Must follow beforeEach, whose invoke it overrides.
  prepare();
  expect(await save([path, 'a.pdf'])).toEqual([`Download failed: ${reason}`]);
});
