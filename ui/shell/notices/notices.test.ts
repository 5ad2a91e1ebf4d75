/*
 * Fires realtime events at the routing of notices, as employee 7, and checks what comes out: a
 * system notification, a card in the window or a notice of the desktop application. Before each
 * test the clock, the focus, the browser's Notification and the request for colleagues are
 * replaced and the routing is started; afterwards it is stopped and the shared state put back. A
 * test fires its events, awaits settled(), because notices are built asynchronously, and then
 * compares titles, words and tags. Some tests call the notification service directly.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { wordsOf } from '../../chat';
import { fire, listen, type WindowEvents } from '../../core/events';
import { answerNotices, answers } from '../../core/notifications/answers';
import { setNotificationChoice } from '../../core/notifications/choices';
import { notificationService } from '../../core/notifications/notification-service';
import { toastStore } from '../../core/toast/store';
import { setRouter } from '../../core/window/navigation';
import { routeNotifications } from './use-notifications';

/**
 * Takes the place of the browser's Notification and records each instance in a static list, which
 * has to be emptied after every test. The code under test sets onclick, so a test can click a
 * notice by calling it.
 */
class FakeNotification {
  static permission = 'granted';
  static shown: FakeNotification[] = [];
  onclick?: () => void;
  close = vi.fn();
  constructor(
    readonly title: string,
    readonly options: NotificationOptions,
  ) {
    FakeNotification.shown.push(this);
  }
}

let visited: string[];
/**
 * Tests change the shared answers through answerNotices; this copy lets afterEach put the first
 * ones back.
 */
const atFirst = { ...answers };
let stop: () => void;
/**
 * Lives outside the tests, so that each starts a minute after the one before. Several of them tell
 * of message 41, which would otherwise still count as told.
 */
let now = Date.now();

beforeEach(() => {
  // What one test was told is forgotten by the next.
  now += 60_000;
  vi.useFakeTimers({ now });
  vi.stubGlobal('Notification', FakeNotification);
  // Without focus, notices go to the system and land in FakeNotification; with focus they would
  // become cards.
  vi.spyOn(document, 'hasFocus').mockReturnValue(false);
  vi.stubGlobal('fetch', async () => Response.json({ data: [{ id: 7, name: 'Ines' }] }));
  visited = [];
  setRouter({ navigate: (to) => void visited.push(to) });
  // Comes after the stubs, so that nothing is routed to the real browser. The returned function
  // must be called after the test, or its listeners would answer the next test's events too.
  stop = routeNotifications(7);
});
afterEach(() => {
  stop();
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  localStorage.clear();
  Object.assign(answers, atFirst);
  FakeNotification.shown = [];
});

const shown = () =>
  FakeNotification.shown.map(({ title, options: { body, tag } }) => [title, body, tag].join(' | '));
/**
 * Each round runs the timers that are due and waits for dynamic imports; three rounds let one step
 * start the next. The clock does not move, so longer waits do not run out here.
 */
async function settled(): Promise<void> {
  for (let turn = 0; turn < 3; turn++) {
    await vi.advanceTimersByTimeAsync(0);
    await vi.dynamicImportSettled();
  }
}

/**
 * Owen is 3 and the employee is 7. Channel events carry the sender in flat fields and direct ones
 * in an object, so both shapes are tried. Each kind has its own message number, which keeps the
 * tags apart.
 */
const inChannel = { message_id: 41, group_id: 501, sender_id: 3, sender_name: 'Owen' };
const direct = { message_id: 42, conversation_id: 'dm_3_7', sender: { id: 3, name: 'Owen' } };
const inTask = { message_id: 43, is_task: true, task_id: 118, sender_id: 3, sender_name: 'Owen' };
const reaction = { message_id: 44, conversation_id: 'dm_3_7', user_id: 3, user_name: 'Owen', emoji: '👍' };

/**
 * Leaves out who wrote, for each test to add as sender, creator or created_by. The notice's tag is
 * built from the parent message, 45, and not from the thread, 5.
 */
const inThread = { parent_message_id: 45, thread_id: 5, group_id: 501, message_preview: 'Yes' };

const assigned = (task_id: number) => ({
  activity: {
    title: 'Owen assigned you a task',
    message: 'GF-118 Cold restart',
    data: { type: 'task_assigned', task_id },
  },
});

// Each row holds an event, its detail and the expected "title | body | tag". The mapped type ties
// every detail to its own event, so a row with the wrong fields does not compile.
it.each<{ [E in keyof WindowEvents]: [E, WindowEvents[E], string] }[keyof WindowEvents]>([
  [
    'pusher:incoming_message',
    { ...inChannel, message_preview: 'Tea, @7?' },
    'Owen in a channel | Tea, @Ines? | message_41',
  ],
  [
    'pusher:incoming_message',
    { ...direct, message: { type: 'image', message: 'chat/weir.png' } },
    'Owen | Sent a photo | message_42',
  ],
  ['pusher:new_task_message', { ...inTask, message_preview: 'Done' }, 'Owen in a task | Done | message_43'],
  [
    'pusher:mention_notification',
    { ...inChannel, message_preview: '@7 @8' },
    'Owen mentioned you in a channel | @Ines @8 | message_41',
  ],
  [
    'pusher:reaction_notification',
    { ...reaction, message_preview: 'Amber is right.' },
    'Owen reacted 👍 | To "Amber is right." | reaction_44_Owen',
  ],
  [
    'pusher:thread_notification',
    { ...inThread, type: 'thread_reply', sender: { id: 3, name: 'Owen' } },
    'Owen replied to thread | Yes | thread_45',
  ],
  [
    'pusher:thread_created',
    { ...inThread, parent_message_sender_id: 7, creator: { id: 3, name: 'Owen' } },
    'Owen started a thread | Yes | thread_45',
  ],
  [
    'pusher:announcement_created',
    { id: 77, title: 'Depot', description: '<p>Moves &amp; <b>keys</b></p>' },
    'Depot | Moves & keys | announcement_77',
  ],
  [
    'pusher:new_activity',
    assigned(118),
    'Owen assigned you a task | GF-118 Cold restart | task_assigned_118',
  ],
])('%s is told', async (event, detail, notice) => {
  // The cast is needed because event and detail arrive here as separate unions, and the compiler
  // no longer knows that they belong together; the type of the table has already checked the
  // pairs.
  (fire as (event: string, detail: unknown) => void)(event, detail);
  await settled();
  expect(shown()).toEqual([notice]);
});

it('shows the words of a message without what formats them, and a task as it is called', async () => {
  answerNotices({ wordsOf });
  const about = { message_preview: '**1 490 kr** at 2\u2060*3 for *blue*' };
  fire('pusher:incoming_message', { ...inChannel, ...about });
  fire('pusher:reaction_notification', { ...reaction, ...about });
  fire('pusher:thread_notification', { ...inThread, ...about, type: 'thread_reply' });
  fire('pusher:incoming_message', {
    ...direct,
    message: { message: 'See \u2060_\u2060_init\u2060_\u2060_.py' },
  });
  const { data } = assigned(120).activity;
  // The name of a task is not formatted text: its underscores must stay, though in a message they
  // would need word joiners to survive.
  fire('pusher:new_activity', { activity: { title: 'New', message: 'Mend __init__.py', data } });
  await settled();
  expect(FakeNotification.shown.map(({ options }) => options.body).toSorted()).toEqual([
    '1 490 kr at 2*3 for blue',
    '1 490 kr at 2*3 for blue',
    'Mend __init__.py',
    'See __init__.py',
    'To "1 490 kr at 2*3 for blue"',
  ]);
});

// Each event here is silent for a reason of its own: the employee, 7, did it, a reaction was taken
// back, the thread hangs on somebody else's message, or the kind of event is not one that is told.
it('leaves out what the employee did and what concerns others', async () => {
  answerNotices({ senderOfMessage: (id) => (id === 46 ? 4 : undefined) });
  // The event does not say who wrote message 46, so the answer of senderOfMessage decides: it was
  // 4, not the employee.
  fire('pusher:thread_created', { ...inThread, parent_message_id: 46, created_by: 3 });
  // The id comes as a string and must still be recognised as the employee's own.
  fire('pusher:incoming_message', { ...inChannel, sender_id: '7' });
  fire('pusher:reaction_notification', { ...reaction, action: 'remove' });
  fire('pusher:reaction_notification', { ...reaction, user_id: 7 });
  fire('pusher:thread_notification', { ...inThread, type: 'thread_reply', sender: { id: 7 } });
  fire('pusher:thread_created', { ...inThread, parent_message_sender_id: 4, created_by: 3 });
  // Silent by itself: an assignment is told through the activity event, as the table above shows.
  fire('pusher:task_assigned', { task_id: 118 });
  fire('pusher:new_activity', { activity: { title: 'Owen edited a task', data: { type: 'task_edited' } } });
  await settled();
  expect(shown()).toEqual([]);
});

it('knows a message by its words where an event leaves out which one it is, and else tells equal ones apart', async () => {
  const { message_id, ...unnumbered } = { ...inChannel, message_preview: 'Tea?' };
  fire('pusher:mention_notification', { ...unnumbered, message_id });
  // Has no number but the same words as mention 41, so it counts as the same message.
  fire('pusher:incoming_message', unnumbered);
  fire('pusher:incoming_message', { ...unnumbered, message_preview: 'Milk?' });
  // The other way round: "Milk?" was told without a number, and the numbered mention is recognised
  // by its words.
  fire('pusher:mention_notification', { ...unnumbered, message_id: 51, message_preview: 'Milk?' });
  // Both this and message 41 say "Tea?", but two different numbers make two messages, so it is
  // told.
  fire('pusher:incoming_message', { ...unnumbered, message_id: 52 });
  await settled();
  expect(shown()).toEqual([
    'Owen mentioned you in a channel | Tea? | message_41',
    'Owen in a channel | Milk? | message_Owen_Milk?',
    'Owen in a channel | Tea? | message_52',
  ]);
});

// The first event to arrive decides the title: the later mention of message 41 does not replace
// the notice.
it('tells a message once, though it comes three times and mentions the employee', async () => {
  fire('pusher:incoming_message', { ...inChannel, message_preview: 'Tea?' });
  fire('pusher:incoming_message', { ...inChannel, message_preview: 'Tea?' });
  fire('pusher:mention_notification', { ...inChannel, message_preview: 'Tea?' });
  await settled();
  expect(shown()).toEqual(['Owen in a channel | Tea? | message_41']);
});

it('tells a reply once that is told as a reply, a message and a mention, and leads to its thread', async () => {
  const show = vi.fn();
  vi.stubGlobal('rivive', { notification: { show, setBadgeCount: vi.fn() } });
  const about = { ...inThread, sender: { id: 3, name: 'Owen' } };
  fire('pusher:mention_notification', { ...about, message_id: 45 });
  fire('pusher:thread_notification', { ...about, type: 'thread_reply', reply_id: 46 });
  // Shares no message number with the mention: 46 stands only here and in the reply event, and
  // there are no words to compare.
  fire('pusher:incoming_message', { group_id: 501, sender_id: 3, message: { id: 46, thread_id: 5 } });
  await settled();
  expect(show.mock.calls).toEqual([
    [
      expect.objectContaining({
        title: 'Owen mentioned you in a channel',
        groupId: 501,
        messageId: 45,
        threadId: 5,
      }),
    ],
  ]);
});

// Without a thread id the parent message takes its place, so 47 gives [47, 47], while thread 6 is
// kept as given. Both spellings of the parent's field have to be read.
it('has the answer to a reply go to its thread, whichever ids the event leaves out', async () => {
  const show = vi.fn();
  vi.stubGlobal('rivive', { notification: { show, setBadgeCount: vi.fn() } });
  const about = { group_id: 501, sender: { id: 3, name: 'Owen' }, type: 'thread_reply' };
  fire('pusher:thread_notification', { ...about, parent_message_id: 47 });
  fire('pusher:thread_notification', { ...about, parentMessageId: 48, thread_id: 6 });
  await settled();
  expect(show.mock.calls.map(([{ messageId, threadId }]) => [messageId, threadId])).toEqual([
    [47, 47],
    [48, 6],
  ]);
});

it('says in which channel or task a message stands', async () => {
  answerNotices({ nameOfGroup: () => 'general', nameOfTask: () => 'GF-118' });
  fire('pusher:incoming_message', { ...inChannel, message_preview: 'Tea?' });
  fire('pusher:new_task_message', { ...inTask, message_preview: 'Done' });
  fire('pusher:incoming_message', { ...direct, message_preview: 'Lunch?' });
  await settled();
  expect(FakeNotification.shown.map(({ title }) => title)).toEqual([
    'Owen in #general',
    'Owen in GF-118',
    'Owen',
  ]);
});

// One event for each reason: channel 501 is muted, group 502 was left, and the direct chat is open
// in front of the employee. The mute answer would also match sender 4 in any channel, so the last
// step passes only if a channel message is asked about without its sender.
it('keeps quiet about what the chat says is muted, left or open', async () => {
  answerNotices({
    isMutedChat: (groupId, senderId) => groupId === 501 || senderId === 4,
    isFormerGroup: (groupId) => groupId === 502,
    isOpenChatFocused: (_, conversationId) => conversationId === 'dm_3_7',
  });
  fire('pusher:incoming_message', inChannel);
  fire('pusher:mention_notification', { ...inChannel, group_id: 502 });
  fire('pusher:reaction_notification', reaction);
  await settled();
  expect(shown()).toEqual([]);
  // Muted as a partner, yet heard in a channel.
  fire('pusher:incoming_message', { ...inChannel, group_id: 503, sender_id: 4 });
  await settled();
  expect(shown()).toHaveLength(1);
});

it('a kind that is off says nothing, and a mention still comes when messages are off', async () => {
  setNotificationChoice('chat_message', false);
  setNotificationChoice('sound', false);
  // A message held back by a choice must not be remembered as told, or the mention of the same
  // number 41 would be dropped as a repeat.
  fire('pusher:incoming_message', { ...inChannel, message_preview: 'Tea?' });
  fire('pusher:mention_notification', { ...inChannel, message_preview: 'Tea?' });
  await settled();
  expect(shown()).toEqual(['Owen mentioned you in a channel | Tea? | message_41']);
  expect(FakeNotification.shown[0]?.options).toMatchObject({ silent: true, requireInteraction: true });

  // Muting everything also stops notices shown directly, and overrules the mention kind, which was
  // not switched off itself.
  setNotificationChoice('muteAll', true);
  notificationService.show({ title: 'Still on BRB', body: '' });
  expect(FakeNotification.shown).toHaveLength(1);
  expect(notificationService.showsInApp('mention')).toBe(false);
});

it('is a card with a sound while the employee looks at the window', () => {
  vi.mocked(document.hasFocus).mockReturnValue(true);
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue();
  // The toast store is shared and not emptied between tests, so only the growth is compared.
  const before = toastStore.getState().length;
  notificationService.show({ title: 'Tea', body: '' });
  notificationService.show({ title: 'Tea', body: '', silent: true });
  setNotificationChoice('sound', false);
  notificationService.show({ title: 'Tea', body: '' });
  expect(toastStore.getState()).toHaveLength(before + 3);
  // Three cards but one sound: the second notice is silent and the third comes after sound was
  // switched off.
  expect(play).toHaveBeenCalledTimes(1);
  expect(shown()).toEqual([]);
  // A notice meant for the system alone goes there even while the window has the focus.
  notificationService.show({ title: 'Incoming call', body: 'Owen', osOnly: true });
  expect(FakeNotification.shown).toHaveLength(1);
});

it('a click leads to the message, to the chat of the task or to the announcement', async () => {
  const heard: unknown[] = [];
  const ends = [
    listen('app:navigate-to-chat', (target) => heard.push(target)),
    listen('open-task', (task) => heard.push(task)),
    listen('app:navigate-to-task', (task) => heard.push(task)),
  ];
  fire('pusher:incoming_message', inChannel);
  fire('pusher:new_task_message', inTask);
  fire('pusher:announcement_created', { id: 77 });
  fire('pusher:new_activity', assigned(119));
  fire('pusher:reaction_notification', { ...reaction, thread_id: 5 });
  await settled();
  for (const notice of FakeNotification.shown) {
    notice.onclick?.();
    expect(notice.close).toHaveBeenCalled();
  }
  // Checked before the timers run: the task's chat and the announcement are opened by address at
  // once.
  expect(visited).toEqual(['/tasks?taskId=118&tab=chat', '/?scrollTo=77']);
  // Task 118 is told by event only after a delay, which is why it stands last in the list although
  // its notice was fired second.
  vi.advanceTimersByTime(250);
  expect(heard).toEqual([
    { groupId: 501, isGroup: true, messageId: 41 },
    { taskId: 119 },
    { conversationId: 'dm_3_7', isGroup: false, messageId: 44, threadId: 5 },
    { taskId: 118 },
  ]);
  for (const end of ends) end();
});

// Only the direct message goes through the desktop bridge, with the ids of its chat; the message
// in a task still becomes an ordinary notification.
it('the desktop application shows a message with its chat, where it can be answered', async () => {
  const show = vi.fn();
  vi.stubGlobal('rivive', {
    getAssetPath: (path: string) => path,
    notification: { show, setBadgeCount: vi.fn() },
  });
  fire('pusher:incoming_message', { ...direct, message_preview: 'Tea?' });
  fire('pusher:new_task_message', { ...inTask, message_preview: 'Done' });
  await settled();
  const chat = { conversationId: 'dm_3_7', groupId: undefined, isGroup: false, messageId: 42 };
  expect(show.mock.calls).toEqual([[{ ...chat, title: 'Owen', body: 'Tea?', silent: false }]]);
  expect(shown()).toEqual(['Owen in a task | Done | message_43']);
});

// Each row is told twice and must be shown once. The tag uses the message number, 12, and not the
// thread, 5; without a number it is made of the name and the text, or "no-text" if there is none.
it.each<[Parameters<typeof notificationService.showThreadReply>, string]>([
  [['Owen', 'Yes', '', undefined, 501, 12, 5], 'Owen replied to thread | Yes | thread_12'],
  [['Owen', '', ''], 'Owen replied to thread | New thread reply | thread_Owen_no-text'],
])('a reply in a thread is told: %j', async (given, notice) => {
  await notificationService.showThreadReply(...given);
  await notificationService.showThreadReply(...given);
  expect(shown()).toEqual([notice]);
});

// Threads 14, 15 and 12 stay silent: a muted channel, a muted partner and an open thread. No
// sender is passed, so the partner "4" is taken from the conversation id dm_4_7, as a string.
it('a new thread is told, unless it is open or its chat is muted', async () => {
  answerNotices({
    isOpenThreadFocused: (id) => id === 12,
    isMutedChat: (groupId, senderId) => groupId === 501 || senderId === '4',
  });
  await notificationService.showThreadCreated('Owen', '', '', undefined, 501, 14);
  await notificationService.showThreadCreated('Owen', '', '', 'dm_4_7', undefined, 15);
  await notificationService.showThreadCreated('Owen', '', '', 'dm_3_7', undefined, 12);
  await notificationService.showThreadCreated('Owen', '', '', 'dm_3_7', undefined, 13);
  // Without a message number the tag holds the first 50 characters of the text, while the body
  // keeps all 60.
  await notificationService.showThreadCreated('Owen', 'x'.repeat(60), '', 'dm_3_7');
  expect(shown()).toEqual([
    'Owen started a thread | Started a thread on your message | thread_13',
    `Owen started a thread | ${'x'.repeat(60)} | thread_created_Owen_${'x'.repeat(50)}`,
  ]);
});
