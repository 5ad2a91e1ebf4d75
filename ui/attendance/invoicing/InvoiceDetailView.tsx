/*
 * Shows one invoice for reading, from its number and status down to the notes, with buttons for
 * what can be done with it. The view holds no state and calculates nothing: dates and amounts are
 * formatted from the record, and the actions go to invoicing, whose flags come back as the state
 * of the buttons. Parts that an invoice may lack, such as the due date, project or notes, are left
 * out together with their titles.
 */
import { Download } from 'lucide-react';
import type { ReactNode } from 'react';
import { Button, cn } from '../../core/controls';
import { Decimal, formatMoney } from '../../core/text/money';
import { CAPTION, InvoiceStatusBadge, InvoiceTotals } from './controls';
import { formatInvoiceDate } from './filters';
import { type Invoice, isSettled } from './records';
import type { Invoicing } from './use-invoicing';

interface PartProps {
  title: string;
  className?: string;
  children: ReactNode;
}

/**
 * Long words and addresses may break at any place, and min-w-0 lets the part shrink within a grid
 * or flex row, so one long email cannot push its neighbour aside.
 */
function Part({ title, className, children }: PartProps) {
  return (
    <section className={cn('min-w-0 text-sm wrap-anywhere', className)}>
      <h3 className={cn(CAPTION, 'mb-1')}>{title}</h3>
      {children}
    </section>
  );
}

interface ActionsProps {
  invoice: Invoice;
  invoicing: Invoicing;
}

/**
 * Downloading is offered for every invoice, Edit and Delete just while isSettled says no. Edit
 * hands over the whole invoice to fill the form, Delete merely the id.
 */
function Actions({ invoice, invoicing }: ActionsProps) {
  // Neither flag says which invoice it is about, so a button shows progress for any download or
  // deletion that invoicing has under way.
  const { downloading, deleting } = invoicing;
  return (
    <div className="flex flex-wrap gap-2">
      <Button
        variant="outline"
        working={downloading}
        onClick={() => invoicing.downloadInvoicePdf(invoice)}
        className={downloading ? 'opacity-60' : undefined}
      >
        <Download />
        {downloading ? 'Downloading...' : 'Download PDF'}
      </Button>
      {!isSettled(invoice) && (
        <>
          <Button onClick={() => invoicing.openInvoiceEdit(invoice)}>Edit</Button>
          <Button
            variant="quiet"
            disabled={deleting}
            onClick={() => invoicing.requestInvoiceDelete(invoice.id)}
            className="bg-danger-tint text-danger-ink hover:bg-danger-line/60 hover:text-danger-ink active:bg-danger-line"
          >
            {deleting ? 'Deleting...' : 'Delete'}
          </Button>
        </>
      )}
    </div>
  );
}

/**
 * An invoice without items gives a table with its head alone. The description takes all the width
 * that is left, as the figures do not wrap.
 */
function Items({ items }: Pick<Invoice, 'items'>) {
  // Shared by the head and the body so that titles stand over their figures; digits of equal width
  // keep the amounts in line.
  const figure = 'min-w-30 px-3 py-2.5 text-right align-top whitespace-nowrap tabular-nums';
  return (
    <table className="w-full border-b border-line text-sm">
      <thead className="bg-sunken">
        <tr>
          <th className={cn(CAPTION, 'w-full px-3 py-2 text-left')}>Description</th>
          {['Hours', 'Rate', 'Amount'].map((title) => (
            <th key={title} className={cn(figure, CAPTION, 'py-2')}>
              {title}
            </th>
          ))}
        </tr>
      </thead>
      <tbody className="divide-y divide-line">
        {items?.map(({ description, hours, rate, amount }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: lines have no name of their own
          <tr key={index}>
            <td className="px-3 py-2.5 align-top wrap-anywhere">{description}</td>
            <td className={figure}>{hours}</td>
            <td className={figure}>{formatMoney(Decimal.read(rate))}</td>
            <td className={figure}>{formatMoney(Decimal.read(amount))}</td>
          </tr>
        ))}
      </tbody>
    </table>
  );
}

/**
 * Payment details and notes are typed in several lines, and pre-wrap keeps those line breaks,
 * which HTML would otherwise fold into spaces.
 */
const Note = ({ title, children }: Omit<PartProps, 'className'>) => (
  <Part title={title} className="rounded-lg bg-sunken px-4 py-3 whitespace-pre-wrap">
    {children}
  </Part>
);

/**
 * Subtotal, discount and total are the stored ones, not sums of the lines above them, so the view
 * agrees with the record even where a calculation here would round differently.
 */
export function InvoiceDetailView({ invoice, invoicing }: ActionsProps) {
  return (
    <article className="mx-auto max-w-200 space-y-6 rounded-lg border border-line p-6">
      <header className="flex flex-wrap items-start justify-between gap-4">
        <div className="min-w-0 space-y-1.5">
          <h2 className="text-xl font-semibold wrap-anywhere">{invoice.invoice_number}</h2>
          <InvoiceStatusBadge status={invoice.status} />
        </div>
        <Actions invoice={invoice} invoicing={invoicing} />
      </header>

      <div className="grid grid-cols-2 gap-6">
        <Part title="From">
          <p className="text-base font-medium">{invoice.from_name}</p>
          <p className="text-quiet">{invoice.from_email}</p>
        </Part>
        <Part title="To">
          <p className="text-base font-medium">{invoice.to_name}</p>
          <p className="text-quiet">{invoice.to_email}</p>
          <p className="whitespace-pre-wrap text-quiet">{invoice.to_address}</p>
        </Part>
      </div>

      <div className="flex flex-wrap gap-x-10 gap-y-4">
        <Part title="Issue Date">{formatInvoiceDate(invoice.issue_date)}</Part>
        {invoice.due_date && <Part title="Due Date">{formatInvoiceDate(invoice.due_date)}</Part>}
        {invoice.project && <Part title="Project">{invoice.project.title}</Part>}
      </div>

      <Items items={invoice.items} />

      <InvoiceTotals
        subtotal={Decimal.read(invoice.subtotal)}
        discount={Decimal.read(invoice.discount_amount)}
        total={Decimal.read(invoice.total)}
        className="ml-auto w-fit min-w-62.5 px-3"
      />

      {invoice.payment_details && <Note title="Payment Details">{invoice.payment_details}</Note>}
      {invoice.notes && <Note title="Notes">{invoice.notes}</Note>}
    </article>
  );
}
