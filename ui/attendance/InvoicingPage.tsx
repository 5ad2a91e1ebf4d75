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
  const header = useRef<HTMLElement>(null);
  const shown = useRef(view);
  useEffect(() => {
    // What led to another view went with the former one; the keyboard goes on from the top of the new one.
    if (shown.current !== view) header.current?.focus();
    shown.current = view;
  }, [view]);
  const back = (label: string, onClick: () => void) => (
    <IconButton label={label} onClick={onClick} className="-ml-2">
      <ArrowLeft className="size-5" />
    </IconButton>
  );
  const title = 'truncate text-lg font-semibold';
  return (
    <header
      ref={header}
      tabIndex={-1}
      className="flex h-head shrink-0 items-center gap-1 border-b border-line px-6 outline-none max-xl:px-4"
    >
      {view === 'list' && (
        <>
          <h1 className="sr-only">Invoices</h1>
          <Button onClick={invoicing.openInvoiceCreate} className="ml-auto">
            <Plus />
            Create Invoice
          </Button>
        </>
      )}
      {view === 'create' && (
        <>
          {back('Back to the list', invoicing.leaveEditor)}
          <h1 className={title}>{editingInvoice ? 'Edit Invoice' : 'New Invoice'}</h1>
        </>
      )}
      {view === 'detail' && (
        <>
          {back('Back to the list', invoicing.closeInvoiceDetail)}
          <h1 className={title}>Invoice {selectedInvoice?.invoice_number}</h1>
        </>
      )}
    </header>
  );
}

export function InvoicingPage() {
  const invoicing = useInvoicing();
  const { openInvoiceAt } = invoicing;
  const [addressed, setAddressed] = useRouteParameter(INVOICE_PARAMETER);
  useEffect(() => {
    if (!addressed) return;
    void openInvoiceAt(Number(addressed));
    setAddressed('');
  }, [addressed, openInvoiceAt, setAddressed]);
  const { view, selectedInvoice } = invoicing;
  return (
    <div className="flex h-full flex-col">
      <Header invoicing={invoicing} />
      {/* Each view begins at its top. */}
      <div key={view} className="scroll-y min-h-0 flex-1 py-4 pr-4 pl-6 max-xl:pr-2 max-xl:pl-4">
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
