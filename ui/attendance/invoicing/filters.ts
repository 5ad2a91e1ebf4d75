/*
 * Narrows the loaded invoices on the client and writes their dates. filterInvoiceRows reads the
 * query and the bounds once, then puts each row through search, status, date range and amounts,
 * and a row has to pass all of them. Range filter and date text both get their day from
 * invoiceDay, so a row is filtered by the day it shows. A date or amount that cannot be read does
 * not drop a row.
 */
import { plainLetters } from '../../core/text';
import { Decimal } from '../../core/text/money';
import { CalendarDay, parseServerTimestamp } from '../../core/time';
import type { Invoice, InvoiceStatus } from './records';

export const INVOICE_STATUS_FILTERS = [
  { value: 'sent', label: 'Sent' },
  { value: 'approved', label: 'Approved' },
  { value: 'paid', label: 'Paid' },
  { value: 'rejected', label: 'Rejected' },
] as const;

/**
 * The type below is derived from these values. A new one also needs a case in isInRange, which has
 * no default.
 */
export const INVOICE_DATE_RANGES = [
  { value: 'all', label: 'All time' },
  { value: 'month', label: 'This month' },
  { value: '30d', label: 'Last 30 days' },
  { value: 'quarter', label: 'This quarter' },
  { value: 'year', label: 'This year' },
] as const;

export type InvoiceDateRange = (typeof INVOICE_DATE_RANGES)[number]['value'];

export interface InvoiceFilters {
  searchQuery: string;
  /** Empty for all. */
  statusFilter: InvoiceStatus[];
  dateRange: InvoiceDateRange;
  /** Dollars, as typed. */
  minAmount: string;
  maxAmount: string;
}

export const NO_FILTERS: InvoiceFilters = {
  searchQuery: '',
  statusFilter: [],
  dateRange: 'all',
  minAmount: '',
  maxAmount: '',
};

/** Whether some of it is left to this page to look for: the server filters by one status at most. */
export const isNarrowed = ({ searchQuery, statusFilter, dateRange, ...amounts }: InvoiceFilters): boolean =>
  Boolean(searchQuery.trim() || amounts.minAmount || amounts.maxAmount) ||
  statusFilter.length > 1 ||
  dateRange !== 'all';

/** The day that a date names, or on which a moment falls here. */
function invoiceDay(text: string | null): CalendarDay | null {
  // A plain day is taken as it stands; only other text is read as a moment, whose day depends on
  // the local time zone.
  const day = CalendarDay.parse(text);
  if (day) return day;
  const moment = Date.parse(parseServerTimestamp(text) ?? '');
  return Number.isNaN(moment) ? null : CalendarDay.at(moment);
}

/** "Mar 5, 2025", a hyphen for none. */
export function formatInvoiceDate(text: string | null): string {
  const day = invoiceDay(text);
  return day ? CalendarDay.format(day) : text || '-';
}

function isInRange(day: CalendarDay, range: InvoiceDateRange, today: CalendarDay): boolean {
  switch (range) {
    case 'all':
      return true;
    case 'month':
      return day.slice(0, 7) === today.slice(0, 7);
    case '30d':
      // Strictly after the day 30 days back: on 2026-05-31 that day is 2026-05-01, so 2 May is the
      // first to pass.
      return CalendarDay.compare(day, CalendarDay.addDays(today, -30)) > 0;
    case 'quarter': {
      const month = Number(today.slice(5, 7));
      // May gives 5 - (4 % 3) = 4, so "04". The padding matters because the days are compared as
      // text.
      const firstMonth = String(month - ((month - 1) % 3)).padStart(2, '0');
      return day >= `${today.slice(0, 4)}-${firstMonth}-01`;
    }
    case 'year':
      return day.slice(0, 4) === today.slice(0, 4);
  }
}

/**
 * Expects `words` already trimmed and put through plainLetters. Empty words are found in every
 * text, so a blank search passes each invoice.
 */
function isFound(invoice: Invoice, words: string): boolean {
  const { invoice_number, to_name, project, total, status, issue_date } = invoice;
  return [invoice_number, to_name, project?.title, total, status, issue_date].some((text) =>
    plainLetters(String(text ?? '')).includes(words),
  );
}

/** The loaded invoices that pass the search and the filters, in their order. */
export function filterInvoiceRows(
  invoices: readonly Invoice[],
  { searchQuery, statusFilter, dateRange, minAmount, maxAmount }: InvoiceFilters,
  today: CalendarDay,
): Invoice[] {
  const words = plainLetters(searchQuery.trim());
  // A blank or unreadable bound gives null and sets no limit.
  const min = Decimal.parse(minAmount);
  const max = Decimal.parse(maxAmount);
  return invoices.filter((invoice) => {
    const day = invoiceDay(invoice.issue_date);
    const total = Decimal.parse(invoice.total);
    return (
      isFound(invoice, words) &&
      (statusFilter.length === 0 || statusFilter.some((status) => status === invoice.status)) &&
      (!day || isInRange(day, dateRange, today)) &&
      !(total && min && Decimal.compare(total, min) < 0) &&
      !(total && max && Decimal.compare(total, max) > 0)
    );
  });
}
