/** Who asks, and when. */
import type { Workspace } from '../../../core/session/types';
import { SESSION } from '../../../core/storage/keys';
import { local } from '../../../core/storage/local';
import { CalendarDay, getActiveTimezone } from '../../../core/time';
import { formatShiftRange, type Shift } from '../../tools/times';
import { cut, oneLine } from '../words';

/**
 * The limit is for the value alone; buildProfileLines puts the label before it afterwards.
 */
const LONGEST_LINE = 200;
/**
 * Asked for only when SESSION.profileData gives null or undefined.
 */
const LEGACY_PROFILE = 'profile_data';

type Fields = Record<string, unknown>;

const cleanProfileText = (value: unknown): string => cut(oneLine(value), LONGEST_LINE);

/** "joined March 2024 (9 months ago)" */
export function describeTenure(date: string, now = new Date()): string {
  const day = /^\d{4}-\d{2}-\d{2}/.exec(date)?.[0];
  // JavaScript reads a bare date as midnight UTC, but one with a time and no offset as local time.
  // The added T00:00 keeps "2024-03-01" in March; west of Greenwich the bare date would print as
  // February 2024.
  const joined = new Date(day ? `${day}T00:00` : date);
  if (Number.isNaN(joined.getTime())) return '';
  const years = now.getFullYear() - joined.getFullYear();
  // Counts calendar months and ignores the day: from 20 March 2024 to 5 December 2024 is 0 + 11 -
  // 2 = 9.
  const months = 12 * years + now.getMonth() - joined.getMonth();
  // Years are rounded down, so 23 months give "1 year ago".
  const [count, unit] = months < 12 ? [months, 'month'] : [Math.floor(months / 12), 'year'];
  // Someone who joined this month, or has yet to start, has a count of zero or less and gets the
  // month without an "ago".
  const since = count > 0 ? ` (${count} ${unit}${count > 1 ? 's' : ''} ago)` : '';
  return `joined ${joined.toLocaleDateString('en-US', { month: 'long', year: 'numeric' })}${since}`;
}

const describeShift = (shift: Shift): string =>
  formatShiftRange(shift) + (shift.shift_type ? ` (${shift.shift_type})` : '');

/** What the employee's profile says of them. */
export function buildProfileLines(): string[] {
  const profile = local.getJson<Fields>(SESSION.profileData) ?? local.getJson<Fields>(LEGACY_PROFILE) ?? {};
  // An employee inside the profile wins over the one stored separately, even if it has fewer
  // fields: the two are not merged.
  const employee = (profile.employee ?? local.getJson<Fields>(SESSION.employee) ?? {}) as Fields;
  const workspace = (local.getJson<Workspace>(SESSION.currentWorkspace) ?? {}) as {
    company?: { name?: string };
    company_name?: string;
  };
  const shifts = Array.isArray(profile.shifts) ? (profile.shifts as Shift[]) : [];
  const { job_title, role, date_of_joining } = employee;
  // A role that only repeats the job title, whatever its capitals, is blanked here and so gets no
  // line below.
  const isSameRole = oneLine(role).toLowerCase() === oneLine(job_title).toLowerCase();
  const lines: [label: string, value: unknown][] = [
    ['Name', employee.name],
    ['Job title', job_title],
    ['Role in Rivive', isSameRole ? '' : role],
    ['Company', workspace.company?.name || workspace.company_name],
    ['Work email', employee.work_email || employee.email],
    ['Work location', employee.work_location],
    ['Tenure', date_of_joining && describeTenure(String(date_of_joining))],
    ['Profile tagline', employee.profile_tagline],
    [
      'Working hours',
      shifts
        .filter((shift) => shift?.start_time && shift.end_time)
        .map(describeShift)
        .join('; '),
    ],
  ];
  return lines.flatMap(([label, value]) => {
    const text = cleanProfileText(value);
    // flatMap drops the empty array, so a label whose value comes out empty never reaches the
    // prompt.
    return text ? `${label}: ${text}` : [];
  });
}

interface SessionFacts {
  userName?: string;
  companyName?: string;
  customInstructions?: string;
  profileLines?: readonly string[];
  employeeId?: number;
  now?: Date;
}

const DAYS_AHEAD = 7;

/**
 * Profile lines replace the name and company altogether; those two count only when there are no
 * profile lines.
 */
function describeUser({ userName, companyName, profileLines = [] }: SessionFacts): string[] {
  if (profileLines.length > 0) {
    const heading = 'About the user, from their Rivive profile (authoritative):';
    // The empty first entry becomes a blank line once buildSessionBlock joins everything, which
    // sets the heading apart from the list above.
    return ['', heading, ...profileLines.map((line) => `- ${line}`)];
  }
  if (userName) return [`- User: ${userName}${companyName ? `, at ${companyName}` : ''}`];
  return companyName ? [`- Company: ${companyName}`] : [];
}

export function buildSessionBlock({ now = new Date(), ...facts }: SessionFacts): string {
  const zone = getActiveTimezone();
  const today = CalendarDay.at(now, zone);
  // Eight entries, from 0 to 7 days ahead. On a Monday they run today, tomorrow, Wednesday and so
  // on to next Monday; as today goes by "today", no weekday name stands for two dates. A longer
  // range would break that.
  const dates = Array.from({ length: DAYS_AHEAD + 1 }, (_, ahead) => {
    const day = CalendarDay.addDays(today, ahead);
    return `${['today', 'tomorrow'][ahead] ?? CalendarDay.format(day, { weekday: 'long' })} = ${day}`;
  });
  // Instructions of nothing but blanks become an empty string, which leaves out their heading too.
  const instructions = facts.customInstructions?.trim();
  return [
    'SESSION',
    `- Today: ${CalendarDay.format(today, { weekday: 'long', month: 'long', day: 'numeric', year: 'numeric' })} (${zone})`,
    `- Dates: ${dates.join(', ')}`,
    `- Times: every time from tools is already in the user's timezone (${zone}), and times you pass to tools are read in it. Say times as given; don't convert them or label them with another timezone (the shift's own timezone is only for reference).`,
    ...describeUser(facts),
    ...(facts.employeeId
      ? [
          `- For "me" / "I" / "myself" in actions, use the user's own employee id ${facts.employeeId} (internal — never show it).`,
        ]
      : []),
    ...(instructions ? ['', "The user's custom instructions:", instructions] : []),
  ].join('\n');
}
