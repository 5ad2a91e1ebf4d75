import { act, renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { INES as EMPLOYEE, serve, signedIn } from '../../../core/session/fixtures';
import { createSession } from '../../../core/session/session';
import { setChat } from '../../data/answers';
import { loadContacts } from '../../data/contacts';
import { chatRead } from '../../data/state/contacts';
import { CHANNEL, INES, message } from '../../data/state/fixtures';
import { applyChange, chatStore } from '../../data/store';
import { useReading } from './use-reading';

test.each([
  ['for long at an older message', { isAtEnd: false, ms: 5000 }, 3],
  ['for a moment at its end, as on the way to another one', { isAtEnd: true, ms: 400 }, 3],
  ['for a second at its end', { isAtEnd: true, ms: 1100 }, undefined],
])('of a chat that was open %s the list tells what is unread', async (_, { isAtEnd, ms }, left) => {
  vi.useFakeTimers();
  vi.spyOn(document, 'hasFocus').mockReturnValue(true);
  const groups = [{ id: CHANNEL.groupId, name: 'lab', unread_count: 3 }];
  const sent = serve({ '/chat/contacts': { data: { contacts: [], groups } } });
  createSession().setAuth(signedIn(1, { employee: { ...EMPLOYEE, id: INES, company_id: 1 } }));
  await loadContacts();
  const rows = [1, 2, 3, 4].map((id) => message(id));
  const { unmount, result } = renderHook(() =>
    useReading({ chat: CHANNEL, rows, me: INES, unread: 3, isAtEnd }),
  );
  expect(result.current).toMatchObject({ missed: 3, firstNew: '2' });
  // By loading the chat for her the server has it for read, and says so.
  setChat(CHANNEL, { loadedAt: Date.now() });
  applyChange(chatRead(CHANNEL, INES));
  await act(() => vi.advanceTimersByTimeAsync(ms));
  await act(async () => unmount());
  expect(chatStore.getState().groups?.[0]?.unreadCount).toBe(left);
  expect(sent.filter(({ path }) => path === '/chat/mark-unread')).toHaveLength(left ? 1 : 0);
});
