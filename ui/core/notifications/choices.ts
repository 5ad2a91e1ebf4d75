import { useSyncExternalStore } from 'react';
import { fire } from '../events';
import { followKept } from '../storage/follow';
import { NOTIFICATION_CHOICES } from '../storage/keys';
import { local } from '../storage/local';

declare module '../events' {
  interface WindowEvents {
    'notification-choices:changed': undefined;
  }
}

/** What a notice may be about. Each kind can be switched off by its name. */
export type NotificationKind =
  | 'chat_message'
  | 'mention'
  | 'reaction'
  | 'task_chat'
  | 'task_assigned'
  | 'announcement'
  | 'meeting_reminder';

export interface NotificationChoices extends Record<NotificationKind, boolean> {
  /** Nothing is shown, whatever its kind. */
  muteAll: boolean;
  sound: boolean;
}

const KEY = NOTIFICATION_CHOICES;

const AT_FIRST: NotificationChoices = {
  muteAll: false,
  sound: true,
  chat_message: true,
  mention: true,
  reaction: true,
  task_chat: true,
  task_assigned: true,
  announcement: true,
  meeting_reminder: true,
};

/** How the employee wants to be notified on this device. Read anew each time: another window may have changed it. */
export const getNotificationChoices = (): NotificationChoices => ({
  ...AT_FIRST,
  ...local.getJson<Partial<NotificationChoices>>(KEY),
});

export function setNotificationChoice(name: keyof NotificationChoices, on: boolean): void {
  local.setJson(KEY, { ...getNotificationChoices(), [name]: on });
  fire('notification-choices:changed');
}

const subscribe = followKept('notification-choices:changed');

/** The choices for a screen that shows them; `setNotificationChoice` changes one. */
export function useNotificationChoices(): NotificationChoices {
  useSyncExternalStore(subscribe, () => local.get(KEY));
  return getNotificationChoices();
}
