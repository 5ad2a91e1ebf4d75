/*
 * Tests what a draft keeps, through a restart, a change of company, a change in another window and
 * a move to another chat. A restart is played by an event that makes the drafts be read from
 * localStorage again, and another window by a storage event made by hand. Two attachments recur:
 * one already stored, which can outlive the page, and one still uploading, which belongs to the
 * page that uploads it. The last test adds mentions, whose choice of person must last as long as
 * the text.
 */
import { renderHook } from '@testing-library/react';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { fire } from '../../../core/events';
import { isWrittenAfter } from '../../../core/window/written';
import type { RichInputHandle } from '../rich-input/RichChatInput';
import {
  type ComposerAttachment,
  changeDraft,
  draftKey,
  hasDraft,
  moveDraft,
  PAGE,
  placeOf,
  readDraft,
  subscribeDrafts,
  writeDraft,
} from './drafts';
import { useMentions } from './use-mentions';

/**
 * The mocked session returns this same object each time, so a test changes company by setting
 * company_id on it.
 */
const { employee } = vi.hoisted(() => ({ employee: { id: 101, company_id: 1 } }));
vi.mock('../../../core/session', async (original) => ({
  ...(await original<object>()),
  getSessionEmployee: () => employee,
}));

const CHANNEL = draftKey(null, 12);
const stored: ComposerAttachment = {
  id: 'a',
  name: 'a.pdf',
  type: 'file',
  uploadStatus: 'uploaded',
  keyPath: 'a',
};
const uploading: ComposerAttachment = { id: 'b', name: 'b.pdf', type: 'file', uploadStatus: 'uploading' };

/** The window is opened again, or another company. */
const restart = () => fire('workspace:changed');

// Storage is cleared before the restart, or the old drafts would be read back. The company is set
// again in case a test failed before it could do so.
beforeEach(() => {
  localStorage.clear();
  employee.company_id = 1;
  restart();
});

// The text of blanks leaves the channel without a draft, yet subscribers are told of it: three
// changes, three calls.
test('a draft is marked where it was written, and nowhere else', () => {
  const changed = vi.fn();
  const end = subscribeDrafts(changed);
  changeDraft(draftKey(null, 12, 555), () => ({ text: 'In the thread' }));
  expect([CHANNEL, draftKey(103), draftKey(null, 12, 555)].map(hasDraft)).toEqual([false, false, true]);
  changeDraft(CHANNEL, () => ({ text: ' \n' }));
  expect(hasDraft(CHANNEL)).toBe(false);
  changeDraft(CHANNEL, () => ({ attachments: [uploading] }));
  expect([hasDraft(CHANNEL), changed.mock.calls.length]).toEqual([true, 3]);
  end();
});

// The unfinished upload is dropped, and so is previewUrl, since a blob address is valid only while
// its page lives. The other company sees an empty draft under the same key, and emptying the first
// one removes its entry from storage altogether.
test('what can still be sent outlives the window, for the same employee in the same company', () => {
  changeDraft(CHANNEL, () => ({
    text: 'Hello',
    attachments: [{ ...stored, previewUrl: 'blob:1' }, uploading],
  }));
  restart();
  expect(readDraft(CHANNEL)).toEqual({ text: 'Hello', attachments: [stored] });
  employee.company_id = 2;
  expect(readDraft(CHANNEL)).toEqual({ text: '', attachments: [] });
  employee.company_id = 1;
  changeDraft(CHANNEL, () => ({ text: '', attachments: [] }));
  expect(localStorage.length).toBe(0);
});

// The reply is written second. The answer is asked for by place, without a readDraft after the
// restart.
test('a page that opens knows which of two drafts was written last, before it shows any', () => {
  const reply = draftKey(null, 12, 555);
  const field = document.body.appendChild(document.createElement('textarea'));
  onTestFinished(() => field.remove());
  field.focus();
  for (const key of [CHANNEL, reply]) writeDraft(key, 'Hello');
  restart();
  expect(isWrittenAfter(placeOf(reply), placeOf(CHANNEL))).toBe(true);
});

test('what another window writes or sends shows here, beside what still uploads', () => {
  changeDraft(CHANNEL, () => ({
    text: 'Hello',
    attachments: [{ ...stored, previewUrl: 'blob:1' }, uploading],
  }));
  // Storage was cleared before the test, so the only entry is this draft.
  const key = localStorage.key(0);
  // A browser sends storage events to other windows, not to the one that writes, so the test
  // dispatches one itself.
  const tell = (newValue: string | null) =>
    window.dispatchEvent(new StorageEvent('storage', { key, newValue, storageArea: localStorage }));
  // The message has neither the preview nor the unfinished upload; both are kept from this window.
  tell(JSON.stringify({ text: 'Hello there', attachments: [stored] }));
  expect(readDraft(CHANNEL)).toEqual({
    text: 'Hello there',
    attachments: [{ ...stored, previewUrl: 'blob:1' }, uploading],
  });
  // It does not know yet that one is uploaded, or has uploaded the other as well.
  const { id } = stored;
  // The stored file is missing from the attachments here but listed as waiting for this very page,
  // so it is kept. It comes after the one that the message does contain.
  tell(JSON.stringify({ text: 'Hello', attachments: [uploading], waiting: [{ id, page: PAGE }] }));
  expect(readDraft(CHANNEL).attachments.map((one) => one.id)).toEqual([uploading.id, id]);
  // null means that the entry was removed, as after sending. What was stored goes with it, and
  // only the running upload stays.
  tell(null);
  expect(readDraft(CHANNEL)).toEqual({ text: '', attachments: [uploading] });
});

// The moved text goes below the existing one, on a new line.
test('a moved draft follows what is there, and a file that still uploads stays with its upload', () => {
  const thread = draftKey(null, 12, 555);
  changeDraft(thread, () => ({ text: 'A reply', attachments: [stored, uploading] }));
  changeDraft(CHANNEL, () => ({ text: 'Hello' }));
  moveDraft(thread, CHANNEL);
  expect(readDraft(CHANNEL)).toMatchObject({ text: 'Hello\nA reply', attachments: [stored] });
  expect(readDraft(thread)).toMatchObject({ text: '', attachments: [uploading] });
});

test('of two colleagues with one name the one who was picked is mentioned, also after a restart', () => {
  const place = { key: CHANNEL, groupId: 12 };
  const members = [112, 113].map((id) => ({ id, name: 'Yusuf Demirel' }));
  // Each call mounts the hook afresh, so a pick has to be remembered outside the component to be
  // found again.
  const open = () => renderHook(() => useMentions(place, members, false)).result.current;
  const [, driver] = open().bridge.getUsers();
  if (driver) open().bridge.onPick(driver);
  writeDraft(CHANNEL, 'Soup for @Yusuf Demirel');
  restart();
  // By now the name is plain words.
  const field = { write: () => readDraft(CHANNEL).text } as unknown as RichInputHandle;
  // Both members match the name in the text; the earlier pick of the second one decides for 113.
  expect(open().textOf(field)).toEqual({
    text: 'Soup for @113',
    mentions: [{ userName: 'Yusuf Demirel', userId: 113 }],
  });
});
