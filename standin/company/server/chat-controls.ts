/** What people do in chats, on demand: most of it is a request that a colleague makes. */
import { chatOfGroup, chatOfTwo } from '../api/chat';
import { cardOf, employeeAt } from '../api/people';
import { fill } from '../demo/load';
import type { Control } from './controls';
import type { Office } from './employee-api';
import { found, texts } from './endpoints';

/** Below `/_/as/<e-mail address>`, with their bodies. The answer to the first has the id of the message. */
export const chatExamples = {
  send: 'POST /chat/send {"receiver_id": 101, "message": "Tea?"}',
  'send to a channel': 'POST /chat/group/send {"group_id": 501, "message": "@101 tea?"}',
  edit: 'POST /chat/messages/update/<message> {"message": "Coffee?"}',
  delete: 'GET /chat/messages/delete/<message>',
  react: 'POST /chat/messages/<message>/reactions {"emoji": "👍"}',
  pin: 'POST /chat/messages/<message>/pin',
  read: 'POST /chat/messages/<message>/read',
  'read a chat': 'POST /chat/messages/mark-all-read {"group_id": 501}',
  'begin a thread': 'POST /chat/threads {"message_id": <message>, "reply_message": "Yes."}',
  'reply in a thread': 'POST /chat/threads/<thread>/reply {"message": "With milk."}',
  'make a channel': 'POST /chat/create-group {"name": "tea", "newMemberIds": [101]}',
  'rename a channel': 'PUT /chat/group/<channel> {"name": "coffee"}',
  'add somebody': 'POST /chat/groups/<channel>/add-members {"employee_ids": [105]}',
  'remove somebody': 'POST /chat/remove-members/<channel> {"employee_id": 101}',
  'leave a channel': 'POST /chat/groups/<channel>/leave',
  'delete a channel': 'DELETE /chat/groups/<channel>',
};

/**
 * Each control reads `office.records` when it is called. The table is built once while a reset
 * puts new records into the office, so records kept out here would soon be the old ones.
 */
export const chatControls = (office: Office): Record<string, Control> => ({
  'POST /typing': [
    '{from, group_id | receiver_id, thread_id?, is_typing?}: a colleague (e-mail address) types, or with is_typing false stops',
    (_, body) => {
      const { records } = office;
      const employee = employeeAt(records, texts(body, 'from').from);
      const { name, profile_image } = cardOf(records, employee.id);
      // With both ids in the body the group wins. An id that names no record is refused with 404
      // by `found`.
      const chat = body.group_id
        ? chatOfGroup(found(records.channels, body.group_id))
        : chatOfTwo(employee.id, found(records.employees, body.receiver_id).id);
      // A JSON body brings false and a form brings "false"; as text both mean that typing stops.
      // Without the field, or with null, the colleague types.
      const is_typing = `${body.is_typing ?? true}` !== 'false';
      // The event goes to the channel of the chat, whether that is a group or a chat of two. Each
      // field but the timestamp is sent under two spellings, so a change to one has to be made to
      // its twin too. The thread's id is left out altogether when the body has none, and the time
      // is that of the company's clock, which may differ from the true one.
      office.emit(chat.channel, 'client-typing', {
        user_id: employee.id,
        userId: employee.id,
        user_name: name,
        userName: name,
        profile_image,
        profileImage: profile_image,
        is_typing,
        isTyping: is_typing,
        timestamp: office.now().toISOString(),
        ...(body.thread_id ? { thread_id: body.thread_id, threadId: body.thread_id } : {}),
      });
    },
  ],
  'POST /load': [
    '{conversations?, messages?, seed?}: gives Ines many more of them, 200 and 10000 unless told otherwise. Open windows see them when they load again',
    (_, { conversations = 200, messages = 10_000, seed = 1 }) =>
      fill(office.records, office.now(), {
        conversations: Number(conversations),
        messages: Number(messages),
        seed: `${seed}`,
      }),
  ],
});
