/*
 * Drives the pill by its buttons against the fixtures' server, which keeps the day's status and
 * answers each path. The clock is fake, so time passes only through pass().
 */
import { fireEvent, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { Refused } from '../../core/session/fixtures';
import { eachOnItsOwnDay, pass, showTo } from './fixtures';
import { WorkTimePill } from './WorkTimePill';

eachOnItsOwnDay();

/**
 * Moves the clock by 150 ms, so that the request and the drawing after it can finish. A click
 * fired here has a detail of 0, not 1, so useStep's wait of a second applies to it.
 */
const press = async (name: string) => {
  fireEvent.click(screen.getByRole('button', { name }));
  await pass(150);
};
/**
 * The texts of the parts follow each other without spaces, as in "Working02:05:00Break".
 */
const shown = () => screen.getByRole('region', { name: 'Work time' }).textContent;

it('goes with the day from the check-in through a break, and counts the seconds of work', async () => {
  await showTo({ status: 'Not Checked In' }, <WorkTimePill />);
  expect(shown()).toBe('Not checked inCheck in');
  await press('Check in');
  expect(shown()).toBe('Working02:05:00Break');
  await pass(3000);
  expect(shown()).toBe('Working02:05:03Break');
  await press('Break');
  await pass(3000);
  // The three seconds of the break are not counted: the time stays at 02:05:03.
  expect(shown()).toBe('On break02:05:03Back to work');
  await press('Back to work');
  expect(shown()).toContain('Working');
});

it('says aloud what a step has led to, and takes no second press for the next one', async () => {
  const { asked } = await showTo({ status: 'Not Checked In' }, <WorkTimePill />);
  const breaks = () => asked('/break/start');
  expect(screen.queryByText('You are working')).toBeNull();
  await press('Check in');
  screen.getByText('You are working');
  await press('Break');
  // Only about 150 ms have passed since the check-in, less than the 1000 of useStep, so no request
  // was sent.
  expect(breaks()).toBe(0);
  await pass(1000);
  await press('Break');
  expect(breaks()).toBe(1);
  screen.getByText('You are on a break');
});

it('offers to ask again for a day that could not be loaded', async () => {
  // Each request for the summary takes the next answer: first a failure, then a day that is
  // checked out.
  const days = [new Refused(500), { success: true, data: { is_checkedout: true } }];
  await showTo({ answers: { '/current-summary': () => days.shift() } }, <WorkTimePill />);
  expect(shown()).toBe('Couldn’t load your work timeRetry');
  await press('Retry');
  expect(shown()).toBe('Not checked inCheck in');
});

it('says why the server refused a check-in, and stays where it was', async () => {
  // Takes the place of the answer that would set the status to Working, so the day stays as it
  // was.
  const answers = { '/check-in': new Refused(422, { message: 'Your shift begins at noon.' }) };
  await showTo({ status: 'Not Checked In', answers }, <WorkTimePill />);
  await press('Check in');
  expect(screen.getByText('Check-in failed').nextSibling?.textContent).toBe('Your shift begins at noon.');
  expect(shown()).toBe('Not checked inCheck in');
});
