/*
 * Asks for a typed word before it deletes a channel. The word is checked both at the button and in
 * the submit handler, which also turns away a second submit while the first is under way.
 * `useDialogAction` runs `onConfirm` and closes the dialog on success; after a failure its error
 * is shown at the field.
 */
import { Trash2 } from 'lucide-react';
import { useState } from 'react';
import { Button, Dialog, DialogFooter, Field, Form, Input } from '../../../core/controls';
import { DialogHead } from './DialogHead';
import { useDialogAction } from './use-dialog-action';

/** To be typed, so that nobody deletes a channel by a slip of the hand. */
const WORD = 'DELETE';

interface DeleteChannelModalProps {
  groupName: string;
  /**
   * Has to reject on a failure, as a promise that resolves closes the dialog.
   */
  onConfirm(): Promise<unknown>;
  onClose(): void;
}

export function DeleteChannelModal({ groupName, onConfirm, onClose }: DeleteChannelModalProps) {
  const [typed, setTyped] = useState('');
  const { isBusy, error, perform } = useDialogAction('Failed to delete channel', onClose);
  // Compared exactly: neither "delete" nor "DELETE " with a space after it will do.
  const isConfirmed = typed === WORD;
  return (
    <Dialog open role="alertdialog" onClose={onClose}>
      <DialogHead
        danger
        icon={<Trash2 className="size-4.5" />}
        title="Delete this channel?"
        text={`Are you sure you want to delete "${groupName}"? This action cannot be undone and all messages will be permanently deleted.`}
      />
      <Form onSubmit={() => isConfirmed && !isBusy && void perform(onConfirm)}>
        <Field label={`Type "${WORD}" to confirm`} error={error} className="mt-5">
          <Input
            dense
            autoFocus
            value={typed}
            placeholder={WORD}
            disabled={isBusy}
            onChange={(event) => setTyped(event.currentTarget.value)}
          />
        </Field>
        <DialogFooter>
          <Button variant="outline" disabled={isBusy} onClick={onClose}>
            Cancel
          </Button>
          <Button type="submit" variant="danger" disabled={!isConfirmed} working={isBusy}>
            {isBusy ? 'Deleting...' : 'Delete Channel'}
          </Button>
        </DialogFooter>
      </Form>
    </Dialog>
  );
}
