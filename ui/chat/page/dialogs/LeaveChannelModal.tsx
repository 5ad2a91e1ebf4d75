/*
 * Asks once more before the employee leaves a channel. Pressing "Leave" runs `onConfirm` through
 * `useDialogAction`: success closes the dialog, while a failure keeps it open with the error above
 * the buttons.
 */
import { LogOut } from 'lucide-react';
import { Button, Dialog, DialogFooter, FieldError } from '../../../core/controls';
import { DialogHead } from './DialogHead';
import { useDialogAction } from './use-dialog-action';

interface LeaveChannelModalProps {
  /**
   * What it resolves to is not used; a rejection is what tells of a failure.
   */
  onConfirm(): Promise<unknown>;
  onClose(): void;
}

export function LeaveChannelModal({ onConfirm, onClose }: LeaveChannelModalProps) {
  const { isBusy, error, perform } = useDialogAction('Failed to leave channel', onClose);
  return (
    <Dialog open role="alertdialog" onClose={onClose}>
      <DialogHead
        icon={<LogOut className="size-4.5" />}
        title="Leave this channel?"
        text="Are you sure you want to leave this channel? You won't receive any more messages from this chat."
      />
      {error && <FieldError className="mt-4">{error}</FieldError>}
      <DialogFooter>
        <Button variant="outline" disabled={isBusy} onClick={onClose}>
          Cancel
        </Button>
        <Button variant="danger" working={isBusy} onClick={() => void perform(onConfirm)}>
          {isBusy ? 'Leaving...' : 'Leave'}
        </Button>
      </DialogFooter>
    </Dialog>
  );
}
