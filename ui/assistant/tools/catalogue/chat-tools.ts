/*
 * Describes to the model the tools for chats, people and announcements. Each entry pairs a text
 * that says when to use the tool with a schema of its arguments; nothing here runs a tool. Reading
 * tools hand out the ids that the sending ones take. Arguments that serve only the approval card
 * travel beside the ids, because an id alone would tell the employee little.
 */
import { integer, integers, oneOf, orNull, text, texts, tool, upTo } from './schema';

/**
 * Nullable as well as optional, since a chat is either a channel or a person and the model may
 * fill the unused one with null.
 */
const CHANNEL = orNull(integer());
/**
 * The counterpart of CHANNEL. The schema cannot say that one of the two is needed, so the
 * descriptions of the tools have to.
 */
const PERSON = orNull(integer('Employee id of the other person, for a DM.'));
/**
 * Required wherever it is used, so that the card can show which message is meant and not just its
 * number.
 */
const PREVIEW = text('A few words of the message, for the card.');

/**
 * In forward_message the names cover two id lists in a fixed order. With to_channel_ids [4] and
 * to_person_ids [9, 12], to_names holds three names: the one of channel 4, then those of 9 and 12.
 * Keep that order in the text if the arguments change, since the schema cannot express it. The
 * keys are the tool names, and the index accepts the groups only if together they cover every
 * ToolName.
 */
export const CHAT_TOOLS = {
  find_people: tool(
    "People of the user's workspace by name, with titles and employee ids. Use it to assign tasks or mention someone.",
    {},
    { query: text('Part of a name. Omit to list everyone.') },
  ),
  list_chats: tool(
    "The user's team chat channels and recent direct-message conversations, with unread counts.",
  ),
  read_chat: tool(
    'The latest messages of a team channel (by channel_id) or of the direct messages with a person (by person_id), oldest first.',
    {},
    { channel_id: CHANNEL, person_id: PERSON, limit: upTo(50, 'Default 20.') },
  ),
  search_chat: tool(
    "Searches messages across all the user's team chats and direct messages, for instance for what someone said about a topic.",
    { query: text() },
    { chat_type: oneOf(['dm', 'group', 'all']) },
  ),
  catch_up: tool(
    "Everything unread in the user's channels and direct messages, with the unread messages. Use it for what the user missed, catching up and anything new.",
  ),
  get_announcements: tool('The latest company announcements, with the unread ones marked.'),
  send_chat_message: tool(
    "Sends a message as the user to a team channel (channel_id) or directly to a person (person_id, the person's employee id). The user approves the exact text first.",
    { message: text() },
    {
      channel_id: CHANNEL,
      channel_name: text('For the approval card.'),
      person_id: PERSON,
      person_name: text('For the approval card.'),
    },
  ),
  pin_chat_message: tool(
    'Pins a message in a channel or direct conversation (message id from read_chat or search_chat). The user approves first.',
    { message_id: integer(), message_preview: PREVIEW },
    { channel_id: CHANNEL, person_id: PERSON, chat_name: orNull(text('For the card.')) },
  ),
  reply_in_thread: tool(
    'Replies to one chat message in its thread, as the user, and starts the thread if needed. The user approves first.',
    { message_id: integer(), message_preview: PREVIEW, message: text() },
  ),
  forward_message: tool(
    'Forwards a chat message to other channels or people, with a caption if wanted. The user approves first.',
    {
      message_id: integer(),
      message_preview: PREVIEW,
      to_names: texts('Destination names for the card: channels first, then people.'),
    },
    {
      to_channel_ids: orNull(integers()),
      to_person_ids: orNull(integers()),
      caption: orNull(text()),
    },
  ),
};
