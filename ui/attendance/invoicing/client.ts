import { type RequestError, type RequestOptions, request } from '../../core/request';
import { type SavedFile, saveFile } from '../../core/storage/save-file';
import type {
  BillableProject,
  Invoice,
  InvoiceInput,
  InvoiceListPage,
  InvoiceStats,
  InvoiceStatus,
  ProjectTimeTask,
} from './records';

interface Envelope<T> {
  data: T;
}

/** They are sent whatever the network, and the screen words every failure. */
const invoices = <T>(path: string, options: RequestOptions = {}): Promise<T> =>
  request(`/employee/billing-invoices${path}`, { ...options, evenOffline: true });

const read = async <T>(path: string, query?: RequestOptions['query']): Promise<T> =>
  (await invoices<Envelope<T>>(path, { query })).data;

/** The employee's invoices at the company. Callers word every failure. */
export const invoiceApi = {
  getStats: () => read<InvoiceStats>('/stats'),
  getProjects: () => read<BillableProject[]>('/projects'),
  getProjectTime: (projectId: number) => read<{ tasks?: ProjectTimeTask[] }>(`/project-time/${projectId}`),
  getInvoices: (query: { page: number; status?: InvoiceStatus }) => read<InvoiceListPage>('', query),
  getInvoice: (id: number) => read<Invoice>(`/${id}`),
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
