/*
 * Renders the attendance panel against served answers and checks what can be found on the screen:
 * figures, failures, focus and the buttons for each status. Each test puts the panel up with
 * showTo and, after a click or a late answer, awaits pass before it looks again.
 */
import { fireEvent, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { Refused } from '../../core/session/fixtures';
import { TIMEZONE_STORAGE_KEY } from '../../core/time';
import { AttendanceOverview } from './AttendanceOverview';
import { eachOnItsOwnDay, pass, showTo } from './fixtures';

eachOnItsOwnDay();

/**
 * One percentage is a text and the others are numbers; both kinds must end up alike, as in "84.5%"
 * and "8%".
 */
const OVERVIEW = {
  success: true,
  data: {
    present_percentage: '84.5',
    break_percentage: 8,
    late_percentage: 3,
    absent_percentage: 0,
    total_attendance: 9,
  },
};
/**
 * This answer has its flag in status, the overview's in success.
 */
const best = (top_performer: object) => ({ status: true, data: { top_performer } });

it('shows how the month went, and asks for it once', async () => {
  localStorage.setItem(TIMEZONE_STORAGE_KEY, '"Europe/London"');
  await showTo(
    {
      answers: {
        '/attendance-overview': OVERVIEW,
        '/top-performers': best({ employee_id: 7, name: 'Owen Treharne', productivity_percentage: 91.25 }),
      },
    },
    <AttendanceOverview />,
  );
  // Anyone who came late was present: a part of the ring, without a row of its own.
  expect(screen.getByRole('img', { name: 'Present 84.5%, Break 8%, Late 3%, Absent 0%' })).toBeTruthy();
  expect(screen.getAllByRole('listitem').map((row) => row.textContent)).toEqual([
    'Present84.5%',
    'Break8%',
    'Absent0%',
  ]);
  // 91.25 is rounded to one decimal. getByText throws when a text is missing, so it needs no
  // expect.
  for (const text of ['40 Hours', 'Owen Treharne', '91.3%', 'Checked in at 8:03:12 AM'])
    screen.getByText(text);

  // Put up a second time without answers, the panel must make do with the overview it already got.
  const { asked } = await showTo({}, <AttendanceOverview />);
  expect(asked('/attendance-overview')).toBe(0);
});

it('shows no figures that it does not have, and asks for them again', async () => {
  // The answer is read through a function at each request, so changing the variable changes what
  // the retry gets.
  let answer: object = new Refused(500);
  const answers = { '/attendance-overview': () => answer, '/top-performers': new Refused(500) };
  await showTo({ answers }, <AttendanceOverview />);
  expect(screen.queryByText('0%')).toBeNull();
  screen.getByText('Couldn’t load the top performer');

  answer = OVERVIEW;
  fireEvent.click(screen.getByRole('button', { name: 'Retry' }));
  await pass();
  screen.getByText('84.5%');
});

it('does not say that nobody was best while it still asks', async () => {
  // The resolver is taken out of the promise, which keeps the request open while the panel is
  // looked at.
  let answer = (_: object) => {};
  const later = new Promise<object>((resolve) => {
    answer = resolve;
  });
  const answers = { '/attendance-overview': OVERVIEW, '/top-performers': () => later };
  await showTo({ answers }, <AttendanceOverview />);
  screen.getByText('84.5%');
  expect(screen.queryByText('No top performer data available')).toBeNull();
  answer({ status: true, data: { top_performer: null } });
  await pass();
  screen.getByText('No top performer data available');
});

it('leaves the focus on its button from step to step', async () => {
  await showTo({ status: 'Not Checked In' }, <AttendanceOverview />);
  const button = screen.getByRole<HTMLButtonElement>('button', { name: 'Check In' });
  fireEvent.click(button);
  // Checked before the step is finished, as a button disabled meanwhile would lose the focus.
  expect(button.disabled).toBe(false);
  await pass();
  // Compares the element itself: the same button must carry the new label, since a replaced one
  // would drop the focus.
  expect(screen.getByRole('button', { name: 'BRB' })).toBe(button);
});

// Check Out is there in each state, but can be pressed only while working.
it.each([
  ['Not Checked In', 'Check In', false],
  ['Working', 'BRB', true],
  ['On Break', 'Back', false],
] as const)('offers to whoever is "%s" the button "%s"', async (status, name, canCheckOut) => {
  await showTo({ status }, <AttendanceOverview />);
  expect(screen.getByRole<HTMLButtonElement>('button', { name }).disabled).toBe(false);
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Check Out' }).disabled).toBe(!canCheckOut);
});
