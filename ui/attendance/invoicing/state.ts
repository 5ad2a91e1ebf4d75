import { readInvoicingCache, readListChoice } from './cache';
import { type InvoiceFilters, NO_FILTERS } from './filters';
import { emptyInvoiceForm, type InvoiceForm } from './form';
import type { BillableProject, Invoice, InvoiceStats } from './records';

/** `create` is the editor, for new invoices and for changes. */
export type InvoicingView = 'list' | 'create' | 'detail';

/** `refreshing` while the rows shown still answer the last question; `failed` when none answer the present one. */
export type ListLoad = 'ready' | 'loading' | 'refreshing' | 'failed';

export interface InvoicingState extends InvoiceFilters {
  view: InvoicingView;

  listLoad: ListLoad;
  stats: InvoiceStats | null;
  /** One page of the list, in the server's order. */
  invoices: Invoice[];
  currentPage: number;
  lastPage: number;

  selectedInvoice: Invoice | null;
  downloading: boolean;
  /** The invoice that the employee is asked about before it is deleted. */
  deleteConfirmId: number | null;
  deleting: boolean;

  form: InvoiceForm;
  /** Null for a new invoice. */
  editingInvoice: Invoice | null;
  projects: BillableProject[];
  projectTimeLoading: boolean;
  saving: boolean;
}

/** The screen as it opens: with what was kept of the last visit. */
export function openingState(): InvoicingState {
  const stats = readInvoicingCache('stats');
  const list = readInvoicingCache('invoices');
  return {
    ...NO_FILTERS,
    ...readListChoice(),
    view: 'list',
    listLoad: stats && list ? 'ready' : 'loading',
    stats: stats?.data ?? null,
    invoices: list?.data ?? [],
    lastPage: list?.lastPage ?? 1,
    selectedInvoice: null,
    downloading: false,
    deleteConfirmId: null,
    deleting: false,
    form: emptyInvoiceForm(),
    editingInvoice: null,
    projects: [],
    projectTimeLoading: false,
    saving: false,
  };
}

export interface InvoicingStore {
  get(): InvoicingState;
  change(changes: Partial<InvoicingState>): void;
}
