/** Ines clicks on a notice and types at once: every letter arrives where the notice has led. */
import type { Locator, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Company } from '../standin/company';
import { controlsOf } from '../standin/company/client';
import { openFor, startCompanyWithInterface } from './browser';
import { hasFocus } from './screens';
import { INES } from './sign-in';

/**
 * Hana and Owen act only through the server. The pages that are opened here belong to Ines, whose
 * id in the requests is 101.
 */
const HANA = 'hana.sakamoto@tarnfield.com';
const OWEN = 'owen.treharne@tarnfield.com';

/**
 * Shared by all tests, so messages that one of them sends are still there for the next. That is
 * why many locators below take the first or the last match.
 */
let company: Company;
beforeAll(async () => {
  company = await startCompanyWithInterface();
});
afterAll(() => company?.stop());

interface Sent {
  data: { id: number };
}

/**
 * Reads company.url at the time of the call, since company is set only in beforeAll. The answer
 * type is a claim of the caller that nothing checks at run time.
 */
const as = <Answer = Sent>(...request: [email: string, method: string, path: string, body?: object]) =>
  controlsOf(company.url).as<Answer>(...request);

/**
 * The default lets the function stand in the table below, where it is called without arguments. A
 * caller that must tell its notice from earlier ones passes its own words.
 */
const fromHana = (message = 'Which gauge?') => as(HANA, 'POST', '/chat/send', { receiver_id: 101, message });
const own = () => as(INES, 'POST', '/chat/group/send', { group_id: 501, message: 'Who has the ladder?' });

/** What happens, the words of its notice, and where the answer has to go. */
const NOTICES: [what: string, happens: () => Promise<unknown>, words: RegExp, answered: string][] = [
  ['a message', fromHana, /^Hana Sakamoto$/, '/chat/send'],
  [
    'a mention',
    () => as(HANA, 'POST', '/chat/group/send', { group_id: 501, message: '@101 is it up?' }),
    /Hana Sakamoto mentioned you/,
    '/chat/group/send',
  ],
  [
    'a reaction in the chat that lies open',
    async () => as(OWEN, 'POST', `/chat/messages/${(await own()).data.id}/reactions`, { emoji: '👍' }),
    /Owen Treharne reacted/,
    '/chat/group/send',
  ],
  [
    'a reply in a thread',
    async () =>
      as(OWEN, 'POST', '/chat/threads', { message_id: (await own()).data.id, reply_message: 'I do.' }),
    /Owen Treharne.*thread/,
    '/chat/threads/*/reply',
  ],
  [
    'the chat of a task',
    () => as(HANA, 'POST', '/tasks/901/chat/send', { message: 'All twelve came back.' }),
    /^Hana Sakamoto in \S+$/,
    '/tasks/*/chat/send',
  ],
  [
    'a task that they were given',
    () => as(OWEN, 'POST', '/tasks/create', { title: 'Oil the hinge', project_id: 43, member_ids: [101] }),
    /assigned you a task/,
    '/tasks/*/chat/send',
  ],
];

/** Has something happen until the page tells of it: what happens before it can hear is told nowhere. */
async function noticeOf(page: Page, happens: () => Promise<unknown>, words: RegExp): Promise<Locator> {
  const notices = page.getByRole('region', { name: 'Notifications (F8)' });
  // An event may have been repeated before its notice showed, so several can match; the first is
  // enough.
  const notice = notices.getByRole('button', { name: words }).first();
  // Causes the event anew on each attempt, so whatever is passed as happens must bear being
  // repeated. A wait that runs out gives false instead of throwing, which lets the poll try again.
  const isTold = async () => {
    await happens();
    return notice.waitFor({ timeout: 5000 }).then(
      () => true,
      () => false,
    );
  };
  // Each attempt may take 5 seconds for the notice alone, so the 30 seconds leave room for
  // several.
  await expect.poll(isTold, { message: String(words), timeout: 30_000 }).toBe(true);
  return notice;
}

test('what lies open in one chat keeps no letter from the chat of a notice', async () => {
  const page = await openFor(INES, company);
  await page.getByRole('link', { name: 'Chat' }).click();
  // Each of these leaves something open in the channel that could hold on to the focus when the
  // notice leads away from it.
  for (const what of ['Find in chat', 'Quick actions', 'Edit channel']) {
    await page.getByRole('button', { name: 'spring-site-visits' }).first().click();
    await page.getByRole('button', { name: what }).click();
    // Not every server names the message in its event: one with the same words would count as told already.
    await (await noticeOf(page, () => fromHana(`${what}?`), /^Hana Sakamoto$/)).click();
    // No field is clicked first. The letters go to whatever has the focus after the click on the
    // notice, which is the very thing to be proved.
    await page.keyboard.type(`Number 7, ${what}`);
    await page.keyboard.press('Enter');
    // Reads all requests so far, those of Hana included. The words of each round are its own, so
    // an earlier message can't be taken for this one.
    const sent = async () => (await controlsOf(company.url).requests('/chat/send')).map(({ body }) => body);
    const message = expect.objectContaining({ message: `Number 7, ${what}` });
    await expect.poll(sent, { message: what }).toContainEqual(message);
  }
  // Nor from a chat that is pressed beside an open menu.
  await page.getByRole('button', { name: 'Quick actions' }).click();
  // A click waits until nothing covers its target. The short limit makes a menu that keeps
  // blocking the page fail here, and not at the end of the whole test.
  await page.getByText('Owen Treharne', { exact: true }).first().click({ timeout: 5000 });
  await page.getByRole('heading', { name: 'Owen Treharne' }).waitFor();
});

/** A day that the planner shows, and that has not begun anywhere. */
const SOON = new Date(Date.now() + 2 * 86_400_000).toLocaleDateString('en-US', {
  weekday: 'long',
  month: 'long',
  day: 'numeric',
});

// Each row names the button that opens a form, its address and the field to be half filled. The
// planner puts the day into the name of its button: on a Monday, SOON names the Wednesday.
test.each([
  ['New task C', '/tasks', 'Task title'],
  ['New project', '/tasks', 'Project name'],
  ['Edit in form', '/tasks?taskId=904', 'Task Title *'],
  ['Create Invoice', '/invoicing', 'Name *'],
  [`New item on ${SOON}`, '/planner', 'Title'],
])('"%s" keeps its words, and no letter from the chat of a notice', async (form, place, name) => {
  const page = await openFor(INES, company);
  const field = page.getByRole('textbox', { name, exact: true });
  const opener = page.getByRole('button', { name: form }).first();
  // Used before and after the notice. It presses the button only if the field isn't showing,
  // because a second press on a form that is already open could change or close it.
  const open = async () => {
    await page.goto(`${company.url}${place}`);
    // What fills its screen is open again by itself.
    await field.or(opener).first().waitFor();
    if (!(await field.isVisible())) await opener.click();
  };
  await open();
  await field.fill(`Half a ${form}`);
  const happens = () => as(HANA, 'POST', '/tasks/901/chat/send', { message: 'Is it up?' });
  await (await noticeOf(page, happens, /^Hana Sakamoto in \S+$/)).click();
  await page.keyboard.type(`Number 8, ${form}`);
  await page.keyboard.press('Enter');
  // Takes the newest request only. Hana writes to the same address to cause the notice, so until
  // the answer of Ines arrives this is Hana's message and the poll goes on.
  const sent = async () => (await controlsOf(company.url).requests('/tasks/901/chat/send')).at(-1)?.body;
  await expect.poll(sent).toMatchObject({ message: `Number 8, ${form}` });

  await open();
  // Both halves count: the form has kept its words, and none of the letters typed for the chat
  // were added to them.
  await expect.poll(() => field.inputValue()).toBe(`Half a ${form}`);
});

test('what is typed after a click on any notice arrives where it leads', async () => {
  const page = await openFor(INES, company);
  const { isHeard, requests } = controlsOf(company.url);
  // With the channel of Ines already heard, the first event usually needs no repeat.
  await expect.poll(() => isHeard('private-user_101')).toBe(true);
  for (const [what, happens, words, answered] of NOTICES) {
    await page.getByRole('link', { name: 'Home' }).click();
    // Of a chat that is still on the screen nobody is told.
    await page.getByRole('log').first().waitFor({ state: 'detached' });
    // Some rows are answered at the same address, such as the two about a task, so each looks only
    // at requests made since its own start.
    const since = new Date();
    const notice = await noticeOf(page, happens, words);
    // The chat that was open last is the one of the notice.
    if (what.endsWith('lies open')) await page.getByRole('link', { name: 'Chat' }).click();
    await notice.click();
    await page.keyboard.type(`On my way, ${what}`);
    await page.keyboard.press('Enter');
    // The message that caused the notice can be in this list too, as with '/chat/send'. Hence the
    // check asks whether the answer is contained, not whether it stands alone.
    const sent = async () =>
      (await requests(answered, since)).map(({ body }) => (body as { message: string }).message);
    await expect.poll(sent, { message: what }).toContain(`On my way, ${what}`);
  }
});

test('what is typed after a click on a screen to write in is written there', async () => {
  const page = await openFor(INES, company);
  // The first screen comes up twice, so that returning to it is tried as well as arriving there.
  for (const screen of ['Rivive', 'Chat', 'Rivive']) {
    await page.getByRole('link', { name: screen }).click();
    await page.keyboard.type(`To ${screen}`);
    const field = page.getByRole('main', { name: screen }).getByRole('textbox', { name: 'Message' });
    // A textarea has a value; an element that is merely editable has none, so its textContent is
    // taken.
    const written = () =>
      field.evaluate((element) => (element as HTMLTextAreaElement).value ?? element.textContent);
    await expect.poll(written, { message: screen }).toBe(`To ${screen}`);
    // Leaves the field empty for the next visit. Otherwise the third round would read 'To Rivive'
    // twice over.
    await field.fill('');
  }
});

test.each(['rings', 'has just ended'])(
  'a notice that is pressed while a call %s leads to its field',
  async (state) => {
    const page = await openFor(INES, company);
    // The notice has to be on the page before the call begins, because it is pressed while the
    // dialog of the call is showing.
    const notice = await noticeOf(page, fromHana, /^Hana Sakamoto$/);
    const { data } = await as<{ data: { call: { id: number } } }>(OWEN, 'POST', '/calls', {
      callee_ids: [101],
    });
    const end = () => as(OWEN, 'POST', `/calls/${data.call.id}/end`);
    await page.getByRole('dialog', { name: 'Incoming call' }).waitFor();
    if (state === 'has just ended') {
      await end();
      await page.getByRole('dialog', { name: 'Call ended' }).waitFor();
    }
    await notice.click();
    // Eight letters with 50 milliseconds after each spread the typing over some 400, so a dialog
    // that takes the focus a little later would swallow some of them.
    await page.keyboard.type('Number 7', { delay: 50 });
    // In this case the call goes on ringing through all the letters and ends only now, before the
    // field is read.
    if (state === 'rings') await end();
    const field = page
      .getByRole('region', { name: 'Hana Sakamoto' })
      .getByRole('textbox', { name: 'Message' });
    await expect.poll(() => field.innerText(), { timeout: 10_000 }).toBe('Number 7');
    await field.clear();
  },
);

test('whoever has selected something writes on at the end of their message, and over no word of it', async () => {
  const page = await openFor(INES, company);
  await page.getByRole('link', { name: 'Chat' }).click();
  await page.getByRole('button', { name: 'Hana Sakamoto' }).first().click();
  const field = page.getByRole('textbox', { name: 'Message' });
  await field.click();
  await page.keyboard.type('The');
  // Just above the line, behind its words.
  await field.click({ position: { x: 300, y: 4 } });
  await page.keyboard.type(' lad');
  // As to paste there.
  await page.keyboard.press('End');
  await field.click({ position: { x: 300, y: 4 }, button: 'right' });
  await page.keyboard.type('der');
  // A double click selects a word of somebody's message. What is typed next must go to the field
  // all the same, behind 'ladder'.
  await page.getByRole('article').last().dblclick();
  await page.keyboard.type(' is');
  await page.getByRole('button', { name: /Open profile menu/ }).dblclick();
  await page.getByRole('menu').waitFor();
  await page.keyboard.press('Escape');
  // Selects everything first, so that letters typed over the selection would wipe out the
  // sentence.
  await page.keyboard.press('ControlOrMeta+a');
  await page.getByRole('article').last().click();
  await page.keyboard.type(' back');
  await expect.poll(() => field.innerText()).toBe('The ladder is back');
  await fromHana('Which rung?');
  const question = page.getByRole('article').getByText('Which rung?');
  // Three clicks select the whole line, which is then dragged into the field. It lands directly
  // behind 'back' without a blank, and ' Seven' follows it.
  await question.click({ clickCount: 3 });
  await question.dragTo(field, { sourcePosition: { x: 20, y: 8 } });
  await page.keyboard.type(' Seven');
  await expect.poll(() => field.innerText()).toBe('The ladder is backWhich rung? Seven');
  await field.clear();
});

test('a press on the title of a half-written task leads there, also when it is opened again or a menu lies open', async () => {
  const page = await openFor(INES, company);
  const title = page.getByPlaceholder('Task title');
  const description = page.getByRole('dialog').getByRole('textbox', { name: 'Description' });
  await page.goto(`${company.url}/tasks`);
  // press is declared further down. That works because the body of a test runs only after the
  // whole module has been evaluated.
  await press('New task')(page);
  await title.fill('Mend the');
  await description.fill('The third rung.');
  await page.reload();
  await press('New task')(page);
  // Typed without a click: the form that is opened again has to put the caret behind the
  // description, which was written last, and not into the title.
  await page.keyboard.type(' It is loose.');
  await title.click();
  await page.keyboard.press('End');
  await page.keyboard.type(' ladder');
  await description.click();
  await press('Priority')(page);
  // The menu of the priority is still open here. One press has to reach the title through it,
  // within 5 seconds.
  await title.click({ timeout: 5000 });
  await page.keyboard.press('End');
  await page.keyboard.type(' soon');
  // The title was written in three parts, 'Mend the', ' ladder' and ' soon', with a reload and an
  // open menu between them.
  await expect.poll(() => title.inputValue()).toBe('Mend the ladder soon');
  expect(await description.innerText()).toBe('The third rung. It is loose.');
});

/**
 * Takes the name first and the page later, so that press('Create Invoice') can stand in the table
 * below before any page exists.
 */
const press = (name: string) => (page: Page) => page.getByRole('button', { name }).first().click();

test.each<[place: string, field: string, open: (page: Page) => Promise<void>]>([
  ['/invoicing', 'Notes', press('Create Invoice')],
  ['/tasks?taskId=904', 'Description', async () => {}],
  [
    '/planner',
    'Description',
    async (page) => {
      await press(`New item on ${SOON}`)(page);
      await press('Add description')(page);
    },
  ],
])('whoever comes back to %s has the caret in the field "%s", where it was', async (place, name, open) => {
  const page = await openFor(INES, company);
  await page.goto(`${company.url}${place}`);
  await open(page);
  const field = page.getByRole('textbox', { name });
  await field.click();
  await page.keyboard.type('The long ladder');
  // One step to the left for each of the six letters of 'ladder', which puts the caret right
  // before that word.
  for (const _ of 'ladder') await page.keyboard.press('ArrowLeft');
  const text = () =>
    field.evaluate((element) => (element as HTMLTextAreaElement).value ?? element.textContent);
  const isFocused = () => hasFocus(field);
  // Waits until the network is quiet, so that a late answer can't redraw the form after the focus
  // has been checked.
  await page.reload({ waitUntil: 'networkidle' });
  await expect.poll(isFocused).toBe(true);
  // The text is now 'The long old ladder', with the caret still before 'ladder'.
  await page.keyboard.type('old ');
  await page.getByRole('link', { name: 'Home' }).click();
  // The field must be gone before going back, or the check of the focus could still meet the old
  // one.
  await field.waitFor({ state: 'detached' });
  await page.goBack();
  await expect.poll(isFocused).toBe(true);
  // Removes the blank behind 'old', and ' red ' then brings its own two. Only a caret in exactly
  // the same place gives 'The long old red ladder'.
  await page.keyboard.press('Backspace');
  await page.keyboard.type(' red ');
  await expect.poll(text).toBe('The long old red ladder');
});

// With runBeforeUnload the call to close doesn't wait for the page to go, so the event is awaited
// beside it, and listened for before the closing begins.
test.each<[end: string, (page: Page) => Promise<unknown>]>([
  ['was closed', (page) => Promise.all([page.waitForEvent('close'), page.close({ runBeforeUnload: true })])],
  [
    'died',
    async (page) => {
      // A page that crashes gets no chance to save anything on its way out. Its words, with the
      // blank at the end, must be in the storage before that.
      await page.waitForFunction(() => localStorage.getItem('written_last')?.includes('ladders, '));
      // The navigation can't succeed, since the page dies of it; the rejection is expected and
      // dropped.
      await page.goto('chrome://crash').catch(() => {});
    },
  ],
])('whoever wrote a blank last before their page %s goes on after it in a new one', async (_, end) => {
  const first = await openFor(INES, company);
  const writeOn = async (page: Page, text: string) => {
    await page.goto(`${company.url}/tasks?taskId=903`);
    const field = page.getByRole('textbox', { name: 'Description' });
    await field.click();
    await page.keyboard.press('ControlOrMeta+End');
    await page.keyboard.type(text);
    return field;
  };
  await writeOn(first, ' Two ladders, ');
  // Opened in the same context, so that both pages share one localStorage, and before the first
  // one ends.
  const second = await first.context().newPage();
  await end(first);
  const field = await writeOn(second, 'both red');
  // The blank between the comma and 'both' is the last thing that the first page wrote. If it got
  // lost, the text would read 'ladders,both red'.
  await expect.poll(() => field.innerText()).toMatch(/Two ladders, both red$/);
});

test('whoever looks at another tab of the settings has the caret again in theirs', async () => {
  const page = await openFor(INES, company);
  await page.goto(`${company.url}/settings?tab=ai`);
  const field = page.getByRole('textbox', { name: 'Custom instructions' });
  await field.click();
  await page.keyboard.type('Short answers');
  await page.getByRole('tab', { name: 'Preferences' }).click();
  await page.getByRole('textbox', { name: 'Tagline' }).waitFor();
  await page.getByRole('tab', { name: 'AI Assistant' }).click();
  await expect.poll(() => hasFocus(field)).toBe(true);
  // Makes a new line only if the caret is in the field. With the focus still on the tab, neither
  // the line nor the words would arrive.
  await page.keyboard.press('Enter');
  await page.keyboard.type('in English');
  expect(await field.inputValue()).toBe('Short answers\nin English');

  // Arrows go on from tab to tab.
  await page.getByRole('tab', { name: 'Notifications' }).click();
  // Two steps from 'Notifications' have to end on 'Workspaces'. If a field took the focus after
  // the first step, the second arrow would only move its caret.
  for (const key of ['ArrowRight', 'ArrowRight']) await page.keyboard.press(key);
  await page.getByRole('tab', { name: 'Workspaces', selected: true }).waitFor();
});

/** Has Ines ask something in a channel, and choose an entry of the menu of that message. */
async function openAtOwn(entry: string): Promise<Page> {
  const page = await openFor(INES, company);
  await page.getByRole('link', { name: 'Chat' }).click();
  await page.getByRole('button', { name: 'gauge-firmware' }).first().click();
  await own();
  // Other tests ask the same question in this channel, so the last one is the message just sent.
  await page.getByText('Who has the ladder?').last().click({ button: 'right' });
  await page.getByRole('menuitem', { name: entry }).click();
  return page;
}

/** The field of a message, a reply or an edit that is half-written, and what opens it. */
test.each([
  ['Reply in thread', 'Message'],
  ['Edit', 'Edit message'],
])(
  'whoever comes back to a chat after "%s" goes on there, and tells no half sentence to all',
  async (entry, name) => {
    const page = await openAtOwn(entry);
    const channel = page.getByRole('button', { name: 'gauge-firmware' }).first();
    // The name matches in part, so 'Message' finds the field of the chat as well as that of the
    // thread. The last one is the thread's.
    const field = page.getByRole('textbox', { name }).last();
    const isFocused = () => hasFocus(field);
    await expect.poll(isFocused).toBe(true);
    await page.keyboard.type(' And');
    await page.getByRole('button', { name: 'Hana Sakamoto' }).first().click();
    // Goes into the chat with Hana. It must neither show up in the half-written text nor keep the
    // caret from returning to it.
    await page.keyboard.type('Soon');
    await channel.click();
    await expect.poll(isFocused).toBe(true);
    await page.keyboard.type(' the');
    await page.getByRole('link', { name: 'Planner' }).click();
    await field.waitFor({ state: 'detached' });
    await page.getByRole('link', { name: 'Chat' }).click();
    await expect.poll(isFocused).toBe(true);
    // It lies open already.
    await channel.click();
    await page.keyboard.type(' rope?');
    const text = () =>
      field.evaluate((element) => (element as HTMLTextAreaElement).value ?? element.textContent);
    // The three pieces ' And', ' the' and ' rope?' were typed before and after two ways of leaving
    // the chat, and only the whole of them in order matches.
    await expect.poll(text).toMatch(/And the rope\?$/);
    // Whoever has told all something else since means the chat.
    const message = page.getByRole('textbox', { name: 'Message', exact: true }).first();
    await message.click();
    await page.keyboard.type('Never mind');
    await page.keyboard.press('Enter');
    await page.getByRole('button', { name: 'Hana Sakamoto' }).first().click();
    await channel.click();
    await field.waitFor();
    // The half-written reply or edit is on the screen again, but the chat was written in last, so
    // these letters belong there.
    await page.keyboard.type('Found it');
    await expect.poll(() => message.innerText()).toBe('Found it');
    await message.clear();
    // Empties the reply or the edit, so that nothing half-written is left behind.
    await field.click();
    await page.keyboard.press('ControlOrMeta+a');
    await page.keyboard.press('Backspace');
  },
);

test('whoever looks something up beside a thread goes on where they were writing, also when another thread opens', async () => {
  // Sent before the page opens; the id is needed near the end, where Owen answers this very
  // message.
  const { data } = await own();
  const page = await openFor(INES, company);
  const { keyboard } = page;
  await page.getByRole('link', { name: 'Chat' }).click();
  await page.getByRole('button', { name: 'gauge-firmware' }).first().click();
  const question = page.getByRole('article').filter({ hasText: 'Who has the ladder?' }).last();
  const reply = async () => {
    await question.click({ button: 'right' });
    await page.getByRole('menuitem', { name: 'Reply in thread' }).click();
  };
  await reply();
  const thread = page
    .getByRole('complementary', { name: 'Thread' })
    .getByRole('textbox', { name: 'Message' });
  const message = page.getByRole('textbox', { name: 'Message' }).first();
  const search = page.getByPlaceholder('Search messages...');
  // Looks something up and returns by Escape. It clicks no field afterwards, so the caller can see
  // where the caret went by itself.
  const find = async () => {
    await keyboard.press('ControlOrMeta+f');
    await search.fill('pump');
    await keyboard.press('Escape');
    await thread.waitFor();
  };
  const lookAtFiles = async () => {
    await page.getByRole('tab', { name: 'Files & media' }).click();
    await page.getByRole('tab', { name: 'Chat', exact: true }).click();
    await thread.waitFor();
  };
  // Polls, because after a reload the thread has to be opened and focused again before anything
  // can be typed.
  const loadAnew = async () => {
    await page.reload();
    await expect.poll(() => hasFocus(thread)).toBe(true);
  };
  // Nothing stands there yet.
  for (const look of [loadAnew, lookAtFiles]) {
    await look();
    await keyboard.type('Zero');
    await expect.poll(() => thread.innerText()).toBe('Zero');
    await thread.clear();
  }
  // The second press of a double click meets a button that can't be pressed any more.
  await keyboard.type('Zero');
  // The first press sends 'Zero' and empties the field, so 'One' has to stand there alone
  // afterwards.
  await page.getByRole('button', { name: 'Send message' }).last().dblclick();
  expect(await hasFocus(thread)).toBe(true);
  await keyboard.type('One');
  await expect.poll(() => thread.innerText()).toBe('One');
  await thread.clear();
  // The thread goes first and the message last. The step after the loop relies on that order, as
  // the message must then be the field written last.
  for (const field of [thread, message]) {
    await field.click();
    const isFocused = () => hasFocus(field);
    await keyboard.type('One');
    await find();
    await expect.poll(isFocused).toBe(true);
    await keyboard.type(' two');
    await lookAtFiles();
    await keyboard.type(' three');
    await expect.poll(() => field.innerText()).toBe('One two three');
  }
  // It is open already, and the message beside it was written last.
  await reply();
  // The thread still holds 'One two three' from the loop, and asking for the reply again has to
  // bring the caret to its end.
  await keyboard.type(' four');
  await expect.poll(() => thread.innerText()).toBe('One two three four');

  await page.getByRole('button', { name: 'Close thread' }).click();
  await keyboard.press('ControlOrMeta+f');
  await search.pressSequentially('lad');
  // Owen answers while the word is half typed. The reply that arrives must not draw the caret away
  // from the search between 'lad' and 'der'.
  await as(OWEN, 'POST', '/chat/threads', { message_id: data.id, reply_message: 'I do.' });
  await question.getByText('1 reply').waitFor();
  await keyboard.type('der');
  expect(await search.inputValue()).toBe('ladder');
  await message.clear();
});

test('whoever looks at a profile in the middle of a reply sees it again, and tells no half of it to all', async () => {
  const page = await openAtOwn('Reply in thread');
  const reply = page.getByRole('complementary', { name: 'Thread' }).getByRole('textbox', { name: 'Message' });
  const profile = page.getByRole('complementary', { name: 'Profile' });
  await reply.click();
  await page.keyboard.type('One');
  // Waits for the profile but doesn't close it, so each caller decides how the reply comes back:
  // by Escape or by simply typing on.
  const look = async () => {
    await page
      .getByRole('button', { name: /^Open .* profile$/ })
      .first()
      .click();
    await profile.waitFor();
  };
  await look();
  await page.keyboard.press('Escape');
  await page.keyboard.type(' two');
  await look();
  await page.keyboard.type(' three');
  // No Escape this time: typing itself has to put the profile away, and none of its letters may be
  // lost on the way.
  await profile.waitFor({ state: 'detached' });
  expect(await reply.innerText()).toBe('One two three');
  await page.keyboard.press('Enter');
  await page.getByRole('article').filter({ hasText: 'One two three' }).last().click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Edit' }).click();
  // The edit keeps the focus meanwhile.
  await look();
  await page.keyboard.type(' four');
  await profile.waitFor({ state: 'detached' });
  // Sent as 'One two three', the message is now being edited, and ' four' has to follow in the
  // edit and not in the field of the chat.
  expect(await page.getByLabel('Edit message').inputValue()).toBe('One two three four');
});

test('whoever looks in vain for an emoji or a word while they edit a message goes on with the edit', async () => {
  const page = await openAtOwn('Edit');
  await page.keyboard.type(' And');
  await page.getByRole('button', { name: 'Open emoji picker' }).click();
  await page.getByLabel('Search emoji').waitFor();
  await page.keyboard.press('Escape');
  // The picker has to be gone entirely, or the next click could still fall on it.
  await page.getByLabel('Search emoji').waitFor({ state: 'detached' });
  const edit = page.getByRole('textbox', { name: 'Edit message' });
  // Just above the line, behind its words.
  await edit.click({ position: { x: 400, y: 4 } });
  await page.keyboard.type(' the');
  await edit.click({ position: { x: 400, y: 4 }, button: 'right' });
  await page.keyboard.type(' rope?');
  await page.keyboard.press('Control+f');
  // Goes into the search. It doesn't appear in the text that is expected below.
  await page.keyboard.type('winch');
  // Once more to be sure.
  for (const _ of 'ab') await page.keyboard.press('Escape');
  await page.keyboard.type(' Now?');
  expect(await edit.inputValue()).toBe('Who has the ladder? And the rope? Now?');
  await page.getByRole('button', { name: 'Cancel' }).click();
});

test('whoever comes back to a task goes on with the half-written message about it, written after its description', async () => {
  const page = await openFor(INES, company);
  await page.goto(`${company.url}/tasks?taskId=905`);
  const description = page.getByRole('textbox', { name: 'Description' });
  await description.click();
  await page.keyboard.type('Twelve days.');
  const message = page.getByRole('textbox', { name: 'Message' });
  // Written after the description, so of the two half-written texts this is the one to return to.
  await message.click();
  await page.keyboard.type('Is it');
  await page.getByRole('link', { name: 'Planner' }).click();
  await message.waitFor({ state: 'detached' });
  await page.goBack();
  await message.waitFor();
  // Nothing is clicked after coming back. If the older field had the caret, the words would be
  // found behind 'Twelve days.'.
  await page.keyboard.type(' twelve?');
  await expect.poll(() => message.innerText()).toBe('Is it twelve?');
  expect(await description.innerText()).toBe('Twelve days.');
  await message.clear();
});

test('whoever presses behind a full line of a description, above the first or below the last, writes on there', async () => {
  const page = await openFor(INES, company);
  await page.goto(`${company.url}/tasks?taskId=902`);
  const description = page.getByRole('textbox', { name: 'Description' });
  const message = page.getByRole('textbox', { name: 'Message' });
  const line = description.getByRole('paragraph').last();
  await line.click();
  await page.keyboard.press('End');
  // Offsets from the lower right corner of the line. For a box at 100, 200 that is 600 wide and 24
  // high, the presses fall on 712, 216, behind the words, and on 500, 244, below them.
  for (const [right, below] of [
    [12, -8],
    [-200, 20],
  ] as const) {
    // Puts the caret elsewhere first, so that each press has to bring it back to the description
    // by itself.
    await message.click();
    // Measured in every round, since the words added before may have changed the line. A box that
    // is null ends the test at once.
    const { x, y, width, height } = (await line.boundingBox()) ?? expect.fail();
    await page.mouse.click(x + width + right, y + height + below);
    await page.keyboard.type(' Yes.');
  }
  await expect.poll(() => description.innerText()).toMatch(/ Yes\. Yes\.$/);
  await message.click();
  const title = (await page.getByRole('textbox', { name: 'Title' }).boundingBox()) ?? expect.fail();
  // Eight pixels below the title, which is the space above the first line of the description.
  await page.mouse.click(title.x + 8, title.y + title.height + 8);
  await page.keyboard.type('No. ');
  await expect.poll(() => description.innerText()).toContain('No. ');
  // An empty editor can still report a line break, hence the trim. None of the words may have
  // stayed in the message.
  expect((await message.innerText()).trim()).toBe('');
});

test('whoever presses behind an entry of a list, or just above it, writes on behind its words', async () => {
  const page = await openFor(INES, company);
  await page.goto(`${company.url}/tasks?taskId=901`);
  const entries = page.getByRole('textbox', { name: 'Description' }).getByRole('listitem');
  // The first press falls behind the words. The second lies 28 pixels above the lower edge, so for
  // an entry 24 high it is 4 above its top.
  for (const [text, right, below] of [
    ['Cool the gauge', 12, -8],
    ['Take the battery', -20, -28],
  ] as const) {
    const entry = entries.filter({ hasText: text }).getByRole('paragraph');
    const { x, y, width, height } = (await entry.boundingBox()) ?? expect.fail();
    await page.mouse.click(x + width + right, y + height + below);
    await page.keyboard.type(' Yes.');
    // The words must stand at the very end of this entry, behind its own text and exactly one
    // blank.
    expect(await entry.innerText()).toMatch(/\S Yes\.$/);
  }
});

test.each([
  ['Description', '<table><tr><td>Heron</td><td>120</td></tr></table>'],
  ['Message', '<ul><li>Heron</li></ul><p></p>'],
])('whoever begins "%s" with a pasted table or list writes on below it', async (name, html) => {
  const page = await openFor(INES, company);
  // A new task for each row, so that the pasted content is the first thing in the field.
  const { data } = await as(INES, 'POST', '/tasks/create', { title: 'Compare the boats', project_id: 43 });
  await page.goto(`${company.url}/tasks?taskId=${data.id}`);
  const field = page.getByRole('textbox', { name });
  await field.click();
  // An event made by a script inserts nothing by itself; the editor has to handle it. It goes to
  // the active element, so the click before it is needed.
  await page.evaluate((pasted) => {
    const clipboardData = new DataTransfer();
    clipboardData.setData('text/html', pasted);
    const event = new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true });
    document.activeElement?.dispatchEvent(event);
  }, html);
  await page.keyboard.type('Too dear');
  // The last paragraph holds these words and nothing else, so the caret has left the cell or the
  // entry. The list brings an empty paragraph along, whereas the table has none.
  await expect.poll(() => field.getByRole('paragraph').last().innerText()).toBe('Too dear');
});
