/*
 * Turns the kind of window, the live connection, the system's permission and the employee's
 * choices into a short table, and offers two test notices. One asks for permission and goes to the
 * system alone; the other takes the ordinary way, so mute and focus bear on it as on other
 * notices.
 */
import { Button, Dialog, DialogClose, DialogFooter, DialogTitle, focusPanel } from '../../core/controls';
import { type NotificationChoices, useNotificationChoices } from '../../core/notifications/choices';
import { notificationService } from '../../core/notifications/notification-service';
import { usePusher } from '../../core/realtime';
import { isMainWindow } from '../../core/window/kind';
import { writeOnBelow } from '../../core/window/use-write-on';
import { usePermission } from './use-permission';

/**
 * Sound is taken out so that it is not listed as a kind; it has a row of its own. With only
 * chat_message off, the answer is "Off: chat message".
 */
function describeChoices({ muteAll, sound, ...kinds }: NotificationChoices): string {
  if (muteAll) return 'Everything is muted';
  const off = Object.entries(kinds).filter(([, on]) => !on);
  return off.length
    ? `Off: ${off.map(([kind]) => kind.replaceAll('_', ' ')).join(', ')}`
    : 'All kinds are on';
}

const PERMISSIONS = { granted: 'Allowed', denied: 'Refused', default: 'Not decided yet' };

const TEST = { title: 'Test notification', body: 'This is how a notification looks.' };

/** Shows what a notice depends on, and tries one out. */
export function NotificationDiagnosticPanel({ onClose }: { onClose(): void }) {
  const { isConnected } = usePusher();
  const choices = useNotificationChoices();
  const { permission, requestPermission } = usePermission();

  async function testInSystem() {
    // Awaited first, so that the test notice is not sent while the system's question is still
    // open.
    await requestPermission();
    notificationService.show({ ...TEST, osOnly: true });
  }

  // The names are both the labels and the React keys, so they must differ, and the rows stand in
  // this order.
  const facts = {
    'This window': isMainWindow ? 'Shows notifications' : 'Stays quiet: the main window shows them',
    'Live updates': isConnected ? 'Connected' : 'Not connected',
    'System notifications': permission ? PERMISSIONS[permission] : 'Not supported here',
    'Your choices': describeChoices(choices),
    Sound: choices.sound ? 'On' : 'Off',
  };
  return (
    <Dialog
      open
      onClose={onClose}
      onOpenAutoFocus={focusPanel}
      onKeyDown={(event) => writeOnBelow(event, onClose)}
      className="max-w-110"
    >
      <DialogTitle>Notifications</DialogTitle>
      <dl className="mt-4 divide-y divide-line border-y border-line text-sm">
        {Object.entries(facts).map(([name, value]) => (
          <div key={name} className="flex gap-4 py-2.5">
            <dt className="w-36 shrink-0 text-quiet">{name}</dt>
            <dd className="min-w-0 wrap-anywhere">{value}</dd>
          </div>
        ))}
      </dl>
      <DialogFooter>
        <Button variant="outline" onClick={testInSystem}>
          Test in the system
        </Button>
        <Button onClick={() => notificationService.show(TEST)}>Test here</Button>
      </DialogFooter>
      <DialogClose className="absolute top-5 right-5" />
    </Dialog>
  );
}
