/*
 * Drives useSelection and useChatKeys against the real stores of chats and of the view, and judges
 * them by the chat that viewNow names afterwards. The tests of useSelection render the hook first
 * and then set the lists, which is what turns its restoring on. They do so within act, so that the
 * effects have run before the view is read.
 */
import { act, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { MemoryRouter } from 'react-router';
import { expect, onTestFinished, test, vi } from 'vitest';
import { fire } from '../../core/events';
import { workspace } from '../../core/session/fixtures';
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
  // 2 is written last but stands neither first nor last in the lists, so only the order of writing
  // can pick it.
  for (const id of [3, 1, 2]) writeDraft(draftKey(null, id), 'Half a');
  renderHook(() => useSelection(INES), { wrapper });
  act(() => chatStore.setState({ contacts: 'none', groups: channels(1, 2, 3) }));
  expect(viewNow().open.groupId).toBe(2);
});

test('after a session that ended by itself the chat is open that was', () => {
  // Both values are needed: restoring waits until contacts is 'none' and there is at least one
  // chat.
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
  // Its number may belong to another chat there.
  act(() => fire('workspace:changed', { companyId: 2, workspace: workspace(2) }));
  listed();
  expect(viewNow().open.groupId).not.toBe(3);
});

test('a thread that lies over its chat stays while the lists of chats load', () => {
  // Without room, openChat for the chat that is open already would drop the thread. It stays
  // because useSelection compares the restored chat with the open one first.
  vi.spyOn(hasRoomBeside, 'matches', 'get').mockReturnValue(false);
  openChat({ groupId: 1 });
  openThread({ id: '7' });
  renderHook(() => useSelection(INES), { wrapper });
  act(() => chatStore.setState({ contacts: 'none', groups: channels(1) }));
  expect(viewNow()).toMatchObject({ open: { groupId: 1 }, thread: { id: '7' } });
});

test('the keys lead back and forth between the same chats, also once somebody has answered in one of them', () => {
  chatStore.setState({ groups: channels(1, 2, 3, 4), conversations: [] });
  renderHook(() => useChatKeys(() => 'online'));
  openChat({ groupId: 3 });
  const press = (key: 'up' | 'down') => {
    fire(`keyboard-navigate-${key}`);
    return viewNow().open.groupId;
  };
  expect([press('up'), press('up')]).toEqual([2, 1]);
  chatStore.setState({ groups: channels(2, 1, 4, 3) });
  // After the way from 3 over 2 to 1, down leads back to 2 and 3, although 4 now stands below 1.
  expect([press('down'), press('down'), press('up')]).toEqual([2, 3, 2]);
  // Whoever has chosen a chat in the list sees what stands beside it.
  openChat({ groupId: 1 });
  expect(press('down')).toBe(4);
  // One that was passed, and is still unread, stands next again.
  openChat({ groupId: 3 });
  expect(press('up')).toBe(4);
  chatStore.setState({ groups: channels(2, 1, 3, 4) });
  // 3 now stands directly above 4, but the walk has just come from there, so the step expected is
  // to 1.
  expect(press('up')).toBe(1);
});
