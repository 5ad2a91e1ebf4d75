/** What concerns the employee reaches the bell, and the top bar finds people, tasks and messages, all by keyboard. */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type ApplicationAtCompany, launchAtCompany } from './at-company';
import { untilOn } from './screens';
import { INES, signIn } from './sign-in';

let app: ApplicationAtCompany;

beforeAll(async () => {
  app = await launchAtCompany();
});
// If the launch failed, nothing was assigned, and the optional call keeps that first error the one
// reported.
afterAll(() => app?.stop());

test('a mention is read in the bell, and a search leads on from there', async () => {
  const main = await signIn(app);
  const { as, setWorkspace } = app.controls;
  // Asks the server and not the page, so that the bell's label can be compared with what the
  // company has stored.
  const unread = async () => {
    type Answer = { data: { unread_count: number } };
    return (await as<Answer>(INES, 'GET', '/chat/activities/unread-count')).data.unread_count;
  };
  // Taken as a starting point, so the test does not depend on how many activities the demo company
  // begins with.
  const before = await unread();
  const bell = (count: number) => main.getByRole('button', { name: `Notifications, ${count} new` });
  await bell(before).waitFor();

  const mention = { group_id: 501, message: '@101 the build is on the gauge.' };
  await as('owen.treharne@tarnfield.com', 'POST', '/chat/group/send', mention);
  // The name holds the count, so this waits until the mention has reached the page before it opens
  // the bell by keyboard.
  await bell(before + 1).press('Enter');
  await main.getByRole('button', { name: /^New: Owen Treharne mentioned you in gauge-firmware/ }).waitFor();
  await main.keyboard.press('ArrowDown');
  await main.keyboard.press('Enter');
  await untilOn(main, 'Chat');
  // An earlier mention stands above it: anyone who has read one in its chat need not be told of it.
  await bell(before - 1).waitFor();
  // With 3 unread before, the mention makes 4, and opening the chat reads two of them, which
  // leaves 2.
  await expect.poll(unread).toBe(before - 1);

  await main.keyboard.press('Alt+1');
  await untilOn(main, 'Dashboard');
  await main.keyboard.press('Control+f');
  await main.keyboard.type('crane');
  await main.getByRole('option', { name: /The crane for Ardle Bridge is confirmed/ }).waitFor();
  await main.keyboard.press('Enter');
  await untilOn(main, 'Tasks');
  expect(main.url()).toMatch(/#\/tasks\?taskId=902$/);
  // No Enter follows this time: typing alone must carry the words into the address of the task
  // list.
  await main.keyboard.press('Control+f');
  await main.keyboard.type('weir');
  await main.waitForURL(/#\/tasks\?search=weir$/);

  const announcement = { title: 'The plan has changed', description: 'Come at seven.' };
  await as('meera.deshpande@godavari-rivers.example', 'POST', '/announcements', announcement);
  // The page is not reloaded, so finding the button under its new name shows that the change
  // reached it live.
  await setWorkspace({ id: 12, name: 'Tarnfield Gauges' });
  await main.getByRole('button', { name: 'Workspace: Tarnfield Gauges' }).click();
  await main.getByRole('menuitemradio', { name: 'Godavari Rivers Unread: 3' }).waitFor();
});
