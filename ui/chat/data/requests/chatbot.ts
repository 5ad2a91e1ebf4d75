import { forgetOnWorkspaceChange, inThisWorkspace } from '../../../core/data/workspace';
import { fire } from '../../../core/events';
import { createApiClient } from '../../../core/request';
import { getActiveTimezone } from '../../../core/time';

declare module '../../../core/events' {
  interface WindowEvents {
    'chatbot-agents:loaded': undefined;
  }
}

/** A bot of the company that writes in its chats. */
export interface ChatbotAgent {
  agent_id: number;
  name?: string;
  custom_icon_url?: string | null;
  icon?: string | null;
  slug?: string | null;
}

interface AssistantMessage {
  content?: string;
  metadata?: { draft_pending?: unknown; awaiting_free_form_summary?: boolean };
}

const CHATBOT = '/employee/chatbot';
const UPLOAD_TIMEOUT = 120_000;

/** The zone that the server reads dates in, where it has a name. */
function timezoneHeader(): Record<string, string> {
  const zone = getActiveTimezone();
  return zone === 'UTC' || zone.includes('/') ? { 'X-Client-Timezone': zone } : {};
}

/** The server's chat agents and its conversational assistant. */
const chatbotClient = createApiClient('Chatbot', () => ({ headers: timezoneHeader() }));

export function createChatbotSession({
  forceNew = false,
  mode,
}: {
  forceNew?: boolean;
  mode?: string;
} = {}): Promise<{ session: { id: number } }> {
  const body = { ...(forceNew && { force_new: true }), ...(mode && { mode }) };
  const given = Object.keys(body).length > 0 ? body : undefined;
  return chatbotClient.post(`${CHATBOT}/session`, given);
}

export function sendChatbotMessage(
  sessionId: number,
  message: string,
  { clientMessageId, mode }: { clientMessageId?: string; mode?: string } = {},
): Promise<{ assistant_message?: AssistantMessage }> {
  const body = {
    message,
    ...(clientMessageId && { client_message_id: clientMessageId }),
    ...(mode && { mode }),
  };
  return chatbotClient.post(`${CHATBOT}/sessions/${sessionId}/message`, body);
}

/** The words of a recording. Failures are the caller's to show. */
export function transcribeAudio(
  recording: Blob,
  { fileName = 'voice.webm', language }: { fileName?: string; language?: string } = {},
): Promise<{ transcript?: string }> {
  const form = new FormData();
  form.append('audio', recording, fileName);
  if (language) form.append('language', language);
  const options = { timeout: UPLOAD_TIMEOUT, _noToast: true };
  return inThisWorkspace(chatbotClient.post(`${CHATBOT}/transcribe`, form, options));
}

const agents = new Map<number, ChatbotAgent>();
let loading: Promise<void> | undefined;

forgetOnWorkspaceChange(() => {
  agents.clear();
  loading = undefined;
});

/** What is known of a chat agent; `loadChatbotAgents` brings the list. */
export const getChatbotAgent = (id: number): ChatbotAgent | undefined => agents.get(id);

async function fetchAgents(): Promise<void> {
  const { data } = await inThisWorkspace(chatbotClient.get<{ data?: ChatbotAgent[] }>(`${CHATBOT}/agents`));
  for (const agent of data ?? []) if (typeof agent.agent_id === 'number') agents.set(agent.agent_id, agent);
  fire('chatbot-agents:loaded');
}

/** Loads the company's agents once. Never fails: after a failure the next call asks again. */
export function loadChatbotAgents(): Promise<void> {
  if (loading) return loading;
  const load: Promise<void> = fetchAgents().catch(() => {
    if (loading === load) loading = undefined;
  });
  loading = load;
  return load;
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
  const { session } = await createChatbotSession({ forceNew: true });
  const { assistant_message } = await sendChatbotMessage(session.id, 'draft my summary for today');
  const { draft_pending, awaiting_free_form_summary } = assistant_message?.metadata ?? {};
  return {
    draft: typeof draft_pending === 'string' && draft_pending.trim() ? draft_pending : null,
    awaitingFreeForm: Boolean(awaiting_free_form_summary),
    reply: assistant_message?.content ?? '',
    sessionId: session.id,
  };
}
