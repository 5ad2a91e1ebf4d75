/*
 * Asks in a dialog whether to take a ringing call. CallManager shows it for an incoming call when
 * there is no desktop bridge, and buttons, keys and closing the dialog all end in the same two
 * callbacks.
 */
import { Dialog, DialogTitle, focusPanel } from '../../core/controls';
import { AnswerButtons, CallPicture, Ripples, useAnswerKeys } from './pieces';

interface IncomingCallDialogProps {
  callerName: string;
  callerImage?: string;
  isGroup: boolean;
  groupName?: string;
  onAccept(): void;
  onDecline(): void;
}

/**
 * With a group name the heading shows the group, so this line names the caller: group 'Design' and
 * caller 'Ann' give 'Ann is calling'. Otherwise the heading has the caller, and the line tells the
 * kind of call.
 */
const sayWho = ({ callerName, isGroup, groupName }: IncomingCallDialogProps) =>
  groupName ? `${callerName} is calling` : isGroup ? 'Incoming group call' : 'Incoming audio call';

/** A call that rings where there is no window of its own for it. */
export function IncomingCallDialog(props: IncomingCallDialogProps) {
  const { callerName, callerImage, isGroup, groupName, onAccept, onDecline } = props;
  useAnswerKeys({ onAccept, onDecline });
  // Closing counts as declining. A press outside is therefore cancelled, or a stray click would
  // turn the caller away.
  return (
    <Dialog
      open
      stays
      onClose={onDecline}
      onPointerDownOutside={(event) => event.preventDefault()}
      onOpenAutoFocus={focusPanel}
      aria-label="Incoming call"
      aria-labelledby={undefined}
      className="flex max-w-95 flex-col items-center px-8 pt-17 pb-8 text-center"
    >
      <div className="relative size-28">
        <Ripples to={1.9} />
        <CallPicture name={callerName} image={callerImage} isGroup={isGroup} size={112} />
      </div>
      <DialogTitle className="relative mt-13 line-clamp-3 text-xl">{groupName || callerName}</DialogTitle>
      <p className="relative mt-1 text-base text-quiet">{sayWho(props)}</p>
      <AnswerButtons onAccept={onAccept} onDecline={onDecline} className="mt-10" />
    </Dialog>
  );
}
