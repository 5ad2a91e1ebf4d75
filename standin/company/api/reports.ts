/*
 * Answers the employee's report requests with attendance shares, productivity and worked time.
 * Most figures come from the date entries that workDays and weekOf return, where an entry without
 * a day means no attendance was recorded for that date. The month helper gathers a month's entries
 * and worked minutes for two of the endpoints, and productivity lines up a week's scores by
 * weekday. Worked, break and overtime minutes are computed against context.now.
 */
import { known } from '../records';
import type { EmployeeContext, Endpoints } from '../server/endpoints';
import { datesBetween, dayAfter, duration, monthName, WEEKDAYS, wallClock, weekday } from '../time';
import {
  breakMinutes,
  EXPECTED_MINUTES,
  monthOf,
  overtimeMinutes,
  today,
  total,
  weekOf,
  workDays,
  workedMinutes,
} from './working-time';

/**
 * An empty list gives 0, where dividing by its length would give NaN. The result is rounded to a
 * whole number.
 */
const average = (numbers: number[]) => (numbers.length ? Math.round(total(numbers) / numbers.length) : 0);

/** Productivity from Monday to Friday of a date's week, with null for a day without work. */
function productivity(context: EmployeeContext, date: string): (number | null)[] {
  // Each weekday is looked up by its number, not its position in days, so gaps keep their place.
  // Entries of 80 on Monday and 70 on Wednesday give [80, null, 70, null, null].
  const days = weekOf(context, date);
  return WEEKDAYS.map(
    (_, index) => days.find(({ date }) => weekday(date) === index + 1)?.day?.productivity ?? null,
  );
}

/**
 * Both limits are inclusive: 80 is 'Good', 79 and 60 are 'Steady', 59 is 'Below the usual'. A week
 * without any scores averages 0 and so lands in the last group.
 */
const productivityWord = (score: number): string =>
  score >= 80 ? 'Good' : score >= 60 ? 'Steady' : 'Below the usual';

/**
 * Days without work are left out and do not count as 0: [80, null, 70, null, null] averages 75,
 * not 30.
 */
const averageOf = (values: (number | null)[]) => average(values.filter((value) => value !== null));

function month(context: EmployeeContext, date: string) {
  const { first, last } = monthOf(date);
  const days = workDays(context, first, last);
  // Entries without a day disappear here, so worked can be shorter than days. The attendance
  // overview needs both lists to tell presence from absence.
  const worked = days.flatMap(({ day }) => day ?? []);
  const minutes = total(worked.map((day) => workedMinutes(day, context.now)));
  return { first, last, days, worked, minutes };
}

/** Minutes between a shift's start and a check-in, 0 for anyone who was on time. */
function lateMinutes({ me }: EmployeeContext, checkIn: Date): number {
  // Reads hours and minutes at fixed positions, so the hour needs two digits: '09:05' becomes 545.
  const minuteOfDay = (time: string) => Number(time.slice(0, 2)) * 60 + Number(time.slice(3, 5));
  // The check-in is an instant, while the shift's start is a local time of day. It must be turned
  // into the shift's own time zone before the two can be compared.
  const arrived = minuteOfDay(wallClock(checkIn, me.shift.time_zone).time);
  return Math.max(0, arrived - minuteOfDay(me.shift.start_time));
}

export const reports: Endpoints<EmployeeContext> = {
  'GET /attendance-overview': (context) => {
    const date = today(context);
    const { first, last, days, worked, minutes } = month(context, date);
    const pause = total(worked.map((day) => breakMinutes(day, context.now)));
    const late = worked.map((day) => lateMinutes(context, day.checkIn));
    // Only dates before today count, so someone who has not checked in yet today is not absent.
    const absent = days.filter((entry) => !entry.day && entry.date < date).length;
    // All four shares divide by this sum, in which an absent day weighs as much as a full expected
    // day. With 400 minutes worked, 50 of break, 50 late and no absence, the whole is 500 and the
    // shares are 80, 10, 10 and 0. Each is rounded on its own, so they need not add up to 100.
    const whole = minutes + pause + total(late) + absent * EXPECTED_MINUTES;
    // Before there is anything to measure, whole is 0 and each share is 0 instead of NaN.
    const share = (part: number) => (whole ? Math.round((part / whole) * 100) : 0);
    return {
      success: true,
      data: {
        present_percentage: share(minutes),
        break_percentage: share(pause),
        late_percentage: share(total(late)),
        absent_percentage: share(absent * EXPECTED_MINUTES),
        total_attendance: worked.length,
        statistics: {
          month: `${monthName(date)} ${date.slice(0, 4)}`,
          present_days: worked.length,
          absent_days: absent,
          late_check_ins: late.filter((minutes) => minutes > 0).length,
          working_days_up_to_today: days.length,
          total_working_days: datesBetween(first, last).filter((day) => weekday(day) <= 5).length,
          total_worked_minutes: minutes,
          total_break_minutes: pause,
        },
      },
    };
  },

  'GET /productivity-status': (context) => {
    const date = today(context);
    const current = productivity(context, date);
    // Going back seven days lands on the same weekday one week earlier, so both lists line up
    // index by index in chart_data.
    const last = productivity(context, dayAfter(date, -7));
    const score = averageOf(current);
    return {
      success: true,
      data: {
        chart_data: WEEKDAYS.map((day, index) => ({
          day,
          day_short: day.slice(0, 3),
          current_week: current[index],
          last_week: last[index],
        })),
        current_week: { average: score },
        last_week: { average: averageOf(last) },
        score,
        status: productivityWord(score),
      },
    };
  },

  'GET /top-performers': ({ records, me }) => {
    // The id is fixed, so the answer depends only on whether that employee belongs to the caller's
    // workspace. Elsewhere top_performer is null. The scores are constants, not computed from any
    // days.
    const best = records.employees.find(({ workspace, id }) => workspace === me.workspace && id === 108);
    if (!best) return { status: true, data: { top_performer: null } };
    const { name, picture } = known(records.people, best.person);
    const score = { performance_score: 94.2, productivity_percentage: 94.2 };
    return {
      status: true,
      data: { top_performer: { id: best.id, employee_id: best.id, name, profile_image: picture, ...score } },
    };
  },

  'GET /get-weekly-report': (context) => {
    const { now } = context;
    // An entry without a day reports zero worked time and overtime, and its status depends on
    // whether it is today. The expected total is always five days' worth, however many entries
    // there are.
    const days = weekOf(context, today(context));
    const worked = days.flatMap(({ day }) => day ?? []);
    return {
      status: true,
      days: days.map(({ date, day }) => ({
        day: WEEKDAYS[weekday(date) - 1] ?? 'Weekend',
        date,
        worked: duration(day ? workedMinutes(day, now) : 0),
        expected: duration(EXPECTED_MINUTES),
        overtime: duration(day ? overtimeMinutes(day, now) : 0),
        status: day ? 'Present' : date === today(context) ? 'Not checked in' : 'Leave',
      })),
      total_worked: duration(total(worked.map((day) => workedMinutes(day, now)))),
      total_expected: duration(5 * EXPECTED_MINUTES),
      total_overtime: duration(total(worked.map((day) => overtimeMinutes(day, now)))),
      total_breaks: duration(total(worked.map((day) => breakMinutes(day, now)))),
    };
  },

  'GET /weekly-performance': (context) => ({
    success: true,
    data: weekOf(context, today(context)).flatMap(({ date, day }) =>
      day
        ? {
            date,
            performance: `${day.productivity}%`,
            total_active_time: duration(workedMinutes(day, context.now)),
            total_time: duration(workedMinutes(day, context.now) + breakMinutes(day, context.now)),
            tasks_completed: 2,
            tasks_assigned: 3,
            overtime: duration(overtimeMinutes(day, context.now)),
          }
        : [],
    ),
  }),

  'GET /performance-summary-report': (context) => {
    // monthOf and monthName work on a full date, so a month such as '2024-03' becomes
    // '2024-03-01'. The choice affects only the monthly figures: weekly_performance stays with the
    // current week.
    const date = context.query.month ? `${context.query.month}-01` : today(context);
    const { worked, minutes } = month(context, date);
    return {
      success: true,
      month_name: monthName(date),
      weekly_performance: `${averageOf(productivity(context, today(context)))}%`,
      monthly_performance: `${average(worked.map((day) => day.productivity))}%`,
      summary_performance: '82%',
      total_monthly_working_time: duration(minutes),
      expected_shift_hours: EXPECTED_MINUTES / 60,
    };
  },
};
