import { BellOff } from 'lucide-react';
import { useState } from 'react';
import { Button, NoteState } from '../../core/controls';
import { notificationService } from '../notification-service';

const readPermission = () => ('Notification' in window ? Notification.permission : 'denied');

/** Without the system's leave the choices hold for this window only, and the employee should know. */
export function SystemPermission() {
  const [permission, setPermission] = useState(readPermission);
  if (permission === 'granted') return null;

  async function ask(): Promise<void> {
    await notificationService.requestPermission();
    setPermission(readPermission());
  }

  return (
    <NoteState
      icon={<BellOff />}
      title="You are notified only while you look at this window"
      text={
        permission === 'denied' &&
        'Your browser refuses notifications from here. Its settings can allow them.'
      }
      className="mb-4"
    >
      {permission === 'default' && (
        <Button variant="outline" onClick={ask}>
          Allow notifications
        </Button>
      )}
    </NoteState>
  );
}
