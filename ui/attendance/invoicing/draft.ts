import { getSessionEmployee } from '../../core/session';
import { UNSENT_PREFIX } from '../../core/storage/keys';
import { local } from '../../core/storage/local';
import { emptyInvoiceForm, type InvoiceForm, invoiceFormOf } from './form';
import type { Invoice } from './records';

interface Writing {
  form: InvoiceForm;
  /** Null for a new invoice. */
  editingInvoice: Invoice | null;
  /** A new invoice as it was sent without an answer: the server may have it. */
  unanswered: InvoiceForm | null;
}

const KEY = `${UNSENT_PREFIX}invoice`;

const owner = (): string => {
  const { id, company_id } = getSessionEmployee() ?? {};
  return `${id} ${company_id}`;
};

export const beginForm = (invoice: Invoice | null): InvoiceForm =>
  invoice ? invoiceFormOf(invoice) : emptyInvoiceForm();

const isSame = (a: InvoiceForm, b: InvoiceForm) => JSON.stringify(a) === JSON.stringify(b);

export const isChanged = ({ form, editingInvoice }: Omit<Writing, 'unanswered'>): boolean =>
  !isSame(form, beginForm(editingInvoice));

/** What was being written when the session or the application ended; whoever leaves by choice leaves nothing. */
export function readInvoiceDraft(): Writing | undefined {
  const draft = local.getJson<Writing & { of: string }>(KEY);
  return draft?.of === owner() ? draft : undefined;
}

export function keepInvoiceDraft(writing: Writing): void {
  const { form, editingInvoice, unanswered } = writing;
  if (isChanged(writing)) local.setJson(KEY, { of: owner(), form, editingInvoice, unanswered });
  else local.remove(KEY);
}

/** To be called when an invoice was sent or given up, with its form: another one may have been begun since. */
export function forgetInvoiceDraft(form: InvoiceForm): void {
  const draft = readInvoiceDraft();
  if (draft && isSame(draft.form, form)) local.remove(KEY);
}
