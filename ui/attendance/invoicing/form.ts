import { Decimal, inCents } from '../../core/text/money';
import { plainDigits } from '../../core/text/plain-digits';
import { CalendarDay } from '../../core/time';
import type { DiscountType, Invoice, InvoiceInput, ProjectTimeTask, ServerDecimal } from './records';

export interface InvoiceFormLine {
  description: string;
  hours: string;
  rate: string;
  task_id: number | null;
}

/** What stands in the editor's fields. Numbers stay the text that was typed. */
export interface InvoiceForm {
  to_name: string;
  to_email: string;
  to_address: string;
  to_phone: string;
  hourly_rate: string;
  discount_type: DiscountType;
  discount_value: string;
  payment_details: string;
  notes: string;
  /** Days as YYYY-MM-DD, the due date empty where there is none. */
  issue_date: string;
  due_date: string;
  project_id: number | null;
  items: InvoiceFormLine[];
}

export const emptyInvoiceForm = (): InvoiceForm => ({
  to_name: '',
  to_email: '',
  to_address: '',
  to_phone: '',
  hourly_rate: '0',
  discount_type: 'none',
  discount_value: '0',
  payment_details: '',
  notes: '',
  issue_date: CalendarDay.today(),
  due_date: '',
  project_id: null,
  items: [],
});

/** "0" where there is no value, and for every other way of writing 0. */
const decimalText = (value: ServerDecimal | null | undefined) => (Number(value) ? String(value) : '0');

export const invoiceFormOf = (invoice: Invoice): InvoiceForm => ({
  to_name: invoice.to_name ?? '',
  to_email: invoice.to_email ?? '',
  to_address: invoice.to_address ?? '',
  to_phone: invoice.to_phone ?? '',
  hourly_rate: decimalText(invoice.hourly_rate),
  discount_type: invoice.discount_type || 'none',
  discount_value: decimalText(invoice.discount_value),
  payment_details: invoice.payment_details ?? '',
  notes: invoice.notes ?? '',
  issue_date: invoice.issue_date || CalendarDay.today(),
  due_date: invoice.due_date ?? '',
  project_id: invoice.project_id ?? null,
  items: (invoice.items ?? []).map(({ description, hours, rate, task_id }) => ({
    description: description ?? '',
    hours: String(hours ?? ''),
    rate: String(rate ?? ''),
    task_id: task_id ?? null,
  })),
});

/** A line for each finished task of a project, at the invoice's rate. */
export const linesOfTasks = (tasks: ProjectTimeTask[], rate: string): InvoiceFormLine[] =>
  tasks.map(({ id, title, hours }) => ({
    description: title,
    hours: String(hours),
    rate: rate || '0',
    task_id: id,
  }));

/** A new hourly rate holds for every line, also for those that had one of their own. */
export const withHourlyRate = ({ items }: InvoiceForm, hourly_rate: string) => ({
  hourly_rate,
  items: items.map((line) => ({ ...line, rate: hourly_rate })),
});

/** No more than the whole can be given away as a percentage. */
export const withDiscountValue = ({ discount_type }: InvoiceForm, typed: string) => ({
  discount_value: discount_type === 'percentage' && Number(typed) > 100 ? '100' : typed,
});

/** Mail programs copy an address with its name: "Ann Lee <ann@ardle.example>". */
export const sanitizeEmailInput = (text: string): string =>
  (/<([^<>]+@[^<>]+)>/.exec(text)?.[1] ?? text).replace(/\s/g, '');

/** What parts a number, as in "0171/23456", goes on doing so. */
export const sanitizePhoneInput = (text: string): string =>
  plainDigits(text)
    .replaceAll('/', '-')
    .replace(/[^\d\s()+-]/g, '');

const HUNDREDTH: Decimal = { digits: 1n, places: 2 };

/** Each amount is rounded before it is added, so that what stands on the invoice adds up. */
export const lineAmount = ({ hours, rate }: InvoiceFormLine): Decimal =>
  inCents(Decimal.times(Decimal.read(hours), Decimal.read(rate)));

export function invoiceTotals({ items, discount_type, discount_value }: InvoiceForm) {
  const invoiceSubtotal = items.map(lineAmount).reduce(Decimal.plus, Decimal.ZERO);
  const value = Decimal.read(discount_value);
  const invoiceDiscountAmount = {
    none: Decimal.ZERO,
    percentage: inCents(Decimal.times(Decimal.times(invoiceSubtotal, value), HUNDREDTH)),
    fixed: inCents(value),
  }[discount_type];
  const rest = Decimal.minus(invoiceSubtotal, invoiceDiscountAmount);
  const invoiceTotal = Decimal.compare(rest, Decimal.ZERO) < 0 ? Decimal.ZERO : rest;
  return { invoiceSubtotal, invoiceDiscountAmount, invoiceTotal };
}

/** Whether the server's invoice is the one that was sent, by what its list tells of each. */
export const isSentInvoice = ({ to_name, issue_date, total }: Invoice, sent: InvoiceForm): boolean =>
  to_name === sent.to_name.trim() &&
  issue_date === sent.issue_date &&
  Decimal.compare(Decimal.read(total), invoiceTotals(sent).invoiceTotal) === 0;

const isPositive = (text: string) => Decimal.compare(Decimal.read(text), Decimal.ZERO) > 0;

const isPhone = (text: string) => text === sanitizePhoneInput(text) && text.replace(/\D/g, '').length >= 7;

function discountFault({ discount_type, discount_value }: InvoiceForm): string | undefined {
  if (discount_type === 'none') return undefined;
  const value = Decimal.parse(discount_value);
  if (!value || value.digits < 0n) return 'Discount value must be a positive number';
  if (discount_type === 'percentage' && Decimal.compare(value, Decimal.read(100)) > 0)
    return 'Percentage discount cannot exceed 100%';
  return undefined;
}

/** What keeps an invoice from being sent, and the field that it is about; none where it is about the whole. */
export interface InvoiceFault {
  text: string;
  field?: keyof InvoiceForm;
  /** Of a line: its index, and its own field. */
  line?: number;
  part?: keyof InvoiceFormLine;
  /** Whoever brings two texts together reads the other one while they write. */
  stays?: boolean;
}

function lineFault(line: InvoiceFormLine, index: number): InvoiceFault | undefined {
  const { description, hours, rate } = line;
  const fault = (part: keyof InvoiceFormLine, text: string): InvoiceFault => ({
    text: `Line item ${index + 1}: ${text}`,
    line: index,
    part,
  });
  if (!description.trim()) return fault('description', 'description is required');
  if (!isPositive(hours)) return fault('hours', 'hours must be greater than 0');
  if (!isPositive(rate)) return fault('rate', 'rate must be greater than 0');
  if (lineAmount(line).digits === 0n) return fault('hours', 'amount must be greater than 0');
  return undefined;
}

/** The first fault of an invoice, in the words for the employee. */
export function invoiceFault(form: InvoiceForm): InvoiceFault | undefined {
  const email = form.to_email.trim();
  const phone = form.to_phone.trim();
  if (!form.to_name.trim()) return { field: 'to_name', text: 'Recipient name is required' };
  if (email && !/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email))
    return { field: 'to_email', text: 'Enter a valid email address' };
  if (phone && !isPhone(phone)) return { field: 'to_phone', text: 'Enter a valid phone number' };
  if (!isPositive(form.hourly_rate)) return { field: 'hourly_rate', text: 'Hourly rate is required' };
  const discount = discountFault(form);
  if (discount) return { field: 'discount_value', text: discount };
  if (!form.payment_details.trim()) return { field: 'payment_details', text: 'Payment details are required' };
  if (form.items.length === 0) return { text: 'Add at least one line item' };
  const line = form.items.map(lineFault).find(Boolean);
  if (line) return line;
  if (Decimal.compare(invoiceTotals(form).invoiceTotal, Decimal.ZERO) <= 0)
    return { text: 'Invoice total must be greater than 0' };
  if (form.due_date && form.issue_date && form.due_date < form.issue_date)
    return { text: 'Due date cannot be before the issue date' };
  return undefined;
}

/** An entry for the request, or nothing when the text is blank. */
const given = <K extends string>(key: K, text: string) =>
  (text.trim() ? { [key]: text.trim() } : {}) as { [key in K]?: string };

const number = (text: string) => Number(text) || 0;

export const invoiceInputOf = (form: InvoiceForm): InvoiceInput => ({
  to_name: form.to_name.trim(),
  ...given('to_email', form.to_email),
  ...given('to_address', form.to_address),
  ...given('to_phone', form.to_phone),
  hourly_rate: number(form.hourly_rate),
  discount_type: form.discount_type,
  discount_value: number(form.discount_value),
  payment_details: form.payment_details.trim(),
  ...given('notes', form.notes),
  issue_date: form.issue_date,
  ...given('due_date', form.due_date),
  ...(form.project_id !== null && { project_id: form.project_id }),
  items: form.items.map(({ description, hours, rate, task_id }) => ({
    description,
    hours: number(hours),
    rate: number(rate),
    ...(task_id !== null && { task_id }),
  })),
});
