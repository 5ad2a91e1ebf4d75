/*
 * Renames a channel through a form whose half-written name outlasts the dialog. Saving hands the
 * trimmed name to `onConfirm` and forgets the draft once that has succeeded, and "Cancel" forgets
 * it at once. Closing the dialog by other means keeps the draft for the next time.
 */
import { Pencil } from 'lucide-react';
import { Button, Dialog, DialogFooter, Field, Form, Input } from '../../../core/controls';
import { useKeptForm } from '../../../core/session/use-kept-form';
import { DialogHead } from './DialogHead';
import { useDialogAction } from './use-dialog-action';

/** No longer name is taken. */
export const LONGEST_NAME = 255;

interface EditChannelModalProps {
  groupId: number;
  currentName: string;
  onConfirm(name: string): Promise<unknown>;
  onClose(): void;
}

export function EditChannelModal({ groupId, currentName, onConfirm, onClose }: EditChannelModalProps) {
  const begin = () => ({ name: currentName });
  // With the current name "weir", neither "  " nor " weir " is a change, but "weir 2" is. The
  // answer decides what is worth keeping, whether saving sends anything and whether the focus
  // selects the text.
  const isChanged = ({ name }: { name: string }) => !['', currentName].includes(name.trim());
  // The id in the key keeps the drafts of different channels apart.
  const { form, change, forget } = useKeptForm(`channel_${groupId}`, begin, isChanged);
  const { name } = form;
  const { isBusy, error, perform, closeUnlessBusy } = useDialogAction(
    'Failed to update channel. Please try again.',
    onClose,
  );

  function save(): void {
    // A name that is not changed needs no request; the dialog just closes.
    if (isChanged(form))
      void perform(async () => {
        await onConfirm(name.trim());
        forget();
      });
    else onClose();
  }

  function giveUp(): void {
    forget();
    onClose();
  }

  return (
    <Dialog open onClose={closeUnlessBusy}>
      <DialogHead
        icon={<Pencil className="size-4.5" />}
        title="Edit Channel"
        text="Update channel name and details"
      />
      <Form onSubmit={save}>
        <Field label="Channel Name" error={error} className="mt-5">
          <Input
            dense
            autoFocus
            value={name}
            maxLength={LONGEST_NAME}
            placeholder="Enter channel name..."
            // Anyone who comes back to a half-written name writes on.
            onFocus={(event) => isChanged(form) || event.currentTarget.select()}
            onChange={(event) => change({ name: event.currentTarget.value })}
          />
        </Field>
        <DialogFooter>
          <Button variant="outline" disabled={isBusy} onClick={giveUp}>
            Cancel
          </Button>
          <Button type="submit" disabled={!name.trim()} working={isBusy}>
            {isBusy ? 'Saving...' : 'Save Changes'}
          </Button>
        </DialogFooter>
      </Form>
    </Dialog>
  );
}
