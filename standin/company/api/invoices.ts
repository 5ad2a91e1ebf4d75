/*
 * Serves an employee's own billing invoices, from lists and figures to changes and a PDF. Amounts
 * are not taken from the stored invoice: invoiceRecord works them out through amounts for each
 * answer, and the PDF prints that same record, so both agree. records.invoices is shared by all
 * employees, so own narrows it before a handler picks or counts. An invoice id is resolved by
 * chosen, and by open where the invoice is to be changed or deleted.
 */
import { billableHours, type Invoice, type InvoiceInput, type InvoiceLine } from '../demo/invoices';
import { known, type Records } from '../records';
import {
  type Body,
  type EmployeeContext,
  type Endpoints,
  found,
  invalid,
  page,
  Refusal,
  texts,
} from '../server/endpoints';
import { pdfOf } from './invoice-pdf';

const PAGE_SIZE = 10;

/** In whole cents, an exact half upwards: read as written, so that 1.005 is no 1.00499…. */
const cents = (amount: number) => Math.round(Number(`${Number(amount.toPrecision(12))}e2`)) / 100;

const lineAmount = ({ hours, rate }: InvoiceLine) => cents(hours * rate);

function amounts({ items, discount_type, discount_value }: InvoiceInput) {
  // Lines are rounded before they are added, so the subtotal equals the sum of the amounts shown:
  // two lines of 0.125 give 0.13 + 0.13 = 0.26, not 0.25. The outer rounding clears what binary
  // addition leaves behind.
  const subtotal = cents(items.reduce((sum, line) => sum + lineAmount(line), 0));
  const discounts = { none: 0, percentage: (subtotal * discount_value) / 100, fixed: discount_value };
  // A discount stops at the subtotal: a fixed 100 on 85.63 takes off 85.63 and leaves a total of
  // 0.
  const discount_amount = cents(Math.min(subtotal, discounts[discount_type]));
  return { subtotal, discount_amount, total: cents(subtotal - discount_amount) };
}

/** An invoice as the API gives it; stored decimals come as text, as databases write them. */
function invoiceRecord(records: Records, { employee, ...invoice }: Invoice) {
  // The sender is looked up from employee to person for each answer, so a changed name or address
  // shows on older invoices too.
  const issuer = known(records.people, known(records.employees, employee).person);
  const { subtotal, discount_amount, total } = amounts(invoice);
  // An invoice without a project, or with one that is not found, gets null in both project fields
  // instead of an error.
  const project = records.projects.find(({ id }) => id === invoice.project_id);
  return {
    ...invoice,
    from_name: issuer.name,
    from_email: issuer.email,
    to_email: invoice.to_email ?? '',
    to_address: invoice.to_address ?? '',
    to_phone: invoice.to_phone ?? '',
    notes: invoice.notes ?? '',
    due_date: invoice.due_date ?? '',
    hourly_rate: invoice.hourly_rate.toFixed(2),
    subtotal: subtotal.toFixed(2),
    discount_amount: discount_amount.toFixed(2),
    total: total.toFixed(2),
    project_id: project?.id ?? null,
    project: project ? { id: project.id, title: project.name } : null,
    items: invoice.items.map((line) => ({
      ...line,
      task_id: line.task_id ?? null,
      amount: lineAmount(line).toFixed(2),
    })),
  };
}

function checkedInput(body: Body): InvoiceInput {
  texts(body, 'to_name', 'payment_details', 'issue_date');
  if (!Array.isArray(body.items) || body.items.length === 0)
    throw invalid({ items: ['The items field must have at least 1 item.'] });
  // The body passes through with whatever other keys it has, so callers spread it first and set
  // id, invoice_number, employee and status after it.
  return body as unknown as InvoiceInput;
}

const own = ({ records, me }: EmployeeContext) =>
  records.invoices.filter(({ employee }) => employee === me.id);

/**
 * The id is sought among the employee's own invoices, so a colleague's invoice is treated like an
 * id that does not exist.
 */
const chosen = (context: EmployeeContext) => found(own(context), context.params.id);

/** The chosen invoice, if it may still change. */
function open(context: EmployeeContext): Invoice {
  const invoice = chosen(context);
  if (invoice.status === 'paid' || invoice.status === 'approved')
    throw new Refusal(422, `This invoice is already ${invoice.status}.`);
  return invoice;
}

export const invoices: Endpoints<EmployeeContext> = {
  'GET /billing-invoices/stats': (context) => {
    const invoices = own(context);
    const paid = invoices.filter(({ status }) => status === 'paid');
    // An approved invoice counts in total but in neither sent nor paid, and adds nothing to
    // total_earned.
    return {
      success: true,
      data: {
        total: invoices.length,
        sent: invoices.filter(({ status }) => status === 'sent').length,
        paid: paid.length,
        total_earned: paid.reduce((sum, invoice) => sum + amounts(invoice).total, 0).toFixed(2),
      },
    };
  },

  'GET /billing-invoices/projects': ({ records }) => ({
    success: true,
    data: records.projects.map(({ id, name }) => ({ id, title: name })),
  }),

  'GET /billing-invoices/project-time/:id': ({ records, params }) => ({
    success: true,
    data: {
      tasks: records.tasks
        .filter(({ project }) => project === Number(params.id))
        .flatMap(({ id, title, identifier }) => {
          // Hours are kept by task identifier. A task without hours, or with 0, yields an empty
          // array, which flatMap drops from the list.
          const hours = billableHours.get(identifier ?? '');
          return hours ? { id, title, hours } : [];
        }),
    },
  }),

  'GET /billing-invoices': (context) => {
    const { records, query } = context;
    const rows = own(context).filter(({ status }) => !query.status || status === query.status);
    return {
      success: true,
      data: page(
        rows.map((invoice) => invoiceRecord(records, invoice)),
        query.page,
        PAGE_SIZE,
      ),
    };
  },

  'POST /billing-invoices': ({ records, me, body }) => {
    // The 0 makes the first id 1 when there are no invoices, since Math.max of nothing is
    // -Infinity. Id 12 gives the number INV-0012.
    const id = Math.max(0, ...records.invoices.map((invoice) => invoice.id)) + 1;
    const invoice: Invoice = {
      ...checkedInput(body),
      id,
      invoice_number: `INV-${String(id).padStart(4, '0')}`,
      employee: me.id,
      status: 'sent',
    };
    // Reached only once checkedInput has accepted the body, so a refused request stores nothing.
    // New invoices go to the front of the list.
    records.invoices.unshift(invoice);
    return { success: true, data: invoiceRecord(records, invoice) };
  },

  'GET /billing-invoices/:id': (context) => ({
    success: true,
    data: invoiceRecord(context.records, chosen(context)),
  }),

  'PUT /billing-invoices/:id': (context) => {
    const { records, body } = context;
    const { id, invoice_number, employee, status } = open(context);
    // This replaces the whole input: an optional field left out of the body is gone afterwards.
    // The four values from the stored invoice come last, so the body cannot override them.
    const changed = { ...checkedInput(body), id, invoice_number, employee, status };
    records.invoices = records.invoices.map((invoice) => (invoice.id === id ? changed : invoice));
    return { success: true, data: invoiceRecord(records, changed) };
  },

  'DELETE /billing-invoices/:id': (context) => {
    const invoice = open(context);
    context.records.invoices = context.records.invoices.filter((other) => other !== invoice);
    return { success: true };
  },

  'GET /billing-invoices/:id/pdf': (context) => {
    const invoice = invoiceRecord(context.records, chosen(context));
    // Optional fields are already empty strings in the record, so filter(Boolean) and && leave
    // them out without stray commas. Blank lines in the address are dropped, those in the notes
    // are kept.
    const document = pdfOf([
      `Invoice ${invoice.invoice_number}`,
      '',
      `From ${invoice.from_name}, ${invoice.from_email}`,
      `To ${[invoice.to_name, invoice.to_email, invoice.to_phone].filter(Boolean).join(', ')}`,
      ...invoice.to_address.split('\n').filter(Boolean),
      `Issued ${invoice.issue_date}${invoice.due_date && `, due ${invoice.due_date}`}`,
      '',
      ...invoice.items.map(
        ({ description, hours, rate, amount }) =>
          `${description}: ${hours} h at $${Number(rate).toFixed(2)}, $${Number(amount).toFixed(2)}`,
      ),
      '',
      `Subtotal $${invoice.subtotal}`,
      ...(Number(invoice.discount_amount) > 0 ? [`Discount -$${invoice.discount_amount}`] : []),
      `Total $${invoice.total}`,
      '',
      ...invoice.payment_details.split('\n'),
      ...(invoice.notes ? ['', ...invoice.notes.split('\n')] : []),
    ]);
    return new Response(document);
  },
};
