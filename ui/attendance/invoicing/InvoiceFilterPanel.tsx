/*
 * Offers the filters of the invoice list: status, date range and amount. The panel keeps no choice
 * itself; it shows the filters that invoicing holds and reports each change there, where the list
 * reads them too.
 */
import { ChevronDown } from 'lucide-react';
import type { ReactNode } from 'react';
import { Checkbox, DecimalInput, RadioGroup } from '../../core/controls';
import { INVOICE_DATE_RANGES, INVOICE_STATUS_FILTERS } from './filters';
import type { Invoicing } from './use-invoicing';

/**
 * The browser opens and closes the section, so no state is needed. As the open attribute is the
 * same at every render, React does not set it again, and a section the employee has closed stays
 * closed.
 */
function Section({ title, children }: { title: string; children: ReactNode }) {
  return (
    <details open className="group/section">
      <summary className="ring-inside flex h-10 list-none items-center justify-between px-4 text-sm font-medium select-none">
        {title}
        <ChevronDown className="size-3.5 -rotate-90 text-faint transition-transform duration-base group-open/section:rotate-0" />
      </summary>
      <div className="px-4 pt-0.5 pb-4">{children}</div>
    </details>
  );
}

interface AmountProps {
  name: string;
  value: string;
  /**
   * Gives the text as typed, not a number, so that an empty or half-written amount can stand in
   * the field.
   */
  onChange(text: string): void;
}

/**
 * The dollar sign is mere decoration over the field: it lets clicks through to it and is not part
 * of the value.
 */
function Amount({ name, value, onChange }: AmountProps) {
  return (
    <span className="relative">
      <span className="pointer-events-none absolute top-1.5 left-2.5 text-sm text-faint">$</span>
      <DecimalInput
        aria-label={`${name} amount`}
        placeholder={name}
        value={value}
        onChange={onChange}
        className="pl-6"
      />
    </span>
  );
}

export function InvoiceFilterPanel({ invoicing }: { invoicing: Invoicing }) {
  // Several statuses can be chosen at once, and none chosen means all. The box "All" is therefore
  // checked by the empty list, with no entry of its own: choosing one status unchecks it, and
  // removing the last one checks it again.
  const { statusFilter, dateRange, minAmount, maxAmount } = invoicing;
  return (
    <aside aria-label="Filters" className="w-65 shrink-0 divide-y divide-line rounded-lg border border-line">
      <Section title="Status">
        <div className="space-y-2">
          <Checkbox checked={statusFilter.length === 0} onChange={() => invoicing.toggleStatus('all')}>
            All
          </Checkbox>
          {INVOICE_STATUS_FILTERS.map(({ value, label }) => (
            <Checkbox
              key={value}
              checked={statusFilter.includes(value)}
              onChange={() => invoicing.toggleStatus(value)}
            >
              {label}
            </Checkbox>
          ))}
        </div>
      </Section>
      <Section title="Date Range">
        <RadioGroup
          label="Date Range"
          choices={INVOICE_DATE_RANGES}
          value={dateRange}
          onChange={invoicing.chooseDateRange}
        />
      </Section>
      <Section title="Amount">
        <div className="grid grid-cols-2 gap-2">
          <Amount
            name="Min"
            value={minAmount}
            onChange={(text) => invoicing.changeFilters({ minAmount: text })}
          />
          <Amount
            name="Max"
            value={maxAmount}
            onChange={(text) => invoicing.changeFilters({ maxAmount: text })}
          />
        </div>
      </Section>
    </aside>
  );
}
