/*
 * Asks for confirmation before an invoice is deleted. It keeps no state of its own: it is open as
 * long as invoicing holds an id to confirm, and both buttons call back into invoicing.
 */
import { Trash2 } from 'lucide-react';
import { Button, Dialog, DialogFooter, DialogText, DialogTitle } from '../../core/controls';
import type { Invoicing } from './use-invoicing';

export function InvoiceDeleteDialog({ invoicing }: { invoicing: Invoicing }) {
  // Closing the dialog by other means runs the same cancelInvoiceDelete as the Cancel button.
  // While deleting is true, Cancel is disabled and the other button shows the progress, so the
  // dialog stays until invoicing drops the id.
  const { deleteConfirmId, deleting, cancelInvoiceDelete, confirmInvoiceDelete } = invoicing;
  return (
    <Dialog
      role="alertdialog"
      aria-describedby="invoice-delete-text"
      open={deleteConfirmId !== null}
      onClose={cancelInvoiceDelete}
      className="text-center"
    >
      <span className="mx-auto mb-4 grid size-12 place-items-center rounded-full bg-danger-tint text-danger-ink">
        <Trash2 className="size-5" />
      </span>
      <DialogTitle>Delete this invoice?</DialogTitle>
      <DialogText id="invoice-delete-text" className="text-balance">
        Are you sure you want to delete this invoice? This action cannot be undone.
      </DialogText>
      <DialogFooter className="grid grid-cols-2">
        <Button
          variant="outline"
          disabled={deleting}
          onClick={cancelInvoiceDelete}
          className="disabled:opacity-50"
        >
          Cancel
        </Button>
        <Button
          variant="danger"
          working={deleting}
          onClick={confirmInvoiceDelete}
          className={deleting ? 'opacity-50' : undefined}
        >
          {deleting ? 'Deleting...' : 'Delete'}
        </Button>
      </DialogFooter>
    </Dialog>
  );
}
