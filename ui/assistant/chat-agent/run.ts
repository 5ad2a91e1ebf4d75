/** Answers a message that tags the assistant, where it was written. */
import { ASSISTANT_HEAD } from '../../chat';
import { closeTurn, newTurnId } from '../backend/client';
import { type ApprovalRequest, runAssistantTurn } from '../core/run';
import type { WorkspaceScope } from '../core/scope';
import type { RunEvent, ToolInput } from '../core/types';
import { cut, oneLine } from '../core/words';
import { actionTools } from '../tools/act';
import { ACTION_TOOLS } from '../tools/catalogue';
import { loadMentions } from '../tools/mentions';
import { buildChatBrief, type ChatAgentTarget } from './brief';
import { cleanReply } from './clean-reply';
import { appendChatAgentLog, buildEarlierRepliesBlock, openExchange, readChatAgentLog } from './log';
import { readConversationForAgent } from './read';
import { stripAssistantTag } from './tags';

/** What these find or make is for everybody. All else may be for the employee alone. */
const PUBLIC_TOOLS = ['find_people', 'get_announcements', 'list_labels', 'create_document'];
/** These find what is known to everybody in the chat of a task, of that task. */
const TASK_READS = ['read_task_chat', 'get_task_details', 'get_task_activity'];

export interface ChatAgentRequest {
  target: ChatAgentTarget;
  /** The message that tags the assistant, as it was written. */
  messageId: number;
  text: string;
  requester: { id: number; name: string };
  workspace: WorkspaceScope;
  onEvent(event: RunEvent | { type: 'status'; status: 'reading' | 'posting' }): void;
  requestApproval(request: ApprovalRequest): Promise<boolean>;
}

/** What the employee is told where the answer is not in the chat. */
export class NotPosted extends Error {
  constructor(
    message: string,
    readonly reply = '',
  ) {
    super(message);
  }
}

/** Ends when the answer is in the chat. */
export async function runChatAgent(request: ChatAgentRequest): Promise<void> {
  const { target, messageId, text, requester, workspace, onEvent, requestApproval } = request;
  const { kind, id, threadParentId } = target;
  onEvent({ type: 'status', status: 'reading' });
  const said = await readConversationForAgent(target, workspace.signal).catch(() => []);
  // Another tag may have followed, which is answered by itself.
  const end = said.findLastIndex((one) => one.id === messageId) + 1 || said.length;
  const mentions = await loadMentions();
  workspace.signal.throwIfAborted();

  const chat = `${kind}:${id}`;
  const earlier = readChatAgentLog(chat, workspace.scope);
  const asked = mentions.decode(stripAssistantTag(text));
  const actions: string[] = [];
  let hasReadPrivately = false;
  const isPrivate = ({ name, input }: { name: string; input: ToolInput }) =>
    !ACTION_TOOLS.has(name) &&
    !PUBLIC_TOOLS.includes(name) &&
    !(kind === 'task' && TASK_READS.includes(name) && Number(input.task_id) === id);
  const turnId = newTurnId();
  const result = await runAssistantTurn({
    message: asked,
    turnId,
    chatContext: buildChatBrief(
      said.slice(0, end),
      target,
      requester.name,
      buildEarlierRepliesBlock(earlier),
    ),
    before: openExchange(earlier),
    source: kind === 'task' ? 'task-chat' : 'team-chat',
    requestedBy: requester.name,
    feature: 'chat_agent',
    conversationRef: chat,
    signal: workspace.signal,
    requestApproval,
    onEvent: (event) => {
      if (event.type === 'tool-end' && !event.error && event.name in actionTools) {
        const told = event.denied ? 'declined' : cut(oneLine(event.output || event.summary), 200);
        actions.push(`${event.name}: ${told}`);
      }
      hasReadPrivately ||= event.type === 'tool-start' && isPrivate(event);
      onEvent(event);
    },
  }).finally(() => void closeTurn(turnId, workspace.signal.aborted));
  // What the employee has discussed with the assistant alone is private too.
  hasReadPrivately ||= result.usage.pastChats > 0;

  // Nobody has approved whom it names.
  const reply = mentions.silence(cleanReply(result.text, kind === 'task' ? id : undefined, asked));
  if (!reply) throw new NotPosted('Rivive had nothing to say.');
  workspace.signal.throwIfAborted();
  const post = kind === 'task' ? 'send_task_message' : 'reply_in_thread';
  const step = { id: 'post', name: post, input: {} };
  if (hasReadPrivately) {
    const preview = `Post this for everybody here to read? It was written with what others here may not be able to see.\n\n${reply}`;
    onEvent({ type: 'tool-approval', ...step, preview });
    if (!(await requestApproval({ ...step, preview }))) {
      onEvent({ type: 'tool-end', ...step, denied: true });
      throw new NotPosted('');
    }
    onEvent({ type: 'tool-start', ...step });
  }
  onEvent({ type: 'status', status: 'posting' });
  const message = `${ASSISTANT_HEAD}\n\n${reply}`;
  const at = new Date().toISOString();
  try {
    await actionTools[post]?.({ task_id: id, message_id: threadParentId ?? messageId, message }, workspace);
  } catch (error) {
    if (hasReadPrivately) onEvent({ type: 'tool-end', ...step, error: 'Not posted' });
    throw new NotPosted((error as Error).message, reply);
  }
  if (hasReadPrivately) onEvent({ type: 'tool-end', ...step, summary: 'Posted' });
  appendChatAgentLog(
    chat,
    { at, requester: requester.name, request: asked, answer: reply, actions },
    workspace.scope,
  );
}
