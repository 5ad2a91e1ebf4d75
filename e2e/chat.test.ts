/** Two colleagues write to each other, and whatever happens to the network, each window shows what a fresh one would. */
import { isDeepStrictEqual } from 'node:util';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Company } from '../standin/company';
import { controlsOf } from '../standin/company/client';
import { openFor, startCompanyWithInterface } from './browser';
import { hasFocus } from './screens';
import { INES } from './sign-in';

const OWEN = 'owen.treharne@tarnfield.com';
const HANA = 'hana.sakamoto@tarnfield.com';

/**
 * One company serves every test here, and what is written stays. Tests therefore look for words of
 * their own, and filter the recorded requests where earlier ones could be among them.
 */
let company: Company;
beforeAll(async () => {
  company = await startCompanyWithInterface();
});
afterAll(() => company?.stop());

const entry = (page: Page, name: string) => page.getByLabel('Conversations').getByRole('button', { name });

/** Where somebody writes to this chat. */
const field = (page: Page, name: string) =>
  page.getByRole('region', { name }).getByRole('textbox', { name: 'Message' });

async function openChat(page: Page, name: string): Promise<void> {
  await entry(page, name).click();
  // Waits for the field and for a first message, so it suits only chats that already have one. For
  // an empty chat it would run into the timeout.
  await field(page, name).waitFor();
  await page.getByRole('article').first().waitFor();
}

/** A window tall enough for everything that was written. */
async function open(email: string): Promise<Page> {
  const page = await openFor(email, company, { viewport: { width: 1280, height: 6000 } });
  await page.getByRole('link', { name: 'Chat' }).click();
  await entry(page, 'general').waitFor();
  return page;
}

async function write(page: Page, name: string, text: string): Promise<void> {
  // `fill` also gives the field the focus, which is why Enter can go to the keyboard of the page.
  await field(page, name).fill(text);
  await page.keyboard.press('Enter');
}

const messages = (page: Page) => page.getByRole('article').allInnerTexts();
const list = (page: Page) => page.getByLabel('Conversations').getByRole('button').allInnerTexts();

/** What the window shows stays when it is loaded anew, but for where the new messages began and how long ago it was. */
async function expectTruth(page: Page): Promise<void> {
  // The parts that depend on the clock or on the last visit are cut out. "5m ago" before the
  // reload and "6m ago" after it would otherwise count as a difference.
  const log = async () =>
    (await page.getByRole('region', { name: 'Messages', exact: true }).innerText()).replace(
      /New Messages\n|Just now|\d+m ago/g,
      '',
    );
  const look = async () => [await list(page), await log()];
  // After a gap a window catches up with the open chat first, and with its lists a moment later.
  let shown: unknown;
  // Settled means that two looks in a row are equal, with 600 ms between them. The first look is
  // compared with `undefined`, so at least two are taken. The last one stays in `shown` for the
  // comparison after the reload.
  const isSettled = async () => {
    const before = shown;
    shown = await look();
    return isDeepStrictEqual(before, shown);
  };
  await expect.poll(isSettled, { interval: 600 }).toBe(true);
  await page.reload();
  await page.getByRole('region', { name: 'Messages', exact: true }).waitFor();
  await expect.poll(look).toEqual(shown);
}

/** Owen's chats with Ines. */
const CHATS = [
  { name: 'Owen Treharne', path: '/chat/send', to: { receiver_id: 101 } },
  { name: 'gauge-firmware', path: '/chat/group/send', to: { group_id: 501 } },
  { name: 'spring-site-visits', path: '/chat/group/send', to: { group_id: 502 } },
];

test('after a lost network every chat is whole, in order and counted', async () => {
  const ines = await open(INES);
  const { as, cutRealtime } = controlsOf(company.url);
  // `toReversed` gives a copy, so CHATS keeps its order. The chat with Owen is opened last and is
  // the one in view when the network goes.
  for (const { name } of CHATS.toReversed()) await openChat(ines, name);

  await ines.context().setOffline(true);
  // The browser is offline on its side, and the realtime connection is cut on the side of the
  // company.
  await cutRealtime();
  await ines.getByText('No internet connection. Please check your network.', { exact: true }).waitFor();
  await write(ines, 'Owen Treharne', 'Are you there?');
  await ines.getByText('Waiting for the network').waitFor();
  for (const { path, to } of CHATS) {
    const sent: { data: { id: number } }[] = [];
    // Each message waits for the one before, so the numbers are also the order at the server.
    // Twenty in each chat are enough for the "9+" below.
    for (let number = 1; number <= 20; number++)
      sent.push(await as(OWEN, 'POST', path, { ...to, message: `Line ${number}` }));
    await as(OWEN, 'POST', `/chat/messages/update/${sent[4]?.data.id}`, { message: 'Line five' });
    await as(OWEN, 'GET', `/chat/messages/delete/${sent[5]?.data.id}`);
  }
  await ines.context().setOffline(false);
  await ines.getByText('Waiting for the network').waitFor({ state: 'detached' });
  // This chat is not the open one, so its lines count as unread. Its entry shows that the window
  // has caught up before any chat is opened.
  await expect.poll(() => entry(ines, 'spring-site-visits').innerText()).toContain('9+');

  const numbers = Array.from({ length: 20 }, (_, index) => `Line ${index + 1}`);
  numbers.splice(4, 2, 'Line five', 'This message was deleted');
  for (const { name } of CHATS) {
    await openChat(ines, name);
    const texts = async () =>
      (await messages(ines)).flatMap((row) => row.match(/Line \w+|This .* deleted|Are you.*/g) ?? []);
    // What Ines wrote offline comes after all twenty, because it reached the server only when the
    // network was back.
    await expect.poll(texts).toEqual(name === 'Owen Treharne' ? [...numbers, 'Are you there?'] : numbers);
    // Anyone who looks at the end of a chat for a second has read it.
    await expect.poll(() => entry(ines, name).innerText()).not.toContain('Unread');
    await expectTruth(ines);
  }
});

test('anyone who chooses a chat and types at once finds every letter there, however slow the server is', async () => {
  const ines = await open(INES);
  const { fault, clearFaults } = controlsOf(company.url);
  // With `times: 0` the fault lasts until `clearFaults`. Each answer takes half a second longer,
  // so the first letters are typed before the chat has come.
  await fault({ path: '/chat/*', delayMs: 500, times: 0 });
  const { keyboard } = ines;
  await entry(ines, 'gauge-firmware').click();
  // No wait for the field stands between the click and the typing, here and below. Such a wait
  // would hide lost letters.
  await keyboard.type('By click');
  await keyboard.insertText('👍');
  await keyboard.press('Alt+ArrowDown');
  await keyboard.type('By key');
  // Which chat comes next depends on the order of the list, so its name is read from the heading
  // and used for the check further down.
  const next = await ines.getByRole('heading', { level: 1 }).innerText();
  const names = ines.getByRole('textbox', { name: 'Search chats' });
  await names.fill('lunc');
  await keyboard.press('Enter');
  await keyboard.type('By');
  // It lies open already.
  await names.fill('lunc');
  await keyboard.press('Enter');
  await keyboard.type(' name');
  // The last name is still there. Above him stands a channel about customers.
  await names.click();
  // Typed and not filled in: `fill` would replace the old name by itself, while here the click has
  // to make way for the new one.
  await keyboard.type('tom');
  await keyboard.press('Enter');
  await keyboard.type('By beginning');
  // Its files lie over the field: of the same chat, then of another one.
  for (const chat of ['tom', 'lunc']) {
    // In the first round the files belong to the chat that is chosen again, in the second to
    // another one. Both drafts get " again" at their end.
    await ines.getByRole('tab', { name: 'Files & media' }).click();
    await names.fill(chat);
    await keyboard.press('Enter');
    await keyboard.type(' again');
  }
  // The filter is emptied because the steps below look for entries that it would hide.
  await names.fill('');
  await ines.getByRole('link', { name: 'Home' }).first().click();
  const search = ines.getByRole('combobox', { name: 'Search people, messages and tasks' });
  await search.fill('Hana');
  await ines.getByRole('option', { name: 'Hana Sakamoto' }).first().waitFor();
  await keyboard.press('ArrowDown');
  await keyboard.press('Enter');
  await keyboard.type('By search');
  await expect.poll(() => field(ines, 'Hana Sakamoto').innerText()).toBe('By search');
  // The caret is where it was.
  await entry(ines, 'gauge-firmware').click();
  // The draft is "By click👍". One Backspace at the restored caret takes the whole emoji, though it
  // is two units in a string, and leaves "By click".
  await keyboard.press('Backspace');
  for (const [name, text] of [
    ['gauge-firmware', 'By click'],
    [next, 'By key'],
    ['lunch', 'By name again'],
    ['Tomasz Wrona', 'By beginning again'],
  ] as const) {
    await entry(ines, name).click();
    // Read once, without polling: a draft has to be in the field as soon as the chat has been
    // clicked.
    expect(await field(ines, name).innerText()).toBe(text);
  }
  await clearFaults();
  // What they send shows at once, and the rest when it has come, also where it has to be asked for again.
  const own = [expect.stringContaining('On my way')];
  await fault({ path: '/chat/group/messages/*', delayMs: 1000, status: 500, times: 0 });
  await entry(ines, 'depot-move').click();
  await keyboard.type('On my way');
  await keyboard.press('Enter');
  await expect.poll(() => messages(ines)).toEqual(own);
  const again = ines.getByRole('button', { name: 'Retry' });
  await again.waitFor();
  await clearFaults();
  // The second try is held for four seconds and then succeeds. In that time "Retry" is gone and
  // her message still stands alone, which the next lines check before the answer comes.
  await fault({ path: '/chat/group/messages/*', delayMs: 4000, times: 0 });
  await again.click();
  await again.waitFor({ state: 'detached' });
  expect(await messages(ines)).toEqual(own);
  await clearFaults();
  // Ten seconds leave room for the four of the request that may still be held when the faults are
  // cleared.
  await expect.poll(async () => (await messages(ines)).length, { timeout: 10_000 }).toBeGreaterThan(1);
});

test('anyone who is writing goes on when the chat cannot be had, and when the message that they change is deleted', async () => {
  const ines = await open(INES);
  const { as, fault, clearFaults } = controlsOf(company.url);
  // Takes the place of the `write` above within this test: it types at the caret, sends nothing
  // and touches no field. It needs 20 ms a letter, so the first sentence with its 41 letters takes
  // about 820 ms, and the refusal after 300 ms falls into the middle.
  const write = (text: string) => ines.keyboard.type(text, { delay: 20 });
  await fault({ path: '/chat/group/messages/501', delayMs: 300, status: 403, times: 0 });
  await entry(ines, 'gauge-firmware').click();
  await write('The chat is refused in the middle of this');
  await ines.getByText('Failed to load messages').waitFor();
  // Nothing is clicked after the refusal, so these words arrive only if the field has kept the
  // focus.
  await write(', and I go on');
  const written = 'The chat is refused in the middle of this, and I go on';
  await expect.poll(() => field(ines, 'gauge-firmware').innerText()).toBe(written);
  // What they send shows alone, and above it that the rest is missing.
  await ines.keyboard.press('Enter');
  await ines.getByRole('article').filter({ hasText: written }).waitFor();
  await ines.getByRole('button', { name: 'Retry' }).waitFor();
  await clearFaults();

  await openChat(ines, 'Hana Sakamoto');
  const body = { receiver_id: 105, message: 'The pump' };
  const sent = await as<{ data: { id: number } }>(INES, 'POST', '/chat/send', body);
  const message = ines.getByRole('article').filter({ hasText: 'The pump' });
  await message.click({ button: 'right' });
  await ines.getByRole('menuitem', { name: 'Edit' }).click();
  await write(' at gate 2');
  // Not awaited yet: the deletion runs while the next thirty letters are typed, which takes about
  // 600 ms. The await below makes sure that it is done before the field is read.
  const deletion = as(INES, 'GET', `/chat/messages/delete/${sent.data.id}`);
  await write(' runs again since this morning');
  await deletion;
  // The old text and both additions: deleting the message takes nothing from the person who is
  // changing it.
  const whole = 'The pump at gate 2 runs again since this morning';
  await expect.poll(() => field(ines, 'Hana Sakamoto').innerText()).toBe(whole);
});

test('what follows an edit on a slow line stays in its chat, whichever is opened meanwhile', async () => {
  const ines = await open(INES);
  const { fault, requests } = controlsOf(company.url);
  const { keyboard } = ines;
  // Only edits answered with 200 count, so the one that is held appears here when it is through
  // and not when it is sent.
  const saved = async () => {
    const edits = (await requests('/chat/messages/update/*')).filter(({ status }) => status === 200);
    return edits.map(({ body }) => (body as { message: string }).message);
  };
  await openChat(ines, 'gauge-firmware');
  await write(ines, 'gauge-firmware', 'The rope');
  await ines.getByRole('article').filter({ hasText: 'The rope' }).click({ button: 'right' });
  await ines.getByRole('menuitem', { name: 'Edit' }).click();
  await keyboard.type(' is wet');
  // Holds the edit for three seconds. Meanwhile a new message is written in the same chat and
  // another chat is opened.
  await fault({ path: '/chat/messages/update/*', delayMs: 3000 });
  await keyboard.press('Enter');
  await keyboard.type('Bring another', { delay: 20 });
  await keyboard.press('Enter');
  await entry(ines, 'Hana Sakamoto').click();
  await keyboard.type('And you');
  // The field is checked after the edit has come through, since its end is the moment that could
  // disturb the draft in the other chat.
  await expect.poll(saved).toContain('The rope is wet');
  await expect.poll(() => field(ines, 'Hana Sakamoto').innerText()).toBe('And you');
  const toAll = await requests('/chat/group/send');
  // The last request is taken because "The rope" and messages of other tests went the same way.
  // Group 501 shows that the message stayed where it was written, although another chat was opened
  // before the edit was through.
  expect(toAll.at(-1)?.body).toMatchObject({ group_id: 501, message: 'Bring another' });
});

test('a tab that is loaded anew goes on in its own chat, whichever another tab has opened since', async () => {
  const first = await open(INES);
  await openChat(first, 'gauge-firmware');
  await first.keyboard.type('The rope is');
  // A second tab of the same context shares its cookies and local storage with the first, but has
  // a session storage of its own.
  const second = await first.context().newPage();
  await second.goto(`${company.url}/chat`);
  await openChat(second, 'Hana Sakamoto');
  await first.reload();
  await field(first, 'gauge-firmware').getByText('The rope is').waitFor();
  await expect.poll(() => hasFocus(field(first, 'gauge-firmware'))).toBe(true);
  // Typed without a click. The result is right only if the reload gave back the focus and put the
  // caret behind "The rope is".
  await first.keyboard.type(' dry');
  await expect.poll(() => field(first, 'gauge-firmware').innerText()).toBe('The rope is dry');

  await openChat(first, 'general');
  await first.keyboard.type('The lamp');
  // A page that dies leaves nothing for the next one.
  await first.evaluate(() => void Object.defineProperty(window, 'sessionStorage', { value: null }));
  await first.reload();
  await field(first, 'general').getByText('The lamp').waitFor();
});

test('a message goes out once when its window is loaded anew at once, whichever window sends it then', async () => {
  const first = await open(INES);
  const second = await first.context().newPage();
  await second.goto(`${company.url}/chat`);
  const { fault, requests } = controlsOf(company.url);
  // The first one is on its way when its window goes, and never arrives.
  await fault({ path: '/chat/group/send', delayMs: 10_000, cut: 'request' });
  const words = Array.from({ length: 8 }, (_, number) => `Once only, ${number}`);
  // Looks through everything recorded, whatever its status, because the first request is under way
  // and has no good answer.
  const isSending = async () => JSON.stringify(await requests('/chat/group/send')).includes('Once');
  for (const [number, text] of words.entries()) {
    // The windows take turns: even numbers go out from the first, odd ones from the second. Each
    // is loaded anew right after Enter, so a message may be left for either window to send.
    const page = number % 2 ? second : first;
    await openChat(page, 'general');
    await write(page, 'general', text);
    // Only the first message waits until the server has seen its request, so the fault surely
    // falls on it. The others are overtaken by the reload at whatever point they have reached.
    if (number === 0) await expect.poll(isSending).toBe(true);
    await page.reload();
  }
  const sent = async () =>
    (await requests('/chat/group/send'))
      .filter(({ status }) => status === 200)
      .map(({ body }) => (body as { message: string }).message)
      .filter((text) => text.startsWith('Once'));
  // The set ignores repeats and so tells when all eight have arrived. The plain count after it
  // finds the repeats: nine requests with eight texts pass here and fail there.
  await expect.poll(async () => new Set(await sent()).size, { timeout: 30_000 }).toBe(words.length);
  expect(await sent()).toHaveLength(words.length);
});

test('a refused message survives a reload and goes out by "Retry"', async () => {
  const ines = await open(INES);
  await openChat(ines, 'Hana Sakamoto');
  const { as, fault } = controlsOf(company.url);
  // Only the first try is refused, so "Retry" meets a server that accepts the message.
  await fault({ path: '/chat/send', status: 500 });
  await write(ines, 'Hana Sakamoto', 'Not lost');
  await ines.getByText('Not sent').waitFor();
  await ines.reload();
  await ines.getByRole('button', { name: 'Retry' }).click();
  // Asked as Hana, whose chat with Ines has the number 101. This shows that the message has really
  // arrived, and not just that the window of Ines says so.
  await expect.poll(() => as(HANA, 'GET', '/chat/messages/101').then(JSON.stringify)).toContain('Not lost');
  expect((await messages(ines)).filter((row) => row.includes('Not lost'))).toHaveLength(1);
  // The list hears of it once the new page listens.
  await expect.poll(async () => (await list(ines)).join()).toMatch(/Hana Sakamoto.*Mateus Barreto/s);
  await expectTruth(ines);
});

test('two who write to each other over a bad line lose nothing and read everything once', async () => {
  const [ines, owen] = [await open(INES), await open(OWEN)];
  const { clearFaults, weather } = controlsOf(company.url);
  await openChat(ines, 'Owen Treharne');
  await openChat(owen, 'Ines Halvorsen');
  // Set after both have signed in and opened their chats, so that the bad line falls on the
  // writing and not on the way there.
  await weather({ seed: 'chat', path: '/api/*', delayMs: 2000, refuse: 0.2, eventsMs: 2000 });
  for (let round = 1; round <= 10; round++) {
    await write(ines, 'Owen Treharne', `Ines ${round}`);
    await write(owen, 'Ines Halvorsen', `Owen ${round}`);
  }
  // "Not sent" is collected along with the texts, so a message that still waits for "Retry" makes
  // the list too long or unlike the other one.
  const texts = async (page: Page) => (await messages(page)).join().match(/(Ines|Owen) \d+|Not sent/g) ?? [];
  const retryAll = async () => {
    // A message may go out between the search for its button and the click. The short timeout and
    // the ignored error let the round go on, and the next one looks again.
    for (const page of [ines, owen])
      for (const button of await page.getByRole('button', { name: 'Retry' }).all())
        await button.click({ timeout: 1000 }).catch(() => {});
  };
  const isWhole = async () => {
    await retryAll();
    const [one, other] = [await texts(ines), await texts(owen)];
    // Equal as joined text, so the order has to be the same on both sides and not just the number.
    return one.length === 20 && one.join() === other.join();
  };
  await expect.poll(isWhole, { timeout: 90_000, interval: 2000 }).toBe(true);
  await clearFaults();
  // Two equal lists of twenty could still lack one message and hold another twice. Twenty
  // different texts rule that out: ten from each.
  expect(new Set(await texts(ines)).size).toBe(20);
  for (const page of [ines, owen]) await expectTruth(page);
});

test('a channel is the same in every window after each of its changes, and silent for anyone who was removed', async () => {
  const [ines, owen] = [await open(INES), await open(OWEN)];
  const { as } = controlsOf(company.url);
  // Acts as Owen and under `/chat`, so a window learns of the change from the server and not from
  // its own button.
  const post = (path: string, body: object) =>
    as<{ data: { id: number } }>(OWEN, 'POST', `/chat${path}`, body);
  const { data } = await as<{ data: { group: { id: number } } }>(OWEN, 'POST', '/chat/create-group', {
    name: 'flood-watch',
    image_url: null,
    newMemberIds: [],
  });
  const { id } = data.group;
  await post(`/groups/${id}/add-members`, { employee_ids: [101, 105, 104] });
  for (const page of [ines, owen]) await entry(page, 'flood-watch').click();

  let messageId = 0;
  // Deeds are functions and not promises that already run: each starts in its turn, and the later
  // ones read `messageId` when it has been filled in. The first does nothing, as its sign comes
  // from the members added above.
  const steps: [deed: () => Promise<unknown>, sign: string][] = [
    [async () => {}, 'Owen Treharne added Ines Halvorsen'],
    [() => as(OWEN, 'PUT', `/chat/group/${id}`, { name: 'flood-desk' }), 'name to "flood-desk"'],
    [
      async () => {
        const sent = await post('/group/send', { group_id: id, message: 'The water stands at 1.42 m.' });
        messageId = sent.data.id;
      },
      'The water stands at 1.42 m.',
    ],
    [
      () =>
        post('/threads', {
          message_id: messageId,
          reply_message: 'Look:',
          attachments: [{ file_url: 'VAVIRORORO/gauge.png', file_name: 'gauge.png', type: 'image' }],
        }),
      '1 reply',
    ],
    [() => post(`/messages/${messageId}/pin`, { group_id: id }), '(pinned)'],
    [() => post(`/messages/${messageId}/reactions`, { emoji: '👍' }), '👍'],
    [() => post(`/remove-members/${id}`, { employee_id: 101 }), 'removed Ines Halvorsen from the channel'],
  ];
  for (const [deed, sign] of steps) {
    await deed();
    // The removal is the last step. Ines has to leave the list of her chats and open the channel
    // again among the former ones before both windows can be compared.
    if (sign.startsWith('removed')) {
      // She is led on, and may still read what was written until then.
      await ines.getByRole('region', { name: 'flood-desk' }).waitFor({ state: 'detached' });
      await ines.getByRole('button', { name: 'Former Channels' }).click();
      await entry(ines, 'flood-desk').click();
    }
    for (const page of [ines, owen]) {
      const log = page.getByRole('region', { name: 'Messages', exact: true });
      // A sign may stand as text or as the alternative text of a picture. `first` is needed
      // because `waitFor` refuses a locator that matches several elements.
      await log.getByText(sign).or(log.getByAltText(sign)).first().waitFor();
      // The other window was away for a moment when it was loaded anew.
      const colleague = entry(page, page === ines ? 'Owen Treharne' : 'Ines Halvorsen');
      await expect.poll(() => colleague.innerText()).toContain('online');
      await expectTruth(page);
    }
  }

  await post('/group/send', { group_id: id, message: 'Only for us.' });
  await owen.getByRole('article').getByText('Only for us.').waitFor();
  // Sent after "Only for us.", to a chat that Ines does hear. Once it shows as unread, the earlier
  // message has had its time to arrive, so finding none of it means something. Checked at once,
  // the count would be 0 in any case.
  await post('/send', { receiver_id: 101, message: 'Are you still there?' });
  await expect.poll(() => entry(ines, 'Owen Treharne').innerText()).toContain('Unread');
  expect(await ines.getByText('Only for us.').count()).toBe(0);
});

test('what happened before a window could hear of it is there once it can', async () => {
  const ines = await open(INES);
  const { as, fault, clearFaults, requests, isHeard } = controlsOf(company.url);
  const name = 'lock-keepers';
  type Answer = { data: { group: { id: number } } };
  const body = { name, image_url: null, newMemberIds: [101] };
  const { group } = (await as<Answer>(OWEN, 'POST', '/chat/create-group', body)).data;
  const message = { group_id: group.id, message: 'Gate 2 is open.' };
  const sent = await as<{ data: { id: number } }>(OWEN, 'POST', '/chat/group/send', message);
  await entry(ines, name).click();
  await field(ines, name).waitFor();
  const bell = ines.getByRole('button', { name: /^Notifications, \d+ new$/ });
  // "Notifications, 3 new" is split at the comma, and `parseInt` reads the 3 from "3 new".
  const news = async () => Number.parseInt((await bell.getAttribute('aria-label'))?.split(', ')[1] ?? '', 10);

  const authorisations = '/broadcasting/auth';
  await fault({ path: authorisations, status: 503, times: 0 });
  // Taken before the reload, so that only what the new page asks for is counted, and not the
  // requests of the old one.
  const since = new Date();
  await ines.reload();
  const before = await news();
  // The new page has tried to listen and was refused. What happens from here on falls into the gap
  // between its loading and its hearing.
  await expect.poll(() => requests(authorisations, since)).not.toEqual([]);
  await as(OWEN, 'POST', `/chat/remove-members/${group.id}`, { employee_id: 101 });
  await as(OWEN, 'POST', '/chat/group/send', { group_id: 502, message: '@101 the ferry is late.' });
  // Proves that nobody listened while the two events happened. Without it the test could pass
  // because they had arrived in the usual way.
  expect(await isHeard('private-user_101')).toBe(false);
  await clearFaults();

  await ines.getByText(`You were removed from "${name}"`).waitFor();
  await ines.getByRole('region', { name }).waitFor({ state: 'detached' });
  // Nobody asked for the chat that took its place: the keyboard goes on in its messages, not in its field.
  await ines.getByRole('article').and(ines.locator(':focus')).waitFor();
  await expect.poll(() => entry(ines, 'spring-site-visits').innerText()).toContain('Unread');
  // Exactly one more for all that was missed: the mention is counted once, and the removal adds
  // nothing of its own.
  await expect.poll(news).toBe(before + 1);

  // Anyone who is added again hears the channel again, also where it was open meanwhile.
  await ines.getByRole('button', { name: 'Former Channels' }).click();
  await entry(ines, name).click();
  await ines.getByText('You were removed from this channel').waitFor();
  await as(OWEN, 'POST', `/chat/groups/${group.id}/add-members`, { employee_ids: [101] });
  await field(ines, name).waitFor();
  // The change of an old message shows without a reload, so the window hears the channel again and
  // has not just fetched it once.
  await as(OWEN, 'POST', `/chat/messages/update/${sent.data.id}`, { message: 'Gate 3 is open.' });
  await ines.getByText('Gate 3 is open.').waitFor();
});

test('a press leads to the chat that it was aimed at, also when a message moves another one there', async () => {
  const ines = await open(INES);
  const { as, isHeard } = controlsOf(company.url);
  // A message sent before the window listens would not come as an event, and nothing would move
  // under the pointer.
  await expect.poll(() => isHeard('private-user_101')).toBe(true);
  const { x = 0, y = 0 } = (await entry(ines, 'Mateus Barreto').boundingBox()) ?? {};
  const notice = ines.getByRole('region', { name: 'Notifications (F8)' }).getByText('Which gate?');
  await ines.mouse.move(x + 40, y + 10);
  // Not awaited, because the pointer has to keep moving over the list while the message arrives.
  // It is awaited after the press.
  const sent = as(HANA, 'POST', '/chat/send', { receiver_id: 101, message: 'Which gate?' });
  await expect
    .poll(
      async () => {
        // Two places one pixel apart make a real movement in each round, as a pointer does that is
        // on its way to a press.
        await ines.mouse.move(x + 40, y + 10);
        await ines.mouse.move(x + 41, y + 10);
        return notice.isVisible();
      },
      { interval: 50 },
    )
    .toBe(true);
  // Pressed by hand at the old place. A click on the entry would look up where it is now and so
  // could not miss.
  await ines.mouse.down();
  await ines.mouse.up();
  await sent;
  await field(ines, 'Mateus Barreto').waitFor();
});

test('a press on the tools of a message acts on it, also when a new one moves another there', async () => {
  const ines = await open(INES);
  // Much lower than the window from `open`, in which all messages fit and new ones would have room
  // below.
  await ines.setViewportSize({ width: 1280, height: 700 });
  await openChat(ines, 'gauge-firmware');
  const { as } = controlsOf(company.url);
  const send = (message: string) =>
    as<{ data: { id: number } }>(HANA, 'POST', '/chat/group/send', { group_id: 501, message });
  for (const question of ['Which gate?', 'Which rope?']) await send(`${question}\n\nToday`);
  const { data } = await send('Which boat?');
  const message = ines.getByRole('article').filter({ hasText: 'Which rope?' });
  await message.hover();
  const { x = 0, y = 0 } =
    (await message.getByRole('button', { name: 'Reply in thread' }).boundingBox()) ?? {};
  const reply = { message_id: data.id, reply_message: 'The red one' };
  // The reply adds to the last message, and "And the oars" follows only when the reply is through.
  // Both come while the pointer rests on the tools of "Which rope?".
  const sent = as(HANA, 'POST', '/chat/threads', reply).then(() => send('And the oars'));
  const isTold = async () => {
    await ines.mouse.move(x + 10, y + 10);
    await ines.mouse.move(x + 11, y + 10);
    // The log tells that the new message has reached the window, whatever its place in the chat.
    // The press follows at once.
    return ines.getByRole('log', { name: 'New messages' }).getByText('And the oars').isVisible();
  };
  await expect.poll(isTold, { interval: 50 }).toBe(true);
  await ines.mouse.down();
  await ines.mouse.up();
  await sent;
  // The thread that opens must be that of the message first aimed at, and not of whatever has
  // moved under the pointer since.
  await ines.getByRole('complementary', { name: 'Thread' }).getByText('Which rope?').waitFor();
});

test('a notice comes without covering the button that somebody is about to press below it', async () => {
  const ines = await open(INES);
  const { as, isHeard } = controlsOf(company.url);
  await expect.poll(() => isHeard('private-user_101')).toBe(true);
  // Watched before the notice comes, which takes its place in a moment.
  const first = await ines.getByRole('button', { name: 'Find in chat' }).evaluateHandle((below) => {
    const notices = document.querySelector('[aria-label="Notifications (F8)"]') as Element;
    const isFree = new Promise<boolean>((tell) => {
      const look = () => {
        const { x, y } = below.getBoundingClientRect();
        // Asks what lies on top at a point 16 pixels inside the button. `contains` also accepts a
        // part of the button, such as its icon. The first answer counts, since a promise settles
        // once, so later changes to the notices do not matter.
        if (notices.querySelector('li')) tell(below.contains(document.elementFromPoint(x + 16, y + 16)));
      };
      new MutationObserver(look).observe(notices, { childList: true, subtree: true });
    });
    return { isFree };
  });
  await as(HANA, 'POST', '/chat/send', { receiver_id: 101, message: 'Which gate?' });
  // This call waits for the promise in the page, and so for the first notice.
  expect(await first.evaluate(({ isFree }) => isFree)).toBe(true);
});
