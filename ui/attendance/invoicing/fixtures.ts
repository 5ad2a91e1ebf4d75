import type { Invoice } from './records';

/** An invoice as the server gives it, with decimals as text. */
export const anInvoice = (changes: Partial<Invoice> = {}): Invoice => ({
  id: 7,
  invoice_number: 'INV-0007',
  status: 'sent',
  from_name: 'Ines Halvorsen',
  from_email: 'ines.halvorsen@tarnfield.com',
  to_name: 'Ardle Harbour Authority',
  to_email: '',
  to_address: '',
  to_phone: '',
  hourly_rate: '72.00',
  discount_type: 'none',
  discount_value: '0.00',
  discount_amount: '0.00',
  subtotal: '180.00',
  total: '180.00',
  payment_details: 'Tarn Valley Bank\nAccount 4471 0293',
  notes: '',
  issue_date: '2026-03-12',
  due_date: '',
  items: [{ description: 'Workshop', hours: '2.50', rate: '72.00', amount: '180.00' }],
  ...changes,
});
