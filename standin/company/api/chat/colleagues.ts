/** Who the people in the chats are. */
import { known } from '../../records';
import { type EmployeeContext, type Endpoints, found } from '../../server/endpoints';
import { cardOf, colleaguesOf } from '../people';
import { chatOfTwo, groupChat, historyOf, readableMessage } from './chats';
import { membersOf } from './members';
import { mentionRecords, messageRecord } from './message-record';

const RECENT = 5;

export const colleagues: Endpoints<EmployeeContext> = {
  'GET /chat/mention-suggestions': (context) => {
    const { records, me, query } = context;
    // With a group_id only members of that channel are suggested, and groupChat refuses anyone who
    // was never in it.
    const members = query.group_id
      ? membersOf(records, groupChat(context, query.group_id))
      : colleaguesOf(records, me).map(({ id }) => cardOf(records, id));
    // Without typed text this is '', which is part of every name, so nobody is filtered out.
    const typed = (query.query ?? '').toLowerCase();
    return {
      status: true,
      data: { suggestions: members.filter(({ name }) => name.toLowerCase().includes(typed)) },
    };
  },

  'GET /chat/messages/:id/mentions': (context) => {
    // The right to read is checked first, so the mentions of a message that the employee may not
    // see are refused with it.
    const { text } = readableMessage(context, context.params.id);
    return { status: true, data: { mentions: mentionRecords(context.records, text) } };
  },

  'GET /chat/user/:id/profile': ({ records, me, params }) => {
    // The list is narrowed to the own workspace before the lookup, so an id from another workspace
    // is treated like one that does not exist.
    const employee = found(
      records.employees.filter(({ workspace }) => workspace === me.workspace),
      params.id,
    );
    const { email, timezone, phone } = known(records.people, employee.person);
    // Only channels that still exist and that both belong to now are common; having left one is
    // enough to drop it.
    const common_groups = records.channels
      .filter(({ members, deleted }) => !deleted && [me.id, employee.id].every((id) => members.includes(id)))
      .map(({ id, name, picture }) => ({ id, name, profile_img_url: picture }));
    return {
      status: true,
      data: {
        ...cardOf(records, employee.id),
        email,
        work_email: email,
        job_title: employee.designation,
        timezone: timezone ?? employee.shift.time_zone,
        primary_phone: phone,
        work_location: employee.location,
        department: { name: employee.department },
        common_groups,
        is_own_profile: employee.id === me.id,
      },
    };
  },

  'GET /chat/user/:id/recent-dms': ({ records, me, params }) => {
    const { id } = found(records.employees, params.id);
    // The history runs oldest first, so the slice takes the newest five and the reversal puts the
    // latest on top: of messages 1 to 8 it gives 8, 7, 6, 5, 4.
    const messages = historyOf(records, me, chatOfTwo(me.id, id)).slice(-RECENT).reverse();
    return {
      status: true,
      data: { recent_messages: messages.map((message) => messageRecord(records, message, me.id)) },
    };
  },
};
