import type { ActivityPart } from '../activity/log';
import { recordTaskActivity } from '../activity/record';
import { loadTask, saveTaskFields } from '../data/board/changes';
import { tasksStore } from '../data/board/store';
import { unsavedTexts } from '../description/unsaved-texts';
import { offerText } from './offer-text';

/** A text of tasks; `describe` says in the history what was done to it. */
const textOfTasks = (
  field: 'title' | 'description',
  describe: (text: string, before: string) => ActivityPart[],
) => {
  const found = (id: number): string | undefined => {
    const task = tasksStore.getState().tasks.get(id);
    return task && (task[field] ?? '');
  };
  return unsavedTexts({
    name: field === 'title' ? 'task_title' : 'description',
    found,
    load: loadTask,
    async save(task, text) {
      const action = describe(text, found(task) ?? '');
      const isSaved = await saveTaskFields(task, { [field]: text }, { [field]: text });
      if (isSaved) recordTaskActivity(task, action);
      // A colleague has deleted it, and its page has closed over what was being written.
      else if (found(task) === undefined) offerText(text);
      return isSaved;
    },
  });
};

const MOST_IN_HISTORY = 80;

export const taskTitles = textOfTasks('title', (title) => [
  { text: 'renamed the task to ' },
  { strong: `“${[...title].slice(0, MOST_IN_HISTORY).join('')}”` },
]);

export const taskDescriptions = textOfTasks('description', (_, before) => [
  { text: before ? 'updated the description' : 'added a description' },
]);

/** Under which name the form of a task keeps what is written there. */
export const formOfTask = (id: number): string => `task_form_${id}`;

export const TASK_TEXTS = [taskTitles, taskDescriptions];
