/*
 * Answers with the meetings in which the employee takes part, within a range of days, in the shape
 * of calendar events. The host's name and picture come from the participants' records, so a host
 * who is not among them leaves those fields undefined.
 */
import type { Meeting } from '../demo/meetings';
import { type Employee, known, type Records } from '../records';
import type { EmployeeContext, Endpoints } from '../server/endpoints';
import { serverTime } from '../time';

function eventRecord(records: Records, me: Employee, meeting: Meeting): object {
  const participants = meeting.participants.map((id) => {
    const { name, picture } = known(records.people, known(records.employees, id).person);
    return { id, name, profile_image: picture, is_organizer: id === meeting.host, status: 'accepted' };
  });
  const host = participants.find(({ id }) => id === meeting.host);
  return {
    id: meeting.id,
    title: meeting.title,
    description: meeting.description,
    start_time: serverTime(meeting.start),
    end_time: serverTime(meeting.end),
    all_day: false,
    event_type: 'meeting',
    is_meeting: true,
    meet_url: meeting.joinUrl,
    meeting: {
      id: meeting.id,
      join_url: meeting.joinUrl,
      host: { id: host?.id, name: host?.name, profile_image_url: host?.profile_image },
    },
    participants,
    organizer: { id: host?.id, name: host?.name, is_self: host?.id === me.id },
  };
}

export const calendar: Endpoints<EmployeeContext> = {
  'GET /calendar/events': ({ records, me, query }) => {
    // Days are compared as text: a missing start is below any date, and "9999" is above those of
    // four-digit years.
    const { start_date = '', end_date = '9999' } = query;
    return {
      success: true,
      data: records.meetings
        .filter(({ participants }) => participants.includes(me.id))
        .filter(({ start }) => {
          // The day is that of the start, and both ends of the range are included.
          const day = serverTime(start).slice(0, 10);
          return day >= start_date && day <= end_date;
        })
        .map((meeting) => eventRecord(records, me, meeting)),
    };
  },
};
