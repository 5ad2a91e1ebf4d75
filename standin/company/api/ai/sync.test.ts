/** The assistant's own code keeps its chats here, in bad weather, from several devices and companies. */
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import type { AssistantMessage } from '../../../../ui/assistant/core/types';
import { chances } from '../../chance';
import { INES, type Visit, visitCompany } from './testing';

const TARNFIELD = 12;
const GODAVARI = 31;

let visit: Visit;
let controls: Visit['controls'];
/** The interface's code, which looks for a window when it is loaded. */
let ui: Awaited<ReturnType<typeof loadInterface>>;

/**
 * These modules are imported here because a static import would run before beforeAll has made a
 * window. Their exports are spread into one object, so where two modules export the same name, the
 * later one in the list wins.
 */
async function loadInterface() {
  const [chats, sync, settings, memory, events, assistant] = await Promise.all([
    import('../../../../ui/assistant/core/chats'),
    import('../../../../ui/assistant/backend/sync'),
    import('../../../../ui/assistant/core/settings'),
    import('../../../../ui/assistant/core/memory'),
    import('../../../../ui/core/events'),
    import('../../../../ui/assistant'),
  ]);
  return { ...chats, ...sync, ...settings, ...memory, ...events, ...assistant };
}

// The order matters: visitCompany puts document, localStorage and the rest on globalThis, and
// loadInterface needs them there. The token taken from the visit has no workspace yet; enter
// trades it for one that does.
beforeAll(async () => {
  visit = await visitCompany();
  ({ controls, token } = visit);
  ui = await loadInterface();
});
// One company serves the whole run, so a fault left standing would disturb the next test.
afterEach(() => controls.clearFaults());
afterAll(() => visit.company.stop());

/** What each device keeps while the employee is at another one. */
const devices = new Map<string, [string, string][]>();
/**
 * The page starts out as a device without a name, so the first sitAt files its storage under the
 * empty key.
 */
let device = '';

/**
 * Shared by all tests: enter sends the last token to the switch and keeps the one it gets back, so
 * each switch builds on the one before.
 */
let token = '';

/** The employee enters a workspace at the device where they are. */
async function enter(workspace: number): Promise<void> {
  token = (await visit.post('/workspace/switch', { workspace_id: workspace }, token)).data.token;
  const employee = { id: workspace === TARNFIELD ? 101 : 203 };
  localStorage.setItem('authToken', token);
  localStorage.setItem('current_workspace', JSON.stringify({ company: { id: workspace }, employee }));
  ui.fire('workspace:changed');
}

/** The employee sits down at a device, new or known. */
async function sitAt(name: string): Promise<void> {
  // Sitting down where one already is changes nothing: no event is fired, and the workspace
  // entered last stays.
  if (name === device) return;
  // Whatever still runs is of the other device.
  ui.fire('workspace:changed');
  // This has to come before the name changes and the storage is cleared, or the old device's data
  // would be lost or filed under the new name.
  devices.set(device, Object.entries({ ...localStorage }));
  device = name;
  localStorage.clear();
  for (const [key, value] of devices.get(name) ?? []) localStorage.setItem(key, value);
  // Entering comes after the stored entries are put back, so the fresh token replaces the one the
  // device had kept, and the interface hears of the change with the right storage in place.
  await enter(TARNFIELD);
}

/**
 * The id decides everything: one that begins with "a" is an answer, any other a question, and the
 * text is the id itself.
 */
const say = (id: string): AssistantMessage => ({
  id,
  role: id.startsWith('a') ? 'assistant' : 'user',
  content: id,
});
/**
 * A message from the server carries the device's id as client_id, a local one just as id; taking
 * client_id first makes the two lists comparable.
 */
const idsOf = (messages: readonly { id?: unknown; client_id?: string }[]) =>
  messages.map(({ id, client_id }) => client_id ?? id);
const local = (chat: string) => idsOf(ui.loadAssistantChatMessages(chat));
/**
 * The high limit gets a long chat in one page, such as the one of 1020 messages below. For a chat
 * that is gone the request rejects, and the tests on deleting wait for that.
 */
const onServer = async (chat: string) => {
  type Page = { data: { data: { client_id: string }[] } };
  return idsOf(
    (await controls.as<Page>(INES, 'GET', `/ai/conversations/${chat}/messages?limit=9999`)).data.data,
  );
};

/** Reaches the server again, and waits for what is sent behind the screen. */
async function comeBack(...chats: string[]): Promise<void> {
  // Faults go first, since the retry has to succeed. Chats named here are then loaded one by one;
  // without names just the general sync is awaited.
  await controls.clearFaults();
  expect(await ui.retryBootstrapAssistant()).toEqual({ ok: true });
  for (const chat of chats) await ui.loadAssistantChat(chat);
}
const titles = () => ui.listAssistantChats().map(({ title }) => title);
/**
 * Cuts the requests to the assistant's paths until clearFaults is called, which comeBack does.
 */
const away = () => controls.fault({ path: '/ai/*', times: 0, cut: 'request' });

// Odd seeds move between devices a and b, even seeds stay at b, so both the shared and the lonely
// case are covered.
test.each([3, 5, 7, 8, 10, 20])(
  'no message is lost, and none comes back, in weather no. %d',
  async (seed) => {
    const chat = `weather-${seed}`;
    const expected = new Set<string>();
    const log: string[] = [];
    await controls.weather({ seed: `${seed}`, path: '/ai/*', refuse: 0.2, cut: 0.3, delayMs: 0 });
    for (let step = 0; step < 12; step++) {
      // The numbers depend on seed and step alone. The first picks the device and the place of a
      // cut, the second what happens: below 0.3 the chat is cut back. With 10 messages, 0.5 and
      // 0.2 it keeps floor(10 * 0.5 / 2) * 2 = 4, an even number, so question and answer stay
      // together.
      const [first, second] = chances(`${seed} step ${step}`);
      await sitAt(seed % 2 && first < 0.5 ? 'a' : 'b');
      const before = ui.loadAssistantChatMessages(chat);
      // Sometimes an earlier question is put in other words: what followed it goes.
      const kept = second < 0.3 ? Math.floor((before.length * first) / 2) * 2 : before.length;
      const own = [`u-${seed}-${step}`, `a-${seed}-${step}`];
      log.push(`${device} keeps ${kept} of ${before.length} and writes ${own[0]}`);
      // What this device drops leaves the set before its new pair enters. Messages of the other
      // device that have not arrived here are not in before, so they remain expected.
      for (const { id } of before.slice(kept)) expected.delete(id);
      for (const id of own) expected.add(id);
      ui.saveAssistantChat(chat, [...before.slice(0, kept), ...own.map(say)]);
      // A failed load is part of the weather and is ignored; the state at the end is what counts.
      // A second number of 0.9 loads and retries, 0.6 just loads, and 0.4 leaves the sending to
      // the interface.
      if (second > 0.5) await ui.loadAssistantChat(chat).catch(() => {});
      if (second > 0.8) await ui.retryBootstrapAssistant();
    }
    // Each device sends what it has, then each has all.
    for (const name of ['a', 'b']) {
      await sitAt(name);
      await comeBack();
      await ui.loadAssistantChat(chat).catch(() => {});
    }
    // A second round is needed because device a was visited before b had sent its share. Ids are
    // sorted, so the comparison is about which messages exist and not about their order.
    const copies = [];
    for (const name of ['a', 'b']) {
      await sitAt(name);
      await comeBack(chat);
      copies.push(local(chat).toSorted());
    }
    const first = (await onServer(chat)).toSorted();
    expect(copies, log.join('\n')).toEqual([first, first]);
    // What one device takes back while another one repairs the chat may stay, but nothing else.
    const isAlone = seed % 2 === 0;
    // With an even seed the server must hold exactly the expected ids. With an odd one, ids
    // outside the set are filtered away first, so the check is that no expected message is
    // missing.
    expect(first.filter((id) => isAlone || expected.has(`${id}`)).toSorted(), log.join('\n')).toEqual(
      [...expected].sort(),
    );
  },
);

test('a message that did not arrive is sent again, also when nobody opens the chats', async () => {
  await sitAt('a');
  ui.saveAssistantChat('cut', [say('u-1')]);
  await comeBack('cut');
  // Set after comeBack, which would have cleared it. Nothing below opens the chat in the
  // interface: onServer asks the company directly, so the second attempt has to come from the
  // interface itself.
  await controls.fault({ method: 'POST', path: '/ai/conversations/cut/messages', cut: 'request' });
  ui.saveAssistantChat('cut', ['u-1', 'u-2'].map(say));
  await vi.waitFor(async () => expect(await onServer('cut')).toEqual(['u-1', 'u-2']), { timeout: 5000 });
});

test('what is changed without a network is changed everywhere afterwards', async () => {
  await sitAt('a');
  // The three chats must be on the server before the network goes, so that renaming and deleting
  // concern something the server knows.
  for (const chat of ['renamed', 'deleted', 'kept']) ui.saveAssistantChat(chat, [say('u-1')]);
  await comeBack('renamed', 'deleted', 'kept');
  await away();
  ui.renameAssistantChat('renamed', 'New name');
  ui.deleteAssistantChat('deleted');
  ui.saveAssistantChat('written-away', [say('u-2')]);
  ui.saveAssistantSettings({
    ...ui.readAssistantSettings(),
    memoryEnabled: false,
    customInstructions: 'Be brief',
  });
  expect(await ui.loadAssistantChatList()).toBe(false);
  // One chat has a message the server lacks, written-away; the rename and the deletion are pending
  // too but do not count here.
  expect(await ui.countUnsentChats()).toBe(1);
  // The window begins anew.
  ui.fire('workspace:changed');
  // With the network still cut the bootstrap fails, so what comeBack sends afterwards has to come
  // from what the device stored.
  expect(await ui.bootstrapAssistant()).toMatchObject({ ok: false });
  await comeBack('renamed', 'written-away');
  expect(ui.readAssistantSettings()).toMatchObject({ memoryEnabled: false, customInstructions: 'Be brief' });
  // The deletion may still be on its way when comeBack returns, hence the waiting.
  await vi.waitFor(async () => expect(onServer('deleted')).rejects.toThrow());

  await sitAt('b');
  await comeBack();
  expect(titles()).toContain('New name');
  expect(ui.readAssistantSettings()).toMatchObject({ memoryEnabled: false, customInstructions: 'Be brief' });
  expect(ui.listAssistantChats().map(({ id }) => id)).toEqual(
    expect.arrayContaining(['written-away', 'kept']),
  );
  expect(ui.listAssistantChats().map(({ id }) => id)).not.toContain('deleted');

  // Deleted at one device, a chat goes from the other, unless it went on there.
  ui.deleteAssistantChat('kept');
  ui.deleteAssistantChat('renamed');
  await vi.waitFor(async () => expect(onServer('renamed')).rejects.toThrow());
  await vi.waitFor(async () => expect(onServer('kept')).rejects.toThrow());
  // Device a still has both chats in its storage. It writes u-3 to kept before it hears of the
  // deletion, so that chat returns with both messages, while renamed, left alone, disappears.
  await sitAt('a');
  ui.saveAssistantChat('kept', [say('u-1'), say('u-3')]);
  await comeBack('kept');
  expect(ui.listAssistantChats().map(({ id }) => id)).not.toContain('renamed');
  expect(await onServer('kept')).toEqual(['u-1', 'u-3']);
});

test('what was switched off at another device is off here as well, also where the window stayed open', async () => {
  await sitAt('a');
  // The setting is changed at the server behind the interface's back. Only Date is faked, so
  // requests and timers run on, and the clock moves a minute ahead in each round so that the
  // second accountIsKnown reads the settings again.
  for (const chat_agent of [false, true]) {
    await ui.accountIsKnown();
    await controls.as(INES, 'PUT', '/ai/settings', { chat_agent });
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 60_000 });
    await ui.accountIsKnown();
    expect(ui.readAssistantSettings().chatAgent).toBe(chat_agent);
  }
  vi.useRealTimers();
});

test('nothing of one company reaches the other, and what was on its way goes on later', async () => {
  await sitAt('a');
  await comeBack();
  // The delay keeps the request open while the workspace changes; the wait below makes sure that
  // it has reached the server before that.
  await controls.fault({ path: '/ai/conversations/secret/messages', delayMs: 300 });
  ui.saveAssistantChat('secret', [say('u-1')]);
  await vi.waitFor(async () => expect(await controls.requests('/secret/messages')).toHaveLength(1));
  await enter(GODAVARI);
  expect(titles()).toEqual([]);
  await comeBack();
  expect([titles(), ui.loadMemoryFacts()]).toEqual([[], []]);
  // The first company had memory switched off in an earlier test, so true shows that its settings
  // did not come along.
  expect(ui.readAssistantSettings().memoryEnabled).toBe(true);
  await enter(TARNFIELD);
  await comeBack('secret');
  expect([local('secret'), await onServer('secret')]).toEqual([['u-1'], ['u-1']]);
});

test('what a device kept before it knew the server is there once, also when the answer is lost', async () => {
  await sitAt('c');
  const chats = Array.from({ length: 21 }, (_, n) => `old-${n}`);
  for (const chat of chats) ui.saveAssistantChat(chat, [say('u-1'), say('a-1')]);
  ui.saveAssistantChat(
    'long',
    Array.from({ length: 1020 }, (_, n) => say(`u-${n}`)),
  );
  const times = { createdAt: '2026-01-01', updatedAt: '2026-01-01', useCount: 0 };
  const fact = {
    id: 'f1',
    scope: 'user',
    category: 'role',
    subject: 'title',
    value: 'Lead',
    origin: 'manual',
  } as const;
  ui.saveMemoryFacts([{ ...fact, ...times }]);
  // Here the request arrives and its answer is lost, so the device cannot know that the import was
  // done. The next bootstrap must not make second copies.
  await controls.fault({ path: '/ai/import', cut: 'answer' });
  await ui.bootstrapAssistant();
  expect(ui.getAssistantSyncStatus().importError).toBeTruthy();
  expect(ui.loadMemoryFacts()).toHaveLength(1);
  // Written after the import whose answer was lost.
  ui.saveAssistantChat('old-0', [say('u-1'), say('a-1'), say('u-2')]);
  ui.fire('workspace:changed');
  await comeBack('old-0', 'long');
  // Matching against a list of one also checks the length: a fact imported twice would fail here.
  expect(ui.loadMemoryFacts()).toMatchObject([fact]);
  expect(await onServer('old-0')).toEqual(['u-1', 'a-1', 'u-2']);
  expect(await onServer('long')).toHaveLength(1020);
  expect(local('long')).toHaveLength(1020);
});

test('a server that takes no batches gets the same message by message', async () => {
  await sitAt('d');
  ui.saveAssistantChat('before', [say('u-1'), say('a-1')]);
  const times = { createdAt: '2026-01-01', updatedAt: '2026-01-01', useCount: 0 };
  ui.saveMemoryFacts([
    { id: 'f2', scope: 'user', category: 'role', subject: 'team', value: 'Gauges', origin: 'auto', ...times },
  ]);
  // The 404 stands for as long as the test runs. It counts as a server without batches and not as
  // a failure, so the bootstrap succeeds and no importError remains.
  await controls.fault({ path: '/ai/import', status: 404, times: 0 });
  expect(await ui.bootstrapAssistant()).toEqual({ ok: true });
  expect(ui.getAssistantSyncStatus().importError).toBeNull();
  await vi.waitFor(async () => expect(await onServer('before')).toEqual(['u-1', 'a-1']));
  await comeBack();
  // The check asks for this fact among others, since the same employee's fact from the test before
  // is at the server too.
  expect(ui.loadMemoryFacts()).toContainEqual(expect.objectContaining({ id: 'f2', value: 'Gauges' }));
});
