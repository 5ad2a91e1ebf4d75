/*
 * Builds the invoices of employee 101 relative to the moment passed in, so that their ages stay
 * the same whenever the demo starts. Each row gives the days since issue, and the helper inside
 * the function turns them into dates and fills in what the rows share. Amounts are nowhere stored:
 * they follow from the hours, rates and discount. The map of billable hours stands apart and is
 * not read here.
 */
import { dayAfter, wallClock } from '../time';

export type InvoiceStatus = 'draft' | 'sent' | 'approved' | 'paid' | 'rejected' | 'overdue';

export interface InvoiceLine {
  description: string;
  hours: number;
  rate: number;
  task_id?: number;
}

/** An invoice as the employee wrote it; the server works out the amounts. */
export interface InvoiceInput {
  to_name: string;
  to_email?: string;
  to_address?: string;
  to_phone?: string;
  hourly_rate: number;
  discount_type: 'none' | 'percentage' | 'fixed';
  /**
   * Read together with discount_type: 15 with percentage means 15 per cent, 96 with fixed is a
   * sum, and none goes with 0.
   */
  discount_value: number;
  payment_details: string;
  notes?: string;
  issue_date: string;
  due_date?: string;
  project_id?: number;
  items: InvoiceLine[];
}

export interface Invoice extends InvoiceInput {
  id: number;
  invoice_number: string;
  employee: number;
  /**
   * Set by hand in each row and not worked out from due_date, so a changed age needs a look at the
   * status too.
   */
  status: InvoiceStatus;
}

/** Hours of finished tasks that can still be billed, by the task's identifier. */
export const billableHours = new Map([
  ['RB-233', 6.5],
  ['RB-205', 1.25],
  ['GF-106', 11],
  ['SV-31', 4],
]);

const payment = 'Tarn Valley Bank\nAccount 4471 0293\nSort code 08-55-12';

export function invoices(now: Date): Invoice[] {
  const today = wallClock(now, 'UTC').date;
  // The spread of more comes last and so wins over the defaults, as with the discounts. The main
  // rate is that of the first item: invoice 38 gets 72, though its travel is billed at 36. Without
  // a project the key project_id is left out altogether. Payment is due 30 days after issue, so 41
  // days ago means due 11 days ago, which fits the overdue invoice 35.
  const written = (
    id: number,
    status: InvoiceStatus,
    daysAgo: number,
    to_name: string,
    project_id: number | undefined,
    items: [description: string, hours: number, rate: number][],
    more: Partial<Invoice> = {},
  ): Invoice => ({
    id,
    invoice_number: `INV-${String(id).padStart(4, '0')}`,
    employee: 101,
    status,
    to_name,
    hourly_rate: items[0]?.[2] ?? 60,
    discount_type: 'none',
    discount_value: 0,
    payment_details: payment,
    issue_date: dayAfter(today, -daysAgo),
    due_date: dayAfter(today, 30 - daysAgo),
    ...(project_id && { project_id }),
    items: items.map(([description, hours, rate]) => ({ description, hours, rate })),
    ...more,
  });
  // Newest first: the ids fall from 38 to 28 while the ages rise from 0 to 125 days. The number
  // comes from the id, 38 giving INV-0038, so ids must stay unique.
  return [
    written(
      38,
      'draft',
      0,
      'Ardle Harbour Authority',
      42,
      [
        ['Flood alerts, first workshop', 6, 72],
        ['Travel to Ardle and back', 2.5, 36],
      ],
      { to_email: 'accounts@ardle-harbour.example', notes: 'The second workshop follows next month.' },
    ),
    written(37, 'sent', 9, 'Tarnfield', 41, [
      ['Cold restart tests', 14.5, 68],
      ['Two pages on loading a build on site', 5, 68],
    ]),
    written(36, 'approved', 16, 'Upper Tarn Anglers', 43, [['Water level training for volunteers', 8, 60]], {
      discount_type: 'percentage',
      discount_value: 15,
      to_phone: '+44 300 555 0188',
    }),
    written(35, 'overdue', 41, 'Kessock Weir Trust', 43, [['Access plan for the weir', 11, 64]]),
    written(34, 'paid', 52, 'Tarnfield', 42, [
      ['Charts for the river board', 31, 68],
      ['Wording', 3.5, 68],
    ]),
    written(33, 'rejected', 60, 'Tarnfield', 44, [['Depot move, planning', 7, 68]], {
      notes: 'Billed to the wrong project.',
    }),
    written(32, 'paid', 75, 'Ardle Harbour Authority', undefined, [['Survey of the old gauges', 18, 72]], {
      discount_type: 'fixed',
      discount_value: 96,
    }),
    written(31, 'paid', 83, 'Tarnfield', 41, [['Pairing, user tests', 22, 66]]),
    written(30, 'paid', 97, 'Tarnfield', 42, [['Daily report, drafts', 16, 66]]),
    written(29, 'paid', 111, 'Upper Tarn Anglers', undefined, [['Talk on river levels', 3, 60]]),
    written(28, 'paid', 125, 'Tarnfield', 41, [['Battery measurements', 27.5, 66]]),
  ];
}
