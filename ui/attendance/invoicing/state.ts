import type { StoreApi } from 'zustand/vanilla';
import { readListChoice } from './cache';
import type { KeptInvoice, SentInvoice } from './draft';
import { type InvoiceFilters, NO_FILTERS } from './filters';
import { emptyInvoiceForm, type InvoiceFault, type InvoiceForm } from './form';
import type { BillableProject, Invoice } from './records';

/** `create` is the editor, for new invoices and for changes. */
export type InvoicingView = 'list' | 'create' | 'detail';

export interface InvoicingState extends InvoiceFilters {
  view: InvoicingView;
  /** The page that was chosen. */
  currentPage: number;

  selectedInvoice: Invoice | null;
  downloading: boolean;
  /** The invoice that the employee is asked about before it is deleted. */
  deleteConfirmId: number | null;
  deleting: boolean;

  form: InvoiceForm;
  /** Why it was not sent, until something is changed. */
  fault: InvoiceFault | undefined;
  /** Null for a new invoice. */
  editingInvoice: Invoice | null;
  sent: SentInvoice | null;
  projects: BillableProject[];
  projectTimeLoading: boolean;
  saving: boolean;
}

function interrupted(kept: KeptInvoice): Partial<InvoicingState> {
  const draft = kept.read();
  if (!draft) return {};
  const { form, editingInvoice, sent } = draft;
  return { view: 'create', form, editingInvoice, sent };
}

/** The screen as it opens: with what was chosen in the last visit, and with an invoice that was interrupted. */
export const openingState = (kept: KeptInvoice): InvoicingState => ({
  ...NO_FILTERS,
  ...readListChoice(),
  view: 'list',
  selectedInvoice: null,
  downloading: false,
  deleteConfirmId: null,
  deleting: false,
  form: emptyInvoiceForm(),
  fault: undefined,
  editingInvoice: null,
  sent: null,
  projects: [],
  projectTimeLoading: false,
  saving: false,
  ...interrupted(kept),
});

export type InvoicingStore = StoreApi<InvoicingState>;
