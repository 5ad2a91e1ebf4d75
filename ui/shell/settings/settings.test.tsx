/*
 * Renders the settings page against a `/profile` endpoint answered by `serve`, and checks what the
 * page sends, shows and keeps. A test signs in, sets what the next save gets, acts as the employee
 * would and then reads the sent requests. Reading and saving share one path, so the handlers tell
 * them apart by the method of the last entry in `sent`. Most tests use `open`, whose session stays
 * as it was; those that need a save to come back to the page render `Settings`, which follows the
 * store.
 */
import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { MemoryRouter } from 'react-router';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { useStore } from 'zustand';
import type { DesktopBridge } from '../../../bridge';
import { getNotificationChoices } from '../../core/notifications/choices';
import { AuthContext } from '../../core/session/context';
import { profile, Refused, type SentRequest, serve, signedIn } from '../../core/session/fixtures';
import { createSession, sessionStore } from '../../core/session/session';
import type { AuthContextValue } from '../../core/session/types';
import { TimezoneProvider } from '../../core/time';
import { SettingsPage } from '../SettingsPage';

// The page is tested without its bar, so that queries by role and name find the controls of the
// settings alone.
vi.mock('../TopBar', () => ({ TopBar: () => null }));

/**
 * Has to run before the page is rendered: the token goes into the storage and the profile into the
 * session.
 */
function signIn(): void {
  localStorage.setItem('authToken', '1|first');
  createSession().setAuth(signedIn(1));
}

/**
 * Without a tab the address is `/settings`; `open('notifications')` leads to
 * `/settings?tab=notifications`. The session in the context is a fixed object, so a save does not
 * change what the page gets from it.
 */
function open(tab = ''): void {
  signIn();
  const session = signedIn(1) as unknown as AuthContextValue;
  render(
    <MemoryRouter initialEntries={[`/settings${tab && `?tab=${tab}`}`]}>
      <TimezoneProvider>
        <AuthContext value={session}>
          <SettingsPage />
        </AuthContext>
      </TimezoneProvider>
    </MemoryRouter>,
  );
}

/** The same for the session of the page, which changes. */
function Settings() {
  // Each change of the store renders the page again with the new profile, as a save needs to show
  // its result.
  const state = useStore(sessionStore);
  return (
    <AuthContext value={state as unknown as AuthContextValue}>
      <SettingsPage />
    </AuthContext>
  );
}

/**
 * What a save gets. The handler reads it when the request comes, so a test can refuse the first
 * attempt and accept the second by assigning it in between.
 */
let answer: unknown;
/**
 * The handlers look at its last entry to learn which request they are answering, so a request must
 * be entered before its handler runs.
 */
let sent: SentRequest[];

beforeEach(() => {
  answer = { success: true, data: { id: 3, name: 'Ines', profile_image: null } };
  // What is saved cannot be read again.
  sent = serve({ '/profile': () => (sent.at(-1)?.method === 'GET' ? new Refused(502) : answer) });
});
// A token, a chosen time zone or a desktop bridge left behind would reach the next test.
afterEach(() => {
  vi.unstubAllGlobals();
  localStorage.clear();
  delete window.rivive;
});

/**
 * The bodies of the saves, in the order sent. It reads `sent` anew at each call, so it also works
 * where a test has put its own server in place.
 */
const changes = () => sent.filter(({ method }) => method === 'PUT').map(({ body }) => body);

test('a refused name stays as it was typed, and is sent again alone', async () => {
  answer = new Refused(422, { message: 'Not saved.', errors: { name: ['This name is taken.'] } });
  open();
  const name = screen.getByLabelText<HTMLInputElement>('Name');
  // Typing goes on at the end of the field, so "Ines Halvorsen" becomes "Ines Halvorsen-Pike", and
  // Enter sends the form.
  await userEvent.type(name, '-Pike{Enter}');
  await screen.findByText('This name is taken.');
  expect(name.value).toBe('Ines Halvorsen-Pike');
  expect(name.getAttribute('aria-invalid')).toBe('true');

  answer = { success: true, data: { id: 3, name: 'Ines Halvorsen-Pike', profile_image: null } };
  await userEvent.click(screen.getByRole('button', { name: 'Save' }));
  await waitFor(() => expect(screen.queryByText('This name is taken.')).toBeNull());
  // The refused attempt counts too, hence two. Neither body may hold a field that was not changed.
  expect(changes()).toEqual(Array(2).fill({ name: 'Ines Halvorsen-Pike' }));
});

test('a saved profile shows what was saved, also where it cannot be read again', async () => {
  signIn();
  // The server spells the name its own way, and leaves out `profile_image`, which
  // `useProfileChange` then does not touch.
  answer = { success: true, data: { id: 3, name: 'Ines Berg' } };
  render(<Settings />, { wrapper: MemoryRouter });
  await userEvent.type(screen.getByLabelText('Tagline'), 'On the river ');
  const name = screen.getByLabelText<HTMLInputElement>('Name');
  await userEvent.clear(name);
  await userEvent.type(name, 'ines berg{Enter}');
  // The field takes over the server's "Ines Berg" in place of the typed "ines berg". Reading the
  // profile again fails with 502 here, so the name can come only from the answer to the save.
  await waitFor(() => expect(name.value).toBe('Ines Berg'));
  // Whoever writes on does so behind the blank.
  expect(screen.getByLabelText<HTMLInputElement>('Tagline').value).toBe('On the river ');
  // The blank at the end of the tagline is still in the field, but does not count as something to
  // save.
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Save' }).disabled).toBe(true);
  expect(JSON.parse(localStorage.getItem('employee') ?? '')).toMatchObject({ name: 'Ines Berg' });
});

test('a tagline that was saved in another window is replaced only by whoever has seen it', async () => {
  // The server's tagline differs from the one this session began with, as if another window had
  // saved it.
  const there = profile(1);
  there.employee.profile_tagline = 'In the office';
  sent = serve({
    '/profile': () => (sent.at(-1)?.method === 'GET' ? { success: true, data: there } : answer),
  });
  open();
  await userEvent.type(screen.getByLabelText('Tagline'), 'On the river{Enter}');
  await screen.findByText('Changed elsewhere meanwhile to “In the office”. Save again to replace it.');
  // The first attempt only read the profile and stopped at the difference. The second one, made
  // with the warning in view, sends the tagline.
  expect(changes()).toEqual([]);
  await userEvent.click(screen.getByRole('button', { name: 'Save' }));
  await waitFor(() => expect(changes()).toEqual([{ profile_tagline: 'On the river' }]));
});

test('a tagline that was saved though its answer was lost is no other one', async () => {
  const there = profile(1);
  sent = serve({
    '/profile': () => {
      const { method, body } = sent.at(-1) ?? {};
      if (method === 'GET') return { success: true, data: there };
      // The server keeps the change and then answers 504, so the page sees a failure although the
      // tagline was saved.
      Object.assign(there.employee, body);
      return new Refused(504);
    },
  });
  open();
  const tagline = screen.getByLabelText('Tagline');
  await userEvent.type(tagline, 'On the river{Enter}');
  await waitFor(() => expect(changes()).toHaveLength(1));
  // The server now holds "On the river", which is not what the session knows but is what this page
  // sent. It must therefore pass without a warning, and the longer tagline goes out at the first
  // attempt.
  await userEvent.type(tagline, ' again{Enter}');
  await waitFor(() => expect(changes().at(-1)).toEqual({ profile_tagline: 'On the river again' }));
});

test('a tagline that was saved while somebody looked at another tab is no other one', async () => {
  signIn();
  const there = profile(1);
  // The promise runs its function at once, so `finish` is the real resolver before anything calls
  // it; the empty function only gives it a first value.
  let finish = () => {};
  const isSaved = new Promise<void>((resolve) => {
    finish = resolve;
  });
  sent = serve({
    '/profile': async () => {
      const { method, body } = sent.at(-1) ?? {};
      if (method === 'GET') return { success: true, data: there };
      // Holds the save open until the test calls `finish`, which leaves time to change the tab.
      await isSaved;
      Object.assign(there.employee, body);
      return { success: true, data: there.employee };
    },
  });
  render(<Settings />, { wrapper: MemoryRouter });
  await userEvent.type(screen.getByLabelText('Tagline'), 'On the river{Enter}');
  await waitFor(() => expect(changes()).toHaveLength(1));
  await userEvent.click(screen.getByRole('tab', { name: 'Workspaces' }));
  finish();
  // The answer arrives while the form is not on the screen. Going back before the store has it
  // would test another case.
  await waitFor(() =>
    expect(sessionStore.getState().profileData?.employee.profile_tagline).toBe('On the river'),
  );
  await userEvent.click(screen.getByRole('tab', { name: 'Preferences' }));
  await userEvent.type(screen.getByLabelText('Tagline'), ' again{Enter}');
  await waitFor(() => expect(changes().at(-1)).toEqual({ profile_tagline: 'On the river again' }));
});

test('another time zone holds here at once, also while the company cannot be told', async () => {
  // The server refuses the change, yet the button and the storage must show the new zone without
  // waiting for it.
  answer = new Refused(503);
  open();
  await userEvent.click(screen.getByRole('button', { name: /^Time zone: Automatic/ }));
  await userEvent.keyboard('Asia/Kolkata{Enter}');
  expect(screen.getByRole('button', { name: 'Time zone: Mumbai / Delhi, India (GMT+5:30)' })).toBeTruthy();
  expect(localStorage.getItem('vereda_zerirari_vezuvive')).toBe('"Asia/Kolkata"');
  const again = await screen.findByRole('button', { name: 'Try again' });

  answer = { success: true, data: { id: 3, name: 'Ines', profile_image: null } };
  await userEvent.click(again);
  await waitFor(() => expect(screen.queryByRole('button', { name: 'Try again' })).toBeNull());
  // The failed attempt and the repeated one carry the same single field.
  expect(changes()).toEqual(Array(2).fill({ timezone: 'Asia/Kolkata' }));
});

test('a new password is sent only when it was typed twice', async () => {
  open();
  await userEvent.click(screen.getByRole('button', { name: 'Change password' }));
  await userEvent.type(screen.getByLabelText('Current password'), 'kessock');
  await userEvent.type(screen.getByLabelText('New password'), 'ardle-bridge');
  // "ardle" against "ardle-bridge": Enter must show the mismatch and send nothing.
  await userEvent.type(screen.getByLabelText('New password again'), 'ardle{Enter}');
  expect(screen.getByText('Passwords do not match.')).toBeTruthy();
  expect(changes()).toEqual([]);
  // These keys go to whatever has the focus, so the test also needs the focus to stay in the last
  // field, where "ardle" becomes "ardle-bridge".
  await userEvent.keyboard('-bridge{Enter}');
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  expect(changes()).toEqual([
    { current_password: 'kessock', password: 'ardle-bridge', password_confirmation: 'ardle-bridge' },
  ]);
});

test('notifications are switched off one by one or all together', async () => {
  open('notifications');
  await userEvent.click(screen.getByRole('switch', { name: /^Reactions/ }));
  // Switching one kind off leaves the others as they were.
  expect(getNotificationChoices()).toMatchObject({ reaction: false, mention: true });
  await userEvent.click(screen.getByRole('switch', { name: /^Mute everything/ }));
  expect(getNotificationChoices().muteAll).toBe(true);
  // While everything is muted, the single switches cannot be used.
  expect(screen.getByRole<HTMLInputElement>('switch', { name: /^Mentions/ }).disabled).toBe(true);
});

test('the employee learns that the system shows no notifications of the desktop application', async () => {
  // The question itself succeeds; it is the answer that says no.
  const getPermission = async () => ({ success: true, isAllowed: false });
  const done = async () => ({ success: true });
  const tracking = { setToken: done, setSettings: done, setStorageSettings: done };
  // The bridge has to be there before the page is rendered, so that the page finds a desktop from
  // the start.
  window.rivive = { notification: { getPermission }, tracking } as unknown as DesktopBridge;
  open('notifications');
  await screen.findByText(/^Your system refuses notifications/);
});

test('the links to the website and the mail program open outside', async () => {
  const openExternal = vi.fn(async (_address: string) => ({ success: true }));
  open('workspaces');
  window.rivive = { shell: { openExternal } } as unknown as DesktopBridge;
  await userEvent.click(screen.getByRole('button', { name: 'Create on the website' }));
  await userEvent.click(screen.getByRole('tab', { name: 'Referrals' }));
  const link = screen.getByLabelText<HTMLInputElement>('Your referral link').value;
  await userEvent.click(screen.getByRole('button', { name: 'See what it opens' }));
  await userEvent.click(screen.getByRole('button', { name: 'Send by email' }));
  // The calls come in the order of the clicks: website, referral link, mail.
  const [created, referral, mail] = openExternal.mock.calls.map(([address]) => address);
  expect(created).toMatch(/\/new-workspace$/);
  expect(referral).toBe(link);
  expect(mail).toMatch(/^mailto:\?subject=.*&body=.*/);
  // The link is encoded within the mail address, so it can be found only after decoding.
  expect(decodeURIComponent(`${mail}`)).toContain(link);
});

test('a typed name waits for anyone who comes back to it, until it is saved or given up', async () => {
  open();
  const go = (tab: string) => userEvent.click(screen.getByRole('tab', { name: tab }));
  // Looks the field up at each call, because changing the tab removes it and coming back makes a
  // new one.
  const name = () => screen.getByLabelText<HTMLInputElement>('Name').value;
  await userEvent.type(screen.getByLabelText('Name'), '-Pike');
  await go('Workspaces');
  expect(screen.queryByLabelText('Name')).toBeNull();
  await go('Preferences');
  expect(name()).toBe('Ines Halvorsen-Pike');
  await userEvent.click(screen.getByRole('button', { name: 'Cancel' }));
  // Cancel gives up the draft that outlived the change of tabs, and the saved name returns.
  expect(name()).toBe('Ines Halvorsen');
});
