/*
 * Checks how file names are cleaned, and plays whole downloads with a fake `fetch` and a fake
 * desktop bridge. A download runs from the fetched answer through the save dialog to the written
 * file, and the mounted `Toaster` shows the outcome.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { DesktopBridge } from '../../../bridge';
import { Toaster } from '../toast';
import { cleanFileName, downloadWithSaveDialog } from './download';

// The last path segment counts, and leading dots go. In the fourth row the null character is
// dropped, but the line break counts as white space and becomes the underscore of `plan_2.pdf`.
// The joiner inside the emoji survives, though the direction mark in `report` does not.
test.each([
  ['my file: draft?.pdf', 'my_file_draft.pdf'],
  ['../../.ssh/authorized_keys', 'authorized_keys'],
  ['C:\\Windows\\..\\.bashrc', 'bashrc'],
  ['plan\0\n[2].pdf', 'plan_2.pdf'],
  ['report\u202efdp.exe', 'reportfdp.exe'],
  ['Größe 👩‍🌾.png', 'Größe_👩‍🌾.png'],
  ['..', 'download'],
  [null, 'download'],
])('the name %j becomes %j', (name, clean) => {
  expect(cleanFileName(name)).toBe(clean);
});

const shell = { showItemInFolder: vi.fn() };
const invoke = vi.fn();
const fetched = vi.fn<() => Promise<Response>>();

beforeEach(() => {
  vi.stubGlobal('fetch', fetched);
  // The failing downloads log their error, which would clutter the output of the tests.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  window.rivive = { invoke, shell } as unknown as DesktopBridge;
  // The write succeeds by default, and any other channel is answered like the save dialog, with a
  // chosen path.
  invoke.mockImplementation(async (channel) =>
    channel === 'fs:writeFile' ? { success: true } : { filePath: 'C:\\Ines\\plan.pdf' },
  );
  render(<Toaster />);
});
afterEach(() => {
  delete window.rivive;
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  // The mock is shared by all tests, and one of them compares its complete list of calls, so
  // neither calls nor answers may carry over.
  invoke.mockReset();
});

const download = (name: string) => act(() => downloadWithSaveDialog('https://files.test/1.pdf', name));

test('a stored file is saved where the employee chooses, and can be shown there', async () => {
  fetched.mockResolvedValue(new Response('abc'));
  await download('a/plan.pdf');
  // The dialog receives an object with `defaultPath`, the write the path itself; this brings both
  // into one form.
  expect(invoke.mock.calls.map(([channel, detail]) => [channel, detail.defaultPath ?? detail])).toEqual([
    ['dialog:showSaveDialog', 'plan.pdf'],
    ['fs:writeFile', 'C:\\Ines\\plan.pdf'],
  ]);
  expect(screen.getByText('Downloaded plan.pdf')).toBeTruthy();
  fireEvent.click(screen.getByText('Show in Folder'));
  expect(shell.showItemInFolder).toHaveBeenCalledWith('C:\\Ines\\plan.pdf');
});

test.each([
  ['the store refuses it', () => fetched.mockResolvedValue(new Response('<Error/>', { status: 403 }))],
  [
    'the disk is full',
    () => {
      fetched.mockResolvedValue(new Response('abc'));
      // The dialog still yields a path, so the failure comes from the write alone.
      invoke.mockImplementation(async (channel) =>
        channel === 'fs:writeFile' ? { success: false, error: 'ENOSPC' } : { filePath: '/full' },
      );
    },
  ],
])('the employee hears when %s', async (reason, prepare) => {
  prepare();
  await download(reason);
  // The reason doubles as the file name, and cleaning turns its spaces into underscores.
  const name = reason.replaceAll(' ', '_');
  expect(screen.getByText(`Could not save ${name}. Please try again.`)).toBeTruthy();
});
