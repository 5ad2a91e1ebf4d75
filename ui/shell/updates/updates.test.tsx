/*
 * Plays the updater's reports into a rendered `UpdateProvider` and checks what the employee gets
 * to see: nothing, an offer card or a dialog. `open` puts a desktop with the given updater methods
 * in place and returns the function that sends a report. The methods' answers and the reports are
 * separate ways in, and the tests use both.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, test, vi } from 'vitest';
import { mockDesktop } from '../../core/mock-desktop';
import { requestUpdateCheck } from './check-request';
import { UpdateProvider } from './UpdateProvider';

const done = async () => ({ success: true });
const release = { currentVersion: '1.0.0', newVersion: '1.0.1' };

function open(updater: Record<string, () => Promise<unknown>> = {}) {
  const { send } = mockDesktop({ updater });
  render(<UpdateProvider />);
  // `act` lets React finish rendering, so that a test can look at the result right after the
  // report.
  return (event: string, payload: object = {}) => act(async () => send(event, payload));
}

const press = (name: string) => userEvent.click(screen.getByRole('button', { name }));
/**
 * Gives an empty text where there is no card, so that "no offer" can be compared like any other.
 */
const offer = () => screen.queryByRole('region')?.textContent ?? '';

afterEach(() => {
  delete window.rivive;
});

test('checks in the background tell only of a version that can be had, and again when it is found again', async () => {
  const report = open();
  await report('update-checking');
  // Nobody asked for this check, so the stage is still `latest` and the reducer drops the error.
  await report('update-error', { message: 'No such host' });
  await report('update-not-available', { latestVersion: '1.0.0' });
  expect(document.body.textContent).toBe('');
  await report('update-available', release);
  expect(offer()).toContain('Version 1.0.1 is ready to install');
  await press('Later');
  await report('update-checking');
  expect(offer()).toBe('');
  // "Later" only made the offer quiet. The same version, found again, is news again.
  await report('update-available', release);
  expect(offer()).toContain('Update Available');
});

test('whoever answers an offer goes on writing, also after a dialog', async () => {
  const report = open({ downloadUpdate: done });
  render(<textarea aria-label="Notes" />);
  const notes = screen.getByRole('textbox') as HTMLTextAreaElement;
  await userEvent.click(notes);
  // The first round answers on the card, the second goes through the dialog. Each must give the
  // focus back to the notes, or its "on " would be missing from "on on ".
  for (const answers of [['Later'], ['Update Now', 'Close']]) {
    await report('update-available', release);
    for (const answer of answers) await press(answer);
    await userEvent.keyboard('on ');
  }
  expect(notes.value).toBe('on on ');
});

test('an offer without an answer steps aside after a minute, unless somebody points at it', async () => {
  vi.useFakeTimers();
  const pass = (ms: number) => act(() => void vi.advanceTimersByTime(ms));
  const report = open();
  await report('update-available', release);
  // 59 of the 60 seconds pass, then the pointer stops the clock for as long as it rests on the
  // card. One more second after it leaves ends the offer, so the time goes on and does not start
  // again.
  pass(59_000);
  fireEvent.pointerEnter(screen.getByRole('region'));
  pass(60_000);
  fireEvent.pointerLeave(screen.getByRole('region'));
  expect(offer()).toContain('Update Available');
  pass(1000);
  expect(offer()).toBe('');
  // The other tests click with `userEvent`, which waits on real timers.
  vi.useRealTimers();
});

test('a download goes on behind the work, and can be tried again', async () => {
  // Never settles, so that the reports alone move the stage.
  const downloadUpdate = vi.fn(() => new Promise(() => {}));
  const report = open({ downloadUpdate });
  await report('update-available', release);
  await press('Update Now');
  await report('update-downloading', { percent: 40, transferred: 40, total: 100 });
  expect(screen.getByRole('progressbar').getAttribute('aria-valuenow')).toBe('40');
  await press('Close');
  // A version found during a download is ignored; otherwise the offer would come back and the
  // progress be lost.
  await report('update-available', release);
  expect(offer()).toBe('');
  // The dialog is closed, so the failure comes as a card, with the same release ready for another
  // attempt.
  await report('update-error', { message: 'ENOSPC' });
  expect(offer()).toContain('Version 1.0.1 could not be downloaded');
  await press('Try Again');
  expect(downloadUpdate).toHaveBeenCalledTimes(2);
  await report('update-downloaded', { version: '1.0.1' });
  expect(screen.getByRole('dialog').textContent).toContain('Update Ready!');
});

test('an installation that is refused gives the window back and says why', async () => {
  // The call itself succeeds; the refusal comes later as a report.
  const report = open({ installUpdate: done });
  await report('update-downloaded', { version: '1.0.1' });
  await press('Restart Now');
  expect(screen.getByRole('dialog').textContent).toContain('starts again as version 1.0.1');
  await report('update-error', { message: 'Check out before you install the update' });
  // Installing never opened the update dialog, so the way back from the overlay leads to the card,
  // with the reason as its text.
  expect(screen.queryByRole('dialog')).toBeNull();
  expect(offer()).toContain('Check out before you install the update');
});

// A check that is already running leaves the stage at `checking`, since its reports will come here
// too. Another error ends in `unchecked`.
test.each([
  ['waits for the check that is running', 'Check already in progress', 'Checking for Updates'],
  ['says that it failed', 'Check failed', 'Couldn’t Check for Updates'],
])('the employee who asks %s', async (_, error, title) => {
  const report = open({ checkForUpdates: async () => ({ success: false, error }) });
  await act(async () => requestUpdateCheck());
  expect(screen.getByRole('dialog', { name: title })).toBeTruthy();
  // A later report replaces either stage, and the dialog stays open to show it.
  await report('update-not-available', { currentVersion: '1.0.0' });
  expect(screen.getByRole('dialog').textContent).toContain('You are running the latest version');
});

test('a check that was wanted before this was loaded is made then', async () => {
  const checkForUpdates = vi.fn(async () => ({ success: true }));
  // Nobody listens yet, so only the remembered request is left. The provider takes it when it
  // mounts, which also clears it: hence one check.
  requestUpdateCheck();
  await act(async () => open({ checkForUpdates }));
  expect(checkForUpdates).toHaveBeenCalledOnce();
});
