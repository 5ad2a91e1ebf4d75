/*
 * Keeps an employee's working days: checking in, taking breaks, checking out, and a summary of it
 * all. A day is open while it has no checkOut, and a break runs while it has no end; the endpoints
 * find their place by these two gaps and refuse with 422 what does not fit. Each change is written
 * to the records first and then announced through accept.
 */
import type { WorkDay } from '../demo/work-days';
import { type EmployeeContext, type Endpoints, Refusal } from '../server/endpoints';
import { duration, minutesBetween, wallClock } from '../time';
import { tellPresence } from './presence';
import { breakMinutes, EXPECTED_MINUTES, today, total, weekOf, workedMinutes } from './working-time';

/** The day that has been checked in and not out; it may have begun yesterday. */
const openDay = ({ records, me }: EmployeeContext) =>
  records.workDays.get(me.id)?.find((day) => !day.checkOut);

/**
 * Without a day there is no break either, so the summary can ask before anyone has checked in.
 */
const runningBreak = (day?: WorkDay) => day?.breaks.find((pause) => !pause.to);

function working(context: EmployeeContext): WorkDay {
  const day = openDay(context);
  if (!day) throw new Refusal(422, 'You are not checked in.');
  return day;
}

/** Every device of the employee hears of the change. */
function accept(context: EmployeeContext, message: string): object {
  tellPresence(context, context.me);
  return { success: true, message };
}

export const attendance: Endpoints<EmployeeContext> = {
  'GET /current-summary': (context) => {
    const { records, me, now } = context;
    const date = today(context);
    // An open day goes first, so a shift that runs past midnight is still shown; otherwise it is
    // today's finished day, or none.
    const day = openDay(context) ?? records.workDays.get(me.id)?.find((worked) => worked.date === date);
    // Days of the week without a record drop out here and add nothing to the weekly sum.
    const week = weekOf(context, date).flatMap((entry) => entry.day ?? []);
    const checkIn = day && wallClock(day.checkIn, me.shift.time_zone);
    return {
      success: true,
      data: {
        is_checkedout: !day || day.checkOut !== null,
        is_break: runningBreak(day) !== undefined,
        check_in: checkIn ? `${checkIn.date} ${checkIn.time}` : null,
        active_time: day ? duration(workedMinutes(day, now)) : '-',
        session_time: day ? duration(minutesBetween(day.checkIn, day.checkOut ?? now)) : '-',
        break_count: day?.breaks.length ?? 0,
        total_break_minutes: day ? breakMinutes(day, now) : 0,
        expected_shift_time: duration(EXPECTED_MINUTES),
        weekly_working_time: duration(total(week.map((worked) => workedMinutes(worked, now)))),
      },
    };
  },

  'POST /check-in': (context) => {
    const { records, me, now } = context;
    if (openDay(context)) throw new Refusal(422, 'You are already checked in.');
    const days = records.workDays.get(me.id) ?? [];
    // The list may have been made just now, so it is stored before a day is added to it.
    records.workDays.set(me.id, days);
    const date = today(context);
    // Whoever leaves at 12:00 and returns at 13:00 gets a break from 12:00 to 13:00 on the same
    // record, and the first check-in stays.
    const earlier = days.find((day) => day.date === date);
    if (earlier) {
      // Anyone who comes back on the same day was away for as long as a break.
      earlier.breaks.push({ from: earlier.checkOut ?? now, to: now });
      // Cleared after the break has taken its start from it; from here on the day is open again.
      earlier.checkOut = null;
    } else days.push({ date, checkIn: now, checkOut: null, breaks: [], productivity: 88 });
    return accept(context, 'Checked in successfully.');
  },

  'POST /break/start': (context) => {
    const day = working(context);
    if (runningBreak(day)) throw new Refusal(422, 'You are already on a break.');
    day.breaks.push({ from: context.now, to: null });
    return accept(context, 'Break started.');
  },

  'POST /break/end': (context) => {
    const pause = runningBreak(working(context));
    if (!pause) throw new Refusal(422, 'You are not on a break.');
    pause.to = context.now;
    return accept(context, 'Welcome back.');
  },

  'POST /check-out': (context) => {
    const day = working(context);
    const pause = runningBreak(day);
    // A break still running ends with the day, or it would stay open on a closed record.
    if (pause) pause.to = context.now;
    day.checkOut = context.now;
    return accept(context, 'Checked out successfully.');
  },
};
