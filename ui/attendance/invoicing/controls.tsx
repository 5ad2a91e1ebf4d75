/*
 * Small display pieces for invoices: a badge for the status, a card for one figure, the block of
 * totals, a captioned field and the caption style that the table heads share. They keep no state
 * and calculate no amounts; whatever they show is handed in by the caller, and money is only
 * formatted here.
 */
import { FileText } from 'lucide-react';
import type { ReactNode } from 'react';
import { Checked, cn, FieldName } from '../../core/controls';
import { type Decimal, formatMoney } from '../../core/text/money';
import type { InvoiceStatus } from './records';

/**
 * The record type demands an entry for each `InvoiceStatus`, so a new status does not compile
 * until it has colours. Overdue looks the same as sent and differs by its word alone.
 */
const STATUS_COLOURS: Record<InvoiceStatus, string> = {
  draft: 'bg-draft-tint text-draft',
  sent: 'bg-sent-tint text-sent',
  approved: 'bg-approved-tint text-approved',
  paid: 'bg-paid-tint text-paid',
  rejected: 'bg-rejected-tint text-rejected',
  overdue: 'bg-sent-tint text-sent',
};

/**
 * Renders nothing without a status. One that the table of colours does not know at run time gets
 * those of a draft but keeps its own word; `paid` reads as "Paid".
 */
export function InvoiceStatusBadge({ status }: { status?: InvoiceStatus }) {
  if (!status) return null;
  return (
    <span
      className={cn(
        'inline-block rounded-full px-2 text-2xs leading-5 font-medium whitespace-nowrap',
        STATUS_COLOURS[status] ?? STATUS_COLOURS.draft,
      )}
    >
      {status.charAt(0).toUpperCase() + status.slice(1)}
    </span>
  );
}

interface InvoiceStatCardProps {
  label: string;
  value: ReactNode;
  icon: ReactNode;
  /** Colours of the tile that holds the icon. */
  tileClassName: string;
}

/**
 * Long labels and values are cut off instead of widening the card, which needs `min-w-0` on the
 * card and on the list, as flex items do not shrink below their content otherwise.
 */
export function InvoiceStatCard({ label, value, icon, tileClassName }: InvoiceStatCardProps) {
  return (
    <div className="flex min-w-0 items-center gap-3 rounded-lg border border-line bg-surface p-3.5">
      <span className={cn('grid size-11 shrink-0 place-items-center rounded-lg', tileClassName)}>{icon}</span>
      <dl className="min-w-0">
        <dt className="truncate text-xs text-faint">{label}</dt>
        <dd className="truncate text-xl font-semibold">{value}</dd>
      </dl>
    </div>
  );
}

export const InvoiceEmptyIcon = () => <FileText className="size-10 text-brand" aria-hidden />;

interface InvoiceTotalsProps {
  subtotal: Decimal;
  discount: Decimal;
  total: Decimal;
  className?: string;
}

/**
 * Shows the three amounts as given and does not check that they add up. The discount is expected
 * as a positive amount, since the minus sign is written here; at zero or below its row is left
 * out.
 */
export function InvoiceTotals({ subtotal, discount, total, className }: InvoiceTotalsProps) {
  const row = 'flex items-baseline justify-between gap-4 whitespace-nowrap';
  return (
    <dl className={cn('space-y-2 text-sm', className)}>
      <div className={row}>
        <dt className="text-quiet">Subtotal</dt>
        <dd>{formatMoney(subtotal)}</dd>
      </div>
      {discount.digits > 0n && (
        <div className={row}>
          <dt className="text-quiet">Discount</dt>
          <dd className="text-danger-ink">-{formatMoney(discount)}</dd>
        </div>
      )}
      <div className={cn(row, 'border-t border-edge pt-2 text-lg font-semibold')}>
        <dt>Total</dt>
        <dd className="text-brand">{formatMoney(total)}</dd>
      </div>
    </dl>
  );
}

/** Names of fields and heads of columns on this screen. */
export const CAPTION = 'text-2xs font-medium text-faint uppercase';

interface CaptionedProps {
  label: string;
  error?: string | false;
  children: ReactNode;
}

/**
 * The label wraps the control, so the two belong together without an id. A label names only the
 * first control inside it, hence one control for each caption. `error` also takes false, so that a
 * caller can pass `condition && text`.
 */
export function Captioned({ label, error, children }: CaptionedProps) {
  return (
    <div className="min-w-0">
      <Checked error={error}>
        {/* biome-ignore lint/a11y/noLabelWithoutControl: the control is the child */}
        <label className="block">
          <span className={cn(CAPTION, 'mb-1.5 block')}>
            <FieldName>{label}</FieldName>
          </span>
          {children}
        </label>
      </Checked>
    </div>
  );
}
