/*
 * Warns above the switches when the system does not let notifications through, and asks for leave
 * where that is still possible.
 */
import { BellOff } from 'lucide-react';
import { Button, NoteState } from '../../core/controls';
import { desktop } from '../../core/desktop';
import { usePermission } from '../notices/use-permission';

/** Without the system's leave the choices hold for this window only, and the employee should know. */
export function SystemPermission() {
  const { permission, requestPermission } = usePermission();
  // Of the other states, 'default' offers the button. 'denied' gets an explanation instead, as a
  // browser does not ask again once refused.
  if (permission === 'granted') return null;

  return (
    <NoteState
      icon={<BellOff />}
      title="You are notified only while you look at this window"
      text={
        permission === 'denied' &&
        `Your ${desktop() ? 'system' : 'browser'} refuses notifications from here. Its settings can allow them.`
      }
      className="mb-4"
    >
      {permission === 'default' && (
        <Button variant="outline" onClick={requestPermission}>
          Allow notifications
        </Button>
      )}
    </NoteState>
  );
}
