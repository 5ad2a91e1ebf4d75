/** Answers a message that tags the assistant, where it was written. */
import { ASSISTANT_HEAD } from '../../chat';
import { closeTurn, newTurnId } from '../backend/client';
import { type ApprovalRequest, runAssistantTurn } from '../core/run';
import type { WorkspaceScope } from '../core/scope';
import type { RunEvent, ToolInput } from '../core/types';
import { cut, oneLine } from '../core/words';
import { actionTools } from '../tools/act';
import { normalizeForCompare } from '../tools/gates/records';
import { loadMentions } from '../tools/mentions';
import { buildChatBrief, type ChatAgentTarget } from './brief';
import { cleanReply } from './clean-reply';
import { appendChatAgentLog, buildEarlierRepliesBlock, openExchange, readChatAgentLog } from './log';
import { readConversationForAgent } from './read';
import { stripAssistantTag } from './tags';

/** What these find was said in other chats, and may not be meant for everybody in this one. */
const PRIVATE_READS = [
  'list_chats',
  'read_chat',
  'search_chat',
  'catch_up',
  'list_task_chats',
  'read_task_chat',
  'get_task_details',
];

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

/** Looks whether the answer is in the chat although the server did not say so. */
async function isPosted({ target, messageId, requester, workspace }: ChatAgentRequest, message: string) {
  const { kind, threadParentId = messageId } = target;
  const place = kind === 'task' ? target : { ...target, threadParentId };
  const said = await readConversationForAgent(place, workspace.signal).catch(() => []);
  const written = normalizeForCompare(message);
  return said
    .slice(said.findLastIndex(({ id }) => id === messageId) + 1)
    .some(({ senderId, text }) => senderId === requester.id && normalizeForCompare(text) === written);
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
  let hasReadOtherChats = false;
  const isOtherChat = ({ name, input }: { name: string; input: ToolInput }) =>
    PRIVATE_READS.includes(name) && !(kind === 'task' && Number(input.task_id) === id);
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
      hasReadOtherChats ||= event.type === 'tool-start' && isOtherChat(event);
      onEvent(event);
    },
  }).finally(() => void closeTurn(turnId, workspace.signal.aborted));
  // What the employee has discussed with the assistant alone is private too.
  hasReadOtherChats ||= result.usage.pastChats > 0;

  // Nobody has approved whom it names.
  const reply = mentions.silence(cleanReply(result.text, kind === 'task' ? id : undefined));
  if (!reply) throw new NotPosted('Rivive had nothing to say.');
  workspace.signal.throwIfAborted();
  const post = kind === 'task' ? 'send_task_message' : 'reply_in_thread';
  const step = { id: 'post', name: post, input: {} };
  if (hasReadOtherChats) {
    const preview = `Post this for everybody here to read? It was written with what is said in your other chats.\n\n${reply}`;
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
    if (!(await isPosted(request, message))) {
      if (hasReadOtherChats) onEvent({ type: 'tool-end', ...step, error: 'Not posted' });
      throw new NotPosted((error as Error).message, reply);
    }
  }
  if (hasReadOtherChats) onEvent({ type: 'tool-end', ...step, summary: 'Posted' });
  appendChatAgentLog(
    chat,
    { at, requester: requester.name, request: asked, answer: reply, actions },
    workspace.scope,
  );
}
