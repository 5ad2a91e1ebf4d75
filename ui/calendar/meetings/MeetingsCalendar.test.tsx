/*
 * Drives the whole calendar as a user would, against answers served in place of the network, and
 * judges it by what is on the screen and by the request bodies that went out. Before each test the
 * clock stands at 11:20 in New York on March 12, 2026, and that zone is stored as the chosen one.
 * `answer` sets what the server says, `open` renders, `press` clicks, and `changes` tells what was
 * sent for saving. Many tests unmount and render again to show what outlives a page. Four tables
 * and tests near the top call the helpers for times and status directly.
 */
import { cleanup, fireEvent, render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, beforeEach, expect, it, test, vi } from 'vitest';
import { fire } from '../../core/events';
import { AuthContext } from '../../core/session/context';
import { type Answers, Refused, type SentRequest, serve, signedIn } from '../../core/session/fixtures';
import { keepWriting } from '../../core/session/kept';
import type { AuthContextValue } from '../../core/session/types';
import { TIMEZONE_STORAGE_KEY, TimezoneProvider } from '../../core/time';
import { Toaster } from '../../core/toast';
import { invalidateCalendar } from '../data/events';
import { readMeeting, type SentMeeting } from '../data/read-answers';
import { MeetingsCalendar } from './MeetingsCalendar';
import { deriveMeetingStatus, meetingTime, offeredClock } from './meeting';

const session = signedIn(1) as unknown as AuthContextValue;
/**
 * The meeting that is served by default. It falls on March 13 in UTC but on March 12 in New York,
 * so a day taken from the UTC text would put it under the wrong date. Its 20 seconds show whether
 * a save rounds the instant to the minute.
 */
const LATE: SentMeeting = {
  id: 7,
  title: 'River board',
  // Half past ten in the evening of the 12th in New York.
  scheduled_at: '2026-03-13T02:30:20.000Z',
  duration: 30,
  join_url: 'javascript:alert(1)',
  participants: [{ id: 1, employee: { id: 103 } }],
};

/**
 * Requests since the last `answer`, oldest first. A request is already in here when its answer is
 * worked out, which is why answers below may look at `sent.at(-1)`.
 */
let sent: SentRequest[];
/**
 * May be called again in the middle of a test: the new answers take over and `sent` starts empty,
 * so `changes()` then counts from that point only. Paths given by the caller replace the defaults
 * of the same name.
 */
const answer = (answers: Answers = {}) => {
  sent = serve({
    '/zoom/status': { success: true, connected: true },
    '/google-meet/status': { success: true, connected: false },
    '/company-employees': { success: true, data: [{ id: 103, name: 'Owen Treharne' }] },
    '/meetings': () => ({ success: true, data: { data: [LATE] } }),
    ...answers,
  });
};
/**
 * The bodies of all requests but GET, in the order in which they were sent.
 */
const changes = () => sent.filter(({ method }) => method !== 'GET').map(({ body }) => body);

const open = () =>
  render(
    <AuthContext value={session}>
      <TimezoneProvider>
        <MeetingsCalendar />
      </TimezoneProvider>
      <Toaster />
    </AuthContext>,
  );
/**
 * Waits for the button, and fails if more than one has the name. A string has to be the whole
 * name, a pattern may match a part. Today's meeting has a button in the list and another in the
 * grid, so tests that open it take the first of several or search within the list.
 */
const press = async (name: string | RegExp) => userEvent.click(await screen.findByRole('button', { name }));

beforeEach(() => {
  // Only `Date` stands still. Timers stay real, since the waiting of `findBy` and `waitFor` would
  // otherwise hang.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-03-12T15:20:00Z') });
  localStorage.setItem(TIMEZONE_STORAGE_KEY, JSON.stringify('America/New_York'));
  vi.spyOn(console, 'error').mockReturnValue();
  answer();
});
// Unmounting comes first, so that no mounted calendar reacts to the event or to the emptied
// storage. Real time and the real globals come back last.
afterEach(() => {
  cleanup();
  fire('workspace:changed');
  localStorage.clear();
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

// New York is four hours behind UTC on this date, so 15:30 becomes 11:30 and an hour later is
// 12:30 PM. The half of the day is written once, after the end. The second row has no zone in its
// text and has to be read as UTC: 13:00 gives 09:00.
test.each([
  ['2026-03-12T15:30:00Z', 60, '11:30-12:30 PM'],
  ['2026-03-12 13:00:00', 30, '09:00-09:30 AM'],
])('a meeting at %s of %i minutes shows as %s', (scheduled_at, duration, text) => {
  expect(meetingTime(readMeeting({ scheduled_at, duration }))).toBe(text);
});

// The offer goes to the nearer round time, back from 10:01 and on from 10:58. At 23:58 it wraps to
// 00:00, and the result is a clock time only, without a day.
test.each([
  ['10:01', '10:00'],
  ['10:58', '11:00'],
  ['23:58', '00:00'],
])('at %s a new meeting is offered for %s', (now, clock) => {
  expect(offeredClock(now)).toBe(clock);
});

test('a meeting is going on from its start to its end', () => {
  // Starts at 0 and lasts 30 minutes, with the present given in milliseconds. The start belongs to
  // the meeting and the end does not: minute 29 is in progress, minute 30 is ended.
  const at = (minutes: number) => deriveMeetingStatus(0, 30, minutes * 60_000);
  expect([-1, 0, 29, 30].map(at)).toEqual(['scheduled', 'in_progress', 'in_progress', 'ended']);
  // A start that could not be read counts as scheduled, so it is neither going on nor over.
  expect(deriveMeetingStatus(Number.NaN, 30, 0)).toBe('scheduled');
});

// The two tabs are the selected day and the one after it. With March 12 selected they read Today
// and Tomorrow; with March 11 selected the first gets its date and Today moves to the second.
it('calls a day today only while it is', async () => {
  open();
  const tabs = () => screen.getAllByRole('tab').map(({ textContent }) => textContent);
  await screen.findByText('You Have 1 Meeting Today');
  expect(tabs()).toEqual(['Today (1)', 'Tomorrow (0)']);
  await press('Wednesday, March 11');
  expect(tabs()).toEqual(['Mar 11 (0)', 'Today (1)']);
});

it('keeps the instant of a meeting that is saved unchanged, whatever the zones', async () => {
  open();
  const day = await screen.findByRole('region', { name: 'Meetings of the day' });
  expect(within(day).getByText('You Have 1 Meeting Today')).toBeTruthy();
  // The join address of `LATE` is a script and not a web address, so no link may be made of it.
  expect(within(day).queryByRole('link')).toBeNull();
  await userEvent.click(within(day).getByRole('button', { name: 'River board' }));
  await press('Save Changes');
  await waitFor(() => expect(changes()).toHaveLength(1));
  // Compared as a whole: the instant goes back with its 20 seconds, which the form has no field
  // for, and no time zone is sent along.
  expect(changes()[0]).toEqual({
    title: 'River board',
    scheduled_at: LATE.scheduled_at,
    participant_ids: [103],
  });
});

it('opens the form of a meeting on the clocks on which all else is shown, and reads it on those that it names', async () => {
  open();
  await press('Actions for River board');
  await userEvent.click(screen.getByRole('menuitem', { name: 'Edit' }));
  expect(screen.getByLabelText<HTMLInputElement>('Date *').value).toBe('2026-03-12');
  expect(screen.getByLabelText<HTMLSelectElement>('Timezone').value).toBe('America/New_York');
  // Changing the zone leaves date and clock as they are and so moves the instant: 22:30 on March
  // 12 in Tokyo, nine hours ahead of UTC, is 13:30 UTC on the same day.
  await userEvent.selectOptions(screen.getByLabelText('Timezone'), 'Asia/Tokyo');
  await press('Update Meeting');
  await screen.findByText('Meeting updated successfully');
  // 22:30, as in New York before.
  expect(changes()[0]).toMatchObject({ scheduled_at: '2026-03-12T13:30:00.000Z', timezone: 'Asia/Tokyo' });
});

it('keeps a title that was being written when the page ended, and drops it only when asked', async () => {
  open();
  const view = async () => {
    const day = await screen.findByRole('region', { name: 'Meetings of the day' });
    await userEvent.click(within(day).getByRole('button', { name: /^River board/ }));
    return screen.getByLabelText<HTMLInputElement>('Title');
  };
  await userEvent.type(await view(), ', spring');
  // Unmounting and rendering again keeps the loaded modules and the storage, so the text has to
  // come from one of these and not from the state of the component.
  cleanup();
  open();
  expect((await view()).value).toBe('River board, spring');
  // Escape alone does not throw the text away; it leads to a question whose Discard button does.
  // The last opening shows the saved title again.
  await userEvent.keyboard('{Escape}');
  await press('Discard');
  expect((await view()).value).toBe('River board');
});

// One meeting has two forms, the small one with its title and the full one with its description.
// Saving the first must not clear what waits in the second.
it('keeps a half-written description while the title is changed elsewhere', async () => {
  open();
  const describe = async () => {
    await press('Actions for River board');
    await userEvent.click(screen.getByRole('menuitem', { name: 'Edit' }));
    return screen.getByLabelText<HTMLTextAreaElement>('Description');
  };
  await userEvent.type(await describe(), 'Bring the map');
  cleanup();
  open();
  await screen.findByRole('region', { name: 'Meetings of the day' });
  await userEvent.click(screen.getAllByRole('button', { name: 'River board' })[0] as HTMLElement);
  await userEvent.type(screen.getByLabelText('Title'), ' tea');
  await press('Save Changes');
  await screen.findByText('Meeting updated successfully');
  expect((await describe()).value).toBe('Bring the map');
});

it('leaves a form where it is written while an account that could not be asked for is asked for again', async () => {
  // Zoom has no known state here, which is not the same as unconnected, so the form can be opened.
  // Asking again puts that account back into loading while the form is up.
  answer({ '/zoom/status': new Refused(500), '/google-meet/status': { success: true, connected: true } });
  open();
  await press('New Meeting');
  const title = screen.getByLabelText('Meeting Title *');
  await userEvent.type(title, 'Firmware');
  // Emptied in place, as the served answers go on adding to this same array. The wait below then
  // sees only what was asked after the reconnection.
  sent.length = 0;
  fire('pusher:resumed', { reason: 'reconnect' });
  await waitFor(() => expect(sent.map(({ path }) => path)).toContain('/zoom/status'));
  await userEvent.keyboard(' and tea');
  // The same element, not just an equal one: a form that was taken down and built again would lose
  // the focus, and the typing above would go nowhere.
  expect(screen.getByLabelText('Meeting Title *')).toBe(title);
  expect((title as HTMLInputElement).value).toBe('Firmware and tea');
});

it('spares what a colleague changes of a meeting while it is edited', async () => {
  open();
  await press('Actions for River board');
  await userEvent.click(screen.getByRole('menuitem', { name: 'Edit' }));
  await userEvent.type(screen.getByLabelText('Meeting Title *'), ', spring');
  const moved = { ...LATE, title: 'Board', scheduled_at: '2026-03-13T17:00:00Z' };
  // The colleague changes both title and time, while only the title was touched here. From this
  // call on `changes()` starts at nothing.
  answer({ '/meetings': { success: true, data: { data: [moved] } } });
  invalidateCalendar();
  // 17:00 UTC is 1 PM in New York. The open form takes over the new time, as nobody has written in
  // that field.
  await screen.findByRole('button', { name: 'Hour 01' });
  await press('Update Meeting');
  // Both sides changed the title, so the first press sends nothing and names the title that would
  // be lost. The second press counts as consent, and sends the own title with the colleague's
  // time.
  await screen.findByText('Save again to replace “Board”.');
  expect(changes()).toEqual([]);
  await press('Update Meeting');
  await screen.findByText('Meeting updated successfully');
  expect(changes()).toMatchObject([
    { title: 'River board, spring', scheduled_at: '2026-03-13T17:00:00.000Z' },
  ]);
});

it('asks for another date where the year was typed with two digits, and saves that', async () => {
  open();
  await screen.findByRole('region', { name: 'Meetings of the day' });
  await userEvent.click(screen.getAllByRole('button', { name: 'River board' })[0] as HTMLElement);
  // A date field reports a year typed as 26 as 0026, which is a valid date and would pass a mere
  // check for emptiness.
  fireEvent.change(screen.getByLabelText('Date'), { target: { value: '0026-03-20' } });
  await press('Save Changes');
  await screen.findByText('Please choose a date.');
  fireEvent.change(screen.getByLabelText('Date'), { target: { value: '2026-03-20' } });
  await press('Save Changes');
  await screen.findByText('Meeting updated successfully');
  // One entry, so the first press sent nothing. The day has changed, so the instant is made anew
  // from 22:30 on March 20 and loses its 20 seconds; in UTC that is 02:30 on March 21.
  expect(changes()).toMatchObject([{ scheduled_at: '2026-03-21T02:30:00.000Z' }]);
});

it('spares what was written on another device, of which nobody tells', async () => {
  open();
  await press('Actions for River board');
  await userEvent.click(screen.getByRole('menuitem', { name: 'Edit' }));
  await userEvent.type(screen.getByLabelText('Meeting Title *'), ', spring');
  // No event follows this change, so the page still holds the meeting without its description.
  // Only a fresh read on saving can bring the text into the body that is sent.
  answer({ '/meetings': { success: true, data: { data: [{ ...LATE, description: 'Bring the map' }] } } });
  await press('Update Meeting');
  await screen.findByText('Meeting updated successfully');
  expect(changes()).toMatchObject([{ title: 'River board, spring', description: 'Bring the map' }]);
});

// Each row names the button that saves, the label of the title field and the way to open the form.
// The third way picks 11 PM, since the offered 11:20 AM is the present minute and would be
// refused.
it.each([
  [
    'Save Changes',
    'Title',
    () => userEvent.click(screen.getAllByRole('button', { name: 'River board' })[0] as HTMLElement),
  ],
  [
    'Update Meeting',
    'Meeting Title *',
    async () => {
      await press('Actions for River board');
      await userEvent.click(screen.getByRole('menuitem', { name: 'Edit' }));
    },
  ],
  [
    'Schedule',
    'Meeting Title *',
    async () => {
      await press('New Meeting');
      await press('PM');
      await press(/^Hour/);
      await userEvent.click(screen.getByRole('option', { name: '11' }));
    },
  ],
])('keeps what is written on after “%s”, and saves it with the next press', async (save, title, begin) => {
  let finish = () => {};
  // The way to end the wait is taken out of the promise, so the test itself decides when the
  // server answers.
  const finished = new Promise<void>((resolve) => {
    finish = resolve;
  });
  // Reads are answered at once until something has been sent for saving; from then on every answer
  // waits for `finish`. The one body serves as a list and as the record of a new meeting with id
  // 7.
  const slowly = async () => {
    if (changes().length > 0) await finished;
    return { success: true, data: { id: 7, data: [LATE] } };
  };
  answer({ '/meetings': slowly, '/meetings/7': slowly });
  open();
  await screen.findByRole('region', { name: 'Meetings of the day' });
  await begin();
  const field = screen.getByLabelText<HTMLInputElement>(title);
  await userEvent.type(field, ' tea');
  await press(save);
  await waitFor(() => expect(changes()).toHaveLength(1));
  // Typed while the first save is still under way. The answer to that save must neither close the
  // form nor put back the title it was sent with.
  await userEvent.type(field, ' and cake');
  finish();
  await screen.findByRole('button', { name: save });
  await press(save);
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  expect(changes()).toMatchObject([
    { title: expect.stringMatching(/tea$/) },
    { title: expect.stringMatching(/tea and cake$/) },
  ]);
  // A new meeting is created by the first press, so the second has to change that one and not plan
  // another. The two forms for existing meetings create none.
  expect(sent.filter(({ method }) => method === 'POST').length).toBe(save === 'Schedule' ? 1 : 0);
});

it('saves with the next press what was chosen while a new meeting was sent', async () => {
  answer({
    '/meetings': async () => {
      // Clicks in the middle of answering, when the body with 30 minutes has already left. The
      // form therefore stays open, and the second press sends 45.
      if (sent.at(-1)?.method === 'POST') await press('45 min');
      return { success: true, data: { id: 7, data: [LATE] } };
    },
  });
  open();
  await userEvent.dblClick(await screen.findByRole('button', { name: /March 20/ }));
  await userEvent.type(screen.getByLabelText('Meeting Title *'), 'Firmware');
  await press('Schedule');
  await press('Schedule');
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  expect(changes()).toMatchObject([{ duration: 30 }, { duration: 45 }]);
});

// The server stores the meeting and then the connection fails, so the form reports a failure
// although the meeting exists. The second press has to find it among the meetings and send nothing
// more.
it('plans a meeting once, also where the answer was lost', async () => {
  const planned = [LATE];
  answer({
    '/meetings': () => {
      const { method, body } = sent.at(-1) as SentRequest;
      if (method === 'GET') return { success: true, data: { data: planned } };
      const meeting = body as SentMeeting;
      // Stored without the space that was typed at the end, so the search for it cannot compare
      // the titles as they were written.
      planned.push({ ...meeting, title: meeting.title?.trim(), id: 8 });
      throw new TypeError('Failed to fetch');
    },
  });
  open();
  await press('New Meeting');
  await userEvent.type(screen.getByLabelText('Meeting Title *'), 'Firmware ');
  await press('PM');
  await press(/^Hour/);
  await userEvent.click(screen.getByRole('option', { name: '11' }));
  await press('Schedule');
  await screen.findByText('Failed to schedule meeting');
  await press('Schedule');
  await screen.findByText('Meeting scheduled successfully!');
  expect(changes()).toHaveLength(1);
});

it.each([
  ['begins anew where the meeting is planned after all', '2026-03-13T15:00:00.000Z', ''],
  ['keeps a meeting that is planned for another time only', '2026-03-20T15:00:00.000Z', 'River board'],
])('after a reload the form %s', async (_, scheduled_at, expected) => {
  const meeting = { title: 'River board', description: '', scheduled_at };
  const { write, letGo } = keepWriting('meeting');
  // Leaves behind what a page would: the fields, and under `sent` what had gone out without an
  // answer. The sent time is March 13 in both rows. A served meeting at that time proves that it
  // arrived and the form starts empty; one on March 20 does not, and the title stays.
  write({ ...meeting, sent: { ...meeting, scheduled_at: '2026-03-13T15:00:00.000Z' } });
  letGo();
  answer({ '/meetings': { success: true, data: { data: [{ ...LATE, scheduled_at }] } } });
  open();
  await press('New Meeting');
  expect(screen.getByLabelText<HTMLInputElement>('Meeting Title *').value).toBe(expected);
});

it('keeps the day, the time and the length of a new meeting that is half-written', async () => {
  open();
  await userEvent.dblClick(await screen.findByRole('button', { name: /March 20/ }));
  await userEvent.type(screen.getByLabelText('Meeting Title *'), 'Firmware');
  await press(/^Hour/);
  await userEvent.keyboard('9');
  await press('45 min');
  cleanup();
  open();
  await press('New Meeting');
  // These queries throw when nothing is found, so they need no `expect`. The day comes back too,
  // although New Meeting is pressed without selecting March 20 again.
  screen.getByText('Fri, Mar 20, 2026');
  screen.getByRole('button', { name: 'Hour 09' });
  screen.getByRole('button', { name: '45 min', pressed: true });
});

it('shows the form of a new meeting again on a page that is loaded anew', async () => {
  open();
  await press('New Meeting');
  await userEvent.type(screen.getByLabelText('Meeting Title *'), 'Firm');
  // Has to come before the unmounting, which resets the note of what is open to null.
  fireEvent(window, new Event('pagehide'));
  cleanup();
  // Fresh modules stand for a fresh page, as variables of the old ones are gone. The context is
  // imported anew as well, because the new calendar would not find a value given through the old
  // one.
  vi.resetModules();
  const { AuthContext: Session } = await import('../../core/session/context');
  const { MeetingsCalendar: Calendar } = await import('./MeetingsCalendar');
  render(
    <Session value={session}>
      <Calendar />
    </Session>,
  );
  expect((await screen.findByLabelText<HTMLInputElement>('Meeting Title *')).value).toBe('Firm');
});

// The hour field takes a whole time: with a colon, a dot, no separator, on 24 hours or with its
// half of the day. 19:45 becomes 07, 45 and PM, and 7 pm sets the minutes to 00 instead of keeping
// the offered 20.
it.each([
  ['4{Tab}30{Tab}', '04', '30', 'AM'],
  ['7:30pm{Tab}{Tab}', '07', '30', 'PM'],
  ['7.05{Tab}{Tab}', '07', '05', 'AM'],
  ['19:45{Tab}{Tab}', '07', '45', 'PM'],
  ['1115{Tab}{Tab}', '11', '15', 'AM'],
  ['7 pm{Tab}{Tab}', '07', '00', 'PM'],
  ['7{Tab}30pm{Tab}', '07', '30', 'PM'],
])('takes the clock time that is typed as %s', async (typed, hour, minute, half) => {
  open();
  await press('New Meeting');
  await userEvent.type(screen.getByLabelText('Description'), 'Room 5');
  await press(/^Hour/);
  await userEvent.keyboard(typed);
  screen.getByRole('button', { name: `Hour ${hour}` });
  screen.getByRole('button', { name: `Minute ${minute}` });
  screen.getByRole('button', { name: half, pressed: true });
  expect(screen.getByLabelText<HTMLTextAreaElement>('Description').value).toBe('Room 5');
  // Two presses of Tab end on the AM button in every row, also where the first field already took
  // the minutes.
  expect(document.activeElement?.textContent).toBe('AM');
});

it('keeps the form of a refused meeting, and says why', async () => {
  open();
  await press('New Meeting');
  await userEvent.type(screen.getByLabelText('Meeting Title *'), 'Firmware');
  // The offered time is 11:20, which is now and so not in the future. Choosing PM below makes it
  // 23:20, or 03:20 UTC on the next day.
  await press('Schedule');
  await screen.findByText('Please select a future date and time for the meeting.');
  await press(/^Hour/);
  await userEvent.click(screen.getByRole('option', { name: '11' }));
  await press('PM');
  answer({ '/meetings': new Refused(422, { error_code: 'ZOOM_NOT_CONNECTED' }) });
  await press('Schedule');
  await screen.findByText('Please connect your Zoom account first.');
  expect(screen.getByLabelText<HTMLInputElement>('Meeting Title *').value).toBe('Firmware');
  expect(changes()).toMatchObject([{ scheduled_at: '2026-03-13T03:20:00.000Z', platform: 'zoom' }]);
});

it('says that the meetings could not be loaded, and loads them again', async () => {
  answer({ '/meetings': new Refused(500) });
  open();
  await screen.findByText('Couldn’t load your meetings');
  // The server recovers, but nothing is loaded until Retry is pressed.
  answer();
  await press('Retry');
  await screen.findByText('You Have 1 Meeting Today');
});

it('asks for an account while there is none', async () => {
  // Google Meet is unconnected by default, so no account is left that could hold a meeting.
  answer({ '/zoom/status': { success: true, connected: false } });
  open();
  await screen.findByRole('heading', { name: 'Connect Zoom Account' });
});
