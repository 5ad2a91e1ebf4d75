/*
 * Checks the pure functions behind the invoice editor: totals, the first fault, the request body,
 * the way from a server invoice into the fields, and the clean-up of typed or pasted text. Most
 * form cases start from `filled`, which has no fault, and change only a few fields, so the
 * expected result follows from those changes.
 */
import { describe, expect, it } from 'vitest';
import { formatMoney } from '../../core/text/money';
import { anInvoice } from './fixtures';
import {
  emptyInvoiceForm,
  type InvoiceForm,
  invoiceFault,
  invoiceFormOf,
  invoiceInputOf,
  invoiceTotals,
  sanitizeEmailInput,
  sanitizePhoneInput,
  withDiscountValue,
  withHourlyRate,
} from './form';

/**
 * Amounts to 2.5 × 40 = $100.00.
 */
const line = { description: 'Workshop', hours: '2.5', rate: '40', task_id: null };
/**
 * A form that passes invoiceFault. The issue date is fixed, since the empty form takes today's,
 * and the spaces around the name show whether it is trimmed. Changes come last and replace `items`
 * as a whole.
 */
const filled = (changes: Partial<InvoiceForm> = {}): InvoiceForm => ({
  ...emptyInvoiceForm(),
  to_name: ' Tarnfield ',
  hourly_rate: '40',
  payment_details: 'Tarn Valley Bank',
  issue_date: '2026-03-12',
  items: [line],
  ...changes,
});

describe('totals', () => {
  // Relies on the key order of what invoiceTotals returns: subtotal, discount, total.
  const totals = (form: InvoiceForm) => Object.values(invoiceTotals(form)).map(formatMoney);
  // Chosen so that the moment of rounding shows: rounding only the sum would give 0.6 × 1.15 =
  // $0.69 instead of $0.70.
  const lines = ['0.1', '0.2', '0.3'].map((hours) => ({ ...line, hours, rate: '1.15' }));

  // In the row on halves of a cent, 1.25 × 68.5 = 85.625 becomes $85.63, and 10% of that, 8.563,
  // becomes $8.56. A fixed discount above the subtotal is still listed in full, while the total
  // stops at zero.
  it.each<[string, Partial<InvoiceForm>, string[]]>([
    // $0.12, $0.23 and $0.35, as they stand on the invoice.
    ['no discount', {}, ['$0.70', '$0.00', '$0.70']],
    ['a percentage', { discount_type: 'percentage', discount_value: '50' }, ['$0.70', '$0.35', '$0.35']],
    [
      'halves of a cent',
      {
        items: [{ ...line, hours: '1.25', rate: '68.5' }],
        discount_type: 'percentage',
        discount_value: '10',
      },
      ['$85.63', '$8.56', '$77.07'],
    ],
    ['more than there is', { discount_type: 'fixed', discount_value: '150' }, ['$0.70', '$150.00', '$0.00']],
    [
      'a value that is no number',
      { discount_type: 'fixed', discount_value: '.' },
      ['$0.70', '$0.00', '$0.70'],
    ],
  ])('are exact with %s', (_, changes, expected) => {
    expect(totals(filled({ items: lines, ...changes }))).toEqual(expected);
  });

  it('count what is no number as nothing', () => {
    expect(totals(filled({ items: [line, { ...line, hours: '' }] }))[0]).toBe('$100.00');
  });
});

// Rows with two faults pin the order of the checks: name before email, the first line before the
// second, hours before rate. "+44 300 5" has six digits where seven are needed, and 0.001 hours at
// a rate of 1 rounds to an amount of zero.
it.each<[string | undefined, Partial<InvoiceForm>]>([
  [undefined, {}],
  ['Recipient name is required', { to_name: ' ', to_email: 'nobody' }],
  ['Enter a valid email address', { to_email: 'accounts@ardle' }],
  [undefined, { to_email: ' accounts@ardle.example ' }],
  ['Enter a valid phone number', { to_phone: '+44 300 5' }],
  [undefined, { to_phone: '(300) 555-0' }],
  ['Hourly rate is required', { hourly_rate: '.' }],
  ['Discount value must be a positive number', { discount_type: 'fixed', discount_value: '' }],
  ['Percentage discount cannot exceed 100%', { discount_type: 'percentage', discount_value: '150' }],
  ['Payment details are required', { payment_details: '\n' }],
  ['Add at least one line item', { items: [] }],
  [
    'Line item 1: description is required',
    {
      items: [
        { ...line, description: ' ' },
        { ...line, hours: '0' },
      ],
    },
  ],
  ['Line item 2: hours must be greater than 0', { items: [line, { ...line, hours: '0', rate: '' }] }],
  ['Line item 1: rate must be greater than 0', { items: [{ ...line, rate: '0.00' }] }],
  ['Line item 1: amount must be greater than 0', { items: [{ ...line, hours: '0.001', rate: '1' }] }],
  ['Invoice total must be greater than 0', { discount_type: 'percentage', discount_value: '100' }],
  [undefined, { due_date: '2026-03-12' }],
  ['Due date cannot be before the issue date', { due_date: '2026-03-11' }],
])('the first fault is %s', (fault, changes) => {
  expect(invoiceFault(filled(changes))?.text).toBe(fault);
});

it('sends numbers as numbers and leaves out what is empty', () => {
  // The discount value goes along even while the type is 'none'. The blank email, address, phone,
  // notes and due date must have no key at all, as an empty string would fail the comparison.
  expect(invoiceInputOf(filled({ discount_value: '10' }))).toEqual({
    to_name: 'Tarnfield',
    hourly_rate: 40,
    discount_type: 'none',
    discount_value: 10,
    payment_details: 'Tarn Valley Bank',
    issue_date: '2026-03-12',
    items: [{ description: 'Workshop', hours: 2.5, rate: 40 }],
  });
  const form = filled({ to_phone: '+44 300 555', project_id: 42, items: [{ ...line, task_id: 911 }] });
  expect(invoiceInputOf(form)).toMatchObject({
    to_phone: '+44 300 555',
    project_id: 42,
    items: [{ task_id: 911 }],
  });
});

it('takes an invoice into the fields', () => {
  // A zero rate becomes a plain "0", whereas the texts of the line items keep their decimals, as
  // in "2.50".
  const invoice = anInvoice({ hourly_rate: '0.00', to_email: undefined, due_date: undefined });
  expect(invoiceFormOf(invoice)).toMatchObject({
    to_email: '',
    due_date: '',
    hourly_rate: '0',
    discount_value: '0',
    items: [{ hours: '2.50', rate: '72.00' }],
  });
});

it('keeps what belongs to a phone number', () => {
  // Letters and the dot go but both spaces around "ext." stay, hence the two before the 4.
  expect(sanitizePhoneInput('+44 (300) 555-0188 ext. 4')).toBe('+44 (300) 555-0188  4');
  // The slash has to become a hyphen before other characters are stripped, or the two parts would
  // run together.
  expect(sanitizePhoneInput('0171/23456')).toBe('0171-23456');
});

it.each(['ann@ardle.example', ' ann @ardle.example', 'Ann Lee <ann@ardle.example>'])(
  'keeps the address of %j',
  (pasted) => expect(sanitizeEmailInput(pasted)).toBe('ann@ardle.example'),
);

it('gives every line a new hourly rate, and away no more than the whole', () => {
  // The line with its own rate of 99 is overwritten too.
  expect(withHourlyRate(filled({ items: [{ ...line, rate: '99' }, line] }), '50').items).toMatchObject([
    { rate: '50' },
    { rate: '50' },
  ]);
  // Only a percentage is capped at 100. Empty text stays empty, so that the field can be cleared
  // while typing.
  const values = ['150', '100', ''].map((typed) => [
    withDiscountValue(filled({ discount_type: 'percentage' }), typed).discount_value,
    withDiscountValue(filled({ discount_type: 'fixed' }), typed).discount_value,
  ]);
  expect(values).toEqual([
    ['100', '150'],
    ['100', '100'],
    ['', ''],
  ]);
});
