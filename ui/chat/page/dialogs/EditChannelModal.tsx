import { Pencil } from 'lucide-react';
import { useState } from 'react';
import { Button, Dialog, DialogFooter, Field, Form, Input } from '../../../core/controls';
import { DialogHead } from './DialogHead';
import { useDialogAction } from './use-dialog-action';

/** No longer name is taken. */
export const LONGEST_NAME = 255;

interface EditChannelModalProps {
  currentName: string;
  onConfirm(name: string): Promise<unknown>;
  onClose(): void;
}

export function EditChannelModal({ currentName, onConfirm, onClose }: EditChannelModalProps) {
  const [name, setName] = useState(currentName);
  const { isBusy, error, perform, closeUnlessBusy } = useDialogAction(
    'Failed to update channel. Please try again.',
    onClose,
  );

  function save(): void {
    if (name.trim() === currentName) onClose();
    else void perform(() => onConfirm(name.trim()));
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
            onFocus={(event) => event.currentTarget.select()}
            onChange={(event) => setName(event.currentTarget.value)}
          />
        </Field>
        <DialogFooter>
          <Button variant="outline" disabled={isBusy} onClick={onClose}>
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
