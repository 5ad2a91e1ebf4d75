/*
 * Plays the assistant with fixed rules in place of a language model: it lists the agents, puts
 * known recordings into words and drafts a summary of the day. The draft is drawn from the
 * employee's work day and tasks in the records at the moment of asking. A session is no more than
 * a fresh id, and the message endpoint keeps no conversation, so each answer depends on the
 * message and the records alone.
 */
import { assistants } from '../demo/assistants';
import { wordsIn } from '../demo/chats/spoken-note';
import { type EmployeeContext, type Endpoints, invalid, texts } from '../server/endpoints';
import { duration } from '../time';
import { today, workedMinutes } from './working-time';

/** What the server knows of the employee's day, in the assistant's Markdown; null before the first check-in. */
function summaryDraft(context: EmployeeContext): string | null {
  const { records, me, now } = context;
  const day = records.workDays.get(me.id)?.find(({ date }) => date === today(context));
  if (!day) return null;
  const tasks = records.tasks.filter(
    ({ status, members }) => status === 'in_progress' && members.includes(me.id),
  );
  // A task with an identifier becomes `- *identifier* title`, one without it `- title`. With no
  // task in progress the text ends at the heading.
  return [
    `> **Worked** for ${duration(workedMinutes(day, now))}.`,
    '',
    'In progress:',
    ...tasks.map(({ identifier, title }) => `- ${identifier ? `*${identifier}* ` : ''}${title}`),
  ].join('\n');
}

/** The notes of the demo company are known by heart; whatever else is recorded stays a noise. */
export function transcriptOf(recording: unknown): Promise<string> {
  // An empty file is refused like a missing one. The function is not `async`, so this is thrown at
  // the call itself and not through the promise; the `await` in an async handler covers both.
  if (!(recording instanceof File) || !recording.size)
    throw invalid({ audio: ['The audio field is required.'] });
  return recording.arrayBuffer().then((sound) => {
    // Rounded up, so 1 byte is 1 kB and 1025 bytes are 2 kB.
    const size = `${Math.ceil(sound.byteLength / 1024)} kB`;
    return wordsIn(new Uint8Array(sound)) ?? `This is a recording of ${size}, which nobody here can hear.`;
  });
}

export const chatbot: Endpoints<EmployeeContext> = {
  'GET /chatbot/agents': () => ({
    success: true,
    data: assistants.map(({ id, name, slug, icon }) => ({
      agent_id: id,
      name,
      slug,
      icon,
      custom_icon_url: icon,
    })),
  }),

  'POST /chatbot/transcribe': async ({ body }) => ({ transcript: await transcriptOf(body.audio) }),

  'POST /chatbot/session': ({ records }) => ({ session: { id: ++records.lastId } }),

  'POST /chatbot/sessions/:id/message': (context) => {
    const { message } = texts(context.body, 'message');
    // The only word the assistant listens for, in lower case and anywhere in the message.
    if (!message.includes('summary')) {
      return {
        assistant_message: { content: 'I only know how to draft the summary of your day.', metadata: {} },
      };
    }
    const draft_pending = summaryDraft(context);
    const content = draft_pending
      ? 'Here is a draft of your summary.'
      : 'I have not seen you at work today. What did you do?';
    // The two fields exclude each other: either there is a draft to confirm, or the client is told
    // to wait for the employee's own words.
    const metadata = { draft_pending, awaiting_free_form_summary: !draft_pending };
    return { assistant_message: { content, metadata } };
  },
};
