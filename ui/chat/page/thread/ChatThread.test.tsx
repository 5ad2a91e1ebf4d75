import { act, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { PusherContext, type PusherContextValue } from '../../../core/realtime/context';
import { serve } from '../../../core/session/fixtures';
import type { TimelineItem } from '../../data/records/message';
import { INES, message, OWEN, WITH_OWEN } from '../../data/state/fixtures';
import { draftKey, readDraft } from '../../messages/composer/drafts';
import { editKey, keepEdit, readEdit } from '../../messages/item/unfinished-edits';
import { keepThread, openThread } from '../view';
import { ChatThread } from './ChatThread';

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
  keepThread(WITH_OWEN, message(7), [{ id: '30' }, { id: '31' }]);
  keepEdit(edit, { of: 'At noon', text: 'At noon, by the weir', ids: [] });
  const { rerender } = render(view([message(7)]));
  expect(readEdit(edit)).toBeTruthy();
  rerender(view([message(7, { is_deleted: true })]));
  expect(readEdit(edit)).toBeUndefined();
  expect(readDraft(draftKey(OWEN)).text).toBe('At noon, by the weir');
});

test('whoever writes in a thread goes on while its chat is loaded anew, also without the message', async () => {
  serve({ '/chat/messages/7/thread': { data: { has_thread: false } } });
  const { rerender } = render(view([]));
  // As a notice does, which knows no more of it.
  act(() => openThread({ id: '7' }));
  expect(screen.queryByRole('textbox')).toBeNull();

  rerender(view([message(7)]));
  const field = await vi.waitFor(() => screen.getByRole('textbox'));
  await vi.waitFor(() => expect(document.activeElement).toBe(field));
  for (const messages of [[], [message(90)]]) {
    rerender(view(messages));
    expect(document.activeElement).toBe(field);
  }

  rerender(view([message(7, { is_deleted: true })]));
  expect(screen.queryByRole('textbox')).toBeNull();
});
