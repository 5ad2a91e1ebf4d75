import { Ban, LogOut, Trash2 } from 'lucide-react';
import type { GroupConversation } from '../data/records/conversation';

/** How the employee's part in a channel has ended. */
export const ENDS = {
  deleted: { label: 'Deleted', text: 'This channel has been deleted', Icon: Trash2 },
  removed: { label: 'Removed', text: 'You were removed from this channel', Icon: Ban },
  left: { label: 'Left', text: 'You left this channel', Icon: LogOut },
};

export const endOf = ({ membership_status }: GroupConversation) =>
  ENDS[membership_status as keyof typeof ENDS] as (typeof ENDS)['left'] | undefined;

/** Stands where one wrote in a channel before. */
export function ClosedBar({ channel }: { channel: GroupConversation }) {
  const end = endOf(channel);
  return (
    <p className="mx-8 mt-4 mb-5 flex h-12 shrink-0 items-center justify-center gap-2 rounded-lg bg-ground text-sm text-quiet max-xl:mx-4 max-xl:mb-4">
      {end && <end.Icon />}
      {end?.text}
    </p>
  );
}
