import { useEffect } from 'react';
import { notificationService } from '../../core/notifications';
import { takeDueReminders } from './store';

const LOOK_MS = 20_000;

function remind(): void {
  for (const { id, text } of takeDueReminders())
    notificationService.show({
      kind: 'meeting_reminder',
      title: '⏰ Reminder',
      body: text,
      tag: `gpt-reminder-${id}`,
    });
}

/** Tells of the assistant's reminders when their time has come. */
export function AssistantReminders(): null {
  useEffect(() => {
    remind();
    const timer = setInterval(remind, LOOK_MS);
    return () => clearInterval(timer);
  }, []);
  return null;
}
