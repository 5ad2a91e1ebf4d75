import { fireEvent, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { Refused } from '../../core/session/fixtures';
import { eachOnItsOwnDay, pass, showTo } from './fixtures';
import { WorkTimePill } from './WorkTimePill';

eachOnItsOwnDay();

const press = async (name: string) => {
  fireEvent.click(screen.getByRole('button', { name }));
  await pass(150);
};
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
  expect(shown()).toBe('On break02:05:03Back to work');
  await press('Back to work');
  expect(shown()).toContain('Working');
});

it('says why the server refused a check-in, and stays where it was', async () => {
  const answers = { '/check-in': new Refused(422, { message: 'Your shift begins at noon.' }) };
  await showTo({ status: 'Not Checked In', answers }, <WorkTimePill />);
  await press('Check in');
  expect(screen.getByText('Check-in failed').nextSibling?.textContent).toBe('Your shift begins at noon.');
  expect(shown()).toBe('Not checked inCheck in');
});
