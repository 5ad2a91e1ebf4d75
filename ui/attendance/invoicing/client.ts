import { listIn, type RequestError, type RequestOptions, recordIn, request } from '../../core/request';
import { type SavedFile, saveFile } from '../../core/storage/save-file';
import { dataIn } from '../state/forms';
import type {
  BillableProject,
  Invoice,
  InvoiceInput,
  InvoiceListPage,
  InvoiceStats,
  InvoiceStatus,
  ProjectTimeTask,
} from './records';

/** They are sent whatever the network, and the screen words every failure. */
const invoices = <T>(path: string, options: RequestOptions = {}, read?: (body: unknown) => T): Promise<T> =>
  request(`/employee/billing-invoices${path}`, { ...options, evenOffline: true, read });

const recordOf =
  <T>(...known: string[]) =>
  (body: unknown) =>
    dataIn(body, ...known) as T;

const readPage = (body: unknown): InvoiceListPage => {
  const { current_page = 1, last_page = 1, ...page } = dataIn(body);
  return { data: listIn(page, 'data') as unknown[], current_page, last_page } as InvoiceListPage;
};

/** The employee's invoices at the company. Callers word every failure. */
export const invoiceApi = {
  getStats: () => invoices('/stats', {}, recordOf<InvoiceStats>('total', 'total_earned')),
  getProjects: () =>
    invoices('/projects', {}, (body) => listIn(recordIn(body), 'data') as unknown as BillableProject[]),
  getProjectTime: (projectId: number) =>
    invoices(
      `/project-time/${projectId}`,
      {},
      (body) => listIn(dataIn(body), 'tasks') as unknown as ProjectTimeTask[],
    ),
  getInvoices: (query: { page: number; status?: InvoiceStatus }) => invoices('', { query }, readPage),
  getInvoice: (id: number) => invoices(`/${id}`, {}, recordOf<Invoice>('invoice_number')),
  createInvoice: (body: InvoiceInput) => invoices<unknown>('', { method: 'POST', body }),
  updateInvoice: (id: number, body: InvoiceInput) => invoices<unknown>(`/${id}`, { method: 'PUT', body }),
  /** One that is not there any more is deleted, perhaps by a request whose answer was lost. */
  deleteInvoice: (id: number) =>
    invoices<unknown>(`/${id}`, { method: 'DELETE' }).catch((error: Partial<RequestError>) => {
      if (error.status !== 404) throw error;
    }),

  /** Returns nothing when the employee turned away from the choice of a place. */
  async downloadPdf(id: number, invoiceNumber: string): Promise<SavedFile | undefined> {
    const bytes = await invoices<Blob>(`/${id}/pdf`, { binary: true });
    const name = `invoice-${invoiceNumber}.pdf`;
    const document = new Blob([bytes], { type: 'application/pdf' });
    return saveFile(document, name, { name: 'PDF', extensions: ['pdf'] });
  },
};
