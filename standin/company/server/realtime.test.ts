/*
 * Connects real Pusher clients to the realtime server of a test company and checks who may enter a
 * channel and what is heard there. A client logs in through the API, takes its app key from the
 * answer and has its channels signed by the auth endpoint. Events are then caused by requests of
 * colleagues or emitted directly through the controls. A listener hears only what comes after it
 * was bound, so the tests first hold a promise, then cause the event, then wait.
 */
import Pusher, { type Channel } from 'pusher-js';
import { afterEach, expect, test, vi } from 'vitest';
import { INES, OWEN, PASSWORD, testCompany } from '../testing';

const server = testCompany();
/**
 * Clients of the running test, kept so that they can be disconnected after it, even when it fails.
 */
const clients: Pusher[] = [];

async function connect(email: string): Promise<Pusher> {
  const login = await server.ask('POST', '/login', { email, password: PASSWORD, platform: 'web' });
  const [wsHost, wsPort] = server.company.realtime.split(':');
  // The host and port given here take the place of those the cluster would lead to. With plain
  // WebSocket as the only transport, a failed connection cannot be hidden by a fallback over HTTP.
  const client = new Pusher(login.body.pusher.app_key, {
    cluster: login.body.pusher.app_cluster,
    wsHost,
    wsPort: Number(wsPort),
    forceTLS: false,
    enabledTransports: ['ws'],
    disableStats: true,
    channelAuthorization: {
      endpoint: `${server.company.url}/api/broadcasting/auth`,
      transport: 'ajax',
      headers: { Authorization: `Bearer ${login.body.token}` },
    },
  });
  clients.push(client);
  return client;
}

/** Resolves with the first of these events on a channel. */
const event = (channel: Channel, ...names: string[]) =>
  new Promise<{ name: string; data: unknown }>((heard) => {
    // The first event settles the promise; later ones change nothing. The listeners stay bound.
    for (const name of names) channel.bind(name, (data: unknown) => heard({ name, data }));
  });

/**
 * Subscribes and waits for the verdict: the channel when it opened, null when it was refused.
 * Listening for both outcomes keeps a refusal from hanging until the test times out.
 */
async function enter(client: Pusher, name: string): Promise<Channel | null> {
  const channel = client.subscribe(name);
  const { name: outcome } = await event(
    channel,
    'pusher:subscription_succeeded',
    'pusher:subscription_error',
  );
  return outcome === 'pusher:subscription_succeeded' ? channel : null;
}

afterEach(() => {
  // Taking the clients out of the list leaves it empty for the next test.
  for (const client of clients.splice(0)) client.disconnect();
});

test('an employee enters their own channels only', async () => {
  const client = await connect(INES);
  const { as } = server.controls;
  // Sends a message into the chat of a task to learn the number of its group, which the names of
  // the channels need.
  const chatOfTask = async (id: number) => {
    type Sent = { data: { group_id: number } };
    const sent = await as<Sent>('hana.sakamoto@tarnfield.com', 'POST', `/tasks/${id}/chat/send`, {
      message: '?',
    });
    return sent.data.group_id;
  };
  // Starts a thread by answering a message that employee 103 has just sent in the given chat. The
  // receiver decides who belongs to it: with 101 the thread is open to the client of this test,
  // with 105 it is not.
  const threadIn = async (chat: object) => {
    type Begun = { data: { thread: { id: number } } };
    const said = await as<{ data: { id: number } }>(OWEN, 'POST', '/chat/send', { ...chat, message: 'Tea?' });
    const answer = { message_id: said.data.id, reply_message: 'Or soup?' };
    return (await as<Begun>(OWEN, 'POST', '/chat/threads', answer)).data.thread.id;
  };
  const task = await chatOfTask(901);
  // The name without "private-" is a public channel, which pusher-js enters without asking for a
  // signature.
  const own = [
    'private-user_101',
    'private-company_12',
    'company.12',
    'private-conversation_dm_101_103',
    'private-group_501',
    `private-group_${task}`,
    `private-task_chat_${task}`,
    `private-thread_${await threadIn({ receiver_id: 101 })}`,
  ];
  // Other people's channels, another company's, and at the end a name of no known kind.
  const foreign = [
    'private-user_103',
    'private-company_31',
    'private-conversation_dm_102_103',
    'private-group_601',
    `private-thread_${await threadIn({ receiver_id: 105 })}`,
    'private-else',
  ];
  for (const name of own) expect(await enter(client, name), name).not.toBeNull();
  for (const name of foreign) expect(await enter(client, name), name).toBeNull();
  const { isHeard } = server.controls;
  // A refused subscription must not leave the client listed as a listener.
  expect([await isHeard('private-user_101'), await isHeard('private-user_103')]).toEqual([true, false]);
});

test('a signature for one channel opens no other', async () => {
  const client = await connect(INES);
  // The socket id, which is part of what gets signed, exists only once the connection stands.
  await vi.waitFor(() => expect(client.connection.state).toBe('connected'));
  const answer = await fetch(`${server.company.url}/api/broadcasting/auth`, {
    method: 'POST',
    headers: { authorization: `Bearer ${await server.signIn()}` },
    body: new URLSearchParams({ socket_id: client.connection.socket_id, channel_name: 'private-user_101' }),
  });
  const { auth } = await answer.json();
  // Listens on the connection, since the client itself never subscribed to a channel that could
  // report the error.
  const refused = new Promise((heard) => client.connection.bind('message', heard));
  // Sent by hand, because subscribe would fetch a fitting signature for the channel by itself.
  client.send_event('pusher:subscribe', { auth, channel: 'private-user_103' });
  expect(await refused).toMatchObject({ event: 'pusher:subscription_error' });
});

test('whatever a client sends, only that client hears of it', async () => {
  const client = await connect(INES);
  await vi.waitFor(() => expect(client.connection.state).toBe('connected'));
  // Text that cannot be parsed, JSON that is no object, and a subscription without its data.
  for (const frame of ['no JSON', 'null', '{"event": "pusher:subscribe"}']) {
    const complaint = new Promise((heard) => client.connection.bind('error', heard));
    // Goes straight to the socket, as the client's own methods would wrap the text in a proper
    // frame.
    client.connection.connection.transport.socket.send(frame);
    await complaint;
    client.connection.unbind('error');
  }
  // The same connection still works after all three complaints.
  expect(await enter(client, 'private-user_101')).not.toBeNull();
});

test('two hundred channels at once all hear what is said', async () => {
  const client = await connect(INES);
  const names = Array.from({ length: 200 }, (_, index) => `private-conversation_dm_101_${1000 + index}`);
  const channels = await Promise.all(names.map((name) => enter(client, name)));
  // Bound before the first event is emitted. A channel that did not open gives null here and so
  // fails the comparison below.
  const heard = Promise.all(channels.map((channel) => channel && event(channel, 'new_message')));
  for (const name of names) await server.controls.emit(name, 'new_message', { name });
  // The results stand in the order of the names, whatever order the events arrived in, so each
  // channel is held to its own event.
  expect((await heard).map((one) => one?.data)).toEqual(names.map((name) => ({ name })));
});

test('a colleague’s message reaches the chat, its receiver and its author', async () => {
  const [ines, owen] = [await connect(INES), await connect(OWEN)];
  const name = 'private-conversation_dm_101_103';
  // The receiver listens on their own channel and in the conversation, the author in the
  // conversation alone.
  const [notice, chat, echo] = [
    await enter(ines, 'private-user_101'),
    await enter(ines, name),
    await enter(owen, name),
  ];
  if (!notice || !chat || !echo) throw new Error('The channels did not open');
  const heard = Promise.all([
    event(notice, 'incoming_message'),
    event(chat, 'new_message'),
    event(echo, 'new_message'),
  ]);
  await server.controls.as(OWEN, 'POST', '/chat/send', {
    receiver_id: 101,
    message: 'The post is straight.',
  });
  // All three events carry the same form, with the message inside an object that also names the
  // sender.
  for (const { data } of await heard)
    expect(data).toMatchObject({
      sender_id: 103,
      message: { message: 'The post is straight.', receiver_id: 101 },
    });
});

test('what colleagues cause is told in the dialect, and what a test sends as it stands', async () => {
  const name = 'private-conversation_dm_101_103';
  const chat = await enter(await connect(INES), name);
  if (!chat) throw new Error('The channel did not open');
  const { dialect, as, emit, events } = server.controls;
  // From here on the event is the message itself, without the object around it.
  await dialect({ forms: { 'event of a message': 'the message itself' } });
  const told = event(chat, 'new_message');
  await as(OWEN, 'POST', '/chat/send', { receiver_id: 101, message: 'Tea?' });
  expect((await told).data).toMatchObject({ sender_id: 103, message: 'Tea?' });
  // The record of events keeps the form from before the dialect: the message is still wrapped
  // here, though the client heard it bare.
  expect(await events(name)).toMatchObject([{ data: { message: { message: 'Tea?' } } }]);
  const sent = event(chat, 'news');
  // Has the very form the dialect would unwrap, so its arrival unchanged shows that emitted events
  // are left alone.
  await emit(name, 'news', { message: { message: 'Tea?' } });
  expect((await sent).data).toEqual({ message: { message: 'Tea?' } });
});

test('events that come late keep their order', async () => {
  const client = await connect(INES);
  const channel = await enter(client, 'private-user_101');
  const heard: unknown[] = [];
  channel?.bind('news', ({ id }: { id: number }) => heard.push(id));
  // Each event draws its own delay of up to 60 ms but also waits for the one before: with 50 ms
  // for the first and 10 for the second, the second still goes out after the first.
  await server.controls.weather({ seed: 'fog', eventsMs: 60 });
  for (const id of [1, 2, 3, 4, 5]) await server.controls.emit('private-user_101', 'news', { id });
  // The delays run side by side, so the five need about 60 ms together rather than 300.
  await vi.waitFor(() => expect(heard).toEqual([1, 2, 3, 4, 5]));
});

test('members see each other come, type and go', async () => {
  const [ines, owen] = [await connect(INES), await connect(OWEN)];
  // This member has to be inside before the other comes, or there would be no arrival to hear of.
  const there = await enter(ines, 'presence-company_12');
  if (!there) throw new Error('The channel did not open');
  const came = event(there, 'pusher:member_added');
  const other = await enter(owen, 'presence-company_12');
  expect((await came).data).toMatchObject({ id: 'employee_103', info: { name: 'Owen Treharne' } });
  const typed = event(there, 'client-typing');
  // Client events need the "client-" prefix and go to the other members, so the listener sits with
  // the one who did not type.
  other?.trigger('client-typing', { user_id: 103 });
  expect((await typed).data).toEqual({ user_id: 103 });
  // Bound before the other client disconnects, which is what makes the server report the
  // departure.
  const went = event(there, 'pusher:member_removed');
  owen.disconnect();
  expect((await went).data).toMatchObject({ id: 'employee_103' });
});

test('a broken connection comes back by itself, with its channels', async () => {
  const client = await connect(INES);
  const channel = await enter(client, 'private-user_101');
  if (!channel) throw new Error('The channel did not open');
  // The first success is already past, so this resolves only when the client has subscribed anew
  // after the cut.
  const again = event(channel, 'pusher:subscription_succeeded');
  await server.controls.cutRealtime();
  await again;
  const heard = event(channel, 'new_activity');
  // An event that arrives shows that the channel really works again, beyond the client's being
  // told so.
  await server.controls.emit('private-user_101', 'new_activity', { id: 1 });
  expect((await heard).data).toEqual({ id: 1 });
});
