/*
 * Renders the invoicing list, detail and editor views around one live hook and checks them through
 * roles, labels and keys. `Screen` chooses the view from the hook's state and leaves the hook's
 * result in the module variable `invoicing`, through which the tests open invoices and read the
 * form back. `open` has to run before `invoicing` is used, because only a render assigns it.
 * Lookups by `getBy` also check that there is just one match, since they throw on none and on two.
 */
import { act, fireEvent, render, screen, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { MemoryRouter } from 'react-router';
import { beforeEach, expect, it, vi } from 'vitest';
import { fire } from '../../core/events';
import { toast } from '../../core/toast';
import { WriteOn } from '../../core/window/WriteOn';
import { anInvoice } from './fixtures';
import { InvoiceDetailView } from './InvoiceDetailView';
import { InvoiceEditorView } from './InvoiceEditorView';
import { InvoiceListView } from './InvoiceListView';
import type { Invoice } from './records';
import { useInvoicing } from './use-invoicing';

/**
 * Each render assigns this anew, so tests read it through the variable after an `act`. A copy
 * taken earlier would still show the state of its own render.
 */
let invoicing: ReturnType<typeof useInvoicing>;

function Screen() {
  invoicing = useInvoicing();
  const { view, selectedInvoice } = invoicing;
  // The editor goes first: while `view` is 'create', a selected invoice makes no difference.
  if (view === 'create') return <InvoiceEditorView invoicing={invoicing} />;
  if (selectedInvoice) return <InvoiceDetailView invoice={selectedInvoice} invoicing={invoicing} />;
  return <InvoiceListView invoicing={invoicing} />;
}

/** Opens the screen with these invoices as they were kept of the last visit. */
function open(...invoices: Invoice[]) {
  const keep = (name: string, data: unknown) =>
    localStorage.setItem(`invoicing_${name}`, JSON.stringify({ data, ts: Date.now() }));
  // These figures do not follow from the invoices passed in: `open()` without any still keeps a
  // total of 2.
  keep('stats', { total: 2, sent: 1, paid: 1, total_earned: 1234.5 });
  keep('invoices', invoices);
  render(<Screen />, { wrapper: MemoryRouter });
}

beforeEach(() => {
  // The event goes before the clearing, so that anything a listener stores in answer to it is
  // cleared as well.
  fire('workspace:changed');
  localStorage.clear();
});

it('offers no change of an invoice that is settled', () => {
  open(anInvoice({ status: 'approved' }), anInvoice({ id: 8, invoice_number: 'INV-0008' }));
  // Opens the menu by keyboard, reads its entries and closes it again. Left open, it would be a
  // second menu at the next call, and `getByRole('menu')` would throw.
  const entries = (number: string) => {
    fireEvent.keyDown(screen.getByRole('button', { name: `Actions for ${number}` }), { key: 'Enter' });
    const names = screen.getAllByRole('menuitem').map(({ textContent }) => textContent);
    fireEvent.keyDown(screen.getByRole('menu'), { key: 'Escape' });
    return names;
  };
  expect(entries('INV-0007')).toEqual(['View', 'Download PDF']);
  expect(entries('INV-0008')).toEqual(['View', 'Download PDF', 'Edit', 'Delete']);
});

it('opens an invoice by its number and by a click on its row, but not by one on its menu', () => {
  open(anInvoice());
  const isOpen = () => invoicing.selectedInvoice !== null;
  // The button lies in the row, so its click bubbles up to where a click opens the invoice.
  fireEvent.click(screen.getByRole('button', { name: 'Actions for INV-0007' }));
  expect(isOpen()).toBe(false);
  fireEvent.click(screen.getByRole('link', { name: 'INV-0007' }));
  expect(isOpen()).toBe(true);
  // Back to the list, or the last check would hold from the click on the number. `void` drops the
  // result, so that `act` has no promise to wait for.
  act(() => void invoicing.closeInvoiceDetail());
  fireEvent.click(screen.getByText('Ardle Harbour Authority'));
  expect(isOpen()).toBe(true);
});

it.each([
  ['Search invoices', 'nobody'],
  ['Min amount', '1,250'],
])('leads back from filters that leave nothing: %s', (filter, value) => {
  open(anInvoice());
  expect(screen.getByText('$1234.50')).toBeTruthy();
  fireEvent.change(screen.getByLabelText(filter), { target: { value } });
  expect(screen.getByText('No invoices match your filters')).toBeTruthy();
  fireEvent.click(screen.getByRole('button', { name: 'Clear filters' }));
  expect(screen.getByText('Ardle Harbour Authority')).toBeTruthy();
});

it('shows of an invoice only what it has', () => {
  open();
  const show = (invoice: Invoice) => act(() => void invoicing.openInvoiceDetail(invoice));
  const headings = () => screen.getAllByRole('heading', { level: 3 }).map(({ textContent }) => textContent);
  // Blank payment details lose their heading altogether, and a discount of '12.5' is shown as
  // '-$12.50'.
  show(anInvoice({ payment_details: '', discount_amount: '12.5', to_phone: '+44 300 555' }));
  expect(headings()).toEqual(['From', 'To', 'Issue Date']);
  expect(screen.getByText('-$12.50')).toBeTruthy();
  expect(screen.getByText('2.50')).toBeTruthy();
  expect(screen.queryByText('+44 300 555')).toBeNull();
  // Shown without closing the first one, so nothing of that may remain. The fixture's own payment
  // details are back, and its discount leaves no row.
  show(anInvoice({ due_date: '2026-04-11', project: { title: 'River board' }, notes: 'Thank you' }));
  expect(headings()).toEqual(['From', 'To', 'Issue Date', 'Due Date', 'Project', 'Payment Details', 'Notes']);
  expect(screen.queryByText('Discount')).toBeNull();
});

it('takes dates from one calendar at a time, and none too early', () => {
  // Without fake timers only the date is replaced, and timeouts go on in real time.
  vi.setSystemTime(new Date('2026-03-12T12:00:00Z'));
  open();
  act(() => invoicing.openInvoiceEdit(anInvoice({ issue_date: '2026-02-27' })));
  const issue = screen.getByRole('button', { name: /Issue Date/ });
  const due = screen.getByRole('button', { name: /Due Date/ });
  const day = (name: string) => screen.getByRole<HTMLButtonElement>('button', { name });

  fireEvent.click(issue);
  expect(screen.getByText('February 2026')).toBeTruthy();
  // The 28th is later than the invoice's issue date of the 27th, but earlier than the 12 March
  // that the clock shows, and cannot be chosen.
  expect(day('Saturday, February 28, 2026').disabled).toBe(true);
  fireEvent.click(due);
  expect(screen.getAllByRole('dialog')).toHaveLength(1);
  // For the due date the issue date is the limit, not today: the 26th is refused, while the 27th
  // is taken below although it is past as well.
  expect(day('Thursday, February 26, 2026').disabled).toBe(true);
  expect(document.activeElement).toBe(day('Friday, February 27, 2026'));
  // A press outside, without a click, must leave the calendar there: the next line still finds its
  // day.
  fireEvent.pointerDown(screen.getByLabelText('Notes'));
  fireEvent.click(day('Friday, February 27, 2026'));
  expect(screen.queryByRole('dialog')).toBeNull();
  expect(within(due).getByText('Feb 27, 2026')).toBeTruthy();
  vi.useRealTimers();
});

it('takes no date from the blank of a note that is written on over its calendar', async () => {
  open();
  render(<WriteOn />);
  act(() => invoicing.openInvoiceEdit(anInvoice({ due_date: undefined, notes: '' })));
  const notes = screen.getByLabelText<HTMLTextAreaElement>('Notes');
  await userEvent.type(notes, 'Deliver');
  await userEvent.click(screen.getByRole('button', { name: /Due Date/ }));
  // The text begins with a blank, which presses a button that has the focus. Were it to reach a
  // day in the calendar, that day would become the due date.
  await userEvent.keyboard(' by 10');
  expect(notes.value).toBe('Deliver by 10');
  expect(invoicing.form.due_date).toBe('');
});

it('keeps the keyboard among the lines when one is removed', () => {
  open();
  act(() => invoicing.openInvoiceEdit(anInvoice()));
  fireEvent.click(screen.getByRole('button', { name: 'Add Item' }));
  const focusAfterRemoving = (line: number) => {
    const button = screen.getByRole('button', { name: `Remove line ${line}` });
    // `fireEvent.click` does not move the focus as a real click would, so the button is given it
    // first.
    button.focus();
    fireEvent.click(button);
    return document.activeElement?.getAttribute('aria-label') ?? document.activeElement?.textContent;
  };
  expect([focusAfterRemoving(1), focusAfterRemoving(1)]).toEqual(['Remove line 1', 'Add Item']);
});

it('leads by Tab through the lines, and back over the buttons that remove them', async () => {
  open();
  const line = { hours: '1', rate: '72' };
  const items = ['Boats', 'Oars'].map((description) => ({ ...line, description }));
  act(() => invoicing.openInvoiceEdit(anInvoice({ items })));
  await userEvent.click(screen.getByLabelText('Rate of line 1'));
  await userEvent.tab();
  // Tab has passed over the remove button to the next description and selected its text, so
  // 'Ropes' replaces 'Oars' instead of being added to it.
  await userEvent.keyboard('Ropes');
  expect(invoicing.form.items[1]?.description).toBe('Ropes');
  await userEvent.tab({ shift: true });
  expect(document.activeElement).toBe(screen.getByRole('button', { name: 'Remove line 1' }));
});

it('leads by Enter through the fields of the lines, and on to another line', async () => {
  open();
  const items = ['Boats', 'Oars'].map((description) => ({ hours: '1', rate: '72', description }));
  act(() => invoicing.openInvoiceEdit(anInvoice({ items })));
  await userEvent.click(screen.getByLabelText('Description of line 1'));
  // In hours and rate the typed number replaces the old one: '1' becomes '3', not '13'. The two
  // Enters after 68 lead on to a third line, where 'Sails' is written.
  await userEvent.keyboard('{Enter}3{Enter}40{Enter} and ropes{Enter}5{Enter}68{Enter}{Enter}Sails');
  expect(invoicing.form.items).toMatchObject([
    { description: 'Boats', hours: '3', rate: '40' },
    { description: expect.stringContaining('Oars'), hours: '5', rate: '68' },
    { description: 'Sails' },
  ]);
});

it('removes one line at a double click, and offers it back', async () => {
  // The spy still calls through. It is there to get at the third argument, the function that takes
  // the removal back.
  const offer = vi.spyOn(toast, 'undo');
  open();
  const line = { hours: '1', rate: '72' };
  const items = ['Boats', 'Oars'].map((description) => ({ ...line, description }));
  act(() => invoicing.openInvoiceEdit(anInvoice({ items })));
  const lines = () => invoicing.form.items.map(({ description }) => description);
  const oars = screen.getByLabelText<HTMLInputElement>('Description of line 2');
  await userEvent.dblClick(screen.getByRole('button', { name: 'Remove line 1' }));
  expect(lines()).toEqual(['Oars']);
  act(() => offer.mock.lastCall?.[2]());
  expect(lines()).toEqual(['Boats', 'Oars']);
  // Whoever was writing in the other line goes on there.
  fireEvent.change(oars, { target: { value: 'Oars and ropes' } });
  expect(lines()).toEqual(['Boats', 'Oars and ropes']);
  expect(screen.getByLabelText('Description of line 2')).toBe(oars);
});

it('says below a field why the invoice is not sent, and leads there', () => {
  open();
  act(() => invoicing.openInvoiceEdit(anInvoice()));
  const hours = screen.getByLabelText<HTMLInputElement>('Hours of line 1');
  fireEvent.change(hours, { target: { value: '0' } });
  fireEvent.click(screen.getByRole('button', { name: 'Update Invoice' }));
  expect(screen.getByRole('alert').textContent).toBe('Line item 1: hours must be greater than 0');
  expect(document.activeElement).toBe(hours);
  // A change of the field takes the message away without another try to send, and the form holds
  // the amount without its comma.
  fireEvent.change(hours, { target: { value: '1,250' } });
  expect(screen.queryByRole('alert')).toBeNull();
  expect(invoicing.form.items[0]?.hours).toBe('1250');
});

it.each(['Notes', 'Payment Details *'])('keeps the numbers of a list that is pasted into "%s"', (name) => {
  open();
  act(() => invoicing.openInvoiceEdit(anInvoice()));
  // Nothing is really inserted: the mock only records the text that the field would be given.
  document.execCommand = vi.fn();
  const copied: Record<string, string> = {
    'text/plain': 'Layout\nProofs, see 1.',
    'text/html': '<ol><li>Layout</li><li>Proofs, see 1.</li></ol>',
  };
  const clipboardData = { getData: (type: string) => copied[type] };
  fireEvent.paste(screen.getByRole('textbox', { name }), { clipboardData });
  expect(document.execCommand).toHaveBeenCalledWith('insertText', false, '1. Layout\n2. Proofs, see 1.');
});

it('leaves the caret where a sign was refused', async () => {
  open();
  act(() => invoicing.openInvoiceEdit(anInvoice({ to_phone: '+44 300' })));
  const phone = screen.getByLabelText<HTMLInputElement>('Phone');
  // The caret stands after '+44 '. The 'x' is refused and '12' follows at the same place; had the
  // refusal sent the caret to the end, this would read '+44 30012'.
  await userEvent.type(phone, 'x12', { initialSelectionStart: 4, initialSelectionEnd: 4 });
  expect(phone.value).toBe('+44 12300');
});

it.each([
  ['before any field', undefined, 'Name *'],
  ['after an empty field', 'Address', 'Address'],
])('goes on, after a press on the heading %s, in the right one', async (_, left, meant) => {
  render(
    <>
      <WriteOn />
      <h1 tabIndex={-1}>New Invoice</h1>
    </>,
  );
  open();
  act(() => void invoicing.openInvoiceCreate());
  if (left) await userEvent.click(screen.getByLabelText(left));
  await userEvent.click(screen.getByText('New Invoice'));
  await userEvent.keyboard('K');
  expect(document.activeElement).toBe(screen.getByLabelText(meant));
});

it('writes nothing into the name that was typed beside an amount', async () => {
  render(<WriteOn />);
  open();
  act(() => void invoicing.openInvoiceCreate());
  await userEvent.type(screen.getByLabelText('Name *'), 'Ardle');
  const rate = screen.getByLabelText('Hourly Rate ($) *');
  await userEvent.type(rate, '68');
  // Now no field has the focus. The '5' may neither be added to the name, as 'Ardle5', nor change
  // the rate.
  act(() => rate.blur());
  await userEvent.keyboard('5');
  expect(invoicing.form).toMatchObject({ to_name: 'Ardle', hourly_rate: '68' });
});
