/*
 * Runs the pinned-message hook against a served list and live events, and compares what it shows
 * by the ids of its rows. Such an id joins message and person: `7_101` is message 7 as pinned by
 * employee 101. The `beforeEach` sets up the server and the signed-in employee, and `open` then
 * renders the hook and waits for its three pins. The pin and unpin routes read `refusal` when a
 * request comes, so a test changes the answer by assigning it.
 */
import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fire } from '../../core/events';
import { INES as EMPLOYEE, Refused, serve, signedIn } from '../../core/session/fixtures';
import { createSession } from '../../core/session/session';
import { setChat } from './answers';
import { followEvents } from './events';
import { CHANNEL, INES, OWEN, serverMessage } from './state/fixtures';
import { pinnedOnce } from './state/pins';
import { usePinnedMessages } from './use-pinned-messages';

vi.mock('../../core/toast', () => ({ toast: { error: vi.fn() } }));
followEvents();

const pinBy = (id: number, person: number, at: string) => ({
  ...serverMessage(id),
  pinned_by: { id: person, name: `Employee ${person}` },
  pinned_at: `2026-03-02 ${at}:00`,
});
const about = { group_id: CHANNEL.groupId };

let refusal: Refused | undefined;

beforeEach(() => {
  localStorage.clear();
  vi.spyOn(console, 'error').mockReturnValue();
  refusal = undefined;
  serve({
    '/chat/messages/9/pin': () => refusal,
    '/chat/messages/7/unpin': () => refusal,
    '/chat/pinned-messages': {
      data: [pinBy(7, OWEN, '10:00'), pinBy(8, INES, '11:00'), pinBy(7, INES, '12:00')],
    },
  });
  createSession().setAuth(signedIn(1, { employee: { ...EMPLOYEE, id: INES, company_id: 1 } }));
  fire('workspace:changed');
});
afterEach(cleanup);

async function open() {
  // The newest page counts as loaded but has brought no pins, which is the state in which the hook
  // asks for the list itself.
  setChat(CHANNEL, { latest: 'none' });
  const { result } = renderHook(() => usePinnedMessages(CHANNEL));
  await vi.waitFor(() => expect(result.current.pinnedMessages).toHaveLength(3));
  return { hook: result, pins: () => result.current.pinnedMessages.map(({ id }) => id) };
}

test('everybody has their own pin of a message, whatever numbers the server gives to pins', async () => {
  const { hook, pins } = await open();
  expect(pins()).toEqual(['7_101', '8_101', '7_103']);
  // Message 7 has two pins here. For Owen his own is kept, and the row of 101 is dropped.
  expect(pinnedOnce(hook.current.pinnedMessages, OWEN).map(({ id }) => id)).toEqual(['8_101', '7_103']);
  const event = { ...about, pinned_message_id: 8, message_id: 7, message: serverMessage(7) as object };
  act(() => fire('pusher:message_unpinned', { ...event, unpinned_by: { id: INES } }));
  expect(pins()).toEqual(['8_101', '7_103']);
  const pinned = { ...event, pinned_by: { id: 104, name: 'Hana' }, pinned_at: '2026-03-02 13:00:00' };
  // The same event is told twice and must leave one row, `7_104`.
  for (let time = 0; time < 2; time++) act(() => fire('pusher:message_pinned', pinned));
  // An event of group 502 must not touch the list of this channel.
  act(() => fire('pusher:message_pinned', { ...pinned, group_id: 502, pinned_by: { id: 105 } }));
  expect(pins()).toEqual(['7_104', '8_101', '7_103']);
  act(() => fire('pusher:message_edited', { ...about, message_id: 7, new_content: 'New' }));
  expect(hook.current.pinnedMessages[0]).toMatchObject({ message: 'New', isEdited: true });
  // Deleting the message takes all its pins with it, whoever set them.
  act(() => fire('pusher:message_deleted', { ...about, message_id: 7 }));
  expect(pins()).toEqual(['8_101']);
});

test('a refused pin is taken back, and an unpin only where there is still a pin', async () => {
  const { hook, pins } = await open();
  const all = pins();
  refusal = new Refused(403);
  const info = { message: 'Message 9', currentUserId: INES };
  await act(() => expect(hook.current.pinMessage('9', info)).rejects.toThrow());
  await act(() => expect(hook.current.unpinMessage('7', INES)).rejects.toThrow());
  expect([pins(), hook.current.error]).toEqual([all, 'Failed to unpin message']);
  // A 404 on unpinning counts as done: the call resolves, the row goes, and the earlier error is
  // cleared.
  refusal = new Refused(404);
  await act(() => hook.current.unpinMessage('7', INES));
  expect([pins(), hook.current.error]).toEqual([['8_101', '7_103'], null]);
  refusal = undefined;
  await act(() => hook.current.pinMessage('9', info));
  expect(pins()).toEqual(['9_101', '8_101', '7_103']);
});
