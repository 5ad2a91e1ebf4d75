import { type EmployeeContext, type Endpoints, texts } from '../server/endpoints';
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
  return [
    `> **Worked** for ${duration(workedMinutes(day, now))}.`,
    '',
    'In progress:',
    ...tasks.map(({ identifier, title }) => `- ${identifier ? `*${identifier}* ` : ''}${title}`),
  ].join('\n');
}

export const chatbot: Endpoints<EmployeeContext> = {
  'POST /chatbot/session': ({ records }) => ({ session: { id: ++records.lastId } }),

  'POST /chatbot/sessions/:id/message': (context) => {
    const { message } = texts(context.body, 'message');
    if (!message.includes('summary')) {
      return {
        assistant_message: { content: 'I only know how to draft the summary of your day.', metadata: {} },
      };
    }
    const draft_pending = summaryDraft(context);
    const content = draft_pending
      ? 'Here is a draft of your summary.'
      : 'I have not seen you at work today. What did you do?';
    const metadata = { draft_pending, awaiting_free_form_summary: !draft_pending };
    return { assistant_message: { content, metadata } };
  },
};
