import { Phone } from 'lucide-react';
import { type CallRosterEntry, requestStartCall, useInCall } from '../../../calendar';
import { IconButton } from '../../../core/controls';

interface CallButtonProps {
  calleeIds: readonly number[];
  /** The person's name, or the channel's. */
  peerName: string;
  peerImage?: string;
  chatGroupId?: number;
  /** The members of a channel who are called. */
  roster?: CallRosterEntry[];
}

export function CallButton(request: CallButtonProps) {
  const isBusy = useInCall();
  const { calleeIds, peerName } = request;
  if (calleeIds.length === 0) return null;
  const isGroup = calleeIds.length > 1;
  const hint = isGroup ? `Call ${calleeIds.length} people in ${peerName}` : `Call ${peerName}`;
  const label = isGroup ? `Start group call in ${peerName}` : hint;
  return (
    <IconButton
      label={isBusy ? 'Already in a call' : label}
      title={isBusy ? 'Already in a call' : hint}
      disabled={isBusy}
      // After the call Enter sends the message that stands written, and calls nobody again.
      onMouseDown={(event) => event.preventDefault()}
      onClick={() => requestStartCall(request)}
      className="max-md:hidden"
    >
      <Phone />
    </IconButton>
  );
}
