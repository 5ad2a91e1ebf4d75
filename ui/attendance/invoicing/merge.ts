import { differingPart } from '../../core/text';
import { type InvoiceForm, invoiceInputOf } from './form';
import type { InvoiceInput } from './records';

const said = (value: unknown): string =>
  Array.isArray(value)
    ? value.map(({ description, hours, rate }) => `${description} (${hours} h at $${rate})`).join(', ')
    : String(value ?? '');

/**
 * An invoice that was changed elsewhere, from `before` to `now`, while it was edited here: whatever was not touched here is
 * as it is there. `replaced` tells what the form would write over.
 */
export function mergeForms(form: InvoiceForm, before: InvoiceForm, now: InvoiceForm) {
  const [mine, old, theirs] = [invoiceInputOf(form), invoiceInputOf(before), invoiceInputOf(now)];
  const isSame = (a: InvoiceInput, b: InvoiceInput, field: keyof InvoiceForm) =>
    JSON.stringify(a[field]) === JSON.stringify(b[field]);
  const touched = (Object.keys(form) as (keyof InvoiceForm)[]).filter((field) => !isSame(mine, old, field));
  const replaced = touched.filter((field) => !isSame(theirs, old, field) && !isSame(theirs, mine, field));
  return {
    form: { ...now, ...Object.fromEntries(touched.map((field) => [field, form[field]])) } as InvoiceForm,
    replaced: replaced.map((field) => differingPart(said(theirs[field]), said(mine[field]))),
  };
}
