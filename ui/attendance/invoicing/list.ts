import { networkManager } from '../../core/network';
import { local } from '../../core/storage/local';
import { forgetOnWorkspaceChange, inThisWorkspace } from '../../core/workspace';
import {
  clearInvoiceListCaches,
  INVOICING_CACHE_KEYS,
  readInvoicingCache,
  writeInvoicingCache,
  writeListChoice,
} from './cache';
import { invoiceApi } from './client';
import { type InvoiceFilters, NO_FILTERS } from './filters';
import type { InvoiceListPage, InvoiceStats, InvoiceStatus } from './records';
import type { InvoicingStore } from './state';

/** Of loads that overlap, also with those of an earlier visit to the screen, only the last one counts. */
let latestLoad = 0;

const nothing = () => {};
let reloadShownList = nothing;

forgetOnWorkspaceChange(() => {
  reloadShownList = nothing;
});

/**
 * Shows the first page anew after an invoice was written or deleted, in the present visit to the screen even when that
 * was begun in the one before.
 */
export function reloadInvoiceList(): void {
  clearInvoiceListCaches();
  reloadShownList();
}

/** The list of invoices with its figures, pages and filters. */
export function listActions({ get, change }: InvoicingStore) {
  function takeStats(stats: InvoiceStats): void {
    writeInvoicingCache('stats', stats);
    change({ stats });
  }

  function takePage({ data: invoices = [], current_page, last_page }: InvoiceListPage): void {
    const currentPage = current_page || 1;
    const lastPage = last_page || 1;
    writeInvoicingCache('invoices', invoices, { lastPage });
    writeListChoice(get().statusFilter, currentPage);
    change({ invoices, currentPage, lastPage, listLoad: 'ready' });
  }

  async function loadInvoicingData(page = 1, status?: InvoiceStatus, forced = false): Promise<void> {
    const hasStats = readInvoicingCache('stats') !== undefined;
    const hasList = readInvoicingCache('invoices') !== undefined;
    if (!forced && hasStats && hasList) return;
    const load = ++latestLoad;
    const { listLoad } = get();
    const keepsRows = (hasStats || hasList) && (listLoad === 'ready' || listLoad === 'refreshing');
    change({ listLoad: keepsRows ? 'refreshing' : 'loading' });
    const [stats, list] = await Promise.allSettled([
      inThisWorkspace(invoiceApi.getStats()),
      inThisWorkspace(invoiceApi.getInvoices({ page, ...(status && { status }) })),
    ]);
    if (load !== latestLoad) return;
    try {
      if (stats.status === 'fulfilled') takeStats(stats.value);
      if (list.status === 'fulfilled') {
        const end = Math.max(1, list.value.last_page ?? page);
        // A page goes with its last invoice.
        if (page > end) await loadInvoicingData(end, status, true);
        else takePage(list.value);
        return;
      }
    } catch (error) {
      console.error('[Invoicing] fetchData error:', error);
    }
    // Rows that were kept for this very page are as good as before.
    change({ listLoad: readInvoicingCache('invoices') ? 'ready' : 'failed' });
  }

  function load(forced: boolean): Promise<void> {
    const { currentPage, statusFilter } = get();
    // The server filters by one status; of several the list picks out its rows itself.
    return loadInvoicingData(currentPage, statusFilter.length === 1 ? statusFilter[0] : undefined, forced);
  }

  /** Shows another page or other statuses. What changes neither asks the server nothing. */
  function choose(choice: Partial<InvoiceFilters> & { currentPage: number }): void {
    const question = () => [get().currentPage, ...get().statusFilter].join();
    const asked = question();
    change(choice);
    writeListChoice(get().statusFilter, choice.currentPage);
    if (question() === asked) return;
    // The kept rows answer the question before this one.
    local.remove(INVOICING_CACHE_KEYS.invoices);
    void load(true);
  }

  return {
    /** Gives back the operation that ends the visit. */
    enter(): () => void {
      const { statusFilter, currentPage } = get();
      writeListChoice(statusFilter, currentPage);
      void load(false);
      reloadShownList = () => {
        change({ currentPage: 1 });
        void load(false);
      };
      return networkManager.subscribe((isOnline) => {
        if (isOnline && get().listLoad === 'failed') void load(true);
      });
    },

    retryList: () => void load(true),
    showPage: (currentPage: number) => choose({ currentPage }),
    chooseDateRange: (dateRange: InvoiceFilters['dateRange']) => choose({ dateRange, currentPage: 1 }),
    clearFilters: () => choose({ ...NO_FILTERS, currentPage: 1 }),

    /** Ticks a status or takes its tick away. "All" is ticked while no other is. */
    toggleStatus(status: InvoiceStatus | 'all'): void {
      const { statusFilter } = get();
      const others = statusFilter.filter((other) => other !== status && status !== 'all');
      const ticks = status !== 'all' && !statusFilter.includes(status);
      choose({ statusFilter: ticks ? [...others, status] : others, currentPage: 1 });
    },

    changeFilters: (filters: Partial<Pick<InvoiceFilters, 'searchQuery' | 'minAmount' | 'maxAmount'>>) =>
      change(filters),
  };
}
