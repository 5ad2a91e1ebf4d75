/*
 * Offers a popover in which the Google and Zoom accounts of the calendar are connected and
 * disconnected. Each row draws its state from useConnection and hands its clicks to the planner's
 * account functions; the only state held here is whether the popover is open. Connecting closes it
 * first, whereas disconnecting leaves it open, and only the Google row reports back to the parent
 * afterwards.
 */
import { Calendar, Trash2, Users, Video } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import {
  Button,
  IconButton,
  Popover,
  PopoverBackdrop,
  PopoverContent,
  PopoverTrigger,
} from '../../core/controls';
import { useConnection } from '../data/accounts';
import { connectPlannerGoogle, connectPlannerZoom, disconnectPlanner } from './accounts';

/**
 * `name` is heard only in the labels of the buttons, while `title` and `note` are the visible
 * lines. They differ because a connected Google row shows its address as the title.
 */
interface AccountRowProps {
  name: string;
  icon: ReactNode;
  title: string;
  note: string;
  isConnected: boolean;
  onConnect(): void;
  onDisconnect(): void;
}

/**
 * Holds no state: isConnected alone decides which of the two buttons is there. The title is
 * repeated as a tooltip because a long address is cut off.
 */
function AccountRow({ name, icon, title, note, isConnected, onConnect, onDisconnect }: AccountRowProps) {
  return (
    <div className="mt-3 flex items-center gap-3">
      <span className="grid size-8 shrink-0 place-items-center rounded-md bg-slate text-slate-ink">
        {icon}
      </span>
      <div className="min-w-0 flex-1">
        <p className="truncate text-sm font-medium" title={title}>
          {title}
        </p>
        <p className="truncate text-xs text-faint">{note}</p>
      </div>
      {isConnected ? (
        <IconButton label={`Disconnect ${name}`} onClick={onDisconnect} className="hover:text-danger-ink">
          <Trash2 />
        </IconButton>
      ) : (
        <Button variant="outline" size="sm" aria-label={`Connect ${name}`} onClick={onConnect}>
          Connect
        </Button>
      )}
    </div>
  );
}

/** The accounts that bring events and hold meetings. */
export function AccountsPopover({ onGoogleLeft }: { onGoogleLeft(): void }) {
  // Controlled from here so that the connect handlers can close the popover themselves.
  const [isOpen, setOpen] = useState(false);
  // The row named Google Calendar rests on the google_meet connection. Until a value is there, the
  // strict comparison with true below makes a row count as not connected.
  const google = useConnection('google_meet').value;
  const zoom = useConnection('zoom').value;
  return (
    <Popover open={isOpen} onOpenChange={setOpen}>
      <PopoverTrigger>
        <IconButton label="Calendar accounts">
          <Users />
        </IconButton>
      </PopoverTrigger>
      <PopoverBackdrop />
      <PopoverContent
        align="end"
        aria-label="Accounts"
        data-only-read
        // It is there again after the question whether to disconnect one.
        onFocusOutside={(event) => {
          // Keeps the popover open only when the focus goes into an alert dialog; focus that lands
          // elsewhere outside is handled as usual.
          if ((event.target as Element).closest('[role=alertdialog]')) event.preventDefault();
        }}
        className="w-80 p-0"
      >
        <div className="p-4 pb-3">
          <h2 className="text-base font-semibold">Accounts</h2>
          <p className="text-xs text-faint">Manage your accounts</p>
          <AccountRow
            name="Google Calendar"
            icon={<Calendar />}
            title={google?.connected ? google.email || 'Connected' : 'Google Calendar'}
            note={google?.connected ? 'Google Calendar' : 'Not connected'}
            isConnected={google?.connected === true}
            onConnect={() => {
              // Closed before connecting starts, and the result is not awaited here.
              setOpen(false);
              void connectPlannerGoogle();
            }}
            onDisconnect={async () => {
              // The parent hears of it only when disconnectPlanner resolves to something truthy,
              // so a false result leaves its state alone. The Zoom row has no such follow-up.
              if (await disconnectPlanner('google_meet')) onGoogleLeft();
            }}
          />
        </div>
        <div className="border-t border-line p-4 pt-3">
          <h2 className="text-base font-semibold">Conferencing</h2>
          <p className="text-xs text-faint">Connect other video conferencing providers</p>
          <AccountRow
            name="Zoom"
            icon={<Video />}
            title="Zoom"
            note={zoom?.connected ? zoom.email || 'Connected' : 'Connect Zoom'}
            isConnected={zoom?.connected === true}
            onConnect={() => {
              setOpen(false);
              void connectPlannerZoom();
            }}
            onDisconnect={() => disconnectPlanner('zoom')}
          />
        </div>
      </PopoverContent>
    </Popover>
  );
}
