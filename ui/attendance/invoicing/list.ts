import { queryClient, useAnswer } from '../../core/data/queries';
import { inThisWorkspace } from '../../core/data/workspace';
import { local } from '../../core/storage/local';
import {
  clearInvoiceListCaches,
  INVOICING_CACHE_KEYS,
  INVOICING_CACHE_TTL_MS,
  readInvoicingCache,
  readListChoice,
  writeInvoicingCache,
  writeListChoice,
} from './cache';
import { invoiceApi } from './client';
import { type InvoiceFilters, isNarrowed, NO_FILTERS } from './filters';
import type { Invoice, InvoiceStats, InvoiceStatus } from './records';
import type { InvoicingStore } from './state';

const INVOICES = 'invoices';

/** One page of the list, in the server's order, with the figures of all. */
interface InvoicePage {
  stats?: InvoiceStats;
  invoices: Invoice[];
  currentPage: number;
  lastPage: number;
}

/** The server filters by one status; of several the list picks out its rows itself. */
const statusOf = (statusFilter: InvoiceStatus[]): InvoiceStatus | undefined =>
  statusFilter.length === 1 ? statusFilter[0] : undefined;

async function loadPage(page: number, status?: InvoiceStatus): Promise<InvoicePage> {
  const [figures, list] = await inThisWorkspace(
    Promise.allSettled([invoiceApi.getStats(), invoiceApi.getInvoices({ page, status })]),
  );
  if (figures.status === 'fulfilled') writeInvoicingCache('stats', figures.value);
  if (list.status === 'rejected') throw list.reason;
  const { data: invoices, current_page: currentPage, last_page: lastPage } = list.value;
  // A page goes with its last invoice.
  if (page > lastPage) return loadPage(lastPage, status);
  const { statusFilter } = readListChoice();
  if (statusOf(statusFilter) === status) {
    writeInvoicingCache('invoices', invoices, { lastPage });
    writeListChoice(statusFilter, currentPage);
  }
  return { stats: readInvoicingCache('stats')?.data, invoices, currentPage, lastPage };
}

/** How many pages are requested at a time. */
const TOGETHER = 4;

/** All invoices as one page, for whatever the server cannot look for itself. */
async function loadAll(status?: InvoiceStatus): Promise<InvoicePage> {
  const first = await loadPage(1, status);
  const invoices = new Map(first.invoices.map((invoice) => [invoice.id, invoice]));
  for (let page = 2; page <= first.lastPage; page += TOGETHER) {
    const pages = Array.from(
      { length: Math.min(TOGETHER, first.lastPage - page + 1) },
      (_, more) => page + more,
    );
    const lists = await inThisWorkspace(
      Promise.all(pages.map((one) => invoiceApi.getInvoices({ page: one, status }))),
    );
    for (const invoice of lists.flatMap(({ data }) => data)) invoices.set(invoice.id, invoice);
  }
  return { ...first, invoices: [...invoices.values()], lastPage: 1 };
}

/** Has the next look at any page bring it from the server. */
const invalidatePages = (): void =>
  void queryClient.invalidateQueries({ queryKey: [INVOICES], refetchType: 'none' });

/** The store of the visit to the screen that goes on. */
let visit: InvoicingStore | undefined;

/**
 * Shows the first page anew after an invoice was written or deleted, in the present visit to the screen even when that
 * was begun in the one before.
 */
export function reloadInvoiceList(): void {
  clearInvoiceListCaches();
  invalidatePages();
  // What is known lacks the invoice: where the list cannot be had now, whoever saw only that would write it again.
  queryClient.removeQueries({ queryKey: [INVOICES], type: 'inactive' });
  const isElsewhere = visit && visit.getState().currentPage !== 1;
  if (isElsewhere) visit?.setState({ currentPage: 1 });
  else
    queryClient
      .refetchQueries({ queryKey: [INVOICES], type: 'active' }, { throwOnError: true })
      .catch(() => queryClient.resetQueries({ queryKey: [INVOICES] }));
}

/** Takes a deleted invoice out of what is shown while the list is loaded anew. */
export function dropInvoice(id: number): void {
  queryClient.setQueriesData<InvoicePage>(
    { queryKey: [INVOICES] },
    (page) => page && { ...page, invoices: page.invoices.filter((invoice) => invoice.id !== id) },
  );
}

/** Takes up the page that was shown last, also before a restart, while it is recent enough. */
export function restorePage(): void {
  const stats = readInvoicingCache('stats');
  const list = readInvoicingCache('invoices');
  if (!stats || !list) return;
  const { currentPage, statusFilter } = readListChoice();
  const { data: invoices, lastPage = 1 } = list;
  const page: InvoicePage = { stats: stats.data, invoices, currentPage, lastPage };
  const queryKey = [INVOICES, currentPage, statusOf(statusFilter)];
  queryClient.setQueryData(queryKey, page, { updatedAt: Math.min(stats.ts, list.ts) });
}

/** `refreshing` while the rows shown still answer the last question; `failed` when none answer the present one. */
export type ListLoad = 'ready' | 'loading' | 'refreshing' | 'failed';

/** The page that was chosen, or all invoices where the filters may leave some of every page. */
export function useInvoicePage({
  currentPage: chosenPage,
  ...filters
}: InvoiceFilters & { currentPage: number }) {
  const status = statusOf(filters.statusFilter);
  const known = queryClient.getQueryData<InvoicePage>([INVOICES, chosenPage, status]);
  const isSought = known?.lastPage !== 1 && isNarrowed(filters);
  const {
    value: page,
    error,
    isRequesting,
    reload,
  } = useAnswer({
    queryKey: [INVOICES, isSought ? 'all' : chosenPage, status],
    queryFn: () => (isSought ? loadAll(status) : loadPage(chosenPage, status)),
    // To the end of its last millisecond.
    staleTime: INVOICING_CACHE_TTL_MS + 1,
    keepsFormer: true,
  });
  const listLoad: ListLoad = isRequesting ? (page ? 'refreshing' : 'loading') : error ? 'failed' : 'ready';
  return {
    listLoad,
    stats: page?.stats,
    invoices: page?.invoices ?? [],
    currentPage: (!isRequesting && page?.currentPage) || chosenPage,
    lastPage: page?.lastPage ?? 1,
    retryList: reload,
  };
}

/** What is chosen of the list. */
export function listActions(store: InvoicingStore) {
  const shownRows = () => `${store.getState().currentPage} ${statusOf(store.getState().statusFilter)}`;

  function choose(choice: Partial<InvoiceFilters> & { currentPage: number }): void {
    const former = shownRows();
    store.setState(choice);
    writeListChoice(store.getState().statusFilter, choice.currentPage);
    if (shownRows() === former) return;
    invalidatePages();
    local.remove(INVOICING_CACHE_KEYS.invoices);
  }

  return {
    /** Returns the operation that ends the visit. */
    enter(): () => void {
      visit = store;
      return () => {
        if (visit === store) visit = undefined;
      };
    },

    showPage: (currentPage: number) => choose({ currentPage }),
    chooseDateRange: (dateRange: InvoiceFilters['dateRange']) => choose({ dateRange, currentPage: 1 }),
    clearFilters: () => choose({ ...NO_FILTERS, currentPage: 1 }),

    /** Ticks a status or takes its tick away. "All" is ticked while no other is. */
    toggleStatus(status: InvoiceStatus | 'all'): void {
      const { statusFilter } = store.getState();
      const others = statusFilter.filter((other) => other !== status && status !== 'all');
      const ticks = status !== 'all' && !statusFilter.includes(status);
      choose({ statusFilter: ticks ? [...others, status] : others, currentPage: 1 });
    },

    changeFilters: (filters: Partial<Pick<InvoiceFilters, 'searchQuery' | 'minAmount' | 'maxAmount'>>) =>
      store.setState(filters),
  };
}
