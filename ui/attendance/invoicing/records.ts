/** The billing invoices of the employee API. The server owns them: it numbers them and works out their amounts. */

export type InvoiceStatus = 'draft' | 'sent' | 'approved' | 'paid' | 'rejected' | 'overdue';

export type DiscountType = 'none' | 'percentage' | 'fixed';

/** An amount, a rate or hours: some come as a number, some as text. */
export type ServerDecimal = number | string;

export interface InvoiceLineItem {
  description: string;
  hours: ServerDecimal;
  rate: ServerDecimal;
  amount?: ServerDecimal;
  /** The task whose time the line bills. */
  task_id?: number;
}

export interface Invoice {
  id: number;
  invoice_number: string;
  /** The server may not have given it one yet. */
  status?: InvoiceStatus;
  /** The employee who wrote it. */
  from_name: string;
  from_email?: string;
  to_name: string;
  to_email?: string;
  to_address?: string;
  to_phone?: string;
  /** The rate of new lines. */
  hourly_rate: ServerDecimal;
  discount_type: DiscountType;
  /** Percent or dollars. */
  discount_value: ServerDecimal;
  discount_amount?: ServerDecimal;
  subtotal: ServerDecimal;
  total: ServerDecimal;
  payment_details: string;
  notes?: string;
  /** Days, as YYYY-MM-DD. */
  issue_date: string;
  due_date?: string;
  project_id?: number;
  project?: { title: string };
  items: InvoiceLineItem[];
}

/** What an employee writes of an invoice. Keys without a value are left out. */
export interface InvoiceInput {
  to_name: string;
  to_email?: string;
  to_address?: string;
  to_phone?: string;
  hourly_rate: number;
  discount_type: DiscountType;
  discount_value: number;
  payment_details: string;
  notes?: string;
  issue_date: string;
  due_date?: string;
  project_id?: number;
  items: { description: string; hours: number; rate: number; task_id?: number }[];
}

export interface InvoiceStats {
  total: number;
  sent: number;
  paid: number;
  total_earned: ServerDecimal;
}

export interface InvoiceListPage {
  data: Invoice[];
  current_page: number;
  last_page: number;
}

export interface BillableProject {
  id: number;
  title: string;
}

/** A finished task with the hours that can be billed for it. */
export interface ProjectTimeTask {
  id: number;
  title: string;
  hours: ServerDecimal;
}

/** What is paid or agreed to is no longer changed. */
export const isSettled = ({ status }: Invoice): boolean => status === 'paid' || status === 'approved';
