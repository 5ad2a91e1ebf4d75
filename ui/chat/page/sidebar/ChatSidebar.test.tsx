import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test, vi } from 'vitest';
import { PusherContext, type PusherContextValue } from '../../../core/realtime/context';
import { serve, signedIn } from '../../../core/session/fixtures';
import { createSession } from '../../../core/session/session';
import { ChatSidebar } from './ChatSidebar';

const YUSUFS = [
  { id: 12, name: 'Yusuf Demirel', email: 'yusuf.demirel@tarnfield.com' },
  { id: 16, name: 'Yusuf Demirel', email: 'yusuf.vans@tarnfield.com' },
];

test('Enter opens neither of two people with one name, until the address tells who is meant', async () => {
  serve({
    '/chat/contacts': { data: { contacts: YUSUFS, groups: [] } },
    '/company-employees': { data: YUSUFS },
  });
  createSession().setAuth(signedIn(1));
  const onOpen = vi.fn();
  const rest = { currentUserId: 1, open: {}, onCreateGroup: vi.fn(), statusOf: () => 'offline' as const };
  const line = { pusher: null, subscribeToChannel: () => null, unsubscribeFromChannel() {} };
  render(
    <PusherContext value={line as unknown as PusherContextValue}>
      <ChatSidebar {...rest} onOpen={onOpen} />
    </PusherContext>,
  );
  const search = screen.getByLabelText('Search chats');
  await screen.findAllByTitle('yusuf.vans@tarnfield.com');
  await userEvent.type(search, 'yusuf{Enter}');
  expect(onOpen).not.toHaveBeenCalled();
  await userEvent.type(search, '.vans{Enter}');
  expect(onOpen.mock.calls).toMatchObject([[{ employeeId: 16 }]]);
});
