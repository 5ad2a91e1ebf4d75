/*
 * Keeps the assistant's chats of each employee and serves them by page. Every handler starts from
 * the signed-in employee's own records, so a chat or message of somebody else is simply not found.
 * Clients choose a `client_id` and may send the same thing twice: a known id leads to the stored
 * entry instead of a second one. The server adds its own ids from the counter shared by all
 * records, and either kind of id can be used to name an entry.
 */
import { type EmployeeContext, type Endpoints, Refusal, texts } from '../../server/endpoints';
import { remember } from './memory';
import { assistantOf, type Fact, isNamed, type SavedConversation, type SavedMessage } from './records';

/**
 * The records are created on first use, so this gives an empty assistant rather than nothing.
 */
const mine = ({ records, me }: EmployeeContext) => assistantOf(records.assistants, me.id);

function chosen(context: EmployeeContext): SavedConversation {
  const conversation = mine(context).conversations.find((one) => isNamed(one, context.params.id));
  if (!conversation) throw new Refusal(404, 'Conversation not found.');
  return conversation;
}

/**
 * Lists go out without their messages. The preview is taken from the last message that has
 * content, as later ones may be empty, with line breaks and runs of spaces made single and cut at
 * 120 characters.
 */
const listed = ({ messages, ...conversation }: SavedConversation) => {
  const last = messages.findLast(({ content }) => content);
  return {
    ...conversation,
    preview: String(last?.content ?? '')
      .replace(/\s+/g, ' ')
      .slice(0, 120),
  };
};

export const conversations: Endpoints<EmployeeContext> = {
  'GET /ai/conversations': (context) => {
    const size = Number(context.query.per_page) || 50;
    const page = Number(context.query.page) || 1;
    // Sorts a copy, latest change first, and leaves the stored order alone. ISO times of one form
    // sort correctly as text.
    const all = mine(context).conversations.toSorted((a, b) => b.updated_at.localeCompare(a.updated_at));
    return {
      status: true,
      data: all.slice((page - 1) * size, page * size).map(listed),
      meta: { last_page: Math.max(1, Math.ceil(all.length / size)) },
    };
  },

  'POST /ai/conversations': (context) => {
    const { conversations } = mine(context);
    const { client_id } = texts(context.body, 'client_id');
    const at = context.now.toISOString();
    // A repeated request gets the chat as it is stored; a title sent with it is not used.
    let conversation = conversations.find((one) => one.client_id === client_id);
    if (!conversation) {
      const title = String(context.body.title ?? 'New chat');
      const id = ++context.records.lastId;
      conversation = { id, client_id, title, created_at: at, updated_at: at, messages: [] };
      conversations.push(conversation);
    }
    return { status: true, data: listed(conversation) };
  },

  'PATCH /ai/conversations/:id': (context) => {
    chosen(context).title = texts(context.body, 'title').title;
    return { status: true };
  },

  'DELETE /ai/conversations/:id': (context) => {
    const { conversations } = mine(context);
    // `chosen` throws for an unknown id before anything is cut, so the index cannot be -1, which
    // would remove the last chat.
    conversations.splice(conversations.indexOf(chosen(context)), 1);
    return { status: true };
  },

  'GET /ai/conversations/:id/messages': (context) => {
    const { messages } = chosen(context);
    const { before, limit } = context.query;
    // The page ends just before the named message, or at the newest one when none is named. An
    // unknown name gives -1, raised to 0, and so an empty page with nothing more to fetch.
    const end = before
      ? Math.max(
          0,
          messages.findIndex((message) => isNamed(message, before)),
        )
      : messages.length;
    // With ten messages, `before` at index 6 and a limit of 4, this is 2: messages 2 to 5 are
    // returned and `has_more` is true.
    const start = Math.max(0, end - (Number(limit) || 50));
    return { status: true, data: { data: messages.slice(start, end), has_more: start > 0 } };
  },

  'POST /ai/conversations/:id/messages': (context) => {
    const conversation = chosen(context);
    for (const message of (context.body.messages ?? []) as SavedMessage[]) {
      const before = conversation.messages.find((one) => isNamed(one, message.client_id));
      // A message sent again overwrites the fields it brings and keeps the others. Both ids are
      // put back last, since the client may have named the message by the server's id.
      if (before) Object.assign(before, message, { id: before.id, client_id: before.client_id });
      else conversation.messages.push({ ...message, id: ++context.records.lastId });
    }
    conversation.updated_at = context.now.toISOString();
    return { status: true };
  },

  'DELETE /ai/conversations/:id/messages': (context) => {
    const { messages } = chosen(context);
    const index = messages.findIndex((message) => isNamed(message, context.query.after));
    // The named message stays and everything after it goes: at index 1 of 5, three are removed. An
    // unknown name removes nothing.
    if (index >= 0) messages.splice(index + 1);
    return { status: true };
  },

  'PATCH /ai/messages/:id': (context) => {
    // The flat list holds the stored messages themselves, so setting the vote on one changes the
    // record.
    const all = mine(context).conversations.flatMap(({ messages }) => messages);
    const message = all.find((one) => isNamed(one, context.params.id));
    if (!message) throw new Refusal(404, 'Message not found.');
    // A request without a vote takes the earlier one back.
    message.vote = context.body.vote ?? null;
    return { status: true };
  },

  'POST /ai/import': (context) => {
    const { conversations, settings } = mine(context);
    const at = context.now.toISOString();
    for (const { client_id, title = 'Chat', messages = [], ...rest } of (context.body.conversations ??
      []) as SavedConversation[]) {
      // A chat that is already here is skipped whole, messages included, so an import can be
      // repeated without doubling or overwriting anything.
      if (conversations.some((one) => one.client_id === client_id)) continue;
      conversations.push({
        created_at: rest.created_at ?? at,
        updated_at: rest.updated_at ?? at,
        id: ++context.records.lastId,
        client_id,
        title,
        messages: messages.map((message) => ({ ...message, id: ++context.records.lastId })),
      });
    }
    // The id of an imported fact is the client's, so it becomes the `client_id`, by which a
    // repeated import finds the fact again. `remember` puts the server's id in its place.
    for (const fact of (context.body.memory ?? []) as (Omit<Fact, 'id'> & { id: string })[])
      remember(context, { ...fact, client_id: fact.id });
    Object.assign(settings, context.body.settings);
    return { status: true };
  },
};
