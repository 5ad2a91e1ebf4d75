/** Ines writes about her tasks while the network goes and colleagues ask for her. */
import { expect, onTestFinished, test } from 'vitest';
import { controlsOf } from '../standin/company/client';
import { openBrowser, startCompanyWithInterface } from './browser';
import { INES, sendSignIn } from './sign-in';

test('each text stands in its own task, once, whatever comes between', async () => {
  const company = await startCompanyWithInterface();
  // Registered as soon as there is something to stop, so that a failure in any later step still
  // cleans up.
  onTestFinished(company.stop);
  const { as, requests } = controlsOf(company.url);
  const { page, close } = await openBrowser();
  onTestFinished(close);
  await page.goto(`${company.url}/login`);
  await sendSignIn(page);
  await page.getByRole('button', { name: 'Open profile menu' }).waitFor();
  await page.goto(`${company.url}/tasks?taskId=902`);
  const title = (name: string) => page.getByRole('article').getByRole('heading', { level: 1, name });
  const text = page.getByRole('textbox', { name: 'Description' });
  // Moves the caret to the end first, so the words are added to what is there and replace nothing.
  const write = async (words: string) => {
    await text.press('ControlOrMeta+End');
    await page.keyboard.type(words);
  };

  await write(' He calls at noon.');
  // Sent straight to the company as a colleague, not through the page, which has to learn of the
  // new task by its notification.
  await as('owen.treharne@tarnfield.com', 'POST', '/tasks/create', {
    title: 'Dry the ropes',
    project_id: 43,
    member_ids: [101],
  });
  await page.getByRole('button', { name: /^Notifications, / }).click();
  // The other task is opened without waiting for the first text to be saved. This is the moment in
  // which the text could end up in the wrong description.
  await page.getByRole('button', { name: /^New: Owen Treharne assigned you a task/ }).click();
  await title('Dry the ropes').waitFor();
  expect(await text.innerText()).not.toContain('noon');

  // This cuts off only the browser. The requests made through `as` come from the test itself.
  await page.context().setOffline(true);
  await page.getByText('No internet connection. Please check your network.').waitFor();
  await write('Not in the sun.');
  await text.press('Escape');
  await page.getByText('This text is saved once there is a network again.').waitFor();
  await page.getByRole('button', { name: /^To do/ }).click();
  // Counted from zero, so this is the second button among the properties.
  const status = page.getByRole('dialog', { name: 'Properties' }).getByRole('button').nth(1);
  await status.click();
  await page.keyboard.press('2');
  await page.getByText("Couldn't change status").waitFor();
  // A status that could not be changed goes back to the old one, whereas the text written offline
  // is kept and sent later.
  expect(await status.innerText()).toBe('To do');
  await page.context().setOffline(false);

  type Answer = { data: { description: string } };
  const stored = async (task: string) => (await as<Answer>(INES, 'GET', `/tasks/${task}`)).data.description;
  // Polled, because saving begins only after the network has returned.
  await expect.poll(() => stored('SV-37')).toBe('Not in the sun.');
  // The pattern is anchored at both ends: the old beginning is still there, and the added sentence
  // is the last one.
  expect(await stored('SV-36')).toMatch(/^The crane needs .* He calls at noon\.$/);
  const saved = (await requests('/employee/tasks/*')).filter(({ method }) => method === 'PUT');
  // Two texts were written, so two requests may save them. A third would mean that one was sent
  // again.
  expect(saved).toHaveLength(2);
});
