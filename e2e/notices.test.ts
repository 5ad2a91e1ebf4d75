/** An employee is told of what colleagues do, in the window or by the system, and a click leads to it. */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { type ApplicationAtCompany, launchAtCompany } from './at-company';
import { signIn } from './sign-in';

const HANA = 'hana.sakamoto@tarnfield.com';

let app: ApplicationAtCompany;

beforeEach(async () => {
  app = await launchAtCompany();
});
afterEach(() => app?.stop());

test('a message shows in the window, and by the system while the employee looks elsewhere', async () => {
  const main = await signIn(app);
  const chat = main.getByRole('link', { name: 'Chat' });
  const unread = async () => Number(/Unread: (\d+)/.exec((await chat.textContent()) ?? '')?.[1]);
  await expect.poll(unread).toBeGreaterThan(0);
  const before = await unread();
  const notices = main.getByRole('region', { name: 'Notifications (F8)' });
  const message = {
    message_id: 9,
    conversation_id: 'dm_101_103',
    sender_id: 103,
    sender_name: 'Owen Treharne',
    message_preview: 'The build is on the gauge, @101.',
  };
  // Told again until the live updates are there, and counted once.
  const isTold = async () => {
    await app.controls.emit('private-user_101', 'incoming_message', message);
    return notices.getByText('The build is on the gauge, @Ines Halvorsen.').isVisible();
  };
  await expect.poll(isTold).toBe(true);
  expect(await unread()).toBe(before + 1);
  await notices.getByRole('button', { name: 'Owen Treharne' }).click();
  await main.waitForURL('**#/chat');

  await main.getByRole('link', { name: 'Home' }).click();
  const { shell } = app;
  if (!shell) return;
  await main.evaluate(() => {
    document.hasFocus = () => false;
  });
  await app.controls.as(HANA, 'POST', '/chat/group/send', {
    group_id: 501,
    message: '@101 can we put 4.2.1 on it?',
  });
  await shell.actOnNotification('Hana Sakamoto mentioned you in #gauge-firmware', 'click');
  await main.waitForURL('**#/chat');
  // The message and the mention in it are one notice.
  expect(await shell.calls('Notification.show')).toHaveLength(1);
});
