/*
 * Renders `ChatThread` with changing messages and checks that nothing written in a thread is lost.
 * When the parent message is deleted, an unfinished edit and a refused reply must turn up in the
 * chat itself; when the parent is merely not loaded, the thread and its focus must stay. The tests
 * fill the stores for drafts, edits and the outbox directly, render once, and then render again
 * with other messages.
 */
import { act, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { PusherContext, type PusherContextValue } from '../../../core/realtime/context';
import { serve } from '../../../core/session/fixtures';
import type { TimelineItem } from '../../data/records/message';
import { pendingMessage } from '../../data/records/pending-message';
import { chatKey } from '../../data/state/chats';
import { INES, message, OWEN, WITH_OWEN } from '../../data/state/fixtures';
import { written } from '../../data/state/outbox';
import { applyChange, chatStore } from '../../data/store';
import { draftKey, readDraft } from '../../messages/composer/drafts';
import { editKey, keepEdit, readEdit } from '../../messages/item/unfinished-edits';
import { keepThread, openThread } from '../view';
import { ChatThread } from './ChatThread';

// Replaces the signed-in employee alone and leaves the rest of the module as it is. `ChatThread`
// copes with null by passing on no name and no picture.
vi.mock('../../../core/session', async (load) => ({
  ...(await load<object>()),
  useAuthContext: () => ({ employee: null }),
}));

const presence = {
  onlineUsers: new Map(),
  isUserOnline: () => true,
  getUserStatus: () => 'online' as const,
};

const view = (messages: TimelineItem[]) => (
  <PusherContext value={{ pusher: null } as PusherContextValue}>
    <ChatThread chat={WITH_OWEN} messages={messages} members={[]} userId={INES} presence={presence} />
  </PusherContext>
);

test('what was being changed in a reply goes on in the chat once the message above it is deleted', () => {
  const edit = editKey('31', true);
  // No thread is opened in this test. The rescue goes by the replies remembered for the chat, so
  // they have to be put there first, the edited one among them.
  keepThread(WITH_OWEN, message(7), [{ id: '30' }, { id: '31' }]);
  keepEdit(edit, { of: 'At noon', text: 'At noon, by the weir', ids: [] });
  const { rerender } = render(view([message(7)]));
  // The message still exists, so the first rendering must leave the edit where it is.
  expect(readEdit(edit)).toBeTruthy();
  rerender(view([message(7, { is_deleted: true })]));
  expect(readEdit(edit)).toBeUndefined();
  // The key names no parent message: it is that of the chat's own field.
  expect(readDraft(draftKey(OWEN)).text).toBe('At noon, by the weir');
});

test('a reply that was refused as the message above it was deleted waits in the chat', () => {
  const given = { employeeId: INES, companyId: 1, state: 'failed', tries: 0, savedAt: Date.now() } as const;
  const row = pendingMessage('temp-1', { id: INES }, 'At noon');
  // `threadOf` is what places the row below message 7 and not in the chat.
  applyChange(written({ id: row.id, chat: { ...WITH_OWEN, threadOf: '7' }, row, ...given }));
  const { rerender } = render(view([message(7)]));
  // Gives one answer for each row of the outbox, so the expected lists also show that the row is
  // neither lost nor doubled.
  const inChat = () => chatStore.getState().outbox.map(({ chat }) => chatKey(chat) === chatKey(WITH_OWEN));
  expect(inChat()).toEqual([false]);
  rerender(view([message(7, { is_deleted: true })]));
  expect(inChat()).toEqual([true]);
});

test('whoever writes in a thread goes on while its chat is loaded anew, also without the message', async () => {
  serve({ '/chat/messages/7/thread': { data: { has_thread: false } } });
  const { rerender } = render(view([]));
  // As a notice does, which knows no more of it.
  act(() => openThread({ id: '7' }));
  // Neither the messages nor the opened thread hold the parent yet, so there is nothing to draw a
  // panel for.
  expect(screen.queryByRole('textbox')).toBeNull();

  rerender(view([message(7)]));
  const field = await vi.waitFor(() => screen.getByRole('textbox'));
  await vi.waitFor(() => expect(document.activeElement).toBe(field));
  // First no messages, then others without number 7. Both times the parent found last is used
  // again, so the panel keeps its key and the field is not built anew.
  for (const messages of [[], [message(90)]]) {
    rerender(view(messages));
    expect(document.activeElement).toBe(field);
  }

  // Deleted is not the same as missing: this time the message is found, and the thread goes.
  rerender(view([message(7, { is_deleted: true })]));
  expect(screen.queryByRole('textbox')).toBeNull();
});
