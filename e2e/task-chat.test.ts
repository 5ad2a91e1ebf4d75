/** Two colleagues talk about a task beside it, and what is unread is the same in the rail, in the chat and at the server. */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Company } from '../standin/company';
import { controlsOf } from '../standin/company/client';
import { openFor, startCompanyWithInterface } from './browser';
import { INES } from './sign-in';

const HANA = 'hana.sakamoto@tarnfield.com';

let company: Company;
// One company serves all tests of this file, so what one writes may still be there for the next.
// The first clears its own task, the others work in another one, and each looks for words of its
// own.
beforeAll(async () => {
  company = await startCompanyWithInterface();
});
afterAll(() => company?.stop());

/**
 * A name is otherwise matched by part and without regard to case, so `exact` keeps out regions
 * whose names merely contain the word.
 */
const log = (page: Page) => page.getByRole('region', { name: 'Messages', exact: true });
const field = (page: Page) =>
  page.getByRole('complementary', { name: 'Task chat' }).getByRole('textbox', { name: 'Message' });

/** As a notice or a link leads there. */
const openTask = (page: Page, task: string) => page.goto(`${company.url}/tasks?taskId=${task}`);

/**
 * Waits for a first message, so it suits only tasks whose chat already has one; an empty chat
 * would let it time out.
 */
async function open(email: string, task: string): Promise<Page> {
  const page = await openFor(email, company);
  await openTask(page, task);
  await log(page).getByRole('article').first().waitFor();
  return page;
}

/**
 * Filling gives the field the focus, which is why Enter reaches it. It does not wait for the
 * server, so a caller who needs the message has to look for it.
 */
async function write(page: Page, text: string): Promise<void> {
  await field(page).fill(text);
  await page.keyboard.press('Enter');
}

/** Somebody works in another application. */
const setFocus = (page: Page, hasFocus: boolean) =>
  page.evaluate((has) => {
    // The event alone would not do: code that asks the document afterwards must get the same
    // answer. The replacement holds until the next call or until the page is loaded anew.
    document.hasFocus = () => has;
    window.dispatchEvent(new Event(has ? 'focus' : 'blur'));
  }, hasFocus);

test('what is said about a task counts once, until it is read by somebody who looks', async () => {
  const { as } = controlsOf(company.url);
  const [ines, hana] = [await open(INES, 'GF-118'), await open(HANA, 'GF-118')];
  /** Of all tasks in the rail, and of this one at the server. */
  const unread = async () => [
    (await ines.getByRole('link', { name: 'Tasks' }).innerText()).match(/\d+/)?.[0],
    (await as<{ data: { unread_chat_count: number } }>(INES, 'GET', '/tasks/GF-118')).data.unread_chat_count,
  ];
  // The rail counts 3 and this task counts 0, so the 3 belong to other tasks and must neither
  // vanish nor grow by reading here.
  await expect.poll(unread).toEqual(['3', 0]);

  await setFocus(ines, false);
  await write(hana, 'All twelve came back');
  await write(hana, 'Even number 7');
  // The message is already visible to Ines, but her page has no focus, so it must still count as
  // unread.
  await log(ines).getByText('Even number 7').waitFor();
  // Two messages, each counted once: 3 + 2 = 5 in the rail, 0 + 2 = 2 at the server.
  await expect.poll(unread).toEqual(['5', 2]);
  await setFocus(ines, true);
  // The return of the focus is enough to read them, without a click, and only these two are taken
  // off: 5 - 2 = 3.
  await expect.poll(unread).toEqual(['3', 0]);

  // An unsent text belongs to its task. Going to another address loads the page anew, so the text
  // has to outlast that as well, and must not turn up beside the other task.
  await field(ines).fill('Then I will');
  await openTask(ines, 'RB-241');
  await log(ines).getByText('Found it.').waitFor();
  // Trimmed, since an empty editor may still answer with a line break.
  expect((await field(ines).innerText()).trim()).toBe('');
  await openTask(ines, 'GF-118');
  await field(ines).getByText('Then I will').waitFor();

  await hana.getByRole('button', { name: 'Chat options' }).click();
  await hana.getByRole('menuitem', { name: 'Clear chat for everyone' }).click();
  await hana.getByRole('button', { name: 'Clear for everyone' }).click();
  // Both are checked: the one who clears the chat, and the one who merely has it open.
  for (const page of [hana, ines]) await page.getByText('Welcome to Task Chat').waitFor();
});

test('anyone who edits a message begins the next one while the server still saves', async () => {
  const ines = await open(INES, 'RB-241');
  await write(ines, 'Number 8 as well');
  // The locator searches anew each time it is used. After the edit the text no longer matches,
  // which is why the changed message is looked up by its new words further down.
  const message = log(ines).getByRole('article').filter({ hasText: 'Number 8 as well' });
  await message.hover();
  await message.getByRole('button', { name: 'More actions' }).click();
  await ines.getByRole('menuitem', { name: 'Edit' }).click();
  await ines.getByRole('textbox', { name: 'Edit message' }).fill('Number 9 as well');
  // Set after the message was written, so that the delay is there for the edit.
  await controlsOf(company.url).fault({ path: '/tasks/*/chat/*', delayMs: 500 });
  await ines.keyboard.press('Enter');
  // 21 keys at 50 ms take about a second, twice as long as the delayed save. So the typing begins
  // while the server is still busy and goes on past its answer, and the focus has to be in the
  // chat field from the first key to the last.
  await ines.keyboard.type('Shall we count again?', { delay: 50 });
  await log(ines).getByText('Number 9 as well').waitFor();
  await field(ines).getByText('Shall we count again?').waitFor();

  // Something else of the task is pressed in the middle of the message.
  await ines.getByRole('button', { name: 'Copy link' }).click();
  // Nobody clicks into the field before this. The button must have given the focus back, with the
  // caret at the end, or the words would go astray.
  await ines.keyboard.type(' By noon.', { delay: 50 });
  await field(ines).getByText('Shall we count again? By noon.').waitFor();

  // So is another screen, as to answer somebody, and Back leads to the message again.
  await ines.getByRole('link', { name: 'Chat' }).click();
  await ines.getByRole('button', { name: 'Hana Sakamoto' }).first().waitFor();
  await ines.goBack();
  await field(ines).getByText('Shall we count again? By noon.').waitFor();
  // The same holds after Back: the text is there again, and so are the focus and the caret.
  await ines.keyboard.type(' With lamps.', { delay: 50 });
  await field(ines).getByText('Shall we count again? By noon. With lamps.').waitFor();
});

test('whoever left a task before its message failed sees that in the list, until it is sent', async () => {
  const ines = await open(INES, 'RB-241');
  // The half second before the failure leaves time to go away from the task, so that the error
  // arrives when its chat is no longer shown.
  await controlsOf(company.url).fault({ path: '/chat/send', status: 500, delayMs: 500 });
  await write(ines, 'Bring both lamps');
  await ines.getByRole('link', { name: 'Tasks' }).click();
  // Only a description of where to look; it is searched for at the click, which waits until the
  // mark appears, and again at the end, when it has to be gone.
  const mark = ines.getByRole('img', { name: 'Not sent' });
  await mark.click();
  // That this button is found shows that the mark leads to the task whose message failed.
  await log(ines).getByRole('button', { name: 'Retry' }).click();
  await ines.getByRole('link', { name: 'Tasks' }).click();
  await mark.waitFor({ state: 'detached' });
});
