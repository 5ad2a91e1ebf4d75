/** What the chat of a task has beyond its messages. */
import type { Id } from '../../../bridge';
import { fetchAnswer } from '../../core/data/queries';
import { forgetOnWorkspaceChange } from '../../core/data/workspace';
import type { TaskChatDetails } from './requests/forms';
import { taskChatService } from './requests/task-chats';
import { type ChatId, chatIn, chatKey, inChat } from './state/chats';
import { cleared } from './state/messages';
import { numberOf } from './state/timeline';
import { applyChange, useChats } from './store';

/** The channels of the tasks whose chats were opened. */
const groups = new Map<Id, number>();
forgetOnWorkspaceChange(() => groups.clear());

export const groupOfTask = (task: Id | undefined): number | undefined => groups.get(Number(task));

/** The channel of a task's chat with its members, for `useAnswer`. */
export const taskChatDetails = (task: number) => ({
  queryKey: ['task-chat', task],
  async queryFn(): Promise<TaskChatDetails> {
    const details = await taskChatService.getTaskChatDetails(task);
    const { group_id: groupId, members } = details;
    groups.set(task, groupId);
    applyChange((state) => inChat(state, { groupId }, (chat) => ({ ...chat, members })));
    return details;
  },
});

/** The chat of a task, whose channel may have to be asked for. */
export async function chatOfTask(taskId: number): Promise<ChatId> {
  const groupId = groupOfTask(taskId) ?? (await fetchAnswer(taskChatDetails(taskId))).group_id;
  return { groupId, taskId };
}

/** Empties the chat of a task. A refusal is the caller's. */
export async function clearTaskChat(task: number, groupId: number, scope: 'me' | 'everyone'): Promise<void> {
  const { data } = await taskChatService.clearChat(task, scope);
  const last = Number(data?.cleared_before_id);
  if (last) applyChange(cleared({ groupId }, last));
}

/** Whether the server has a message in a channel, as far as is known here. */
export const useHasMessages = (groupId = 0): boolean =>
  useChats((state) => chatIn(state, chatKey({ groupId })).timeline.some(({ id }) => numberOf(id) > 0));
