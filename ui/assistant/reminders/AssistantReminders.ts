import { useEffect } from 'react';
import { notificationService } from '../../core/notifications';
import { onReturn } from '../../core/window/returns';
import { formatToolTime } from '../tools/times';
import { dueReminders, takeDueReminders } from './store';

const LOOK_MS = 20_000;
/** From then on a reminder says when it was meant. */
const LATE_MS = 3_600_000;
const KIND = 'meeting_reminder';

/** What the system has told of. Its notices go after some seconds: the reminder waits for somebody to be back. */
const told = new Set<string>();

function remind(): void {
  const { isWanted, showsInApp, show } = notificationService;
  const isOver = showsInApp(KIND) || !isWanted(KIND);
  const due = isOver ? takeDueReminders() : dueReminders().filter(({ id }) => !told.has(id));
  for (const { id, text, at } of due) {
    told.add(id);
    const isLate = Date.now() - Date.parse(at) > LATE_MS;
    show({
      kind: KIND,
      title: '⏰ Reminder',
      body: isLate ? `${text} (${formatToolTime(at)})` : text,
      tag: `gpt-reminder-${id}`,
      stays: true,
    });
  }
}

/** Tells of the assistant's reminders when their time has come. */
export function AssistantReminders(): null {
  useEffect(() => {
    remind();
    const timer = setInterval(remind, LOOK_MS);
    const stop = onReturn(remind);
    return () => {
      clearInterval(timer);
      stop();
    };
  }, []);
  return null;
}
