/*
 * Answers the assistant's questions about the employee's own attendance, timesheet, shift,
 * performance and daily summary. Each executor loads its data, turns the fields that have a value
 * into lines of text for the model, and returns them with a short `summary`. The shift answer
 * joins two sources: the schedule comes from the stored profile and today's figures from
 * `loadToday`, and either may be absent without failing the call. Instants are epoch milliseconds
 * while shift lengths and durations are minutes, so `MINUTE` converts wherever the two meet.
 */
import { type AttendanceSummary, attendanceApi, type PerformanceDay } from '../../../attendance';
import { SESSION } from '../../../core/storage/keys';
import { local } from '../../../core/storage/local';
import { CalendarDay, formatTimezoneLabel, getActiveTimezone, toDayKey } from '../../../core/time';
import { attendanceStatus, loadToday } from '../attendance-status';
import type { ToolExecutor, ToolExecutors } from '../executor';
import { dotted, lines, when } from '../phrases';
import { forModel, reading } from '../request';
import {
  computeShiftWindow,
  formatMinutes,
  formatMinutesOrZero,
  formatShiftClock,
  formatShiftRange,
  formatToolClock,
  formatToolTime,
  parseClockMinutes,
  parseDurationMinutes,
  type Shift,
  type ShiftWindow,
  shiftTimeZone,
} from '../times';

/**
 * Milliseconds. Differences between instants are divided by it to get minutes, and minutes are
 * multiplied by it before they are added to an instant.
 */
const MINUTE = 60_000;
/**
 * Minutes, the unit `lateness` calculates in.
 */
const DAY = 1440;

const zoneName = () => formatTimezoneLabel(getActiveTimezone());
const isOvertime = (overtime?: string): boolean => Boolean(overtime) && !String(overtime).startsWith('0');

/**
 * "this_month" takes the monthly overview; any other period, or none, falls through to today's
 * figures.
 */
const getMyAttendance: ToolExecutor = async ({ period }, { signal }) => {
  if (period === 'this_month') {
    const { statistics: month } = await reading(attendanceApi.getAttendanceOverview(forModel(signal)));
    // Without this check the lines below would fail on the first field they read, with a less
    // telling error.
    if (!month) throw new Error('Attendance overview came back empty');
    return {
      text: lines(
        `Attendance this month (${month.month ?? 'this month'}):`,
        `  Present days: ${month.present_days}`,
        `  Absent days: ${month.absent_days}`,
        `  Late check-ins: ${month.late_check_ins}`,
        `  Working days so far: ${month.working_days_up_to_today} of ${month.total_working_days}`,
        `  Total worked: ${formatMinutes(Number(month.total_worked_minutes))}`,
        `  Total breaks: ${formatMinutes(Number(month.total_break_minutes))}`,
      ),
      summary: `${month.present_days} present · ${month.absent_days} absent · ${month.late_check_ins} late`,
    };
  }
  // A failed load is passed on to the caller here, unlike in `getMyShift`, because there would be
  // nothing else to answer with.
  const day = await loadToday(signal);
  const status = attendanceStatus(day);
  const clock = formatShiftClock(day.check_in);
  const today = formatToolTime(CalendarDay.today());
  // `when` leaves an empty string for a value that is absent, but lets zero through, so a day
  // without breaks still says "Breaks: 0".
  const facts = [
    `Status: ${status}`,
    when(clock, (time) => `Checked in at: ${time}`),
    when(day.session_time, (time) => `Session time: ${time}`),
    when(day.active_time, (time) => `Active time: ${time}`),
    when(
      day.break_count,
      (count) => `Breaks: ${count} (${formatMinutesOrZero(Number(day.total_break_minutes))})`,
    ),
    when(day.expected_shift_time, (time) => `Expected shift: ${time}`),
    when(day.weekly_working_time, (time) => `Worked this week so far: ${time}`),
  ];
  // The empty facts have to go before the indent is added. Two spaces are no longer an empty
  // string, so `lines` would keep them as blank rows.
  return {
    text: lines(
      `Attendance today (${today}, times in ${zoneName()}):`,
      ...facts.filter(Boolean).map((fact) => `  ${fact}`),
    ),
    summary: dotted(
      status,
      when(clock, (time) => `in at ${time}`),
      day.session_time,
    ),
  };
};

const getMyTimesheet: ToolExecutor = async (_, { signal }) => {
  const week = await reading(attendanceApi.getWeeklyReport(forModel(signal)));
  if (!week.days) throw new Error('Weekly report came back empty');
  // When there is no overtime the left side is false or empty, and `when` turns either into
  // nothing, so the sentence simply ends earlier.
  const extra = when(isOvertime(week.total_overtime) && week.total_overtime, (time) => `, overtime ${time}`);
  const breaks = when(week.total_breaks, (time) => `, breaks ${time}`);
  // The expected time, overtime and status are optional pieces. A day with just a worked time
  // reads "- Mon …: worked 7h", with no empty brackets or dangling commas.
  const days = week.days.map(
    ({ day, date, worked, expected, overtime, status }) =>
      `  - ${day} ${date}: worked ${worked}${when(expected, (time) => ` of ${time}`)}${when(isOvertime(overtime) && overtime, (time) => `, overtime ${time}`)}${when(status, (text) => ` (${text})`)}`,
  );
  return {
    text: lines(
      `Timesheet this week: worked ${week.total_worked} of ${week.total_expected} expected${extra}${breaks}.`,
      ...days,
    ),
    summary: `${week.total_worked} of ${week.total_expected}`,
  };
};

/** Where the employee stands in the shift, and in a few words. */
function positionOf(window: ShiftWindow, now: number): [text: string, summary: string] {
  // `length` and `sinceStart` are already minutes, so they are subtracted without conversion: 540
  // long and 200 in leaves 340.
  if (window.inShift) {
    const left = formatMinutesOrZero(window.length - window.sinceStart);
    const since = formatMinutesOrZero(window.sinceStart);
    const end = formatToolClock(window.endAt);
    return [
      `Position: inside the shift — ${since} in, ${left} until it ends at ${end}.`,
      `In shift · ends in ${left}`,
    ];
  }
  // Outside the shift the distances come from instants in milliseconds, hence the division.
  // `ahead` runs to the next start and `ago` from the last end.
  const ahead = (window.startAt - now) / MINUTE;
  const ago = (now - window.lastEndAt) / MINUTE;
  const next = `${formatMinutesOrZero(ahead)} at ${formatToolClock(window.startAt)}`;
  // The nearer edge decides the wording. Ended 2 hours ago with 14 to go reads as over; ended 13
  // hours ago with 3 to go reads as before the shift. A tie also counts as before.
  return ago < ahead
    ? [
        `Position: the shift ended ${formatMinutesOrZero(ago)} ago; the next one starts in ${next}.`,
        `Shift over · next in ${formatMinutesOrZero(ahead)}`,
      ]
    : [`Position: before the shift; it starts in ${next}.`, `Starts in ${formatMinutesOrZero(ahead)}`];
}

/**
 * Both values are minutes of the day, and the result is folded into -720 to 719 so that midnight
 * does not distort it. A start at 23:00 (1380) and a check-in at 00:10 (10) give 10 - 1380 + 2160
 * = 790, and less 720 that is 70 minutes after. Adding a full day first keeps the left side of `%`
 * positive. A check-in that can't be read adds no remark.
 */
function lateness(checkIn: string, start: number): string {
  const clock = parseClockMinutes(checkIn);
  if (clock === undefined) return '';
  // Within half a day either way.
  const difference = ((clock - start + DAY + DAY / 2) % DAY) - DAY / 2;
  if (difference === 0) return ' — exactly on time';
  return ` — ${formatMinutes(Math.abs(difference))} ${difference > 0 ? 'after' : 'before'} the shift start`;
}

/**
 * `left` is set only while expected time remains. `getMyShift` uses it as a summary when the shift
 * itself gave none.
 */
function dayLines(day: Partial<AttendanceSummary>, now: number): { text: string[]; left?: string } {
  const status = attendanceStatus(day);
  const expected = parseDurationMinutes(day.expected_shift_time);
  const active = parseDurationMinutes(day.active_time);
  // The comparison is with undefined because zero active minutes is a real value: 480 expected and
  // 0 active leaves 480. If either duration can't be read, nothing is said about what remains.
  const rest = expected !== undefined && active !== undefined ? expected - active : undefined;
  const text = [
    when(status, (now) => `Current status: ${now}`),
    when(day.active_time, (time) => `Active time today: ${time}`),
    when(day.session_time, (time) => `Session time today: ${time}`),
    when(
      day.break_count,
      (count) => `Breaks today: ${count} (${formatMinutesOrZero(Number(day.total_break_minutes))})`,
    ),
    when(day.expected_shift_time, (time) => `Expected work today: ${time}`),
  ];
  if (rest === undefined) return { text };
  // Zero counts as complete. A negative rest is time beyond the expected: -25 reads "with 25
  // minutes" worth of extra, with the sign turned round for the formatter.
  if (rest <= 0) {
    const extra = rest < 0 ? `, with ${formatMinutes(-rest)} extra` : '';
    return { text: [...text, `Today's expected time is complete${extra}.`] };
  }
  const left = formatMinutesOrZero(rest);
  // The estimate is made only while the status is "Working", since during a break the active time
  // would not be growing. At 14:00 with 90 minutes left it says about 15:30.
  const pace =
    status === 'Working' &&
    `At the current pace, expected time is reached around ${formatToolClock(now + rest * MINUTE)}, not counting further breaks.`;
  return { text: [...text, `Remaining to complete today's expected time: ${left}.`, pace || ''], left };
}

const getMyShift: ToolExecutor = async (_, { signal }) => {
  // A profile that isn't stored, or has no shifts, gives an empty list and leads to the "No shift
  // schedule" line.
  const shifts = local.getJson<{ shifts?: Shift[] }>(SESSION.profileData)?.shifts ?? [];
  // The first shift is the one the position and lateness are worked out for; the others are merely
  // listed.
  const [shift, ...others] = shifts;
  // A failed load becomes undefined so that the schedule can still be told. The text then says
  // that today's attendance could not be loaded.
  const day = await loadToday(signal).catch(() => undefined);
  // Taken once, after the load, so that the position, the time now and the estimated finish agree
  // with each other.
  const now = Date.now();
  const text = [`All clock times below are in the user's timezone (${zoneName()}).`];
  let summary = '';
  if (!shift) text.push("No shift schedule is set on the user's profile.");
  else {
    const zone = shiftTimeZone(shift);
    // The team's own hours are added just when its zone differs from the active one; otherwise
    // they would repeat the range already given.
    const team =
      zone && zone !== getActiveTimezone()
        ? ` (the team's shift is ${shift.start_time}–${shift.end_time} in ${formatTimezoneLabel(zone)})`
        : '';
    const named = (one: Shift, separator: string) =>
      `${when(one.shift_type, (type) => `${type}${separator}`)}${formatShiftRange(one)}`;
    text.push(`Shift: ${named(shift, ', ')}${team}`);
    if (others.length > 0)
      text.push(`Other shifts on the profile: ${others.map((one) => named(one, ' ')).join('; ')}`);
    const window = computeShiftWindow(shift, now);
    // Position, shift length and lateness need this window. Without it the answer keeps the
    // shift's hours and today's figures.
    if (window) {
      // One minute is taken off the end so that a shift from 16:00 to midnight compares 23:59 with
      // its start and does not count as crossing. One that ends at 02:00 does.
      const crosses = toDayKey(window.startAt) !== toDayKey(window.endAt - MINUTE);
      const [position, short] = positionOf(window, now);
      summary = short;
      text.push(
        `Shift length: ${formatMinutesOrZero(window.length)}${crosses ? ' (crosses midnight — ends the next day)' : ''}`,
        `Time now: ${formatToolClock(now)}`,
        position,
      );
      if (day?.check_in)
        text.push(
          `Checked in today at: ${formatShiftClock(day.check_in)}${lateness(day.check_in, window.start)}. (Any grace period is set by the company and isn't known here.)`,
        );
    }
  }
  if (!day) text.push("Today's attendance could not be loaded.");
  else {
    const { text: today, left } = dayLines(day, now);
    text.push(...today);
    // `||=` keeps the position as the summary when there is one; the time left is the second
    // choice, and the shift's hours the last.
    if (left) summary ||= `${left} left today`;
  }
  return { text: lines(...text), summary: summary || (shift ? formatShiftRange(shift) : 'No shift set') };
};

/**
 * Active time is preferred and total time stands in when it is absent. Zero completed tasks still
 * prints, as "0/5 tasks done", and an unknown number assigned shows as "?".
 */
const performanceDay = ({ date, ...day }: PerformanceDay): string => {
  const facts = dotted(
    when(day.performance, (value) => `performance ${value}`),
    when(day.total_active_time, (time) => `active ${time}`) ||
      when(day.total_time, (time) => `worked ${time}`),
    when(day.tasks_completed, (count) => `${count}/${day.tasks_assigned ?? '?'} tasks done`),
    when(isOvertime(day.overtime) && day.overtime, (time) => `overtime ${time}`),
  );
  return `  - ${date}: ${facts || 'no data'}`;
};

const getMyPerformance: ToolExecutor = async ({ month }, { signal }) => {
  const asked = forModel(signal);
  // Each request gets its own catch, because one rejection would otherwise make `Promise.all`
  // reject and lose the other two answers.
  const maybe = <Answer>(answer: Promise<Answer>) => reading(answer).catch(() => undefined);
  const [report, week, now] = await Promise.all([
    maybe(attendanceApi.getPerformanceSummaryReport(month ? String(month) : undefined, asked)),
    maybe(attendanceApi.getWeeklyPerformance(asked)),
    maybe(attendanceApi.getProductivityStatus(asked)),
  ]);
  // The call fails only when none of the three came back. An empty week still counts as an answer
  // and can end in "No performance data yet."
  if (!report && !week && !now) throw new Error("Performance data couldn't be loaded.");
  const days = week ?? [];
  const { status = '', score } = now ?? {};
  // This goes on the end of the monthly worked time, so it is not shown when that line is left
  // out.
  const expected = when(report?.expected_shift_hours, (hours) => ` (expected shift ${hours}h/day)`);
  // False and undefined entries are dropped by `lines`. `when(score, String)` makes a score of 0
  // into "0", which is truthy, so a zero score without a status is still told.
  const text = lines(
    report && `Performance (${report.month_name || month || 'this month'}):`,
    when(report?.weekly_performance, (value) => `  This week: ${value}`),
    when(report?.monthly_performance, (value) => `  This month: ${value}`),
    when(report?.summary_performance, (value) => `  Overall: ${value}`),
    when(report?.total_monthly_working_time, (time) => `  Worked this month: ${time}${expected}`),
    days.length > 0 && 'This week, day by day:',
    ...days.map(performanceDay),
    (status || when(score, String)) &&
      `Productivity right now: ${status}${when(score, (value) => ` (score ${value})`)}`,
  );
  return {
    text: text || 'No performance data yet.',
    summary: when(report?.monthly_performance, (value) => `Month: ${value}`) || 'Performance',
  };
};

const getDailySummary: ToolExecutor = async (_, { signal }) => {
  // Trimming first makes a summary of mere whitespace count as none saved.
  const summary = (await reading(attendanceApi.getTodaySummary(forModel(signal))))?.trim();
  return summary
    ? { text: `Today's saved daily summary:\n${summary}`, summary: 'Summary saved' }
    : { text: 'No daily summary has been saved today.', summary: 'No summary yet' };
};

/**
 * The keys are the names the tools are called by. `satisfies` checks the executors without
 * widening the object, so the exact keys stay known where it is spread.
 */
export const attendanceReadTools = {
  get_my_attendance: getMyAttendance,
  get_my_timesheet: getMyTimesheet,
  get_my_shift: getMyShift,
  get_my_performance: getMyPerformance,
  get_daily_summary: getDailySummary,
} satisfies ToolExecutors;
