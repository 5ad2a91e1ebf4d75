import { inThisWorkspace } from '../../core/data/workspace';
import { attempt } from '../../core/request';
import { toast } from '../../core/toast';
import { invoiceApi } from './client';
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
      const loading = inThisWorkspace(invoiceApi.getInvoice(id)).then((selectedInvoice) => {
        if (getState().view !== 'create') setState({ view: 'detail', selectedInvoice });
      });
      await attempt('Couldn’t open the invoice', loading);
    },

    closeInvoiceDetail: () => setState({ view: 'list', selectedInvoice: null }),

    async downloadInvoicePdf({ id, invoice_number }: Invoice): Promise<void> {
      setState({ downloading: true });
      toast.info('Downloading PDF...', `Preparing ${invoice_number}`);
      const download = invoiceApi.downloadPdf(id, invoice_number).then((saved) => {
        if (saved) toast.success('Download complete', `${invoice_number}.pdf saved successfully`);
      });
      await attempt('Download failed', download, 'Could not download PDF. Please try again.');
      setState({ downloading: false });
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
      const deletion = invoiceApi.deleteInvoice(deleteConfirmId);
      const isDeleted = await attempt('Failed to delete', deletion, 'Could not delete invoice.');
      setState({ deleting: false });
      if (!isDeleted) return;
      toast.success('Invoice deleted');
      dropInvoice(deleteConfirmId);
      setState({ deleteConfirmId: null, view: 'list', selectedInvoice: null });
      reloadInvoiceList();
    },
  };
}
