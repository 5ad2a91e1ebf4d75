/*
 * Renders the home page against served answers and checks what its panels show, ask for and keep.
 * Every test begins on 12 March 2026 at 11:24 UTC with the standard answers; a test that needs
 * others calls `answer` again. Loaded records outlive an unmounted page, so a workspace change is
 * fired after each test to drop them.
 */
import { cleanup, fireEvent, render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { MemoryRouter, useLocation } from 'react-router';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { DesktopBridge } from '../../bridge';
import { fire } from '../core/events';
import { AuthContext } from '../core/session/context';
import { type Answers, Refused, type SentRequest, serve, signedIn } from '../core/session/fixtures';
import type { AuthContextValue } from '../core/session/types';
import { TIMEZONE_STORAGE_KEY } from '../core/time';
import { HomePage } from './HomePage';

const session = { ...signedIn(1), cachedProfileImageUrl: '' } as unknown as AuthContextValue;

/**
 * Times carry no zone. At the frozen 11:24, the start at 12:00 is what gives "in 36 min".
 */
const meeting = (id: number, title: string, start_time: string, end_time: string) => ({
  id,
  title,
  start_time,
  end_time,
  is_meeting: true,
  meet_url: `https://meet.test/${id}`,
});

/**
 * The id is also the day of the month, so it has to be a single digit: 5 gives 2026-03-05, but 12
 * would give 2026-03-012.
 */
const announcement = (id: number, title: string, description: string) => ({
  id,
  title,
  description,
  created_at: `2026-03-0${id} 08:00:00`,
  time_ago: 'Lately',
});

const announcements = (...data: object[]) => ({
  status: true,
  data: { data, current_page: 1, last_page: 1 },
});
/**
 * Used for both weeks, hence the "80%" and the "0% vs last week" that are looked for below.
 */
const week = { average: 80 };

/**
 * The keys leave out the query, although the calendar is asked for with one.
 */
const ANSWERS: Answers = {
  '/current-summary': { success: true, data: null },
  '/tasks/board': { status: true, data: { todo: [{ id: 7, identifier: 'RB-241', title: 'Flood alert' }] } },
  '/calendar/events': {
    success: true,
    data: [
      meeting(31, 'Site visits', '2026-03-12 12:00:00', '2026-03-12 12:45:00'),
      meeting(32, 'Harbour authority', '2026-03-13 09:00:00', '2026-03-13 10:00:00'),
    ],
  },
  '/announcements': announcements(
    announcement(5, 'Depot moves', '<p>See <b>the plan</b>.</p><p>Ask joost@tarnfield.test.</p>'),
  ),
  '/productivity-status': {
    success: true,
    data: {
      chart_data: [{ day: 'Monday', current_week: 78, last_week: 74 }],
      current_week: week,
      last_week: week,
    },
  },
};

let sent: SentRequest[];
/**
 * Lays a test's answers over the standard ones, path by path. It also begins a new `sent`, so
 * requests are counted from the latest call only.
 */
const answer = (answers: Answers = {}) => {
  sent = serve({ ...ANSWERS, ...answers });
};
/**
 * Compares the beginning of the path, so a query does no harm; '/announcements' would count
 * '/announcements/2' as well.
 */
const asked = (path: string) => sent.filter((request) => request.path.startsWith(path)).length;

/**
 * Writes the router's address into the page, where a test can see that a search parameter has
 * gone.
 */
const Address = () => {
  const { pathname, search } = useLocation();
  return <output>{pathname + search}</output>;
};

/**
 * Mounts a new page with a new router. A test that opens twice has to clean up in between, or each
 * region would be found twice and `panel` would throw.
 */
function open(address = '/') {
  return render(
    <MemoryRouter initialEntries={[address]}>
      <AuthContext value={session}>
        <HomePage />
        <Address />
      </AuthContext>
    </MemoryRouter>,
  );
}

/**
 * Does not wait for the region, which must be there already; only what is inside it can be
 * awaited.
 */
const panel = (name: string) => within(screen.getByRole('region', { name }));

beforeEach(() => {
  // Only Date stands still. The real timers go on, as the waiting in `findBy` and `waitFor` needs
  // them.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-03-12T11:24:00Z') });
  // Fixes the zone, so that the day and the greeting do not depend on the machine that runs the
  // tests.
  localStorage.setItem(TIMEZONE_STORAGE_KEY, JSON.stringify('Europe/London'));
  answer();
});

afterEach(() => {
  cleanup();
  delete window.rivive;
  fire('workspace:changed');
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it('lets every panel fail and load again by itself', async () => {
  const broken = new Refused(500);
  // The announcements stay whole, which shows that the failures do not spread to them.
  answer({ '/tasks/board': broken, '/calendar/events': broken, '/productivity-status': broken });
  open();
  expect(await panel('Announcements').findByText('Depot moves')).toBeTruthy();
  for (const name of ['Latest tasks', 'Meetings', 'Weekly productivity'])
    expect(await panel(name).findByRole('alert')).toBeTruthy();

  answer();
  await userEvent.click(panel('Meetings').getByRole('button', { name: 'Retry' }));
  expect(await panel('Meetings').findByText('Next meeting · in 36 min')).toBeTruthy();
  // Retry loads its own panel and nothing else. The range takes in a day on either side of 12
  // March.
  expect(sent.map(({ path }) => path)).toEqual([
    '/calendar/events?start_date=2026-03-11&end_date=2026-03-13',
  ]);
  // The tasks would load by now, but nobody has asked for them again.
  expect(panel('Latest tasks').getByRole('alert')).toBeTruthy();
});

it('shows an empty week to anyone who is new, and the other panels where one cannot be drawn', async () => {
  // React reports an error thrown while rendering on the console, which the second half brings
  // about on purpose.
  vi.spyOn(console, 'error').mockReturnValue();
  const showWeek = (chart_data: unknown) => {
    answer({ '/productivity-status': { success: true, data: { chart_data } } });
    open();
  };
  // No chart data is a proper answer for somebody new and must not end in an alert.
  showWeek(null);
  await panel('Latest tasks').findByText('1 open');
  expect(screen.queryByRole('alert')).toBeNull();
  cleanup();

  // A day that is a number cannot be drawn. The message takes the place of that panel, and the
  // tasks still count "1 open".
  showWeek([{ day: 7 }]);
  await screen.findByText('Something went wrong');
  panel('Latest tasks').getByText('1 open');
});

it('shows what it knows at once, and keeps it where it cannot be loaded again', async () => {
  open();
  await screen.findByText('1 open');
  await screen.findByText('Next meeting · in 36 min');
  await screen.findByText('Depot moves');
  await screen.findByText('0% vs last week');
  // No change at all, 80 against 80, is drawn as up.
  expect(panel('Weekly productivity').getByRole('img', { name: 'Up' })).toBeTruthy();
  cleanup();

  // One text for each panel: tasks, meetings, announcements, productivity. It looks at the present
  // moment without waiting, so it can tell what the very first render shows.
  const isThere = () =>
    ['Flood alert', 'Site visits', 'Depot moves', '80%'].map((text) => Boolean(screen.queryByText(text)));
  answer({ '/tasks/board': new Refused(500), '/announcements': new Refused(500) });
  fire('pusher:task_updated', {});
  open();
  expect(isThere()).toEqual([true, true, true, true]);
  // Both are asked for again and refused, and the check is repeated afterwards because a refusal
  // must not take away what is already shown.
  await waitFor(() => expect([asked('/tasks/board'), asked('/announcements')]).toEqual([1, 1]));
  expect(asked('/calendar/events')).toBe(0);
  expect(isThere()).toEqual([true, true, true, true]);
  cleanup();

  answer();
  // Records of the former workspace must not appear even for a moment, though good answers are
  // ready.
  fire('workspace:changed');
  open();
  expect(isThere()).toEqual([false, false, false, false]);
  await screen.findByText('Flood alert');
});

it('begins a new day at midnight', async () => {
  vi.setSystemTime('2026-03-12T23:59:00Z');
  open();
  expect(await screen.findByText('Summarize your last meeting')).toBeTruthy();
  expect(screen.getByRole('heading', { name: /^Good evening, Ines/ })).toBeTruthy();

  // Two minutes on, it is another day. Setting the date runs no timer, so leaving and entering the
  // window gives the page a reason to read the clock.
  vi.setSystemTime('2026-03-13T00:01:00Z');
  fireEvent.blur(window);
  fireEvent.focus(window);
  expect(await screen.findByText('Harbour authority')).toBeTruthy();
  expect(screen.getByRole('heading', { name: /^Working late, Ines/ })).toBeTruthy();
  // Once for each day, as the panels are mounted anew when the day changes.
  expect(asked('/productivity-status')).toBe(2);
});

it('joins a meeting outside the application', async () => {
  const openExternal = vi.fn(async () => ({ success: true }));
  const tracking = { onStateChange() {} };
  window.rivive = { shell: { openExternal }, tracking } as unknown as DesktopBridge;
  open();
  const join = await screen.findByRole('link', { name: 'Join' });
  // `fireEvent` returns false when the default was prevented: the link does not navigate by
  // itself, and the bridge gets the address instead.
  expect(fireEvent.click(join)).toBe(false);
  expect(openExternal.mock.calls).toEqual([['https://meet.test/31']]);
});

it('opens the announcement that a notice is about, although it was posted after the last visit', async () => {
  open();
  await screen.findByText('Depot moves');
  cleanup();

  // The first visit left only number 5 behind, so number 6 can be found only by loading the list
  // again.
  answer({ '/announcements': announcements(announcement(6, 'Cake', 'In the\nkitchen')) });
  open('/?scrollTo=6');
  const dialog = within(await screen.findByRole('dialog', { name: 'Announcement' }));
  expect(dialog.getByText('Cake')).toBeTruthy();
  // The parameter is taken out of the address once it has been used.
  expect(await screen.findByText('/', { selector: 'output' })).toBeTruthy();
});

it('opens an announcement that is older than those on the screen', async () => {
  // The list holds number 5 alone, even when loaded again, so this one has to come from its own
  // path.
  answer({ '/announcements/2': { data: announcement(2, 'Keys', 'At the desk') } });
  open('/?scrollTo=2');
  const dialog = within(await screen.findByRole('dialog', { name: 'Announcement' }));
  expect(dialog.getByText('Keys')).toBeTruthy();
});

it('shows the text of an announcement with its links, not its tags', async () => {
  open();
  await userEvent.click(await screen.findByRole('button', { name: /^Depot moves/ }));
  const dialog = await screen.findByRole('dialog');
  // The bold part is an element of its own; the text of the whole paragraph joins "See ", "the
  // plan" and "." again.
  expect([...dialog.querySelectorAll('div > p')].map((line) => line.textContent)).toContain('See the plan.');
  // In the answer this address is plain text without a tag, so the link is made while the text is
  // shown.
  const link = within(dialog).getByRole('link', { name: 'joost@tarnfield.test' });
  expect(link.getAttribute('href')).toBe('mailto:joost@tarnfield.test');
});
