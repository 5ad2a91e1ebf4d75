import { chatService } from '../../chat';
import { fire } from '../../core/events';
import { tasksStore } from '../data/board/store';

/** The employee has read the chat of a task. */
export function markTaskChatRead(taskId: number, groupId: number): void {
  // A mark that fails is made up for by the next one.
  chatService.markGroupAsRead(groupId).catch(() => {});
  const { tasks, mine } = tasksStore.getState();
  // Only the own tasks are counted.
  const unread = (mine.includes(taskId) && tasks.get(taskId)?.unread_chat_count) || 0;
  // Before the task itself forgets how many there were.
  if (unread > 0) fire('tasks:unread-count-decrement', { by: unread });
  fire('task:chat-read', { taskId });
}
