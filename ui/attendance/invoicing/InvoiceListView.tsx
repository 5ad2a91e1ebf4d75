/*
 * Shows the invoices page by page beside their filters, with a search field and summary cards
 * above. All state comes from invoicing. Typing in the search field or the panel changes the
 * filters there, and Content then narrows the loaded invoices to the matching rows. Choosing a
 * page goes to showPage, and listLoad tells whether rows, a spinner or a failure is to be seen.
 */
import { CircleCheck, CircleDollarSign, Clock, FileText } from 'lucide-react';
import { memo, useEffect, useRef } from 'react';
import { cn, DotSpinner, EmptyState, FailedState, SearchField, Skeleton } from '../../core/controls';
import { Decimal, formatMoney } from '../../core/text/money';
import { CalendarDay } from '../../core/time';
import { InvoiceEmptyIcon, InvoiceStatCard } from './controls';
import { filterInvoiceRows } from './filters';
import { InvoiceFilterPanel } from './InvoiceFilterPanel';
import { ClearFilters, InvoiceTable } from './InvoiceTable';
import type { InvoiceStats } from './records';
import type { Invoicing } from './use-invoicing';

/** Four in a row, or two and two where they would get less than 180 px. */
const CARDS = 'grid grid-cols-2 gap-3 @min-[756px]:grid-cols-4';

/**
 * The figures come ready from the stats and do not follow the filters set here. The card "Pending"
 * counts the invoices that are sent.
 */
function Stats({ stats }: { stats: InvoiceStats }) {
  return (
    <div className={CARDS}>
      <InvoiceStatCard
        label="Total Invoices"
        value={stats.total}
        icon={<FileText className="size-5" />}
        tileClassName="bg-approved-tint text-approved"
      />
      <InvoiceStatCard
        label="Pending"
        value={stats.sent}
        icon={<Clock className="size-5" />}
        tileClassName="bg-sent-tint text-sent"
      />
      <InvoiceStatCard
        label="Paid"
        value={stats.paid}
        icon={<CircleCheck className="size-5" />}
        tileClassName="bg-paid-tint text-paid"
      />
      <InvoiceStatCard
        label="Total Earned"
        value={formatMoney(Decimal.read(stats.total_earned))}
        icon={<CircleDollarSign className="size-5" />}
        tileClassName="bg-brand-tint text-brand"
      />
    </div>
  );
}

/**
 * Uses the same grid as the cards, so that the list below hardly moves when the figures arrive.
 */
const StatsPlaceholder = () => (
  <div className={CARDS} role="status" aria-busy aria-label="Loading">
    {['total', 'pending', 'paid', 'earned'].map((name) => (
      <Skeleton key={name} className="h-18.5 rounded-lg" />
    ))}
  </div>
);

interface PagesProps {
  currentPage: number;
  lastPage: number;
  /**
   * Should stay the same function between renders: Pages is memoized, and a new function each time
   * would draw all its buttons again at every key typed in the search.
   */
  onChoose(page: number): void;
}

/** A button for every page. Many pages scroll within a few rows, with the present one in sight. */
const Pages = memo(function Pages({ currentPage, lastPage, onChoose }: PagesProps) {
  const rows = useRef<HTMLElement>(null);
  // Runs after the buttons are drawn, so their places can be measured. It stands before the early
  // return because React needs the same hooks at every render; with a single page there is no
  // element, and the optional chaining makes it do nothing.
  useEffect(() => {
    // Children count from 0 and pages from 1. The present page may lie beyond the last one when
    // the list has shrunk: page 12 of 9 takes the child at 8, the last button. offsetTop is
    // measured from the nav because that is positioned, and a result below 0, as for the first
    // row, is taken by the browser as 0.
    const present = rows.current?.children[Math.min(currentPage, lastPage) - 1] as HTMLElement | undefined;
    // The page itself must not move with them.
    rows.current?.scrollTo({ top: (present?.offsetTop ?? 0) - 62 });
  }, [currentPage, lastPage]);
  if (lastPage <= 1) return null;
  return (
    <nav
      ref={rows}
      aria-label="Pages"
      className="scroll-y relative flex max-h-33 flex-wrap justify-center gap-1 border-t border-line py-3 pr-2 pl-4"
    >
      {Array.from({ length: lastPage }, (_, index) => index + 1).map((page) => (
        <button
          key={page}
          type="button"
          aria-label={`Page ${page}`}
          aria-current={page === currentPage ? 'page' : undefined}
          onClick={() => onChoose(page)}
          className={cn(
            'h-8 min-w-8 rounded-md border px-0.5 text-sm tabular-nums transition-colors',
            page === currentPage
              ? 'border-brand bg-brand font-medium text-white'
              : 'border-line bg-surface text-quiet hover:border-edge hover:text-ink',
          )}
        >
          {page}
        </button>
      ))}
    </nav>
  );
});

/**
 * The order of the checks matters: loading and failure come first, as an empty list means "No
 * invoices yet" only when neither holds.
 */
function Content({ invoicing }: { invoicing: Invoicing }) {
  const { listLoad, invoices, statusFilter, clearFilters } = invoicing;
  if (listLoad === 'loading') return <DotSpinner size="md" className="py-16" />;
  if (listLoad === 'failed')
    return (
      <FailedState
        title="Couldn’t load your invoices"
        text="Please check your connection and try again."
        onRetry={invoicing.retryList}
      />
    );
  // Asks for the loaded invoices, not for the filtered rows. With a status filter set, the
  // emptiness may be due to it, so a way to clear the filters is offered.
  if (invoices.length === 0)
    return (
      <EmptyState
        drawing={<InvoiceEmptyIcon />}
        title="No invoices yet"
        text="Create your first invoice to get started"
      >
        {statusFilter.length > 0 && <ClearFilters onClick={clearFilters} />}
      </EmptyState>
    );
  // Invoicing is passed whole because it carries the filters, and today is taken anew at each
  // render for the date range.
  const rows = filterInvoiceRows(invoices, invoicing, CalendarDay.today());
  // What is looked for may stand on a page that is still to come.
  if (rows.length === 0 && listLoad === 'refreshing') return <DotSpinner size="md" className="py-16" />;
  // While refreshing, the rows at hand stay readable but pale, instead of giving way to a spinner.
  // No matching rows after loading still go to the table, with an empty list.
  return (
    <div className={cn('transition-opacity', listLoad === 'refreshing' && 'opacity-50')}>
      <InvoiceTable rows={rows} invoicing={invoicing} />
    </div>
  );
}

/**
 * Cards that have arrived stay while the list loads again. The placeholder is for loading without
 * any figures yet; if that fails, the place of the cards stays empty and the failure is told in
 * the list.
 */
export function InvoiceListView({ invoicing }: { invoicing: Invoicing }) {
  const { stats, listLoad, searchQuery, currentPage, lastPage, changeFilters, showPage } = invoicing;
  return (
    <div className="flex flex-wrap items-start gap-6 max-xl:gap-4">
      <InvoiceFilterPanel invoicing={invoicing} />
      <div className="@container min-w-0 flex-[1_1_420px] space-y-4">
        {stats ? <Stats stats={stats} /> : listLoad === 'loading' && <StatsPlaceholder />}
        <SearchField
          aria-label="Search invoices"
          placeholder="Search by invoice #, project, recipient..."
          autoComplete="off"
          value={searchQuery}
          onChange={(text) => changeFilters({ searchQuery: text })}
          className="max-w-100"
        />
        <section
          aria-label="Invoices"
          aria-busy={listLoad === 'loading' || listLoad === 'refreshing'}
          className="overflow-clip rounded-lg border border-line"
        >
          <Content invoicing={invoicing} />
          <Pages currentPage={currentPage} lastPage={lastPage} onChoose={showPage} />
        </section>
      </div>
    </div>
  );
}
