/** The working day, meetings, reminders, documents and what the company has written down. */
import { integer, integers, number, oneOf, orNull, text, texts, tool, yesOrNo } from './schema';

/**
 * Actions here must keep the phrase "The user approves", which the catalogue test looks for;
 * create_document is not an action and goes without it. Several arguments depend on each other in
 * ways only the texts tell: participant_names follows the order of participant_ids, and
 * set_reminder takes either in_minutes, where "in 2 hours" is 120, or at for a clock time.
 * in_minutes is a number, not an integer, so a fraction fits the schema. confirm_clash belongs to
 * a second call, once the user has heard of the clash and still wants the meeting.
 */
export const DAY_TOOLS = {
  get_my_attendance: tool(
    'For today: check-in time, status (working, on break, checked out), session and active time, and breaks. For this month: days present, absent and late, and hours worked.',
    {},
    { period: oneOf(['today', 'this_month'], 'Default today.') },
  ),
  get_my_timesheet: tool(
    'The current week: hours worked each day against the expected hours, overtime and breaks.',
  ),
  get_my_shift: tool(
    "The user's shift: its schedule (start, end, type, time zone, length, whether it runs overnight), where the user is in it now (before, during or after, and the time until it starts or ends), whether today's check-in was before or after its start, and how much of today's expected work is left, with an estimated finish time. Use it for shift times, lateness, when the user can leave and how much time is left.",
  ),
  get_my_performance: tool(
    'This week and month: performance percentage, hours worked against expected, tasks completed each day, and the current productivity status.',
    {},
    { month: orNull(text('A month such as 2026-09. Omit for the current one.')) },
  ),
  get_daily_summary: tool('The daily summary that the user has already saved today, if any.'),
  check_in: tool(
    'Checks the user in for the shift, which starts attendance and activity tracking. The user approves first.',
  ),
  start_break: tool('Starts a break in attendance. The user approves first.'),
  end_break: tool('Ends the current break. The user approves first.'),
  save_daily_summary: tool(
    'Saves the end-of-day summary without checking out. Draft it yourself from real data first. The user approves the exact text.',
    { summary: text("The full summary text, in the user's first person.") },
  ),
  check_out: tool(
    "Ends the user's day: saves the daily summary (required) and checks out, which stops tracking. Draft the summary from real data first. The user approves the exact text.",
    { summary: text("The full daily summary, in the user's first person.") },
  ),
  get_my_calendar: tool(
    "The user's calendar events and meetings between two dates, both included, with times, attendees, platform and organiser. Use it for the schedule, meetings, availability and clashes with deadlines.",
    {},
    {
      start_date: text('YYYY-MM-DD. Defaults to today.'),
      end_date: text('YYYY-MM-DD. Defaults to 7 days after start.'),
    },
  ),
  create_meeting: tool(
    "Schedules a meeting with a video link and invites people (look them up with find_people). The user's calendar is checked for clashes. The user approves first.",
    {
      title: text(),
      date_time: text("The start as YYYY-MM-DD HH:MM in the user's local time."),
      duration_minutes: integer('Default 30.'),
    },
    {
      participant_ids: integers(),
      participant_names: texts('Same order as participant_ids, for the approval card.'),
      description: text(),
      platform: oneOf(['google_meet', 'zoom']),
      confirm_clash: yesOrNo('Only true after the user said to book despite a clash.'),
    },
  ),
  rsvp_meeting: tool(
    'Accepts, declines or answers maybe to an invitation to a meeting or event (ids from get_my_calendar). The user approves first.',
    { title: text('For the approval card.'), status: oneOf(['accepted', 'declined', 'tentative']) },
    { meeting_id: orNull(integer()), event_id: orNull(integer()) },
  ),
  cancel_meeting: tool(
    'Cancels a meeting that the user organised (id from get_my_calendar). Only the organiser can. The user approves first.',
    { meeting_id: integer(), title: text('For the approval card.') },
  ),
  list_reminders: tool("The user's upcoming personal reminders."),
  set_reminder: tool(
    'Sets a personal reminder that notifies the user on this device at a time. The user approves first.',
    { text: text('What to remind them about, short.') },
    {
      in_minutes: orNull(number('For relative times: "in 20 minutes" is 20, "in 2 hours" is 120.')),
      at: orNull(text("For clock times: YYYY-MM-DD HH:MM in the user's local time.")),
    },
  ),
  cancel_reminder: tool(
    "Removes one of the user's upcoming reminders (id from list_reminders). The user approves first.",
    { reminder_id: text(), text: text('For the approval card.') },
  ),
  create_document: tool(
    'Creates a downloadable document (Word .docx, PDF or Markdown) such as a report, summary, meeting notes, proposal, list of defects or SOP. Write the COMPLETE content in Markdown: headings, paragraphs, bullet and numbered lists, tables. Gather work data with the other tools first.',
    {
      title: text(),
      format: oneOf(['docx', 'pdf', 'md'], 'What the user asked for; default docx.'),
      content_markdown: text('The full document in Markdown. Use tables for structured data.'),
    },
  ),
  search_knowledge: tool(
    "Searches the company's documents (handbook, policies, processes, FAQs, guides) that were added to Rivive. Use it for any question about company rules or how things are done: leave, holidays, expenses, reimbursements, working hours policy, onboarding, tools, security, benefits.",
    {
      query: text(
        'What to look for, in plain words, such as "annual leave carry over" or "expense claim deadline".',
      ),
    },
  ),
};
