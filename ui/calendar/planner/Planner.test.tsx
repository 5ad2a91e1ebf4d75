/*
 * Drives the whole planner by mouse and keyboard against a fake server, and checks both what is on
 * screen and which requests went out. The server's calendar is the shared list "stored", which
 * tests change to play another device. Calling answer() swaps the replies and begins the log that
 * asked() reads, so a test that calls it midway counts only what was sent afterwards. Stored times
 * are read as UTC, shown in New York time and sent back in the zone of the shift, Oslo.
 */
import { act, cleanup, fireEvent, render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { fire } from '../../core/events';
import { AuthContext } from '../../core/session/context';
import { type Answers, Refused, type SentRequest, serve, signedIn } from '../../core/session/fixtures';
import type { AuthContextValue } from '../../core/session/types';
import { TIMEZONE_STORAGE_KEY, TimezoneProvider } from '../../core/time';
import { Toaster } from '../../core/toast';
import { WriteOn } from '../../core/window/WriteOn';
import { openPlannerEvent } from '../data/open-event';
import { Planner } from './Planner';

/** The shift is in Oslo, the display zone in New York. */
const session = signedIn(1) as unknown as AuthContextValue;
/**
 * Hosts the meetings that these tests change. One hosted by OWEN is shown without "Save" and
 * "Delete".
 */
const ME = { id: 3, name: 'Ines Halvorsen' };
const OWEN = { id: 103, name: 'Owen Treharne' };

/**
 * Takes the start as "2026-03-13 02:30" and keeps its first 11 characters, the date and the blank,
 * to end the meeting at 23:30 on that day. The meeting's id is the event's plus 70, so event 1 is
 * changed under /meetings/71 and event 9 under /meetings/79.
 */
const meeting = (id: number, title: string, start: string, host = ME) => ({
  id,
  title,
  start_time: `${start}:00`,
  end_time: `${start.slice(0, 11)}23:30:00`,
  is_meeting: true,
  meeting: { id: id + 70, platform: 'zoom', join_url: 'javascript:alert(1)', host },
  participants: [host],
});

let stored: object[];
let sent: SentRequest[];
/**
 * Answers given by a test are spread last and so replace the default for the same path. An answer
 * may be a plain object or a function. The functions here read "stored" at the time of the
 * request, so later changes to it are seen.
 */
const answer = (answers: Answers = {}) => {
  sent = serve({
    '/calendar/events': () => ({ success: true, data: stored }),
    '/meetings/71': () => {
      // Relies on the request being in the log already when its answer is made.
      const { method, body } = sent.at(-1) as SentRequest;
      // Puts a new object in the list instead of changing the old one, so a copy of the list taken
      // earlier keeps the old title.
      if (method === 'PUT') stored[0] = { ...stored[0], title: (body as { title: string }).title };
      return { success: true };
    },
    ...answers,
  });
};
const asked = (method: string) => sent.filter((request) => request.method === method);

/**
 * Can be called again after cleanup() to play somebody who comes back to the planner. The Toaster
 * is drawn too, because said() looks for its messages.
 */
async function open(): Promise<void> {
  render(
    <AuthContext value={session}>
      <TimezoneProvider>
        <Planner />
      </TimezoneProvider>
      <Toaster />
    </AuthContext>,
  );
  await screen.findByRole('heading', { name: 'Planner' });
}
const button = (name: string | RegExp) => screen.getByRole<HTMLButtonElement>('button', { name });
const press = (name: string | RegExp) => userEvent.click(button(name));
const write = (text: string) => userEvent.type(screen.getByLabelText('Title'), text);
const said = (text: string) => screen.findByText(text);

beforeEach(() => {
  // Only Date is faked. Real timers go on running, which the waiting in these tests needs. The
  // time is 11:20am in New York.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-03-12T15:20:00Z') });
  localStorage.setItem(TIMEZONE_STORAGE_KEY, JSON.stringify('America/New_York'));
  vi.spyOn(console, 'error').mockReturnValue();
  // In New York the first begins at 10:30pm on March 12 and the second at 2:00pm on the same day.
  stored = [
    meeting(1, 'River board', '2026-03-13 02:30'),
    meeting(2, 'Site visits', '2026-03-12 18:00', OWEN),
  ];
  answer();
});
// Storage outlives a render. It holds the display zone and the id of an event that is still to be
// opened, and either would reach into the next test.
afterEach(() => {
  cleanup();
  localStorage.clear();
  sessionStorage.clear();
  fire('workspace:changed');
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

// Enter in the place leads on to the description, which is why "Bring cups" lands there. A form
// that was sent by Enter would show up as a POST.
it('invites nobody while a meeting is written, whoever ends its place by Enter and goes on with the agenda', async () => {
  await open();
  await press('New item on Friday, March 20');
  await write('Tea');
  await press('Add location or room');
  await userEvent.keyboard('Room 5{Enter}Bring cups');
  expect(screen.getByLabelText<HTMLTextAreaElement>('Description').value).toBe('Bring cups');
  expect(asked('POST')).toEqual([]);
});

it('plans a meeting once, however often "Save" is pressed', async () => {
  await open();
  await press('New item on Thursday, March 12');
  expect(screen.getByText('New Meeting')).toBeTruthy();
  await write('Tea');
  answer({ '/calendar/events': () => ({ success: true, data: stored }) });
  const save = button('Save');
  // Both clicks fall into one act, so the second comes before the screen could react to the first,
  // for example by disabling the button.
  act(() => {
    fireEvent.click(save);
    fireEvent.click(save);
  });
  await said('Meeting created');
  // The list has to match in length as well, so a second POST would fail here. The start is
  // 11:30am in New York, the next half hour after 11:20am, and that is 16:30 in Oslo.
  expect(asked('POST').map(({ path, body }) => [path, body])).toMatchObject([
    ['/calendar/events', { title: 'Tea', start_time: '2026-03-12 16:30:00', timezone: 'Europe/Oslo' }],
  ]);
  await waitFor(() => expect(screen.queryByLabelText('Title')).toBeNull());
});

// Goes through two refusals in a row, one with a reason and one that asks for a sign-in elsewhere.
// The written title has to outlast both, and the question on closing too.
it('keeps what was written where the server refuses it, and says why', async () => {
  await open();
  await press('New item on Friday, March 20');
  await write('Tea');
  answer({ '/calendar/events': { success: false, message: 'The kettle is broken.' } });
  await press('Save');
  await said('The kettle is broken.');
  const opened = vi.fn();
  vi.stubGlobal('open', opened);
  answer({ '/calendar/events': { requires_auth: true, auth_url: 'https://zoom.test/1' } });
  await press('Save');
  await said('Please authorize in browser, then try again.');
  expect(opened).toHaveBeenCalledWith('https://zoom.test/1', '_blank', 'noopener,noreferrer');
  expect(screen.getByLabelText<HTMLInputElement>('Title').value).toBe('Tea');

  // Nothing was saved, so closing asks first. The search for "Cancel" is kept to the dialog.
  // Choosing it leads back into the title with the text unchanged.
  await press('Close');
  await userEvent.click(
    within(await screen.findByRole('alertdialog')).getByRole('button', { name: 'Cancel' }),
  );
  await waitFor(() => expect(document.activeElement).toBe(screen.getByLabelText('Title')));
  expect(screen.getByLabelText<HTMLInputElement>('Title').value).toBe('Tea');
});

/** The server creates the meeting, but answers no sooner than it is told to. */
function createSlowly(made: object, said = made): () => void {
  // A promise runs its executor at once, so the real resolve is in place before this function
  // returns it.
  let finish = () => {};
  const finished = new Promise<void>((resolve) => {
    finish = resolve;
  });
  answer({
    '/calendar/events': async () => {
      // Loading the calendar is answered straight away, and only the POST is held. The method is
      // read before the wait, since by the end of it another request may be the last in the log.
      if (sent.at(-1)?.method !== 'POST') return { success: true, data: stored };
      await finished;
      // Added only once the answer is released, so a calendar loaded in the meantime does not show
      // the meeting yet.
      stored.push(made);
      return { success: true, data: said };
    },
  });
  return finish;
}

// An undefined "told" makes createSlowly fall back to its default, and the server answers with the
// meeting it made. The empty object is passed on as it is, so the answer lacks the ids.
it.each([
  ['as a change of that meeting', undefined],
  ['also where the server does not say what it has made', {}],
])('keeps what is written on while a new meeting is saved, %s', async (_, told) => {
  await open();
  await press('New item on Friday, March 20');
  await write('Tea');
  const finish = createSlowly(meeting(9, 'Tea', '2026-03-20 15:30'), told);
  await press('Save');
  await write(' and cake');
  finish();
  await said('Meeting created');
  await press('Save');
  await said('Meeting updated');
  // The second save has to change meeting 79, which belongs to event 9, and not plan another. In
  // the case with the empty answer the id can only come from the calendar.
  expect(asked('PUT')).toMatchObject([{ path: '/meetings/79', body: { title: 'Tea and cake' } }]);
});

// Typing on the focused row opens its field and keeps the first letter. After the planner is drawn
// anew, " cups" is typed without any click, so both the draft and the place of the cursor have to
// come back.
it.each([
  ['Add location or room', 'Location'],
  ['Add description', 'Description'],
])('writes in "%s", and goes on there for anyone who comes back to the planner', async (row, name) => {
  await open();
  await press('New item on Friday, March 20');
  await write('Tea');
  // Tab has led there.
  screen.getByRole('button', { name: row }).focus();
  await userEvent.keyboard('Bring');
  cleanup();
  await open();
  await userEvent.keyboard(' cups');
  expect(screen.getByLabelText<HTMLInputElement>(name).value).toBe('Bring cups');
});

// The press on "Site visits" comes while the POST is still held. What is being saved does not
// count as unsaved, so no question may appear.
it('opens another meeting without a question once the new one is saved', async () => {
  await open();
  await press('New item on Friday, March 20');
  await write('Tea');
  const finish = createSlowly(meeting(9, 'Tea', '2026-03-20 15:30'));
  await press('Save');
  await press('Site visits');
  expect(screen.queryByRole('alertdialog')).toBeNull();
  finish();
  expect(await screen.findByRole('heading', { name: 'Site visits' })).toBeTruthy();
});

it('writes in the next meeting what is typed for it while the one before is saved', async () => {
  // Plays the browser's insertion of text: it adds to the end of the focused field and fires the
  // change that React listens to. The caret is not looked at.
  document.execCommand = (_, __, text = '') => {
    const field = document.activeElement as HTMLInputElement;
    return fireEvent.change(field, { target: { value: field.value + text } });
  };
  onTestFinished(() => void Reflect.deleteProperty(document, 'execCommand'));
  await open();
  await press('New item on Friday, March 20');
  await write('Tea');
  const finish = createSlowly(meeting(9, 'Tea', '2026-03-20 15:30'));
  await press('Save');
  await press('New item on Friday, March 27');
  // Typed while the first meeting is still being saved. It has to end up in the second one's
  // title, and must neither be lost nor join "Tea" in the POST.
  await userEvent.keyboard('Cups for all');
  finish();
  await waitFor(() => expect(screen.getByLabelText<HTMLInputElement>('Title').value).toBe('Cups for all'));
  expect(asked('POST').map(({ body }) => body)).toMatchObject([{ title: 'Tea' }]);
});

// The title changes here and the time on another device. The save has to carry both: 03:00 UTC is
// 11:00pm in New York and 04:00 in Oslo.
it('leaves a meeting where it was moved to while its title was written', async () => {
  await open();
  await press('River board');
  await write(', review');
  stored[0] = meeting(1, 'River board', '2026-03-13 03:00');
  act(() => fire('pusher:new_activity', { activity: { data: { type: 'meeting_updated' } } } as never));
  await screen.findByRole('button', { name: 'Start time, 11:00pm' });
  await press('Save');
  await said('Meeting updated');
  expect(asked('PUT')).toMatchObject([
    { body: { title: 'River board, review', start_time: '2026-03-13 04:00:00' } },
  ]);
});

// The description is added after the calendar was loaded, so it can only be on the card if opening
// a meeting asks the server again.
it('shows a meeting that is opened as it was written on another device, and what would be lost of a long text', async () => {
  const note = 'Bring the map, the long ladder and the key of the upper hut.';
  const described = (description: string) => {
    stored[0] = { ...meeting(1, 'River board', '2026-03-13 02:30'), description };
  };
  await open();
  described(note);
  await press('River board');
  await screen.findByRole('button', { name: note });
  await press(note);
  const field = screen.getByLabelText<HTMLTextAreaElement>('Description');
  // Thirteen characters are "Bring the map". The text that arrives from the other device is added
  // behind the caret and must not move it, so " of Tarn" still goes in after "map".
  field.setSelectionRange(13, 13);
  described(`${note} Call first.`);
  act(() => fire('pusher:new_activity', { activity: { data: { type: 'meeting_updated' } } } as never));
  await waitFor(() => expect(field.value).toContain('Call first.'));
  await userEvent.keyboard(' of Tarn');
  expect(field.value).toMatch(/^Bring the map of Tarn, .* Call first\.$/);
  // No event tells of this change, so the planner finds it only when it saves.
  described(`${note} Owen has the boat.`);
  await press('Back');
  await press('Save');
  // The quoted part begins at "map", where the two texts part. The same words before it are cut to
  // an ellipsis, so the part that would be lost can be seen.
  await said(
    'Save again to replace “…map, the long ladder and the key of the upper hut. Owen has the boat.”.',
  );
});

// Another device changes both title and description while only the title is written here. Whether
// or not the planner has heard of it, the first save must warn and only the next may replace.
it.each([
  ['of which nobody told', async () => {}],
  [
    'and stands in the calendar by now',
    async () => {
      act(() => fire('pusher:new_activity', { activity: { data: { type: 'meeting_updated' } } } as never));
      await screen.findByRole('button', { name: 'River board in Perth' });
    },
  ],
])('replaces nothing unseen that was written on another device meanwhile, %s', async (_, hear) => {
  await open();
  await press('River board');
  await write(', review');
  stored[0] = { ...meeting(1, 'River board in Perth', '2026-03-13 02:30'), description: 'Bring the map' };
  await hear();
  // Saving looks at the calendar before it writes. Where that look fails, nothing may be sent,
  // since a change from elsewhere could not be noticed.
  answer({ '/calendar/events': () => new Refused(503) });
  await press('Save');
  await said('Could not save the event.');
  expect(asked('PUT')).toEqual([]);
  answer();
  await press('Save');
  await said('Save again to replace “River board in Perth”.');
  expect(asked('PUT')).toEqual([]);
  await press('Save');
  await said('Meeting updated');
  // Only the title was written here, so it replaces the other one, while the description from the
  // other device is kept.
  expect(asked('PUT')).toMatchObject([
    { body: { title: 'River board, review', description: 'Bring the map' } },
  ]);
});

// "River boards" is on its way when the last letter is deleted. The answer that confirms it must
// not bring the letter back into the field.
it('takes back a letter while the title with it is saved', async () => {
  let finish = () => {};
  const finished = new Promise<void>((resolve) => {
    finish = resolve;
  });
  answer({ '/meetings/71': () => finished.then(() => ({ success: true })) });
  await open();
  await press('River board');
  await write('s');
  await press('Save');
  await waitFor(() => expect(asked('PUT')).toHaveLength(1));
  await write('{Backspace}');
  // The answer given above does not change the list, so the saved title is put there by hand
  // before the PUT is released.
  stored[0] = meeting(1, 'River boards', '2026-03-13 02:30');
  finish();
  await said('Meeting updated');
  expect(screen.getByLabelText<HTMLInputElement>('Title').value).toBe('River board');
});

it('leaves the blank at the end of a saved title to whoever writes on behind it', async () => {
  await open();
  await press('River board');
  await write(', review ');
  await press('Save');
  await said('Meeting updated');
  // Were the blank dropped from the field on saving, this would read "reviewand tea".
  await write('and tea');
  expect(screen.getByLabelText<HTMLInputElement>('Title').value).toBe('River board, review and tea');
});

// A calendar request from before the save answers after it, with the old title. The field must not
// fall back to that.
it('keeps a saved title where the calendar was asked for before and answers after', async () => {
  await open();
  await press('River board');
  await write(', review');
  let isSlow = true;
  const late: (() => void)[] = [];
  answer({
    '/calendar/events': async () => {
      // Copied before the wait, so that a held answer carries the calendar as it was when it was
      // asked for.
      const data = [...stored];
      if (isSlow) await new Promise<void>((finish) => late.push(finish));
      return { success: true, data };
    },
  });
  act(() => fire('pusher:new_activity', { activity: { data: { type: 'meeting_updated' } } } as never));
  await waitFor(() => expect(late.length).toBeGreaterThan(0));
  isSlow = false;
  await press('Save');
  await said('Meeting updated');
  // Holds whatever is asked for from now on, so that no newer calendar can arrive and hide the
  // effect of the old one.
  isSlow = true;
  // Empties the list and releases only what was held so far. Requests that join it later are let
  // go at the end of the test.
  await act(async () => late.splice(0).forEach((finish) => void finish()));
  await write(' and tea');
  expect(screen.getByLabelText<HTMLInputElement>('Title').value).toBe('River board, review and tea');
  for (const finish of late) finish();
});

it('writes on in a place that was cleared, and in an empty one after a call', async () => {
  await open();
  await press('New item on Friday, March 20');
  await press('Add location or room');
  // An element with the role of a dialog takes the focus from the empty place and gives it back,
  // as a call would. The place must still be there to write in.
  const call = document.body.appendChild(document.createElement('div'));
  call.role = 'dialog';
  call.tabIndex = -1;
  const place = screen.getByLabelText('Location');
  act(() => call.focus());
  act(() => place.focus());
  call.remove();
  await userEvent.keyboard('Room 5');
  await press('Clear location');
  await userEvent.keyboard('Room 6');
  expect(screen.getByLabelText<HTMLInputElement>('Location').value).toBe('Room 6');
  await userEvent.click(screen.getByLabelText('Title'));
  await userEvent.click(screen.getByLabelText('Location'));
  // Emptying the field by keyboard must not close it either, or "Room 7" would go nowhere.
  await userEvent.keyboard('{Control>}a{/Control}{Backspace}Room 7');
  expect(screen.getByLabelText<HTMLInputElement>('Location').value).toBe('Room 7');
});

// Each name opens something over the card. A blank typed there would normally press what has the
// focus, but here it has to go into the title together with the rest, and what was opened has to
// close.
it.each([/^Date/, 'March 2026', 'Calendar accounts'])(
  'writes on in the title of a meeting over what "%s" opens, which the first blank chose',
  async (name) => {
    answer({ '/status': { success: true, data: { connected: true } } });
    // Drawn beside the planner, since open() does not include it.
    render(<WriteOn />);
    await open();
    await press('New item on Friday, March 20');
    await write('Tea');
    await press(name);
    await userEvent.keyboard(' at 4');
    expect(screen.getByLabelText<HTMLInputElement>('Title').value).toBe('Tea at 4');
    await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
    expect(screen.queryByRole('alertdialog')).toBeNull();
  },
);

it('leaves a new meeting where it is written while a calendar that could not be loaded is asked for again', async () => {
  answer({ '/calendar/events': new Refused(500) });
  await open();
  await press('New item on Friday, March 20');
  const title = await screen.findByLabelText('Title');
  // A promise that never settles keeps the second loading under way while the card is checked.
  answer({ '/calendar/events': () => new Promise<never>(() => {}) });
  await press('Retry');
  await waitFor(() => expect(screen.queryByText('Your calendar could not be loaded.')).toBeNull());
  // Compares the very element found before. A card that was taken down and drawn again would have
  // a new field, even with the same text.
  expect(document.contains(title)).toBe(true);
});

// The server made the meeting, but the connection broke before it could say so. The next save has
// to find that meeting in the calendar and change it instead of planning a second.
it('does not plan twice what was planned when the answer was lost', async () => {
  await open();
  await press('New item on Friday, March 20');
  await write('Tea');
  const lost = vi.fn(async () => {
    throw new TypeError('Failed to fetch');
  });
  vi.stubGlobal('fetch', lost);
  await press('Save');
  await said('Could not create the event.');

  // 15:30 UTC is 11:30am in New York, the start that the unsaved card has, and the title is the
  // one that was sent first.
  stored.push({ ...meeting(9, 'Tea', '2026-03-20 15:30') });
  answer();
  await write(' and cake');
  await press('Save');
  await said('Meeting created');
  expect(asked('POST')).toEqual([]);
  expect(asked('PUT')).toMatchObject([{ path: '/meetings/79', body: { title: 'Tea and cake' } }]);
});

// None of the three ways confirms the time with Enter, yet each has to take 23:00 as 11:00pm.
it.each([
  ['Tab', () => userEvent.keyboard('{Tab}')],
  ['the way back', () => userEvent.keyboard('{Shift>}{Tab}{/Shift}')],
  [
    'a press on "Save", and passes other times on the way there',
    async () => {
      // Passing over an option with the mouse must not choose it. The save has to send 11:00pm,
      // which is 04:00 in Oslo, and not 4:15am.
      await userEvent.hover(screen.getByRole('option', { name: '4:15am' }));
      await press('Save');
      await waitFor(() =>
        expect(asked('PUT')).toMatchObject([{ body: { start_time: '2026-03-13 04:00:00' } }]),
      );
    },
  ],
])('takes a time that was typed also for whoever goes on by %s', async (_, goOn) => {
  await open();
  await press('River board');
  await press(/^Start time, 10:30pm/);
  await userEvent.keyboard('23:00');
  await goOn();
  await screen.findByRole('button', { name: 'Start time, 11:00pm' });
});

// "2:30" could be either half of the day. For a start the afternoon is taken.
it('takes a start that is written without its half of the day for one that is no time of the night', async () => {
  await open();
  await press('River board');
  await press(/^Start time/);
  await userEvent.keyboard('2:30{Enter}');
  await screen.findByRole('button', { name: 'Start time, 2:30pm' });
});

// The start is 10:30pm, and the end is the first time after it that can be written so. For "10"
// the evening's 10:00pm is already past, so it becomes 10:00am, while "1" and "2" fall in the
// night.
it.each([
  ['1', '1:00am'],
  ['10', '10:00am'],
  ['2', '2:00am'],
])('takes "%s" for the next time that is written so after the start', async (typed, end) => {
  await open();
  await press('River board');
  await press(/^End time/);
  await userEvent.keyboard(`${typed}{Enter}`);
  await screen.findByRole('button', { name: `End time, ${end} on the next day` });
});

// Both requests have to name the meeting's id 71 and not the event's id 1.
it('moves a meeting by its own id, and deletes it after a question', async () => {
  await open();
  // In New York it begins on the evening before.
  await press('River board');
  await press(/^Start time, 10:30pm/);
  await userEvent.click(screen.getByRole('option', { name: '11:00pm' }));
  await press('Save');
  await said('Meeting updated');
  expect(asked('PUT')).toMatchObject([{ path: '/meetings/71', body: { start_time: '2026-03-13 04:00:00' } }]);

  // Takes the meeting out of the list too, so that it does not come back when the calendar is
  // loaded again.
  const remove = () => {
    stored.shift();
    return { success: true };
  };
  answer({ '/meetings/71': remove });
  await press('Delete');
  await press('Delete meeting');
  await said('Meeting deleted');
  expect(asked('DELETE')).toMatchObject([{ path: '/meetings/71' }]);
  expect(screen.queryByRole('button', { name: 'River board' })).toBeNull();
});

it('says that a meeting is deleted also where only the answer was lost', async () => {
  await open();
  await press('River board');
  const lost = () => {
    stored.shift();
    throw new TypeError('Failed to fetch');
  };
  // The delete takes effect before its answer is lost. That the event itself is then not found is
  // what tells the planner that it is gone.
  answer({ '/meetings/71': lost, '/calendar/events/1': new Refused(404) });
  await press('Delete');
  await press('Delete meeting');
  await said('Meeting deleted');
});

it('takes one person after the other by the keyboard', async () => {
  const people = [OWEN, { id: 104, name: 'Hana Sato' }];
  answer({ '/company-employees': { success: true, data: people } });
  await open();
  await press('New item on Friday, March 20');
  await press('Add Participants');
  await screen.findByRole('option', { name: /Owen/ });
  // "hana" is typed straight after the first choice, so the list has to stay open and the search
  // has to start empty again.
  await userEvent.keyboard('owen{Enter}hana{Enter}{Escape}');
  expect(button('Participants, 2')).toBeTruthy();
});

it('goes back to a meeting in its new place when that is closed', async () => {
  await open();
  await press('River board');
  await press(/^Date/);
  await press('Wednesday, March 25, 2026');
  // 02:30 UTC on March 26 is 10:30pm on March 25 in New York, the day chosen above.
  stored[0] = meeting(1, 'River board', '2026-03-26 02:30');
  await press('Save');
  await said('Meeting updated');
  await press('Close');
  // The button that opened the card stood on March 12. The focus has to go to the one on the new
  // day.
  await waitFor(() => expect(document.activeElement).toBe(button('River board')));
  expect(button('River board').getAttribute('aria-description')).toBe('10:30 PM');
});

it('shows the meeting of somebody else without a way to change it, and its address as text', async () => {
  await open();
  await press('Site visits');
  const card = within(screen.getByRole('region', { name: 'Meeting' }));
  // An address that would run a script has to stand as plain text, outside any link.
  expect(card.getByText('javascript:alert(1)').closest('a')).toBeNull();
  expect(card.queryByRole('button', { name: /Save|Delete/ })).toBeNull();
  await press('Participants, 1');
  expect(await screen.findByText('Host')).toBeTruthy();
});

it('opens what is asked for, also in months that are not loaded yet', async () => {
  const later = meeting(5, 'Summer party', '2026-07-03 16:00');
  // The dates are those of July with its neighbours: the full weeks run from Sunday, May 31 to
  // Saturday, September 5, and one day more is asked for at each end.
  answer({
    '/calendar/events/5': { success: true, data: later },
    '/calendar/events?start_date=2026-05-30&end_date=2026-09-06': { success: true, data: [later] },
  });
  // Asked for before the planner is on screen. The id waits in session storage until the planner
  // takes it, and has to be gone from there afterwards so that it is not opened again.
  openPlannerEvent(() => {}, 5);
  await open();
  expect(await screen.findByRole('region', { name: 'Meeting' })).toBeTruthy();
  expect(await screen.findByRole('button', { name: 'July 2026' })).toBeTruthy();
  expect(sessionStorage.getItem('planner_pending_open_event_id')).toBeNull();

  await press('Close');
  await press('Today');
  // The card stays drawn for a moment while it closes, so its absence has to be waited for. The
  // same event is then asked for again with the planner already on screen.
  await waitFor(() => expect(screen.queryByRole('region', { name: 'Meeting' })).toBeNull());
  act(() => openPlannerEvent(() => {}, 5));
  expect(await screen.findByRole('region', { name: 'Meeting' })).toBeTruthy();

  // Newer than the months that were loaded before.
  const fresh = meeting(7, 'Fresh', '2026-03-12 16:00');
  // The event is found by itself and in the list. The test looks for the open card and also for
  // the button in the month, which needs the calendar to be loaded anew.
  answer({
    '/calendar/events': () => ({ success: true, data: [...stored, fresh] }),
    '/calendar/events/7': { success: true, data: fresh },
  });
  act(() => openPlannerEvent(() => {}, 7));
  await screen.findByDisplayValue('Fresh');
  await screen.findByRole('button', { name: 'Fresh' });
  expect(screen.getByRole('region', { name: 'Meeting' })).toBeTruthy();

  answer({ '/calendar/events/6': new Refused(404) });
  act(() => openPlannerEvent(() => {}, 6));
  await said('Event not found');
});

it('says that the calendar could not be loaded', async () => {
  answer({ '/calendar/events': new Refused(500) });
  await open();
  await said('Your calendar could not be loaded.');
  // The default answers have to be back before "Retry" is pressed, or it would be refused again.
  answer();
  await press('Retry');
  expect(await screen.findByText('River board')).toBeTruthy();
});
