/*
 * Mounts `useReading` with fake timers and served answers, and checks what a chat leaves behind
 * when it is closed: the count in the list of chats and the requests sent. Time at the end, focus
 * of the window and news from elsewhere decide whether it counts as read. Stores and server have
 * to be set up before the hook is mounted, and the clock moves inside `act` so that React takes in
 * what the timers change.
 */
import { act, fireEvent, renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { sleep } from '../../../core/request';
import { INES as EMPLOYEE, serve, signedIn } from '../../../core/session/fixtures';
import { createSession } from '../../../core/session/session';
import { setChat } from '../../data/answers';
import { loadContacts } from '../../data/contacts';
import { chatRead } from '../../data/state/contacts';
import { CHANNEL, INES, message } from '../../data/state/fixtures';
import { applyChange, chatStore } from '../../data/store';
import { useReading } from './use-reading';

// 400 and 1100 ms lie on either side of the second that the last case names. The 5000 ms above the
// end show that time alone is not enough.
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
  // All four messages are by others and the last three are unread, so the line stands above 2.
  expect(result.current).toMatchObject({ missed: 3, firstNew: '2' });
  // By loading the chat for her the server has it for read, and says so.
  setChat(CHANNEL, { loadedAt: Date.now() });
  applyChange(chatRead(CHANNEL, INES));
  await act(() => vi.advanceTimersByTimeAsync(ms));
  // Leaving is the step that matters: `chatRead` has cleared the count, and the 3 has to be back
  // after this unless the end was seen for long enough.
  await act(async () => unmount());
  expect(chatStore.getState().groups?.[0]?.unreadCount).toBe(left);
  // A count that is brought back goes with one request to the server, a chat that was read with
  // none.
  expect(sent.filter(({ path }) => path === '/chat/mark-unread')).toHaveLength(left ? 1 : 0);
});

test('what has come to an open chat counts once, and stays read where another device has read it', async () => {
  vi.useFakeTimers();
  const focus = vi.spyOn(document, 'hasFocus').mockReturnValue(true);
  const sent = serve({ '/chat/contacts': { data: { contacts: [], groups: [] } } });
  setChat(CHANNEL, { loadedAt: Date.now() + 10 });
  const given = { chat: CHANNEL, rows: [message(1)], me: INES, unread: 0, isAtEnd: true };
  const { unmount, result, rerender } = renderHook(useReading, { initialProps: given });
  await act(() => vi.advanceTimersByTimeAsync(1100));
  // From here the reader is away, so message 2 is missed although `isAtEnd` stays true.
  focus.mockReturnValue(false);
  fireEvent.blur(window);
  const rows = [message(1), message(2)];
  rerender({ ...given, rows });
  // The count of the list comes one render after the message it is for. It has to stay one missed
  // message and not become two.
  rerender({ ...given, rows, unread: 1 });
  expect(result.current.missed).toBe(1);
  // The count is gone again, as when another device has read the chat. Leaving must not mark it
  // unread after that.
  rerender({ ...given, rows });
  await act(async () => unmount());
  expect(sent.filter(({ path }) => path === '/chat/mark-unread')).toEqual([]);
});

test('a chat that was left unread is read for whoever comes back, also while the server is slow', async () => {
  vi.useFakeTimers();
  vi.spyOn(document, 'hasFocus').mockReturnValue(true);
  const groups = [{ id: CHANNEL.groupId, name: 'lab', unread_count: 1 }];
  // The answer to the mark takes 2000 ms, so it arrives while the chat is open for the second
  // time.
  const sent = serve({
    '/chat/contacts': { data: { contacts: [], groups } },
    '/chat/mark-unread': () => sleep(2000).then(() => ({ data: { last_unread_message_id: 1 } })),
  });
  createSession().setAuth(signedIn(1, { employee: { ...EMPLOYEE, id: INES, company_id: 1 } }));
  await loadContacts();
  const rows = [message(1)];
  setChat(CHANNEL, { timeline: rows, loadedAt: Date.now() });
  const open = () =>
    renderHook(() => useReading({ chat: CHANNEL, rows, me: INES, unread: 1, isAtEnd: true }));
  const { unmount } = open();
  // Closed without any time at the end, which sends the slow request.
  await act(async () => unmount());
  open();
  await act(() => vi.advanceTimersByTimeAsync(1100));
  // 1100 and 1000 ms together pass the 2000, so the late answer is in by now and must not have
  // brought the count back.
  await act(() => vi.advanceTimersByTimeAsync(1000));
  expect(chatStore.getState().groups?.[0]?.unreadCount).toBeUndefined();
  // The order counts: the read goes out after the mark, so the last word to the server is that the
  // message was read.
  expect(sent.map(({ path }) => path).slice(-2)).toEqual(['/chat/mark-unread', '/chat/messages/1/read']);
});
