/*
 * Checks the row filter and the date text of the invoice list against a fixed day. The filter
 * cases send one fixture invoice through filterInvoiceRows with NO_FILTERS underneath, so that
 * only the filter under test can drop it. Values that cannot be read are expected to keep the row.
 */
import { expect, it } from 'vitest';
import { CalendarDay } from '../../core/time';
import { filterInvoiceRows, formatInvoiceDate, type InvoiceFilters, NO_FILTERS } from './filters';
import { anInvoice } from './fixtures';
import type { Invoice } from './records';

const today = CalendarDay.parse('2026-05-31') as CalendarDay;
const keeps = (filters: Partial<InvoiceFilters>, invoice: Partial<Invoice>) =>
  filterInvoiceRows([anInvoice(invoice)], { ...NO_FILTERS, ...filters }, today).length === 1;

// With 31 May as today, '30d' begins on 2 May: the day exactly 30 days back no longer counts.
it.each<[InvoiceFilters['dateRange'], keeps: string, drops: string]>([
  ['month', '2026-05-01', '2026-04-30'],
  ['month', '2026-05-31', '2025-05-31'],
  ['30d', '2026-05-02', '2026-05-01'],
  ['quarter', '2026-04-01', '2026-03-31'],
  ['year', '2026-01-01', '2025-12-31'],
])('of %s it keeps %s and drops %s', (dateRange, kept, dropped) => {
  expect(keeps({ dateRange }, { issue_date: kept })).toBe(true);
  expect(keeps({ dateRange }, { issue_date: dropped })).toBe(false);
  expect(keeps({ dateRange }, { issue_date: '' })).toBe(true);
});

it('keeps amounts up to both bounds, and those that cannot be read', () => {
  const total = '100.00';
  expect(keeps({ minAmount: '100', maxAmount: '100.0' }, { total })).toBe(true);
  expect(keeps({ minAmount: '100.01' }, { total })).toBe(false);
  expect(keeps({ maxAmount: '99.99' }, { total })).toBe(false);
  expect(keeps({ minAmount: 'much' }, { total })).toBe(true);
  expect(keeps({ minAmount: '1' }, { total: 'unknown' })).toBe(true);
});

it('finds by number, recipient, project, total, status and date', () => {
  // A number here, not text as in the fixture: '250' has to be found inside "1250.5".
  const invoice = { total: 1250.5, project: { title: 'River board' } };
  for (const searchQuery of ['inv-00', ' HARBOUR ', 'river', '250', 'sent', '03-12'])
    expect(keeps({ searchQuery }, invoice), searchQuery).toBe(true);
  // The fixture's sender has this name, but from_name is not among the searched fields.
  expect(keeps({ searchQuery: 'halvorsen' }, invoice)).toBe(false);
  expect(keeps({ searchQuery: 'river' }, { project: undefined })).toBe(false);
});

it.each([
  ['2026-03-05', 'Mar 5, 2026'],
  ['2026-03-05 12:00:00', 'Mar 5, 2026'],
  ['', '-'],
  [null, '-'],
  ['soon', 'soon'],
])('writes %j as %s', (text, written) => {
  expect(formatInvoiceDate(text)).toBe(written);
});
