/** A channel from its first day to its last, in the windows of two colleagues. */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Company } from '../standin/company';
import { controlsOf } from '../standin/company/client';
import { openFor, startCompanyWithInterface } from './browser';
import { INES } from './sign-in';

const OWEN = 'owen.treharne@tarnfield.com';

/**
 * Both tests share one company, so what the first one writes or deletes is still so in the second.
 */
let company: Company;
beforeAll(async () => {
  company = await startCompanyWithInterface();
});
afterAll(() => company?.stop());

/**
 * The name matches as a part of the label, so an entry is also found when its label says more than
 * the name of the chat.
 */
const entry = (page: Page, name: string) => page.getByLabel('Conversations').getByRole('button', { name });
/**
 * Exact, unlike `entry`: a longer label that merely contains these words does not count.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

async function open(email: string): Promise<Page> {
  const page = await openFor(email, company);
  await page.getByRole('link', { name: 'Chat' }).click();
  await entry(page, 'general').waitFor();
  return page;
}

test('both see a channel begin, change its name, lose a member and end', async () => {
  const [ines, owen] = [await open(INES), await open(OWEN)];
  await button(ines, 'Create Channel').click();
  await ines.getByPlaceholder('Enter Channel Name').fill('weir-cameras');
  await ines.keyboard.press('Enter');
  await ines.getByPlaceholder('Search employees...').fill('owen');
  await ines.keyboard.press('Enter');
  // This fault meets the first "Confirm Now" alone. The second press has to succeed with the name
  // and the member chosen before, since nothing is filled in again.
  await controlsOf(company.url).fault({ path: '/chat/create-group', status: 500 });
  await button(ines, 'Confirm Now').click();
  await ines.getByText('Failed to create channel. Please try again.').waitFor();
  await button(ines, 'Confirm Now').click();
  // Anyone who has made a channel writes in it at once.
  await ines.getByRole('textbox', { name: 'Message' }).and(ines.locator(':focus')).waitFor();
  // Owen has the channel open from here on, so the new name and his removal have to reach a window
  // that is showing it.
  await entry(owen, 'weir-cameras').click();

  await button(ines, 'Edit channel').click();
  await ines.getByLabel('Channel Name').fill('weir-films');
  await ines.keyboard.press('Enter');
  await owen.getByRole('heading', { name: 'weir-films' }).waitFor();

  await ines.getByRole('button', { name: /^Members/ }).click();
  // The name can stand in several places on the page, and `last` picks one of them. The pointer
  // rests there before the button for the removal is looked for.
  await ines.getByText('Owen Treharne').last().hover();
  await button(ines, 'Remove Owen Treharne').click();
  await owen.getByText('You were removed from "weir-films"').waitFor();
  // The notice alone is not enough: the channel must also leave the window in which Owen had it
  // open.
  await owen.getByRole('heading', { name: 'weir-films' }).waitFor({ state: 'detached' });

  await button(ines, 'Delete Channel').click();
  await ines.getByLabel('Type "DELETE" to confirm').fill('DELETE');
  await ines.keyboard.press('Enter');
  await ines.getByText('This channel has been deleted').waitFor();
});

test('a message is found, read in its place, passed on and answered', async () => {
  const [ines, owen] = [await open(INES), await open(OWEN)];
  await entry(ines, 'gauge-firmware').click();
  await button(ines, 'Find in chat').click();
  await ines.keyboard.type('drawing of the bracket');
  await ines.getByRole('button', { name: 'Show the message of Tomasz Wrona in the chat' }).click();
  // A locator is looked up anew at each use, so `found` still leads to this message after the
  // dialogs for forwarding have come and gone.
  const found = ines.getByRole('article').filter({ hasText: 'The drawing of the bracket' });
  // Before it is brought into sight the pointer would find it on its way there.
  await expect.poll(async () => (await found.boundingBox())?.y).toBeGreaterThan(0);
  await found.hover();

  await found.getByRole('button', { name: 'Forward' }).click();
  await ines.getByLabel('Search chats...').fill('owen');
  await ines.keyboard.press('Enter');
  await ines.getByPlaceholder('Add a message (optional)').fill('The old one.');
  await ines.keyboard.press('Enter');
  await ines.getByText('Forwarded to 1 chat').waitFor();
  await owen.getByLabel('Conversations').getByRole('button', { name: 'Ines Halvorsen' }).click();
  await owen.getByText('The old one.').first().waitFor();

  // The pointer has not been on the message since the forwarding, so it is brought back before the
  // tools are used.
  await found.hover();
  await found.getByRole('button', { name: /thread/i }).click();
  const thread = ines.getByRole('complementary', { name: 'Thread' });
  await thread.getByRole('textbox').fill('Who has the new one?');
  await ines.keyboard.press('Enter');
  await entry(owen, 'gauge-firmware').click();
  await owen.getByRole('tab', { name: 'Threads' }).click();
  await owen.getByText('Who has the new one?').waitFor();

  // Below the list of threads nobody reads what comes: they are told of it.
  const hear = async (message: string) => {
    // Sent through the API, so the window of Ines stays as it is. Owen has to be told by a notice,
    // which is looked for in the region of the notices and not in the chat.
    await controlsOf(company.url).as(INES, 'POST', '/chat/group/send', { group_id: 501, message });
    await owen.getByRole('region', { name: 'Notifications (F8)' }).getByText(message).waitFor();
  };
  await hear('The gate is open.');
  // Back among the messages, he must find the first one there too. He then opens its thread, which
  // covers them again before the second message comes.
  await owen.getByRole('tab', { name: 'Chat' }).click();
  // In a narrow window a thread lies over the messages as well.
  await owen.setViewportSize({ width: 1200, height: 800 });
  await owen.getByRole('article').getByText('The gate is open.').hover();
  await button(owen, 'Reply in thread').click();
  await hear('The lorry is here.');
});
