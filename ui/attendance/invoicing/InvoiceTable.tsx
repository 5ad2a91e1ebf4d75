/*
 * Draws the invoices it is given as a table with a menu of actions on each row, and a message with
 * a button to clear the filters when there are none. It holds no state and asks the server for
 * nothing itself: rows come in through the props, and what the employee does goes out through the
 * `invoicing` object, which is handed down from the table to the rows and their menus. A row can
 * be opened by a click on it, by its number or from its menu, and all three end in
 * `openInvoiceDetail`.
 */
import { Download, Ellipsis, Eye, Pencil, Trash2 } from 'lucide-react';
import type { MouseEvent } from 'react';
import { Link } from 'react-router';
import { Button, cn, EmptyState, IconButton, Menu, MenuItem, MenuSeparator } from '../../core/controls';
import { Decimal, formatMoney } from '../../core/text/money';
import { CAPTION, InvoiceEmptyIcon, InvoiceStatusBadge } from './controls';
import { formatInvoiceDate } from './filters';
import { type Invoice, isSettled } from './records';
import type { Invoicing } from './use-invoicing';

/** In the address of the screen: the id of an invoice to open. */
export const INVOICE_PARAMETER = 'invoice';

interface RowProps {
  invoice: Invoice;
  invoicing: Invoicing;
}

/**
 * Edit and Delete are offered only while `isSettled` is false for the invoice; View and Download
 * PDF are there regardless. Delete passes on just the id, because `requestInvoiceDelete` merely
 * notes which invoice to ask about, and the deletion waits for `confirmInvoiceDelete`.
 */
function InvoiceRowMenu({ invoice, invoicing }: RowProps) {
  const opener = (
    <IconButton size="sm" label={`Actions for ${invoice.invoice_number}`}>
      <Ellipsis />
    </IconButton>
  );
  return (
    <Menu trigger={opener} align="end">
      <MenuItem icon={<Eye />} onSelect={() => invoicing.openInvoiceDetail(invoice)}>
        View
      </MenuItem>
      <MenuItem icon={<Download />} onSelect={() => invoicing.downloadInvoicePdf(invoice)}>
        Download PDF
      </MenuItem>
      {!isSettled(invoice) && (
        <>
          <MenuItem icon={<Pencil />} onSelect={() => invoicing.openInvoiceEdit(invoice)}>
            Edit
          </MenuItem>
          <MenuSeparator />
          <MenuItem danger icon={<Trash2 />} onSelect={() => invoicing.requestInvoiceDelete(invoice.id)}>
            Delete
          </MenuItem>
        </>
      )}
    </Menu>
  );
}

/** Stays in sight where the table scrolls sideways. */
const ACTIONS = 'sticky right-0 w-12 max-xl:shadow-[inset_1px_0_var(--color-line)]';

/**
 * The cells must stay in the order of `COLUMNS`, with the menu last. That last cell sticks while
 * the others scroll beneath it, so it inherits the background of the row, hover colour included;
 * without one their text would show through.
 */
function InvoiceRow({ invoice, invoicing }: RowProps) {
  const open = () => invoicing.openInvoiceDetail(invoice);
  function openByClick({ target, currentTarget }: MouseEvent<HTMLElement>): void {
    // React passes events up the component tree, so a click in something that this row renders
    // elsewhere in the page arrives here too, though the row does not contain it in the DOM. Links
    // and buttons inside the row act for themselves: without this check, a click on the number
    // would open the invoice twice, and one on the menu button would open it as well.
    const isOnControl = !currentTarget.contains(target as Node) || (target as Element).closest('a, button');
    // Anyone who marks a text wants to copy it.
    if (!isOnControl && !getSelection()?.toString()) void open();
  }
  function openInPlace(event: MouseEvent): void {
    // With one of these keys held the browser follows the real address, usually in a new tab or
    // window, so the event is left alone.
    if (event.ctrlKey || event.metaKey || event.shiftKey) return;
    // Keeps both the browser and the router from navigating, since the router's link does nothing
    // once the default is prevented.
    event.preventDefault();
    void open();
  }
  const cell = 'px-3 whitespace-nowrap';
  // Takes what the other columns leave.
  const wide = 'max-w-0 truncate px-3';
  return (
    // The keyboard opens it by its number.
    <tr
      className="h-11 cursor-pointer border-line bg-surface transition-colors not-last:border-b hover:bg-hover"
      onClick={openByClick}
    >
      <td className={cn(cell, 'pl-4 font-medium')}>
        <Link
          to={`/invoicing?${INVOICE_PARAMETER}=${invoice.id}`}
          className="text-brand hover:underline"
          onClick={openInPlace}
        >
          {invoice.invoice_number}
        </Link>
      </td>
      <td className={wide} title={invoice.to_name}>
        {invoice.to_name}
      </td>
      <td className={cn(wide, 'text-quiet')} title={invoice.project?.title}>
        {invoice.project?.title || '-'}
      </td>
      <td className={cn(cell, 'tabular-nums')}>{formatMoney(Decimal.read(invoice.total))}</td>
      <td className="px-3">
        <InvoiceStatusBadge status={invoice.status} />
      </td>
      <td className={cn(cell, 'text-quiet')}>{formatInvoiceDate(invoice.issue_date)}</td>
      <td className={cn(ACTIONS, 'bg-inherit text-center')}>
        <InvoiceRowMenu invoice={invoice} invoicing={invoicing} />
      </td>
    </tr>
  );
}

/**
 * Heads of the data columns, in the order of the cells in `InvoiceRow`. Titles serve as React keys
 * and must differ. The column of the menus is not listed, which is why the empty row spans one
 * more: 6 + 1 = 7.
 */
const COLUMNS = [
  { title: 'Invoice #', width: 'w-28 pl-4' },
  { title: 'Recipient', width: 'min-w-28' },
  { title: 'Project', width: 'min-w-28' },
  { title: 'Amount', width: 'w-28' },
  { title: 'Status', width: 'w-26' },
  { title: 'Date', width: 'w-29' },
];

export const ClearFilters = ({ onClick }: { onClick(): void }) => (
  <Button variant="outline" onClick={onClick}>
    Clear filters
  </Button>
);

interface InvoiceTableProps {
  /** The loaded invoices that pass the filters. */
  rows: Invoice[];
  invoicing: Invoicing;
}

/**
 * Expects rows that are filtered already and keeps their order. The heads stay when there are no
 * rows.
 */
export function InvoiceTable({ rows, invoicing }: InvoiceTableProps) {
  return (
    <div className="overflow-x-auto">
      <table className="w-full min-w-180 text-left text-sm">
        <thead className="h-9 border-b border-line bg-sunken">
          <tr>
            {COLUMNS.map(({ title, width }) => (
              <th key={title} className={cn(CAPTION, 'px-3 whitespace-nowrap', width)}>
                {title}
              </th>
            ))}
            <th className={cn(ACTIONS, 'bg-sunken')} aria-label="Actions" />
          </tr>
        </thead>
        <tbody>
          {rows.map((invoice) => (
            <InvoiceRow key={invoice.id} invoice={invoice} invoicing={invoicing} />
          ))}
          {rows.length === 0 && (
            <tr>
              <td colSpan={COLUMNS.length + 1}>
                <EmptyState
                  drawing={<InvoiceEmptyIcon />}
                  title="No invoices match your filters"
                  text="Try adjusting the status, date range, amount, or search terms"
                >
                  <ClearFilters onClick={invoicing.clearFilters} />
                </EmptyState>
              </td>
            </tr>
          )}
        </tbody>
      </table>
    </div>
  );
}
