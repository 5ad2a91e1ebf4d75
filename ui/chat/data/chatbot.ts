import { appConfig } from '../../core/config';
import { createApiClient } from '../../core/request';
import { getActiveTimezone } from '../../core/time';

interface AssistantMessage {
  content?: string;
  metadata?: { draft_pending?: unknown; awaiting_free_form_summary?: boolean };
}

const CHATBOT = `${appConfig.api.baseUrl}/employee/chatbot`;

/** The server's chat agents and its conversational assistant. */
const chatbotClient = createApiClient('Chatbot');
chatbotClient.interceptors.request.use(
  (config) => {
    const zone = getActiveTimezone();
    if (zone === 'UTC' || zone.includes('/')) config.headers.set('X-Client-Timezone', zone);
    return config;
  },
  undefined,
  { synchronous: true },
);

async function createChatbotSession(): Promise<{ session: { id: number } }> {
  const { data } = await chatbotClient.post(`${CHATBOT}/session`, { force_new: true });
  return data;
}

async function sendChatbotMessage(
  sessionId: number,
  message: string,
): Promise<{ assistant_message?: AssistantMessage }> {
  const { data } = await chatbotClient.post(`${CHATBOT}/sessions/${sessionId}/message`, { message });
  return data;
}

export interface SummaryDraft {
  /** Markdown. */
  draft: string | null;
  /** The assistant knows too little of the day, and `reply` says so. */
  awaitingFreeForm: boolean;
  reply: string;
  sessionId: number;
}

/** Has the assistant draft the summary of the employee's day from what the server knows of it. */
export async function requestSummaryDraft(): Promise<SummaryDraft> {
  const { session } = await createChatbotSession();
  const { assistant_message } = await sendChatbotMessage(session.id, 'draft my summary for today');
  const { draft_pending, awaiting_free_form_summary } = assistant_message?.metadata ?? {};
  return {
    draft: typeof draft_pending === 'string' && draft_pending.trim() ? draft_pending : null,
    awaitingFreeForm: Boolean(awaiting_free_form_summary),
    reply: assistant_message?.content ?? '',
    sessionId: session.id,
  };
}
