import { local } from '../../core/storage/local';
import type { BillableProject, Invoice, InvoiceStats, InvoiceStatus } from './records';

export const INVOICING_CACHE_KEYS = {
  stats: 'invoicing_stats',
  invoices: 'invoicing_invoices',
  projects: 'invoicing_projects',
  filter: 'invoicing_filter',
  page: 'invoicing_page',
} as const;

export const INVOICING_CACHE_TTL_MS = 1_800_000;

interface Cached {
  stats: InvoiceStats;
  /** The rows of one page. */
  invoices: Invoice[];
  projects: BillableProject[];
}

interface Entry<T> {
  data: T;
  /** When it was written. */
  ts: number;
  /** Of the list alone: how many pages it has. */
  lastPage?: number;
}

/** What was kept, while it is recent enough to be shown without asking the server. */
export function readInvoicingCache<K extends keyof Cached>(name: K): Entry<Cached[K]> | undefined {
  const entry = local.getJson<Entry<Cached[K]> | null>(INVOICING_CACHE_KEYS[name]);
  return entry?.data && Date.now() - entry.ts <= INVOICING_CACHE_TTL_MS ? entry : undefined;
}

export function writeInvoicingCache<K extends keyof Cached>(
  name: K,
  data: Cached[K],
  more: Pick<Entry<unknown>, 'lastPage'> = {},
): void {
  local.setJson(INVOICING_CACHE_KEYS[name], { data, ts: Date.now(), ...more });
}

/** To be called when an invoice was written or deleted: the list and its figures are out of date then. */
export function clearInvoiceListCaches(): void {
  local.remove(INVOICING_CACHE_KEYS.stats);
  local.remove(INVOICING_CACHE_KEYS.invoices);
}

/** The statuses ticked last, and the page shown last. */
export function readListChoice(): { statusFilter: InvoiceStatus[]; currentPage: number } {
  const text = local.get(INVOICING_CACHE_KEYS.filter);
  const filter = local.getJson<unknown>(INVOICING_CACHE_KEYS.filter);
  // Former versions kept one status as plain text.
  const isPlain = text !== null && filter === undefined;
  return {
    statusFilter: (Array.isArray(filter) ? filter : isPlain ? [text] : []) as InvoiceStatus[],
    currentPage: Number.parseInt(local.get(INVOICING_CACHE_KEYS.page) ?? '', 10) || 1,
  };
}

export function writeListChoice(statusFilter: InvoiceStatus[], currentPage: number): void {
  local.setJson(INVOICING_CACHE_KEYS.filter, statusFilter);
  local.set(INVOICING_CACHE_KEYS.page, String(currentPage));
}
