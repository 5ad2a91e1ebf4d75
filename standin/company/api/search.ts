/** Finds what was written in the chats of an employee. */
import type { Message } from '../demo/messages';
import { type Employee, known, type Records } from '../records';
import { type EmployeeContext, type Endpoints, page } from '../server/endpoints';
import { serverTime } from '../time';

/** Whoever has left a channel does not find what was written there. */
const mayRead = (records: Records, me: Employee, { group, sender, receiver }: Message) =>
  group ? known(records.channels, group).members.includes(me.id) : [sender, receiver].includes(me.id);

/**
 * Expects query already in lower case, as the handler passes it. The highlight is null when the
 * match came from a file name and not from the text.
 */
function resultOf(records: Records, me: Employee, message: Message, query: string): object {
  // The id stays the employee's, while name and picture come from the person behind that
  // employment.
  const personOf = (id: number) => {
    const { name, picture } = known(records.people, known(records.employees, id).person);
    return { id, name, profile_image: picture };
  };
  const { id, text, sender, group, receiver, attachments, at } = message;
  const mentioned = [...text.matchAll(/@(\d+)\b/g)]
    .map(([, mention]) => Number(mention))
    .filter((mention) => records.employees.some((employee) => employee.id === mention));
  // In a direct message this is the other side as seen by the caller, whichever of the two wrote
  // it.
  const partner = sender === me.id ? receiver : sender;
  // Only the first attachment shapes the result; without one the type is 'text' and the file
  // fields are null.
  const [file] = attachments;
  return {
    id,
    type: file?.type ?? 'text',
    message: text,
    search_highlight: text.toLowerCase().includes(query) ? query : null,
    mentions_data: mentioned.map((employee) => ({ type: 'user', employee: personOf(employee) })),
    created_at: serverTime(at),
    is_deleted: false,
    file_url: file?.file_url ?? null,
    file_name: file?.file_name ?? null,
    sender_info: personOf(sender),
    group: group && { id: group, name: known(records.channels, group).name, profile_img_url: null },
    receiver: group || !partner ? null : personOf(partner),
  };
}

export const search: Endpoints<EmployeeContext> = {
  'GET /chat/search': ({ records, me, query }) => {
    const wanted = (query.query ?? '').trim().toLowerCase();
    // filter returns a new array, so reversing it leaves the order of records.messages alone.
    const found = records.messages
      .filter((message) => mayRead(records, me, message))
      .filter(({ text, attachments }) =>
        [text, ...attachments.map(({ file_name }) => file_name)].some((part) =>
          part.toLowerCase().includes(wanted),
        ),
      )
      .reverse();
    // A missing, non-numeric or zero per_page means 20. total is taken out because the answer
    // gives it beside pagination, not inside.
    const { data, total, ...pagination } = page(found, query.page, Number(query.per_page) || 20);
    return {
      status: true,
      data: {
        messages: data.map((message) => resultOf(records, me, message, wanted)),
        total_results: total,
        pagination,
      },
    };
  },
};
