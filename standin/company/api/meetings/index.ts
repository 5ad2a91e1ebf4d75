/** Meetings by their own ids. Each is an item of the calendar too. */
import type { CalendarItem } from '../../demo/calendar';
import { type EmployeeContext, type Endpoints, page, Refusal } from '../../server/endpoints';
import { calendarOf } from '../calendar';
import { answer, cancel, change, plan } from '../calendar/changes';
import { platformOf } from '../calendar/fields';
import { meetingRecord } from '../calendar/record';
import { contentOf, writeMessage } from '../chat';
import { groupChat } from '../chat/chats';
import { mustBeConnected } from '../connections';

const PAGE = 500;

/**
 * Calendar items without a meeting are left out, so the code below can rely on item.meeting being
 * set.
 */
const meetingsOf = (context: EmployeeContext): CalendarItem[] =>
  calendarOf(context).filter(({ meeting }) => meeting);

function meetingNamed(context: EmployeeContext): CalendarItem {
  // Compares the meeting's own id, not that of the calendar item. An id that is no number becomes
  // NaN, which equals nothing, and so ends in the 404 as well.
  const item = meetingsOf(context).find(({ meeting }) => meeting?.id === Number(context.params.id));
  if (!item) throw new Refusal(404, 'Not found.');
  return item;
}

function listOf(context: EmployeeContext, items: CalendarItem[]): object {
  // The rows are taken out of the page to be turned into records, then put back beside the page
  // figures, which is why the answer has data within data.
  const { data, ...pages } = page(items, context.query.page, PAGE);
  return { success: true, data: { data: data.map((item) => meetingRecord(context, item)), ...pages } };
}

const answerWith = (context: EmployeeContext, item: CalendarItem, message: string) => ({
  success: true,
  message,
  data: meetingRecord(context, item),
});

function create(context: EmployeeContext): CalendarItem {
  // The connection is checked before plan runs, so a platform that is refused leaves no meeting
  // behind.
  const platform = mustBeConnected(context, platformOf(context.body));
  return plan(context, platform);
}

/** Writes about a meeting in a channel, in the name of the sender. */
function share(context: EmployeeContext, item: CalendarItem, channel: unknown): void {
  // Without a message of its own the text starts with the title. The join link stands on a second
  // line; if there is none, trim removes the line break left over.
  const message = `${context.body.message || item.title}\n${item.meeting?.joinUrl ?? ''}`.trim();
  writeMessage(context, groupChat(context, channel), contentOf({ message }));
}

/**
 * Upcoming is judged by the end of a meeting, so one that has begun but is not over is still
 * listed.
 */
export const meetings: Endpoints<EmployeeContext> = {
  'GET /meetings': (context) => listOf(context, meetingsOf(context)),
  'GET /meetings/upcoming': (context) =>
    listOf(
      context,
      meetingsOf(context).filter(({ end }) => end > context.now),
    ),
  'GET /meetings/:id': (context) => ({ success: true, data: meetingRecord(context, meetingNamed(context)) }),

  'POST /meetings': (context) => answerWith(context, create(context), 'Meeting created.'),
  'POST /meetings/from-chat': (context) => {
    const { body } = context;
    // The chat is resolved before the meeting is created, since its members are the default
    // participants.
    const { members } = groupChat(context, body.chat_group_id);
    // The body is spread after the default, so participant_ids in the request replace the chat's
    // members instead of adding to them. The context is copied, and share below still reads the
    // original body.
    const item = create({ ...context, body: { participant_ids: members, ...body } });
    share(context, item, body.chat_group_id);
    return answerWith(context, item, 'Meeting created.');
  },
  'PUT /meetings/:id': (context) => {
    const item = meetingNamed(context);
    // The result of change is not used; the answer is built from item as it stands afterwards.
    change(context, item);
    return answerWith(context, item, 'Meeting updated.');
  },
  'DELETE /meetings/:id': (context) => {
    cancel(context, meetingNamed(context));
    return { success: true, message: 'Meeting cancelled.' };
  },
  'POST /meetings/:id/rsvp': (context) => answer(context, meetingNamed(context)),
  'POST /meetings/:id/share-in-chat': (context) => {
    share(context, meetingNamed(context), context.body.chat_group_id);
    return { success: true, message: 'Meeting shared.' };
  },
};
