/** Messages as they are kept, and as a file. */
import { loadAssistantChat } from '../backend/sync';
import { loadAssistantChatMessages } from '../core/chats';
import type { AssistantAttachment, AssistantMessage, ToolStep } from '../core/types';
import { NOT_KNOWN } from '../tools/request';

const TEXT = 100_000;
const OUTPUT = 4000;

const shortened = (text: string | undefined, length: number, end: string): string | undefined =>
  text && text.length > length ? `${text.slice(0, length)}\n${end}` : text;

const toStoredAttachment = ({ dataUrl: _, ...attachment }: AssistantAttachment): AssistantAttachment => ({
  ...attachment,
  ...(attachment.text && { text: shortened(attachment.text, TEXT, '…[truncated]') }),
});

/** Nobody can decide or take back anything of a message that is opened again, or hears how it went on. */
const toStoredStep = ({ undoLabel: _, ...step }: ToolStep): ToolStep => ({
  ...step,
  ...(step.status === 'approval' && { status: 'denied' }),
  ...(step.status === 'running' && { status: 'error', error: NOT_KNOWN }),
  ...(step.output && { output: shortened(step.output, OUTPUT, '…') }),
});

export const toStoredMessage = ({
  isStreaming: _,
  startedAt: __,
  ...message
}: AssistantMessage): AssistantMessage => ({
  ...message,
  ...(message.attachments && { attachments: message.attachments.map(toStoredAttachment) }),
  ...(message.tools && { tools: message.tools.map(toStoredStep) }),
});

/** What there is of a chat: as the server has it, else the copy on this device. */
export async function openStored(
  chatId: string,
): Promise<{ messages?: AssistantMessage[]; isMissing?: boolean; error?: string }> {
  try {
    return { messages: await loadAssistantChat(chatId) };
  } catch {
    const messages = loadAssistantChatMessages(chatId);
    if (messages.length === 0) return { isMissing: true };
    const error = "Couldn't load this conversation from Rivive AI. Showing the copy on this device.";
    return { messages, error };
  }
}

/** Messages that were kept elsewhere. One that has not changed stays as it is: what was done here can be taken back here. */
export const asShown = (
  stored: readonly AssistantMessage[],
  shown: readonly AssistantMessage[],
): AssistantMessage[] =>
  stored.map((message) => {
    const own = shown.find(({ id }) => id === message.id);
    return own && JSON.stringify(toStoredMessage(own)) === JSON.stringify(message) ? own : message;
  });

export function exportChatMarkdown(title: string, messages: readonly AssistantMessage[]): string {
  const sections = messages
    .filter(({ content }) => content)
    .map(({ role, content, attachments = [] }) =>
      [
        `### ${role === 'user' ? 'You' : 'Rivive'}`,
        content,
        ...(attachments.length > 0 ? [`_Attached: ${attachments.map(({ name }) => name).join(', ')}_`] : []),
      ].join('\n\n'),
    );
  return `# ${title}\n\n${sections.join('\n\n---\n\n')}\n`;
}
