/*
 * Checks what becomes of a message, its files and its list entry when the server accepts a change,
 * refuses it or lets the answer get lost. The routes share one `answer`, which obeys `refusal`,
 * while `stored` is what a re-read of the chat finds; a test sets both before it acts. Rows are
 * put straight into the store, the change runs through the real code, and the store, the recorded
 * requests and the calls of `deleteFile` are then compared. The session and both variables are set
 * anew before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { fire } from '../../core/events';
import { INES as EMPLOYEE, Refused, type SentRequest, serve, signedIn } from '../../core/session/fixtures';
import { createSession } from '../../core/session/session';
import { storageUploadService } from '../../core/uploads';
import { chatNow, setChat } from './answers';
import { followEvents } from './events';
import { deleteMessage, editMessage } from './message-changes';
import type { ServerChatMessage } from './records/server';
import { transformMessage } from './records/transform-message';
import { chatService } from './requests/service';
import { INES, OWEN, serverMessage, WITH_OWEN } from './state/fixtures';
import { messageArrived } from './state/messages';
import { applyChange, chatStore } from './store';
import { conversationOperations } from './use-conversations';

vi.mock('../../core/controls', () => ({ alertDialog: vi.fn(async () => {}) }));
vi.mock('../../core/toast', () => ({ toast: { error: vi.fn() } }));
followEvents();

const KEY = 'VAVIRORORO/2026/03/02/103/1_gauge.png';
let sent: SentRequest[] = [];
/**
 * Undefined accepts a request, a `Refused` is an answer with an error status, and 'lost' fails
 * without any status, so nobody can tell whether it was heard.
 */
let refusal: Refused | 'lost' | undefined;
/** What the server has of the message when it is asked again. */
let stored: ServerChatMessage | undefined;
/**
 * The spy lasts for the whole file; `mockClear` before each test wipes its calls but keeps the
 * resolved value.
 */
const deleteFile = vi.spyOn(storageUploadService, 'deleteFile').mockResolvedValue(true);

const answer = () => {
  if (refusal === 'lost') throw new TypeError('Failed to fetch');
  return refusal ?? { status: true, data: serverMessage(9) };
};

beforeEach(() => {
  localStorage.clear();
  for (const level of ['log', 'warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
  deleteFile.mockClear();
  refusal = stored = undefined;
  sent = serve({
    '/chat/messages/delete/7': answer,
    '/chat/messages/update/7': answer,
    '/chat/messages/103': () => (stored ? { data: { messages: [stored] } } : new Refused(404)),
    '/chat/send-file': answer,
    '/chat/send': answer,
    '/chat/contacts/pin': answer,
    '/chat/mute': answer,
    '/chat/contacts': { data: { contacts: [{ id: OWEN, name: 'Owen' }], groups: [] } },
  });
  createSession().setAuth(signedIn(1, { employee: { ...EMPLOYEE, id: INES, company_id: 1 } }));
  fire('workspace:changed');
});

/**
 * Message 7 enters the store without a request, because the changes look for its row there and
 * give up without one.
 */
const put = (given: ServerChatMessage) =>
  applyChange(
    messageArrived({ chat: WITH_OWEN, message: transformMessage(serverMessage(7, given)), me: INES }),
  );

// In the refused case `stored` is unset, so the re-read gets 404 and the deletion is undone
// locally. `deleteMessage` then returns before it reaches the files.
test.each<[string, ServerChatMessage, Refused | undefined, string[]]>([
  ['goes with its files', {}, undefined, [KEY]],
  ['leaves the files of the original, where it was forwarded', { is_forwarded: true }, undefined, []],
  ['keeps them where it may not be deleted', {}, new Refused(403), []],
])('a message that is deleted %s', async (_, given, answered, deleted) => {
  put({ sender_id: INES, type: 'image', file_url: KEY, file_name: 'gauge.png', ...given });
  refusal = answered;
  await deleteMessage(WITH_OWEN, '7');
  expect(deleteFile.mock.calls.map(([source]) => source)).toEqual(deleted);
});

/**
 * The third item serves twice: as what the server has stored, and as what the row must show.
 */
const CHANGES = [
  ['a deletion', () => deleteMessage(WITH_OWEN, '7'), { is_deleted: true }],
  ['an edit', () => editMessage(WITH_OWEN, '7', 'New'), { message: 'New', is_edited: true }],
] as const;

test.each(CHANGES)(
  '%s of which only the answer was lost stays, and a refused one loses nothing',
  async (_, change, given) => {
    // Read afresh at each call, since a change puts a new row in the place of the old one.
    const row = () => chatNow(WITH_OWEN).timeline[0];
    const mine = { sender_id: INES, message: 'Old' };
    put(mine);
    // The request fails, but the re-read shows the change as done. For the edit, the check
    // beforehand finds 'New' too, which equals the wanted text and so does not count as overtaken.
    refusal = 'lost';
    stored = serverMessage(7, { ...mine, ...given });
    await change();
    expect(row()).toMatchObject(given);

    fire('workspace:changed');
    put(mine);
    refusal = new Refused(403);
    // The reaction is known to the server only. Its appearance proves that the row was read again
    // and not merely put back.
    stored = serverMessage(7, { ...mine, reactions: [{ emoji: '👍', count: 1 }] });
    await change();
    expect(row()).toMatchObject({ message: 'Old', is_deleted: false, reactions: [{ emoji: '👍' }] });
  },
);

test('an edit replaces nothing that another device has written unheard, until that was seen', async () => {
  const mine = { sender_id: INES, message: 'Old' };
  put(mine);
  stored = serverMessage(7, { ...mine, message: 'Newer' });
  // Re-reads are recorded in `sent` as well, so only the update path is counted.
  const edits = () => sent.filter(({ path }) => path === '/chat/messages/update/7').length;
  // The row says 'Old' but the re-read brings 'Newer', which is neither the known text nor the new
  // one, so the edit stops before its request.
  expect([await editMessage(WITH_OWEN, '7', 'New'), edits()]).toEqual([false, 0]);
  expect(chatNow(WITH_OWEN).timeline[0]).toMatchObject({ message: 'Newer' });
  // Now 'Newer' is the known text and the re-read agrees with it, so the same edit goes out once.
  expect([await editMessage(WITH_OWEN, '7', 'New'), edits()]).toEqual([true, 1]);
});

// The number is the deletions for each sending. A 403 surely left no message, whereas after a 502
// or a lost answer one may exist that needs the file.
test.each<[string, Refused | 'lost', number]>([
  ['is refused, and its file is deleted', new Refused(403), 1],
  ['may have arrived, and its file stays', 'lost', 0],
  ['may have arrived before the server failed, and its file stays', new Refused(502), 0],
])('a file is sent once: the message %s', async (_, answered, deletions) => {
  refusal = answered;
  vi.spyOn(storageUploadService, 'uploadFile').mockResolvedValue({ keyPath: KEY });
  vi.spyOn(storageUploadService, 'addressOf').mockReturnValue(`https://files.test/${KEY}`);
  const file = new File(['x'], 'gauge.png', { type: 'image/png' });
  await expect(chatService.uploadImage(file, OWEN)).rejects.toThrow();
  await expect(chatService.sendVoiceMessage(file, OWEN)).rejects.toThrow();
  // Exactly one request for each sending shows that neither was tried again by another way.
  expect(sent.map(({ path }) => path)).toEqual(['/chat/send-file', '/chat/send']);
  expect(deleteFile).toHaveBeenCalledTimes(2 * deletions);
});

test("an own reaction that another device gave is the employee's, also when the chat is opened again", () => {
  put({});
  setChat(WITH_OWEN, { latest: 'none' });
  const event = { type: 'message_reaction', action: 'add', message_id: 7, ...WITH_OWEN } as const;
  const react = (user_id: number) =>
    fire('pusher:message_event', { ...event, conversation_id: 'dm_101_103', emoji: '👍', user_id });
  const mine = () => {
    const [message] = chatNow(WITH_OWEN).timeline;
    return (
      message && 'reactions' in message && message.reactions.map((one) => [one.count, one.reacted_by_me])
    );
  };
  react(OWEN);
  expect(mine()).toEqual([[1, false]]);
  // The second event repeats the first: the count goes from 1 to 2 and stays there.
  react(INES);
  react(INES);
  expect(mine()).toEqual([[2, true]]);
});

test('a pin and a mute stay in the list, unless they are refused', async () => {
  // The list has to be loaded first: without an entry, the check after the refused pin would pass
  // on undefined.
  await conversationOperations.refetch();
  const entry = () => chatStore.getState().conversations?.[0];
  refusal = new Refused(403);
  await expect(conversationOperations.pinContact(OWEN)).rejects.toThrow();
  expect(entry()?.isPinned).toBeFalsy();
  refusal = undefined;
  await conversationOperations.pinContact(OWEN);
  await conversationOperations.muteChat(OWEN);
  expect(entry()).toMatchObject({ isPinned: true, isMuted: true });
});
