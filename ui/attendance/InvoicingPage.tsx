/*
 * Shows the invoice list, the editor or a single invoice under one header. The page calls
 * `useInvoicing` once and hands the result to the header, the views and the delete dialog, so all
 * of them act on the same selection. An invoice named in the route is opened from there, and the
 * parameter is then cleared.
 */
import { ArrowLeft, Plus } from 'lucide-react';
import { useEffect, useRef } from 'react';
import { Button, IconButton } from '../core/controls';
import { useRouteParameter } from '../core/window/navigation';
import { InvoiceDeleteDialog } from './invoicing/InvoiceDeleteDialog';
import { InvoiceDetailView } from './invoicing/InvoiceDetailView';
import { InvoiceEditorView } from './invoicing/InvoiceEditorView';
import { InvoiceListView } from './invoicing/InvoiceListView';
import { INVOICE_PARAMETER } from './invoicing/InvoiceTable';
import { type Invoicing, useInvoicing } from './invoicing/use-invoicing';

interface PartProps {
  invoicing: Invoicing;
}

function Header({ invoicing }: PartProps) {
  const { view, selectedInvoice, editingInvoice } = invoicing;
  const heading = useRef<HTMLHeadingElement>(null);
  // Starts as the first view, so the effect's first run sees no change and leaves the focus alone
  // when the page opens.
  const shown = useRef(view);
  useEffect(() => {
    // What led to another view went with the former one; the keyboard goes on from the title of the new one, which says where.
    if (shown.current !== view) heading.current?.focus();
    // Has to follow the comparison; before it, the two would always be equal and the focus would
    // never move.
    shown.current = view;
  }, [view]);
  // In the list the title is hidden from sight but still rendered, so the focus has somewhere to
  // go on the way back.
  const isList = view === 'list';
  // The view "create" serves new and existing invoices alike; `editingInvoice` tells which.
  const titles = {
    list: 'Invoices',
    create: editingInvoice ? 'Edit Invoice' : 'New Invoice',
    detail: `Invoice ${selectedInvoice?.invoice_number}`,
  };
  return (
    <header className="flex h-head shrink-0 items-center gap-1 border-b border-line px-6 max-xl:px-4">
      {!isList && (
        <IconButton
          label="Back to the list"
          onClick={view === 'create' ? invoicing.leaveEditor : invoicing.closeInvoiceDetail}
          className="-ml-2"
        >
          <ArrowLeft className="size-5" />
        </IconButton>
      )}
      <h1
        ref={heading}
        tabIndex={-1}
        className={isList ? 'sr-only' : 'truncate text-lg font-semibold outline-none'}
      >
        {titles[view]}
      </h1>
      {isList && (
        <Button onClick={invoicing.openInvoiceCreate} className="ml-auto">
          <Plus />
          Create Invoice
        </Button>
      )}
    </header>
  );
}

export function InvoicingPage() {
  const invoicing = useInvoicing();
  const { openInvoiceAt } = invoicing;
  const [addressed, setAddressed] = useRouteParameter(INVOICE_PARAMETER);
  useEffect(() => {
    // Clearing the parameter runs the effect once more, and that run ends here.
    if (!addressed) return;
    void openInvoiceAt(Number(addressed));
    // Cleared without waiting for the invoice, so the same address can be given again later and
    // counts as a change.
    setAddressed('');
  }, [addressed, openInvoiceAt, setAddressed]);
  // The detail needs the view and an invoice; with the view alone the body stays empty.
  const { view, selectedInvoice } = invoicing;
  return (
    <div className="flex h-full flex-col">
      <Header invoicing={invoicing} />
      {/* Each view begins at its top. The field that is written in stays above the footer that lies over the form. */}
      <div key={view} className="scroll-y min-h-0 flex-1 scroll-pb-20 py-4 pr-4 pl-6 max-xl:pr-2 max-xl:pl-4">
        {view === 'list' && <InvoiceListView invoicing={invoicing} />}
        {view === 'create' && <InvoiceEditorView invoicing={invoicing} />}
        {view === 'detail' && selectedInvoice && (
          <InvoiceDetailView invoice={selectedInvoice} invoicing={invoicing} />
        )}
      </div>
      <InvoiceDeleteDialog invoicing={invoicing} />
    </div>
  );
}
