/*
 * Lets the assistant list, set and cancel reminders within the scope it is handed. A change reads
 * the whole stored list, builds a new one and saves that through the store, which keeps the
 * waiting reminders and the last ten fired ones. Listing and cancelling look at waiting reminders
 * alone, so one that has gone off is answered like one that never was.
 */
import type { ToolExecutor, ToolExecutors } from '../tools/executor';
import { ids, lines } from '../tools/phrases';
import { formatToolTime, parseDisplayDateTime } from '../tools/times';
import { newReminderId, readAssistantReminders, saveAssistantReminders } from './store';

const waiting = (scope: string) => readAssistantReminders(scope).filter(({ fired }) => !fired);

function removeReminder(id: string, scope: string): void {
  saveAssistantReminders(
    readAssistantReminders(scope).filter((reminder) => reminder.id !== id),
    scope,
  );
}

export const listReminders: ToolExecutor = async (_, { scope }) => {
  // The filter has made a new array, so sorting in place touches nothing that is stored. ISO texts
  // in one format and zone stand in order of time when compared as text.
  const reminders = waiting(scope).sort((a, b) => a.at.localeCompare(b.at));
  const shown = reminders.map(
    ({ id, text, at }) => `  - ${formatToolTime(at)}: "${text}"${ids({ reminder: id })}`,
  );
  return {
    text: shown.length > 0 ? lines('Upcoming reminders:', ...shown) : 'No upcoming reminders.',
    summary: `${shown.length} upcoming`,
  };
};

export const reminderActionTools = {
  async set_reminder(input, { scope }) {
    const text = String(input.text ?? '').trim();
    const at = parseDisplayDateTime(String(input.at));
    if (!at) throw new Error(`Invalid reminder time "${input.at}".`);
    const id = newReminderId();
    const reminder = { id, text, at, fired: false };
    // Saving answers false when nothing was kept. Throwing then keeps the assistant from
    // confirming a reminder that isn't there.
    if (!saveAssistantReminders([...readAssistantReminders(scope), reminder], scope))
      throw new Error("The reminder was not set: there isn't enough storage on this device.");
    return {
      text: `Reminder set for ${formatToolTime(at)}: "${text}". It notifies on this device while Rivive is open.`,
      summary: formatToolTime(at),
      undo: {
        label: 'Remove',
        async run() {
          // It goes by id whether or not the reminder has fired, and takes nothing out if it is
          // already gone.
          removeReminder(id, scope);
          return 'Reminder removed.';
        },
      },
    };
  },

  async cancel_reminder({ reminder_id }, { scope }) {
    const reminder = waiting(scope).find(({ id }) => id === reminder_id);
    if (!reminder) throw new Error("That reminder doesn't exist or already went off.");
    removeReminder(reminder.id, scope);
    return { text: `Removed the reminder "${reminder.text}".`, summary: 'Removed' };
  },
} satisfies ToolExecutors;
