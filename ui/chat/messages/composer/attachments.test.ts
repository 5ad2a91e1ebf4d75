/*
 * Tests how files and voice notes enter a draft, get uploaded, fail, are removed and are taken
 * over from another page. The drafts are the real ones, while the upload service, the toasts and
 * the files kept on disk are replaced by mocks in memory. The tests work on one draft, g:1, and
 * mostly compare short strings of name and status with the titles of the toasts. That draft is
 * emptied before each test, apart from its waiting list.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { fire } from '../../../core/events';
import {
  attachFile,
  attachFiles,
  attachVoiceNote,
  followWaiting,
  removeAttachment,
  retryUpload,
} from './attachments';
import { changeDraft, hasDraft, PAGE, placeOf, readDraft } from './drafts';
import { deliverVoiceRecording } from './voice';

/**
 * Vitest moves vi.mock above the imports, so what the factories use must be hoisted as well.
 */
const { store, toastError } = vi.hoisted(() => ({
  store: { uploadFile: vi.fn(), deleteFile: vi.fn() },
  toastError: vi.fn(),
}));
vi.mock('../../../core/uploads', async (original) => ({
  ...(await original<object>()),
  storageUploadService: store,
}));
vi.mock('../../../core/toast', async (original) => ({
  ...(await original<object>()),
  toast: { error: toastError },
}));
/**
 * Files by draft place, as the disk would keep them. keptFiles hands out a copy, because
 * uploadLeft splices the list it gets.
 */
const files = vi.hoisted(() => new Map<string, readonly File[]>());
vi.mock('../../../core/storage/written-on-disk', () => ({
  noteWritten: () => {},
  keepFiles: async (key: string, kept: readonly File[]) => void files.set(key, kept),
  keptFiles: async (key: string) => [...(files.get(key) ?? [])],
}));

const place = { key: 'g:1', groupId: 1 };
const text = (name: string) => new File(['x'], name, { type: 'text/plain' });
const attachments = () => readDraft('g:1').attachments;
const shown = () => attachments().map(({ name, uploadStatus }) => `${name} ${uploadStatus}`);
const told = () => toastError.mock.calls.map(([title]) => title);

// mockReset also drops one-time answers that a test has queued but not used up.
beforeEach(() => {
  changeDraft('g:1', () => ({ text: '', attachments: [] }));
  store.uploadFile.mockReset().mockImplementation(async ({ name }: File) => ({ keyPath: `stored/${name}` }));
  store.deleteFile.mockReset().mockResolvedValue(true);
  toastError.mockReset();
  vi.spyOn(console, 'log').mockReturnValue();
});

// The empty file is refused and skipped, 0.txt to 9.txt fill the ten places, and 10.txt meets the
// limit. attachFiles returns there, so 11.txt causes no second message.
test('takes ten files and says once that there is no room for more', async () => {
  attachFiles(place, [new File([], 'empty.txt'), ...Array.from({ length: 12 }, (_, n) => text(`${n}.txt`))]);
  await vi.waitFor(() => expect(shown().at(-1)).toBe('9.txt uploaded'));
  expect([shown().length, told()]).toEqual([10, ['Invalid file', 'Too many attachments']]);
});

// kindOf looks at the file name before it trusts the image type. The attachment is added
// synchronously, so nothing has to be awaited.
test('a picture that no window can show is attached as a file', () => {
  attachFiles(place, [new File(['x'], 'weir.heic', { type: 'image/heic' })]);
  expect(attachments().map(({ type }) => type)).toEqual(['file']);
});

test('a voice note stays alone', async () => {
  attachVoiceNote(place, new File(['x'], 'voice_1.m4a', { type: 'audio/mp4' }), 3);
  attachFiles(place, [text('a.txt')]);
  expect([shown(), told()]).toEqual([['voice_1.m4a uploading'], ['Voice note attached']]);
});

// Both attachments are read before either is removed. Removal goes by id, so the second is still
// found after the first has shortened the list.
test('two that are removed at once are the two that were meant, and leave nothing in the store', async () => {
  for (const name of ['a', 'b', 'c']) await attachFile(place, text(name), { compress: false });
  const [first, second] = attachments();
  if (first && second) for (const one of [first, second]) removeAttachment('g:1', one);
  expect(shown()).toEqual(['c uploaded']);
  expect(store.deleteFile.mock.calls).toEqual([['stored/a'], ['stored/b']]);
});

// At the time of removal there is no keyPath to delete. When the upload ends, it no longer finds
// its attachment and deletes the file itself.
test('what is removed while it uploads is taken out of the store as soon as it is there', async () => {
  const attaching = attachFile(place, text('a'), { compress: false });
  for (const one of attachments()) removeAttachment('g:1', one);
  await attaching;
  expect([shown(), store.deleteFile.mock.calls]).toEqual([[], [['stored/a']]]);
});

// The rejection holds for one call, so the retry meets the default answer. It needs the file that
// upload kept in the attachment along with the error.
test('a file that did not get through stays, and can be uploaded again', async () => {
  store.uploadFile.mockRejectedValueOnce(new Error('No room'));
  await attachFile(place, text('a'), { compress: false });
  expect([shown(), toastError.mock.calls]).toEqual([['a error'], [['Upload failed', 'No room']]]);
  for (const one of attachments()) retryUpload(place, one);
  await vi.waitFor(() => expect(shown()).toEqual(['a uploaded']));
});

const recording = new File(['x'], 'voice_1.m4a', { type: 'audio/mp4' });
test.each([
  ['was attached', 'was closed', () => attachVoiceNote(place, recording, 3), true],
  ['was sent', 'was closed', () => deliverVoiceRecording(place, recording, 3, {}), true],
  ['was attached', 'is still there', () => attachVoiceNote(place, recording, 3), false],
])(
  'what becomes of a recording that %s in a page that %s before it was uploaded',
  async (_, _page, begin, isClosed) => {
    // This upload stays pending for good, like one whose page went away in the middle.
    store.uploadFile.mockReturnValueOnce(new Promise(() => {}));
    void begin();
    const key = placeOf('g:1');
    // The waiting entry now names another page as its owner, and the event makes the draft be read
    // from storage again. Nothing is attached then, but the waiting entry alone still counts as a
    // draft.
    localStorage.setItem(key, `${localStorage.getItem(key)}`.replace(PAGE, 'another'));
    fire('workspace:changed');
    expect([shown(), hasDraft('g:1')]).toEqual([[], true]);
    // The mock takes the request without running the callback, so the test itself decides when the
    // lock is granted. followWaiting reads navigator before it returns, which is why the stub can
    // go right after it.
    const request = vi.fn(async (_page: string, _options: object, _goOn: () => Promise<void>) => {});
    vi.stubGlobal('navigator', { locks: { request } });
    followWaiting(place, readDraft('g:1').waiting ?? []);
    vi.unstubAllGlobals();
    // The browser gives a page's lock away once that is gone.
    const [page, , goOn] = request.mock.lastCall ?? [];
    expect([page, shown()]).toEqual(['another', []]);
    if (isClosed) await goOn?.();
    await vi.waitFor(() => expect(shown()).toEqual(isClosed ? ['voice_1.m4a uploaded'] : []));
    // With the attachments gone only a waiting entry can make this a draft: it is used up once the
    // other page has closed, and still there otherwise.
    changeDraft('g:1', () => ({ attachments: [] }));
    expect(hasDraft('g:1')).toBe(!isClosed);
    // beforeEach leaves the waiting list alone, so it is cleared here for the next case.
    changeDraft('g:1', () => ({ waiting: [] }));
  },
);
