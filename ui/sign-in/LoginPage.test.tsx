/*
 * Drives the sign-in screen as a person would, by typing, clicking and pressing Enter. It covers
 * refusals, the takeover from another device, the forgotten password, the remembered employee and
 * an update of the app. `serve` answers the requests and records them, and `mockDesktop` plays the
 * desktop app where a test needs one. Many checks look at the focus or at the number and order of
 * requests, because these are part of what the screen promises.
 */
import { act, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { fire } from '../core/events';
import { mockDesktop } from '../core/mock-desktop';
import { AuthProvider, useAuthContext } from '../core/session';
import { INES, profile, Refused, serve } from '../core/session/fixtures';
import { setRouter } from '../core/window/navigation';
import { LoginPage } from './LoginPage';
// The screen loads these on demand. Here they are ready, so that no test races their first load on a busy machine.
import './DeviceVerification';
import './reset/PasswordReset';
import '../core/controls/OfferCard';
import './UpdateScreen';

// Nothing here waits for the overlay to have been seen.
vi.mock('../core/request', async (original) => ({ ...(await original<object>()), sleep: async () => {} }));

/**
 * The flag behind "Remember me". The tests plant 'true' here to have the form filled, and expect
 * the entry to be gone once someone is forgotten.
 */
const REMEMBER = 'voriro_vazezoze_zu';
const went = vi.fn();

// Set once for the whole file. The wrapper passes on the target alone, so the checks need not name
// any options of the navigation.
setRouter({ navigate: (to) => went(to) });

// The desktop bridge hangs on `window` and would turn the next test into one that runs in the
// desktop app.
afterEach(() => {
  vi.unstubAllGlobals();
  vi.clearAllMocks();
  localStorage.clear();
  delete window.rivive;
});

const open = async () => {
  render(<LoginPage />, { wrapper: AuthProvider });
  // What was remembered is loaded first.
  await act(async () => {});
  return userEvent.setup();
};
const field = (label: string) => screen.getByLabelText<HTMLInputElement>(label);
const refused = (message: string, more: object = {}) =>
  new Refused(422, { success: false, message, ...more });
const accepted = { success: true, token: '7|abc', employee: { ...INES, company_id: 1 } };

/**
 * Enter in the password field submits the form, so no button has to be found.
 */
async function signIn(user: ReturnType<typeof userEvent.setup>, password = 'kessock-weir') {
  await user.type(field('Email Address'), INES.email);
  await user.type(field('Password'), `${password}{Enter}`);
}

it('says why a sign-in was refused and keeps what was typed', async () => {
  serve({ '/login': refused('The email or password is incorrect.') });
  const user = await open();
  expect(document.activeElement).toBe(field('Email Address'));
  await signIn(user, 'wrong');
  expect((await screen.findByRole('alert')).textContent).toBe('The email or password is incorrect.');
  expect([field('Email Address').value, field('Password').value]).toEqual([INES.email, 'wrong']);
  // The address was probably right, so after the refusal the cursor waits in the password field.
  expect(document.activeElement).toBe(field('Password'));
  expect(went).not.toHaveBeenCalled();
});

/**
 * Swaps between work and the sign-in with the token, so that losing the session brings up a new
 * sign-in page.
 */
const Screen = () => (useAuthContext().token ? 'At work' : <LoginPage />);

it('says that the session has expired where it takes its place', async () => {
  localStorage.setItem('authToken', '7|abc');
  serve({});
  render(<Screen />, { wrapper: AuthProvider });
  expect(screen.getByText('At work')).toBeTruthy();
  // Ends the session while no sign-in page is mounted. The one that appears afterwards still has
  // to know the reason.
  act(() => fire('auth:unauthorized'));
  expect((await screen.findByRole('alert')).textContent).toBe('Session expired. Please login again.');
  expect(document.activeElement).toBe(field('Email Address'));
});

it('asks a second time whether a person is there before it says so', async () => {
  const sent = serve({ '/login': refused('Low score.', { error_code: 'RECAPTCHA_FAILED' }) });
  const user = await open();
  await signIn(user);
  await screen.findByText("We couldn't confirm you're human. Please wait a moment and try again.");
  // The first refusal is followed by a single silent retry. The message appears when that one is
  // refused too.
  expect(sent).toHaveLength(2);
});

it('takes over from another device with the mailed code', async () => {
  // Handed out one by one: the first code is refused, the second accepted.
  const codes = [refused('no', { error_code: 'OTP_INVALID' }), accepted];
  const sent = serve({
    '/login': refused('Signed in elsewhere.', {
      error_code: 'DEVICE_CONFLICT',
      challenge_token: 'c-1',
      otp_expires_in: 630,
      active_session: { platform_label: 'Windows', device_name: 'KILN-LANE-04' },
    }),
    '/login/force-other-device': () => codes.shift(),
    '/profile': { success: true, data: profile(1) },
  });
  const user = await open();
  await signIn(user);
  await screen.findByText(/already signed in on Windows \(KILN-LANE-04\)/);
  // 630 seconds are 10.5 minutes, rounded to 11.
  expect(screen.getByText('Code expires in 11 minutes.')).toBeTruthy();
  // Nothing is clicked before typing, so this works only if the first box already has the focus.
  // The same holds for the second code, after the boxes were emptied.
  await user.keyboard('000000{Enter}');
  await screen.findByText('Incorrect code. Please re-enter.');
  expect(document.activeElement).toBe(field('Digit 1'));
  await user.keyboard('419337{Enter}');
  await vi.waitFor(() => expect(went).toHaveBeenCalledWith('/'));
  // The last of the two requests. Address and password are sent again along with the challenge, so
  // the page has to keep them while the code is asked for.
  expect(sent.filter(({ path }) => path.endsWith('other-device')).at(-1)?.body).toMatchObject({
    email: INES.email,
    password: 'kessock-weir',
    challenge_token: 'c-1',
    otp: '419337',
  });
});

it('leads through a forgotten password and keeps the new one while the code is mended', async () => {
  const sent = serve({ '/reset-password': refused('The code is incorrect.') });
  const user = await open();
  await user.type(field('Email Address'), INES.email);
  await user.click(screen.getByText('Forgot Password?'));
  await screen.findByText('Forgot Password');
  // The address came along from the sign-in form, so Enter alone sends for the code.
  await user.keyboard('{Enter}');
  await screen.findByText('A 6-digit code has been sent to your email.');
  await user.keyboard('123456{Enter}');
  // Seven characters, one too few. The length is complained about first, although the two fields
  // differ as well.
  await user.type(field('New Password'), 'kessock');
  await user.type(field('Confirm Password'), 'kessock-2{Enter}');
  expect(screen.getByRole('alert').textContent).toBe('Password must be at least 8 characters.');
  // Typing goes on at the end, so the field now holds "kessock-3": long enough, but not the
  // "kessock-2" of the second field.
  await user.type(field('New Password'), '-3{Enter}');
  expect(screen.getByRole('alert').textContent).toBe('Passwords do not match.');
  // Takes the 3 away and puts a 2 in its place, so both fields agree and the request goes out.
  await user.type(field('New Password'), '{Backspace}2{Enter}');
  await screen.findByText('The code is incorrect.');
  await user.click(screen.getByText('Back'));
  await user.keyboard('654321{Enter}');
  expect(field('New Password').value).toBe('kessock-2');
  // Two requests in all. The checks of the password sent nothing, and a code is not sent when it
  // is entered but together with the new password.
  expect(sent.map(({ path }) => path)).toEqual(['/forgot-password', '/reset-password']);
});

// Without the flag the desktop app is still asked once, but what it returns stays out of the form.
it.each([
  { flag: 'true', email: INES.email },
  { flag: null, email: '' },
])('fills the form when the flag is $flag with "$email"', async ({ flag, email }) => {
  if (flag) localStorage.setItem(REMEMBER, flag);
  const loadCredentials = vi.fn(async () => ({ success: true, email: INES.email, password: 'kessock-weir' }));
  mockDesktop({ auth: { loadCredentials } });
  await open();
  expect(loadCredentials).toHaveBeenCalledOnce();
  expect(field('Email Address').value).toBe(email);
  expect(field('Remember me').checked).toBe(flag === 'true');
});

it('leaves what is being typed and chosen when the remembered employee is known late', async () => {
  localStorage.setItem(REMEMBER, 'true');
  // Keeps the `resolve` of the pending promise, so the test decides when the saved credentials
  // arrive.
  let load: (saved: object) => void = () => {};
  mockDesktop({ auth: { loadCredentials: () => new Promise((resolve) => (load = resolve)) } });
  const user = await open();
  await user.type(field('Email Address'), 'owen@');
  await user.click(field('Remember me'));
  // The answer comes after the person has typed an address and cleared the box, and changes
  // neither of them.
  await act(async () => load({ success: true, email: INES.email, password: 'kessock-weir' }));
  expect(field('Remember me').checked).toBe(false);
  expect([field('Email Address').value, field('Password').value]).toEqual(['owen@', '']);
});

it('never shows a remembered password, nor keeps the next person at this computer for the last one', async () => {
  localStorage.setItem(REMEMBER, 'true');
  const saved = { success: true, email: INES.email, password: 'kessock-weir' };
  mockDesktop({ auth: { loadCredentials: async () => saved } });
  const user = await open();
  const eye = () => screen.getByLabelText<HTMLButtonElement>(/(Show|Hide) password/);
  expect([field('Password').value, eye().disabled]).toEqual(['kessock-weir', true]);
  // The cursor stands after the third character, yet the whole remembered password gives way to
  // the "x". What was typed by hand may be shown, so the eye works again.
  await user.type(field('Password'), 'x', { initialSelectionStart: 3, initialSelectionEnd: 3 });
  expect([field('Password').value, eye().disabled]).toEqual(['x', false]);
  expect(field('Remember me').checked).toBe(true);
  // Another address means another person, so "Remember me" goes off by itself.
  await user.clear(field('Email Address'));
  await user.type(field('Email Address'), 'owen@tarnfield.test');
  expect(field('Remember me').checked).toBe(false);
  // Once the person has ticked the box themselves, further changes to the address leave it on.
  await user.click(field('Remember me'));
  await user.type(field('Email Address'), 'x');
  expect(field('Remember me').checked).toBe(true);
});

it('takes the remembered password away from another address', async () => {
  localStorage.setItem(REMEMBER, 'true');
  const saved = { success: true, email: INES.email, password: 'kessock-weir' };
  mockDesktop({ auth: { loadCredentials: async () => saved } });
  const user = await open();
  // One more character makes it another address, and the password that belonged to the old one
  // goes.
  await user.type(field('Email Address'), 'x');
  expect(field('Password').value).toBe('');
});

it('forgets who does not want to be remembered before it sends anything', async () => {
  localStorage.setItem(REMEMBER, 'true');
  const sent = serve({ '/login': refused('No.') });
  // Notes how many requests had gone out each time the credentials were cleared. A first entry of
  // 0 shows that forgetting came before the sign-in was sent.
  const sentBefore: number[] = [];
  const clearCredentials = async () => {
    sentBefore.push(sent.length);
    return { success: true };
  };
  mockDesktop({ auth: { clearCredentials } });
  const user = await open();
  await user.click(field('Remember me'));
  await signIn(user);
  await screen.findByRole('alert');
  expect(sentBefore[0]).toBe(0);
  expect(localStorage.getItem(REMEMBER)).toBeNull();
});

it('gives way to an update and installs it', async () => {
  const { app, send } = mockDesktop();
  const user = await open();
  act(() => send('update-available', { currentVersion: '1.0.0', newVersion: '1.1.0' }));
  await user.click(await screen.findByText('Update Now'));
  expect(app.downloadUpdate).toHaveBeenCalledOnce();
  // The sizes are bytes: 2,097,152 is 2 × 1,048,576 and 5,242,880 is 5 × 1,048,576, hence 2.0 and
  // 5.0 MB.
  act(() => send('update-downloading', { percent: 40, transferred: 2_097_152, total: 5_242_880 }));
  await screen.findByText('2.0 MB / 5.0 MB');
  // During the download the update screen stands in place of the form.
  expect(screen.queryByLabelText('Password')).toBeNull();
  act(() => send('update-downloaded', { version: '1.1.0' }));
  // The finished download starts the installation without another click.
  expect(app.installUpdate).toHaveBeenCalledOnce();
  expect(screen.getByText('Update Ready!')).toBeTruthy();
});
