import { unsentKey } from '../../core/session';
import { local } from '../../core/storage/local';
import { emptyInvoiceForm, type InvoiceForm, invoiceFormOf } from './form';
import type { Invoice } from './records';

/** A new invoice as it was sent without an answer: the server may have it. */
export interface SentInvoice {
  form: InvoiceForm;
  /** The number of the latest invoice before. Whatever is not later is another one, however alike. */
  after: number;
}

interface Writing {
  form: InvoiceForm;
  /** Null for a new invoice. */
  editingInvoice: Invoice | null;
  sent: SentInvoice | null;
}

const draftKey = () => unsentKey('invoice');

export const beginForm = (invoice: Invoice | null): InvoiceForm =>
  invoice ? invoiceFormOf(invoice) : emptyInvoiceForm();

export const isSameForm = (a: InvoiceForm, b: InvoiceForm) => JSON.stringify(a) === JSON.stringify(b);

export const isChanged = ({ form, editingInvoice }: Omit<Writing, 'sent'>): boolean =>
  !isSameForm(form, beginForm(editingInvoice));

/** What was being written when the session or the application ended; anyone who leaves by choice leaves nothing. */
export const readInvoiceDraft = () => local.getJson<Writing>(draftKey());

export function keepInvoiceDraft(writing: Writing): void {
  const { form, editingInvoice, sent } = writing;
  if (isChanged(writing)) local.setJson(draftKey(), { form, editingInvoice, sent } satisfies Writing);
  else local.remove(draftKey());
}

/** To be called when an invoice was sent or given up, with its form: another one may have been begun since. */
export function forgetInvoiceDraft(form: InvoiceForm): void {
  const draft = readInvoiceDraft();
  if (draft && isSameForm(draft.form, form)) local.remove(draftKey());
}

/** Calls back with the form that another tab has sent or given up. Returns what ends that. */
export function onDraftGone(gone: (form: InvoiceForm) => void): () => void {
  const look = ({ key, oldValue, newValue, storageArea }: StorageEvent) => {
    if (storageArea !== localStorage || key !== draftKey() || !oldValue || newValue) return;
    gone((JSON.parse(oldValue) as Writing).form);
  };
  window.addEventListener('storage', look);
  return () => window.removeEventListener('storage', look);
}
