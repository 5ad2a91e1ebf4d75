import { appConfig } from '../../core/config';
import {
  extractServerMessage,
  type PlainRequestOptions,
  RequestError,
  requestAnswer,
} from '../../core/request';
import { saveFile } from '../../core/save-file';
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
  success: boolean;
  data: T;
}

type Method = 'GET' | 'POST' | 'PUT' | 'DELETE';

/** Requests as they are: no time limit, no retry, no notice and no end of the session. Bodies stay out of the log. */
export const invoiceHttpClient = {
  async request<T>(
    method: Method,
    path: string,
    options: Pick<PlainRequestOptions, 'query' | 'body' | 'binary'> = {},
  ): Promise<T> {
    console.log(`[InvoiceAPI] ${method} ${appConfig.api.baseUrl}/employee${path}`, options.query ?? '');
    const failed = (status: number | string) => console.error(`[InvoiceAPI] ✗ ${method} ${path}`, status);
    const answer = await requestAnswer(`/employee${path}`, { method, ...options }).catch((error) => {
      failed('NO_RESPONSE');
      throw error;
    });
    const { status, data } = answer;
    if (status < 200 || status > 299) {
      failed(status);
      throw new RequestError(`Request failed (${status})`, answer);
    }
    console.log(`[InvoiceAPI] ✓ ${method} ${path}`, status);
    return data as T;
  },
};

const read = <T>(path: string, query?: PlainRequestOptions['query']) =>
  invoiceHttpClient.request<Envelope<T>>('GET', `/billing-invoices${path}`, { query });

async function write(method: Method, path: string, body?: InvoiceInput): Promise<void> {
  const data = await invoiceHttpClient.request<Partial<Envelope<unknown>> | undefined>(
    method,
    `/billing-invoices${path}`,
    { body },
  );
  // A refusal stays one when it comes with a good status: what was written must not be let go for it.
  if (data?.success === false) throw new RequestError('Request refused', { status: 200, data });
}

/** The employee's invoices at the company. Callers word every failure; `serverMessage` reads what the server said. */
export const invoiceApi = {
  getStats: () => read<InvoiceStats>('/stats'),
  getProjects: () => read<BillableProject[]>('/projects'),
  getProjectTime: (projectId: number) => read<{ tasks?: ProjectTimeTask[] }>(`/project-time/${projectId}`),
  getInvoices: (query: { page: number; status?: InvoiceStatus }) => read<InvoiceListPage>('', query),
  getInvoice: (id: number) => read<Invoice>(`/${id}`),
  createInvoice: (input: InvoiceInput) => write('POST', '', input),
  updateInvoice: (id: number, input: InvoiceInput) => write('PUT', `/${id}`, input),
  deleteInvoice: (id: number) => write('DELETE', `/${id}`),

  /** Answers whether the employee saved the document: the choice of a place can be cancelled. */
  async downloadPdf(id: number, invoiceNumber: string): Promise<boolean> {
    console.log(`[InvoiceAPI] Downloading PDF for invoice ${id}...`);
    const path = `/billing-invoices/${id}/pdf`;
    const bytes = await invoiceHttpClient.request<Blob>('GET', path, { binary: true });
    const name = `invoice-${invoiceNumber}.pdf`;
    const document = new Blob([bytes], { type: 'application/pdf' });
    const saved = await saveFile(document, name, { name: 'PDF', extensions: ['pdf'] });
    if (saved) console.log(`[InvoiceAPI] ✓ PDF downloaded: ${name}`);
    return saved;
  },
};

/** The server's own words for a failure, else the given ones. */
export const serverMessage = (error: unknown, otherwise: string): string =>
  extractServerMessage((error as Partial<RequestError>).response?.data) ?? otherwise;
