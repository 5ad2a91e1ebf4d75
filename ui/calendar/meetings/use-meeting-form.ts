import { useKeptForm } from '../../core/session/use-kept-form';
import { type CalendarDay, getActiveTimezone } from '../../core/time';
import { meetingsApi } from '../data/client';
import type { Meeting } from '../data/records';
import { isSameTime, momentOf, type WallTime, wallTimeOf } from '../planner/card/times';

/** Until one is chosen. */
export const NO_DAY = '' as CalendarDay;
const NO_TIME: WallTime = { day: NO_DAY, clock: '09:00' };

/** On the employee's own clocks, as all other places show it. The field for the zone says so. */
function fieldsOf({ title, description, start, minutes, isRecorded, participantIds }: Meeting) {
  const timezone = getActiveTimezone();
  return {
    title,
    description,
    isRecorded,
    timezone,
    duration: String(minutes || 30),
    time: Number.isNaN(start) ? NO_TIME : wallTimeOf(start, timezone),
    participants: participantIds,
  };
}

const isWritten = (changes: object): boolean => Object.keys(changes).length > 0;

/**
 * What the employee has not touched stays as the meeting has it, also when a colleague changes that meanwhile. Each form keeps
 * its own changes: the short one saves and drops only what it shows.
 */
export function useMeetingForm(meeting: Meeting, name: 'meeting' | 'meeting_details') {
  const {
    form: changes,
    change,
    forget,
    latest,
  } = useKeptForm<Partial<ReturnType<typeof fieldsOf>>>(`${name}_${meeting.id}`, () => ({}), isWritten);

  function changed(stored: Meeting) {
    const before = fieldsOf(stored);
    const fields = { ...before, ...changes };
    // The time is meant on the clocks of the zone that stands below it. One that was put back is as it was, to the second.
    const isMoved = !isSameTime(fields.time, before.time) || changes.timezone;
    return { ...fields, start: isMoved ? momentOf(fields.time, fields.timezone) : stored.start };
  }
  return {
    fields: changed(meeting),
    isChanged: isWritten(changes),
    change,
    forget,
    /** Nobody tells of what the employee has changed on another device: it is asked for before it would be replaced. */
    async toSend() {
      const meetings = await meetingsApi.getMeetings().catch(() => []);
      return changed(meetings.find(({ id }) => id === meeting.id) ?? meeting);
    },
    /** Whether somebody has written on while it was saved. */
    isWrittenOn: () => latest() !== changes,
  };
}
