/*
 * Shows the switches for notifications in two groups, both drawn by Switches from a table of rows.
 * No choice is held in the components: a switch shows what useNotificationChoices gives and hands
 * a flip straight to setNotificationChoice.
 */
import { SettingsSection, SwitchRow } from '../../core/controls';
import {
  type NotificationChoices,
  setNotificationChoice,
  useNotificationChoices,
} from '../../core/notifications/choices';
import { SystemPermission } from './SystemPermission';

/**
 * The name must be a key of NotificationChoices, so a misspelt row does not compile. A choice that
 * has no row here goes unnoticed.
 */
type Rows = readonly [name: keyof NotificationChoices, label: string, text: string][];

const KINDS: Rows = [
  ['chat_message', 'Messages', 'New messages and thread replies in your chats'],
  ['mention', 'Mentions', 'Somebody writes your name'],
  ['reaction', 'Reactions', 'Somebody reacts to what you wrote'],
  ['task_chat', 'Task chats', 'New messages in the chats of your tasks'],
  ['task_assigned', 'Assigned tasks', 'A task becomes yours'],
  ['announcement', 'Announcements', 'News for the whole company'],
  ['meeting_reminder', 'Meetings and reminders', 'A meeting begins soon, or a reminder is due'],
];

const ALL: Rows = [
  ['muteAll', 'Mute everything', 'Nothing is shown until you switch this off'],
  ['sound', 'Sound', 'A short tone with each notification'],
];

/**
 * Where disabled is left out, no row is locked.
 */
function Switches({ rows, disabled }: { rows: Rows; disabled?(name: keyof NotificationChoices): boolean }) {
  const choices = useNotificationChoices();
  return (
    <div className="divide-y divide-line rounded-lg border border-line">
      {rows.map(([name, label, text]) => (
        <SwitchRow
          key={name}
          label={label}
          text={text}
          checked={choices[name]}
          disabled={disabled?.(name)}
          onChange={(on) => setNotificationChoice(name, on)}
        />
      ))}
    </div>
  );
}

export function NotificationsTab() {
  // Muting locks the sound and every row of KINDS, but not its own switch, or nobody could end it
  // here. Locked rows still show their own choice.
  const { muteAll } = useNotificationChoices();
  return (
    <>
      <SettingsSection title="On this device" text="Kept here until you sign out.">
        <SystemPermission />
        <Switches rows={ALL} disabled={(name) => muteAll && name !== 'muteAll'} />
      </SettingsSection>
      <SettingsSection title="Tell me about" text="What is switched off still counts as unread.">
        <Switches rows={KINDS} disabled={() => muteAll} />
      </SettingsSection>
    </>
  );
}
