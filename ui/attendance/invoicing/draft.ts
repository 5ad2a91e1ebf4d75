import { keepWriting } from '../../core/session/kept';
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

export const beginForm = (invoice: Invoice | null): InvoiceForm =>
  invoice ? invoiceFormOf(invoice) : emptyInvoiceForm();

export const isSameForm = (a: InvoiceForm, b: InvoiceForm) => JSON.stringify(a) === JSON.stringify(b);

export const isChanged = ({ form, editingInvoice }: Omit<Writing, 'sent'>): boolean =>
  !isSameForm(form, beginForm(editingInvoice));

/** What was being written when the session or the application ended; anyone who leaves by choice leaves nothing. */
export function keepInvoice() {
  const kept = keepWriting<Writing>('invoice');
  return {
    /** Given an invoice, or null for a new one, what was left of that. */
    read: (about?: Invoice | null) =>
      kept.read(({ editingInvoice }) => about === undefined || editingInvoice?.id === about?.id),
    keep({ form, editingInvoice, sent }: Writing): void {
      if (isChanged({ form, editingInvoice })) kept.write({ form, editingInvoice, sent });
      else kept.forget();
    },
    forget: kept.forget,
    letGo: kept.letGo,
  };
}

export type KeptInvoice = ReturnType<typeof keepInvoice>;
