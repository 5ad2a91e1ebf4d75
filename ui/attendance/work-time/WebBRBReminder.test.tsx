/*
 * Checks when somebody on a break is reminded of it, by letting a simulated break run minute by
 * minute and noting when a notification was shown.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { notificationService } from '../../core/notifications';
import { endBreak } from '../state/actions';
import { eachOnItsOwnDay, pass, showTo } from './fixtures';
import { WebBRBReminder } from './WebBRBReminder';

eachOnItsOwnDay();

const MINUTE = 60_000;

/** The minutes of a break at which it was reminded of. Somebody sits at the computer, or nobody does. */
async function reminded(otherSettings: object, { isThere }: { isThere: boolean }): Promise<number[]> {
  vi.spyOn(notificationService, 'requestPermission').mockResolvedValue(true);
  const show = vi.spyOn(notificationService, 'show');
  await showTo({ status: 'On Break', otherSettings }, <WebBRBReminder />);
  const at: number[] = [];
  for (let minute = 1; minute <= 14; minute++) {
    if (isThere) fireEvent.mouseMove(document.body);
    await pass(MINUTE);
    // Several reminders within one minute count once, and clearing the calls keeps them out of the
    // next minute.
    if (show.mock.calls.length > 0) at.push(minute);
    show.mockClear();
  }
  return at;
}

// The first reminder comes after 3 minutes, the setting spaces the others: 5 by default and for 0,
// so 3, 8, 13; "10 min" gives 3 and 13. At 0.5 each minute from the third has one.
it.each([
  [{}, [3, 8, 13]],
  [{ brb_reminder: 0 }, [3, 8, 13]],
  [{ brb_reminder: '10 min' }, [3, 13]],
  [{ brb_reminder: 0.5, activity_tracking_interval: 120 }, [3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14]],
])('with the settings %j it reminds after minutes %j', async (settings, minutes) => {
  expect(await reminded(settings, { isThere: true })).toEqual(minutes);
});

it('reminds once after a while without a sign of life', async () => {
  const settings = { brb_reminder: 60, activity_tracking_interval: 90 };
  // Minute 3 is the ordinary first reminder, minute 2 the extra one for inactivity, which does not
  // repeat.
  expect(await reminded(settings, { isThere: false })).toEqual([2, 3]);
});

it('goes when the break ends', async () => {
  // Even with notifications refused, the reminder must appear on the page itself.
  vi.spyOn(notificationService, 'requestPermission').mockResolvedValue(false);
  await showTo({ status: 'On Break' }, <WebBRBReminder />);
  await pass(3 * MINUTE);
  screen.getByText('Still on BRB');
  await act(endBreak);
  await pass(MINUTE);
  expect(screen.queryByText('Still on BRB')).toBeNull();
});

it('says nothing to anyone who works', async () => {
  const show = vi.spyOn(notificationService, 'show');
  await showTo({}, <WebBRBReminder />);
  // Well beyond the third minute, when a break would bring the first reminder.
  await pass(20 * MINUTE);
  expect(show).not.toHaveBeenCalled();
});
