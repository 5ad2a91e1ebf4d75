import { FileText } from 'lucide-react';
import type { ComponentProps, ReactNode } from 'react';
import { cn, Input } from '../../core/controls';
import { type Decimal, formatMoney } from '../../core/money';
import { sanitizeDecimalInput } from './form';
import type { InvoiceStatus } from './records';

const STATUS_COLOURS: Record<InvoiceStatus, string> = {
  draft: 'bg-draft-tint text-draft',
  sent: 'bg-sent-tint text-sent',
  approved: 'bg-approved-tint text-approved',
  paid: 'bg-paid-tint text-paid',
  rejected: 'bg-rejected-tint text-rejected',
  overdue: 'bg-sent-tint text-sent',
};

export function InvoiceStatusBadge({ status }: { status: InvoiceStatus }) {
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

export function InvoiceTotals({ subtotal, discount, total, className }: InvoiceTotalsProps) {
  const row = 'flex items-baseline justify-between gap-4 *:last:min-w-0 *:last:wrap-anywhere';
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

export function Captioned({ label, children }: { label: string; children: ReactNode }) {
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the control is the child
    <label className="block min-w-0">
      <span className={cn(CAPTION, 'mb-1.5 block')}>{label}</span>
      {children}
    </label>
  );
}

interface DecimalInputProps extends Omit<ComponentProps<'input'>, 'onChange' | 'value'> {
  value: string;
  onChange(text: string): void;
}

/** A comma that can only stand for the decimal point: many keyboards have no other on their number block. */
const DECIMAL_COMMA = /^(\d*),(\d{0,2})$/;

/** Whoever types into a field that holds "0" means the digits after it. */
const readDecimal = (typed: string) =>
  sanitizeDecimalInput(typed.replace(DECIMAL_COMMA, '$1.$2')).replace(/^0+(?=\d)/, '');

/** A number without a sign. The browser's own number field would also change under the wheel. */
export function DecimalInput({ value, onChange, ...rest }: DecimalInputProps) {
  return (
    <Input
      dense
      inputMode="decimal"
      autoComplete="off"
      {...rest}
      value={value}
      onChange={(event) => onChange(readDecimal(event.currentTarget.value))}
    />
  );
}
