import { act, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { MemoryRouter } from 'react-router';
import { expect, onTestFinished, test, vi } from 'vitest';
import { fire } from '../../core/events';
import { wipeStorage } from '../../core/session/stored-session';
import type { GroupConversation } from '../data/records/conversation';
import { INES } from '../data/state/fixtures';
import { chatStore } from '../data/store';
import { draftKey, writeDraft } from '../messages/composer/drafts';
import { useChatKeys } from './use-chat-keys';
import { useSelection } from './use-selection';
import { hasRoomBeside, openChat, openThread, viewNow } from './view';

const wrapper = ({ children }: { children: ReactNode }) => <MemoryRouter>{children}</MemoryRouter>;
const channels = (...ids: number[]) =>
  ids.map((id) => ({ type: 'group', id, name: 'general' }) as GroupConversation);

test('after a session that ended by itself the chat is open in which somebody was writing last', () => {
  const field = document.body.appendChild(document.createElement('textarea'));
  onTestFinished(() => field.remove());
  field.focus();
  for (const id of [3, 1, 2]) writeDraft(draftKey(null, id), 'Half a');
  renderHook(() => useSelection(INES), { wrapper });
  act(() => chatStore.setState({ contacts: 'none', groups: channels(1, 2, 3) }));
  expect(viewNow().open.groupId).toBe(2);
});

test('after a session that ended by itself the chat is open that was', () => {
  const listed = () => act(() => chatStore.setState({ contacts: 'none', groups: channels(1, 2, 3) }));
  renderHook(() => useSelection(INES), { wrapper });
  listed();
  act(() => openChat({ groupId: 3 }));
  act(() => {
    wipeStorage(true);
    fire('workspace:changed');
  });
  listed();
  expect(viewNow().open.groupId).toBe(3);
});

test('a thread that lies over its chat stays while the lists of chats load', () => {
  vi.spyOn(hasRoomBeside, 'matches', 'get').mockReturnValue(false);
  openChat({ groupId: 1 });
  openThread({ id: '7' });
  renderHook(() => useSelection(INES), { wrapper });
  act(() => chatStore.setState({ contacts: 'none', groups: channels(1) }));
  expect(viewNow()).toMatchObject({ open: { groupId: 1 }, thread: { id: '7' } });
});

test('the opposite key leads back to where somebody came from, also once they have answered in the next chat', () => {
  chatStore.setState({ groups: channels(1, 2, 3), conversations: [] });
  renderHook(() => useChatKeys(() => 'online'));
  openChat({ groupId: 3 });
  fire('keyboard-navigate-up');
  expect(viewNow().open.groupId).toBe(2);
  fire('keyboard-navigate-up');
  expect(viewNow().open.groupId).toBe(1);
  chatStore.setState({ groups: channels(1, 3, 2) });
  for (const id of [2, 3]) {
    fire('keyboard-navigate-down');
    expect(viewNow().open.groupId).toBe(id);
  }
});
