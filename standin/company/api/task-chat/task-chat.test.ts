/*
 * Drives the task chat through its routes as three employees of a test company. The tests follow
 * who is told of messages, how a single message is edited, reacted to and deleted, and what
 * clearing does for one person or for everybody. Answers are checked together with the events sent
 * to an employee's private channel, and refusals by their status code.
 */
import { expect, test } from 'vitest';
import { INES, OWEN, testCompany } from '../../testing';

const server = testCompany();
const HANA = 'hana.sakamoto@tarnfield.com';

// biome-ignore lint/suspicious/noExplicitAny: the tests say what they expect of an answer.
type Data = any;

/**
 * Sends a request as the employee with this email and unwraps `data`. A refusal rejects the
 * promise with an error that contains the status, which the `rejects.toThrow` checks rely on.
 */
const ask = async (email: string, method: string, path: string, body?: object): Promise<Data> =>
  (await server.controls.as<Data>(email, method, path, body)).data;

/**
 * The two latest messages at most, newest first, so a length of 2 does not mean that the chat
 * holds just two.
 */
const texts = async (email: string) =>
  (await ask(email, 'GET', '/tasks/901/chat/messages?per_page=2')).messages.map(
    ({ message }: Data) => message,
  );

test('who joins the talk hears of what follows, once', async () => {
  const { group_id, members, unread_count } = await ask(INES, 'GET', '/tasks/GF-118/chat');
  // Agents are also listed as members of the chat, so they are filtered out before counting.
  expect(members.filter(({ is_agent }: Data) => !is_agent)).toHaveLength(3);
  expect(unread_count).toBe(3);
  // Owen is on the project, and reads along without being told of every message.
  const heard = () => server.controls.events('private-user_103');
  // Owen has not written yet and is no follower, so this message sends him nothing.
  await ask(HANA, 'POST', '/tasks/901/chat/send', { message: 'All twelve came back.' });
  expect(await heard()).toEqual([]);
  await ask(OWEN, 'POST', '/tasks/901/chat/send', { message: 'Good. I drive up on Monday.' });
  expect(await texts(OWEN)).toEqual(['Good. I drive up on Monday.', 'All twelve came back.']);
  await ask(HANA, 'POST', '/tasks/901/chat/send', { message: 'Take the long ladder.' });
  // Two events: one for Owen's own message, which made him a follower, and one for Hana's next.
  expect((await heard()).filter(({ event }) => event === 'new_task_message')).toHaveLength(2);

  // The 3 unread from the start, two messages of Hana and one of Owen make 6.
  expect((await ask(INES, 'GET', '/tasks/901')).unread_chat_count).toBe(6);
  // The chat's general route works here too, since a task's chat is a channel with a group id.
  await ask(INES, 'POST', '/chat/messages/mark-all-read', { group_id });
  expect((await ask(INES, 'GET', '/tasks/901')).unread_chat_count).toBe(0);
});

test('a message of a task is changed, reacted to and taken back as any other', async () => {
  const { id } = await ask(INES, 'POST', '/tasks/901/chat/send', { message: 'Lok!' });
  const path = `/tasks/901/chat/messages/${id}`;
  // Hana can see the message but did not write it, so she gets 403 and not 404.
  await expect(ask(HANA, 'PUT', path, { message: 'Mine' })).rejects.toThrow('403');
  await ask(INES, 'PUT', path, { message: 'Look!' });
  await ask(OWEN, 'POST', `${path}/reactions`, { emoji: '👍' });
  const [shown] = (await ask(HANA, 'GET', '/tasks/901/chat/messages')).messages;
  expect(shown).toMatchObject({ message: 'Look!', is_edited: true, reactions_summary: [{ count: 1 }] });
  await ask(OWEN, 'DELETE', `${path}/reactions`, { emoji: '👍' });
  // The reaction went with the line before, so nothing is left to take off.
  await expect(ask(OWEN, 'DELETE', `${path}/reactions`, { emoji: '👍' })).rejects.toThrow('404');
  await expect(ask(INES, 'DELETE', `${path}/pin`)).rejects.toThrow('404');
  // The message exists, but under task 901.
  await expect(ask(INES, 'DELETE', `/tasks/903/chat/messages/${id}`)).rejects.toThrow('404');
  await ask(INES, 'DELETE', path);
  // A deleted message keeps its place in the history and shows a placeholder text.
  expect((await texts(HANA))[0]).toBe('This message was deleted');
});

test('a chat is emptied for oneself, or by its creator for everybody', async () => {
  const { cleared_before_id } = await ask(INES, 'POST', '/tasks/901/chat/clear-for-me');
  // The mark belongs to Ines alone; Hana still gets a full page of two.
  expect([await texts(INES), (await texts(HANA)).length]).toEqual([[], 2]);
  expect(await server.controls.events('private-user_101')).toMatchObject([
    { event: 'task_chat_cleared', data: { task_id: 901, cleared_before_id } },
  ]);
  await expect(ask(OWEN, 'POST', '/tasks/901/chat/clear-for-everyone')).rejects.toThrow('403');
  await ask(HANA, 'POST', '/tasks/901/chat/clear-for-everyone');
  expect(await texts(HANA)).toEqual([]);
  // An emptied chat also leaves the list of chats.
  expect((await ask(HANA, 'GET', '/task-chats')).map(({ task_id }: Data) => task_id)).toEqual([]);
});

test('a personal task has no chat', async () => {
  await expect(ask(INES, 'GET', '/tasks/913/chat')).rejects.toThrow('404');
});
