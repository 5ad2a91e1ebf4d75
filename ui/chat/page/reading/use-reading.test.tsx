import { act, renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { INES as EMPLOYEE, serve, signedIn } from '../../../core/session/fixtures';
import { createSession } from '../../../core/session/session';
import { setChat } from '../../data/answers';
import { loadContacts } from '../../data/contacts';
import { CHANNEL, INES, message } from '../../data/state/fixtures';
import { chatStore } from '../../data/store';
import { useReading } from './use-reading';

test.each([
  ['an older message, and not on to the new ones', false, 3],
  ['its end for a moment', true, undefined],
])('of a chat that was opened at %s the list tells what is unread', async (_, isAtEnd, left) => {
  const sent = serve({
    '/chat/contacts': {
      data: { contacts: [], groups: [{ id: CHANNEL.groupId, name: 'lab', unread_count: 3 }] },
    },
  });
  vi.spyOn(console, 'error').mockReturnValue();
  createSession().setAuth(signedIn(1, { employee: { ...EMPLOYEE, id: INES, company_id: 1 } }));
  await loadContacts();
  const rows = [1, 2, 3, 4].map((id) => message(id));
  const { unmount, result } = renderHook(() =>
    useReading({ chat: CHANNEL, rows, me: INES, unread: 3, isAtEnd }),
  );
  expect(result.current).toMatchObject({ missed: 3, firstNew: '2' });
  // By loading the chat for her the server has it for read.
  setChat(CHANNEL, { loadedAt: Date.now() });
  await act(async () => unmount());
  expect(chatStore.getState().groups?.[0]?.unreadCount).toBe(left);
  expect(sent.filter(({ path }) => path === '/chat/mark-unread')).toHaveLength(left ? 1 : 0);
});
