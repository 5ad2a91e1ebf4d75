/*
 * Renders the whole sidebar against served answers and acts on it as a user would, by roles,
 * titles and keys. The contacts fill the list, while the employees supply the addresses that tell
 * namesakes apart. Drafts and storage outlive a rendered tree, which is why there is a common
 * clearing step after each test.
 */
import { act, cleanup, render, screen, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, test, vi } from 'vitest';
import { fire } from '../../../core/events';
import { PusherContext, type PusherContextValue } from '../../../core/realtime/context';
import { serve, signedIn } from '../../../core/session/fixtures';
import { createSession } from '../../../core/session/session';
import { changeDraft, draftKey } from '../../messages/composer/drafts';
import { ChatSidebar } from './ChatSidebar';

const YUSUFS = [
  { id: 12, name: 'Yusuf Demirel', email: 'yusuf.demirel@tarnfield.com' },
  { id: 16, name: 'Yusuf Demirel', email: 'yusuf.vans@tarnfield.com' },
];

afterEach(() => {
  cleanup();
  fire('workspace:changed');
  localStorage.clear();
});

function show(onOpen = vi.fn()) {
  createSession().setAuth(signedIn(1));
  const rest = { currentUserId: 1, open: {}, onCreateGroup: vi.fn(), statusOf: () => 'offline' as const };
  // A realtime line without a connection: subscribing yields null, so nothing arrives from there
  // during a test.
  const line = { pusher: null, subscribeToChannel: () => null, unsubscribeFromChannel() {} };
  render(
    <PusherContext value={line as unknown as PusherContextValue}>
      <ChatSidebar {...rest} onOpen={onOpen} />
    </PusherContext>,
  );
}

test('a half-written reply marks its chat, and takes the place of no unread message', async () => {
  const contacts = [
    { id: 12, name: 'Owen', unread_count: 0 },
    { id: 16, name: 'Hana', unread_count: 2 },
  ];
  serve({ '/chat/contacts': { data: { contacts, groups: [] } }, '/company-employees': { data: [] } });
  show();
  const row = async (name: RegExp) => within(await screen.findByRole('button', { name }));
  await row(/Owen/);
  // Both chats get the same draft under a reply, so only their unread counts, 0 and 2, can make
  // the rows differ.
  act(() => {
    for (const { id } of contacts) changeDraft(draftKey(id, null, 9), () => ({ text: 'At ni' }));
  });
  expect((await row(/Owen/)).getByTitle('Draft')).toBeTruthy();
  expect((await row(/Hana/)).queryByTitle('Draft')).toBeNull();
  expect((await row(/Hana/)).getByText('2')).toBeTruthy();
});

test('Enter opens neither of two people with one name, until the address tells who is meant', async () => {
  serve({
    '/chat/contacts': { data: { contacts: YUSUFS, groups: [] } },
    '/company-employees': { data: YUSUFS },
  });
  const onOpen = vi.fn();
  show(onOpen);
  const search = screen.getByLabelText('Search chats');
  // The address appears only when the employees have loaded as well. Before that the second search
  // would have nothing to match.
  await screen.findAllByTitle('yusuf.vans@tarnfield.com');
  await userEvent.type(search, 'yusuf{Enter}');
  expect(onOpen).not.toHaveBeenCalled();
  // Enter leaves the text in the field, so this adds to it and the search becomes "yusuf.vans".
  await userEvent.type(search, '.vans{Enter}');
  expect(onOpen.mock.calls).toMatchObject([[{ employeeId: 16 }]]);
});
