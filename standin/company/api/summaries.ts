/*
 * Keeps one written summary per employee and day and lists the earlier ones. Reading and writing
 * share todaysSummary, so a second save on the same day finds the first and replaces its text.
 */
import { type EmployeeContext, type Endpoints, invalid, texts } from '../server/endpoints';
import { serverTime, wallClock } from '../time';
import { today } from './working-time';

const todaysSummary = (context: EmployeeContext) =>
  context.records.summaries.find(
    ({ employee, date }) => employee === context.me.id && date === today(context),
  );

/**
 * A date without a time is read as midnight UTC, so it has to be formatted in UTC too. A zone west
 * of it would show the day before.
 */
const longDate = (date: string) =>
  new Date(date).toLocaleDateString('en-US', { dateStyle: 'full', timeZone: 'UTC' });

export const summaries: Endpoints<EmployeeContext> = {
  'GET /get-today-summary': (context) => ({
    success: true,
    data: { summary_text: todaysSummary(context)?.text ?? '' },
  }),

  'POST /write-summary': (context) => {
    const { records, me, body, now } = context;
    const { shift_id, summary_text } = texts(body, 'shift_id', 'summary_text');
    // The id arrives as text, hence the conversion, and only the employee's own shift is accepted.
    if (Number(shift_id) !== me.shift.id) throw invalid({ shift_id: ['The selected shift id is invalid.'] });
    const saved = todaysSummary(context);
    // Saving again keeps the id and any remarks and changes only text and time. A new summary goes
    // to the front, so the list starts with the latest added.
    if (saved) Object.assign(saved, { text: summary_text, at: now });
    else
      records.summaries.unshift({
        id: ++records.lastId,
        employee: me.id,
        date: today(context),
        text: summary_text,
        remarks: null,
        at: now,
      });
    return { success: true, message: 'Summary saved successfully.' };
  },

  'GET /get-summaries': ({ records, me }) => ({
    success: true,
    data: records.summaries
      .filter(({ employee }) => employee === me.id)
      .map(({ id, date, text, remarks, at }) => ({
        id,
        summary_text: text,
        admin_remarks: remarks,
        submitted_at: serverTime(at),
        submitted_at_formatted: longDate(date),
        submitted_at_time: wallClock(at, me.shift.time_zone).time,
      })),
  }),
};
