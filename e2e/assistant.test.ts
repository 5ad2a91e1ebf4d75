/** A question to the assistant that becomes a task, a report that it writes, and an answer in a chat that a colleague reads. */
import { readFile } from 'node:fs/promises';
import type { Page } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import { controlsOf } from '../standin/company/client';
import { openFor, startCompanyWithInterface } from './browser';
import { INES } from './sign-in';

test('the assistant adds a task and tells of it once it may, is found again, writes a report, and answers where it is tagged', async () => {
  const company = await startCompanyWithInterface();
  onTestFinished(() => company.stop());
  const controls = controlsOf(company.url);
  // There is no briefing at night, whenever this runs.
  const timezoneId = new Date().getUTCHours() < 12 ? 'Asia/Tokyo' : 'Etc/UTC';
  // At 03:00 UTC the page's clock shows 12:00 in Tokyo, and at 20:00 UTC it shows 20:00. Between
  // them the two zones keep it from 09:00 to midnight.
  const ines = await openFor(INES, company, { timezoneId });
  // Reads the titles from the requests that the company received, so a task created twice would
  // appear twice.
  const created = async () =>
    (await controls.requests('/tasks/create')).map(({ body }) => (body as { title: string }).title);

  // The briefing of the day comes first.
  await ines.getByRole('link', { name: 'Rivive' }).click();
  await ines.getByRole('button', { name: 'Good response' }).waitFor();
  await ines.keyboard.press('Control+Shift+O');
  await ines
    .getByRole('textbox', { name: 'Message' })
    .fill('Add a task to call the harbour tomorrow and tell Hana');
  await ines.keyboard.press('Enter');
  const approve = ines.getByRole('button', { name: 'Approve all' });
  await approve.waitFor();
  // Nothing may be created while the approval is still open.
  expect(await created()).toEqual([]);
  // A double click must approve once: the list of created tasks below holds a single title.
  await approve.dblclick();
  // Typed without a click into any field, so it arrives only if the focus has gone to the message
  // box by itself.
  await ines.keyboard.type('Thanks');
  await ines.getByRole('button', { name: 'Undo' }).waitFor();
  expect(await ines.getByRole('textbox', { name: 'Message' }).inputValue()).toBe('Thanks');
  expect(await created()).toEqual(['call the harbour']);
  const told = { receiver_id: 105, message: 'I have a new task tomorrow: call the harbour.' };
  const sent = async () => (await controls.requests('/chat/send')).map(({ body }) => body);
  // Comparing the whole list also shows that Hana was told once and nobody else was written to.
  await expect.poll(sent).toEqual([told]);

  await ines.getByRole('button', { name: 'Good response' }).waitFor();
  await ines.reload();
  // After the reload the conversation is opened from the list, and both the question and the note
  // of the created task must come back.
  await ines.getByRole('complementary').getByRole('listitem').first().getByRole('button').first().click();
  await ines.getByRole('article', { name: 'You' }).getByText('and tell Hana').waitFor();
  await ines.getByText('Created "call the harbour"').waitFor();

  const report = { title: 'Отчёт', format: 'pdf', content_markdown: 'The **harbour** was called. 👍' };
  // Lines up two answers of the model: a call that creates the document, then the closing words.
  await controls.model({ calls: [{ name: 'create_document', arguments: report }] }, { text: 'Here it is.' });
  await ines.getByRole('textbox', { name: 'Message' }).fill('Write a report about it');
  await ines.keyboard.press('Enter');
  const save = () => ines.getByRole('button', { name: 'Download PDF' }).click();
  // The wait for the download is set up before the click, since an event that came earlier would
  // be missed.
  const [file] = await Promise.all([ines.waitForEvent('download'), save()]);
  expect(file.suggestedFilename()).toBe('Отчёт.pdf');
  // Read as latin1, each byte becomes one character, so binary parts do no harm, and the s flag
  // lets the pattern run across line breaks. The asterisks are gone from the text, and of the
  // emoji only the space before it is left.
  expect(await readFile(await file.path(), 'latin1')).toMatch(
    /^%PDF.*\(The harbour was called\. \) Tj.*%%EOF$/s,
  );

  const mateus = await openFor('mateus.barreto@tarnfield.com', company);
  const openChat = async (page: Page, name: string) => {
    await page.getByRole('link', { name: /^Chat/ }).click();
    await page.getByLabel('Conversations').getByRole('button', { name }).click();
  };
  await openChat(mateus, 'Ines Halvorsen');
  await openChat(ines, 'Mateus Barreto');
  const write = async (text: string) => {
    const chat = ines.getByRole('region', { name: 'Mateus Barreto' });
    await chat.getByRole('textbox', { name: 'Message' }).click();
    await ines.keyboard.type(text);
    await ines.keyboard.press('Enter');
    // Waits until the message stands in the chat, so the steps that follow do not overtake it.
    await chat.getByText(text).waitFor();
  };
  await write('@rivive who is Hana?');
  await mateus.getByText('1 reply').click();
  const thread = mateus.getByRole('complementary', { name: 'Thread' });
  await thread.getByText('Hana Sakamoto').first().waitFor();

  // Written without a network, and sent by the next page.
  await ines.context().setOffline(true);
  await write('@rivive who is Leila?');
  // Leaves the page while it is still offline. Were the network back first, the old page could
  // send the message itself, and nothing would be shown about the next one.
  await ines.goto('about:blank');
  await ines.context().setOffline(false);
  await ines.goto(company.url);
  // The first question has one reply too, so the answer to the second stands under the second such
  // button.
  await mateus.getByText('1 reply').nth(1).click();
  await thread.getByText('Leila Farrokh').first().waitFor();
});
