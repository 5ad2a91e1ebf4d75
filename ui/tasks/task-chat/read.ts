import type { Id } from '../../../bridge';
import { chatService } from '../../chat';
import { fire } from '../../core/events';
import { tasksStore } from '../data/board/store';

/** The employee has read the chat of a task, up to a message of somebody else. */
export function markTaskChatRead(taskId: number, groupId: number, newest?: Id): void {
  void chatService.markGroupAsRead(groupId, newest);
  const { tasks, mine } = tasksStore.getState();
  // Only the own tasks are counted.
  const unread = (mine.includes(taskId) && tasks.get(taskId)?.unread_chat_count) || 0;
  // Before the task itself forgets how many there were.
  if (unread > 0) fire('tasks:unread-count-decrement', { by: unread });
  fire('task:chat-read', { taskId });
}
