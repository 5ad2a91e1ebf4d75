import { inThisWorkspace, StaleAnswer } from '../../core/data/workspace';
import { toast } from '../../core/toast';
import { invoiceApi, serverMessage } from './client';
import { dropInvoice, reloadInvoiceList } from './list';
import type { Invoice } from './records';
import type { InvoicingStore } from './state';

/** What is done with a single invoice that is written already. */
export function documentActions({ getState, setState }: InvoicingStore) {
  return {
    /** Shows the list's copy at once and the server's as soon as it is there. */
    async openInvoiceDetail(invoice: Invoice): Promise<void> {
      setState({ view: 'detail', selectedInvoice: invoice });
      try {
        const data = await inThisWorkspace(invoiceApi.getInvoice(invoice.id));
        const { view, selectedInvoice } = getState();
        if (view === 'detail' && selectedInvoice?.id === invoice.id) setState({ selectedInvoice: data });
      } catch {
        // The client has logged it, and the list's copy stays.
      }
    },

    /** Shows the invoice that an address names, unless one is being written. */
    async openInvoiceAt(id: number): Promise<void> {
      if (getState().view === 'create') return;
      try {
        const selectedInvoice = await inThisWorkspace(invoiceApi.getInvoice(id));
        if (getState().view !== 'create') setState({ view: 'detail', selectedInvoice });
      } catch (error) {
        if (!(error instanceof StaleAnswer))
          toast.error('Invoice not opened', serverMessage(error, 'It could not be loaded.'));
      }
    },

    closeInvoiceDetail: () => setState({ view: 'list', selectedInvoice: null }),

    async downloadInvoicePdf({ id, invoice_number }: Invoice): Promise<void> {
      setState({ downloading: true });
      toast.info('Downloading PDF...', `Preparing ${invoice_number}`);
      try {
        const saved = await invoiceApi.downloadPdf(id, invoice_number);
        if (saved) toast.success('Download complete', `${invoice_number}.pdf saved successfully`);
      } catch (error) {
        const otherwise = 'Could not download PDF. Please try again.';
        toast.error('Download failed', serverMessage(error, otherwise));
      } finally {
        setState({ downloading: false });
      }
    },

    requestInvoiceDelete: (id: number) => setState({ deleteConfirmId: id }),

    /** A deletion that is under way can no longer be turned away from. */
    cancelInvoiceDelete(): void {
      if (!getState().deleting) setState({ deleteConfirmId: null });
    },

    async confirmInvoiceDelete(): Promise<void> {
      const { deleteConfirmId, deleting } = getState();
      if (deleteConfirmId === null || deleting) return;
      setState({ deleting: true });
      try {
        await invoiceApi.deleteInvoice(deleteConfirmId);
        toast.success('Invoice deleted');
        dropInvoice(deleteConfirmId);
        setState({ deleteConfirmId: null, view: 'list', selectedInvoice: null });
        reloadInvoiceList();
      } catch (error) {
        toast.error('Failed to delete', serverMessage(error, 'Could not delete invoice.'));
      } finally {
        setState({ deleting: false });
      }
    },
  };
}
