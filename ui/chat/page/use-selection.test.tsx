import { act, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { MemoryRouter } from 'react-router';
import { expect, test, vi } from 'vitest';
import type { GroupConversation } from '../data/records/conversation';
import { INES } from '../data/state/fixtures';
import { chatStore } from '../data/store';
import { useSelection } from './use-selection';
import { hasRoomBeside, openChat, openThread, viewNow } from './view';

test('a thread that lies over its chat stays while the lists of chats load', () => {
  vi.spyOn(hasRoomBeside, 'matches', 'get').mockReturnValue(false);
  openChat({ groupId: 1 });
  openThread({ id: '7' });
  const wrapper = ({ children }: { children: ReactNode }) => <MemoryRouter>{children}</MemoryRouter>;
  renderHook(() => useSelection(INES), { wrapper });
  const groups = [{ type: 'group', id: 1, name: 'general' } as GroupConversation];
  act(() => chatStore.setState({ contacts: 'none', groups }));
  expect(viewNow()).toMatchObject({ open: { groupId: 1 }, thread: { id: '7' } });
});
