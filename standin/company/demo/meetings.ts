/*
 * Plans one week of meetings around the moment given. Three of them are set off from the next
 * quarter of an hour, the rest from the Monday of the present week in London's zone. Both kinds go
 * into one list of rows, which the last step turns into meetings with an end, a host and, for
 * larger rounds, a link.
 */
import { dayAfter, instantOf, minutesAfter, mondayOf, wallClock } from '../time';
import { LONDON } from './workspaces';

export interface Meeting {
  id: number;
  title: string;
  description: string;
  start: Date;
  end: Date;
  host: number;
  /** Employee ids, the host's among them. */
  participants: number[];
  joinUrl: string | null;
}

/** Today's meetings stand around the present hour, the others at their time of the week. */
export function meetings(now: Date): Meeting[] {
  const quarter = 15 * 60_000;
  // Rounds up, so 11:24 becomes 11:30 and the first meeting starts at 12:00. A time that is
  // exactly on the quarter stays as it is.
  const nextQuarter = new Date(Math.ceil(now.getTime() / quarter) * quarter);
  const monday = mondayOf(wallClock(now, LONDON.time_zone).date);
  // Day 0 is Monday and 4 is Friday.
  const at = (day: number, time: string) => instantOf(dayAfter(monday, day), `${time}:00`, LONDON.time_zone);

  const plan: [title: string, start: Date, minutes: number, participants: number[], description?: string][] =
    [
      [
        'Spring site visits, route and crew',
        minutesAfter(nextQuarter, 30),
        45,
        [103, 101, 105, 106],
        'Eleven gauges, two vans. Who takes the upper Tarn?',
      ],
      [
        'River board review with the harbour authority',
        minutesAfter(nextQuarter, 180),
        60,
        [101, 102, 104, 107],
      ],
      ['Ines and Rosalind', minutesAfter(nextQuarter, 285), 30, [107, 101]],
      [
        'Week start, all hands',
        at(0, '09:00'),
        30,
        [107, 101, 102, 103, 104, 105, 106, 108, 109, 110, 111, 112],
      ],
      ['River board planning', at(1, '10:00'), 60, [101, 102, 104, 108, 111]],
      ['Leila and Ines', at(1, '13:30'), 30, [102, 101]],
      ['Harbour authority, preparation', at(1, '15:00'), 45, [101, 107, 110]],
      ['Cold chamber results', at(2, '14:00'), 30, [105, 101, 106]],
      ['Firmware release 4.2.1', at(4, '11:00'), 45, [106, 101, 105, 111]],
    ];
  // The first participant is the host, so the order in a row matters. Ids follow the position from
  // 301 on, and the link contains the id; a new row in the middle would shift those after it.
  // Meetings of two get no link.
  return plan.map(([title, start, minutes, participants, description = ''], index) => ({
    id: 301 + index,
    title,
    description,
    start,
    end: minutesAfter(start, minutes),
    host: participants[0] ?? 101,
    participants,
    joinUrl: participants.length > 2 ? `https://meet.example.com/${301 + index}` : null,
  }));
}
