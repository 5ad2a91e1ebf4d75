/*
 * Sets up the keeping and saving of unsent descriptions for tasks: `unsavedDescriptions` gets a
 * way to read the text from the store, to load a task and to save it, with a line in the history
 * after success.
 */
import { recordTaskActivity } from '../activity/record';
import { loadTask, saveTaskFields } from '../data/board/changes';
import { tasksStore } from '../data/board/store';
import { unsavedDescriptions } from '../description/unsaved';

function found(id: number): string | undefined {
  const task = tasksStore.getState().tasks.get(id);
  // Undefined means that the task isn't in the store; a known task without a description gives ''
  // instead.
  return task && (task.description ?? '');
}

export const taskDescriptions = unsavedDescriptions({
  name: 'description',
  found,
  load: loadTask,
  async save(task, text) {
    // Read before the save, which puts the new text in the store: afterwards each description
    // would seem to have been there already.
    const action = found(task) ? 'updated the description' : 'added a description';
    const isSaved = await saveTaskFields(task, { description: text }, { description: text });
    if (isSaved) recordTaskActivity(task, [{ text: action }]);
    return isSaved;
  },
});
