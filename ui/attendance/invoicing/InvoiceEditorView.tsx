/*
 * Lets the employee write a new invoice or change an existing one. The form lives in invoicing;
 * each field shows its value from there and sends back a partial change, so the sections share one
 * state without knowing each other. Totals are worked out from the form at each render. Saving
 * runs through the submit event of the form, and a fault that comes back is shown at its field, at
 * its line, or in the footer when it belongs to neither.
 */
import { Plus } from 'lucide-react';
import { type ReactNode, useRef } from 'react';
import { flushSync } from 'react-dom';
import {
  Button,
  Checked,
  DecimalInput,
  Dots,
  FieldError,
  FilteredInput,
  Form,
  Input,
  Select,
  TextArea,
} from '../../core/controls';
import { formatMoney } from '../../core/text/money';
import { leftField } from '../../core/window/layers';
import { useWriteOn } from '../../core/window/use-write-on';
import { Captioned, InvoiceTotals } from './controls';
import { DateFields } from './DateFields';
import { isSameForm } from './draft';
import {
  emptyInvoiceForm,
  type InvoiceForm,
  invoiceTotals,
  sanitizeEmailInput,
  sanitizePhoneInput,
  withDiscountValue,
  withHourlyRate,
} from './form';
import { LineItems } from './LineItems';
import type { DiscountType } from './records';
import type { Invoicing } from './use-invoicing';

/**
 * The frame that the parts of the editor share: a title with a mark, an optional aside, and the
 * fields below.
 */
interface SectionProps {
  title: string;
  /** Stands beside the title. */
  aside?: ReactNode;
  children: ReactNode;
}

function Section({ title, aside, children }: SectionProps) {
  return (
    <section className="space-y-4">
      <header className="flex min-h-7 items-center gap-2">
        <span className="h-4 w-0.75 rounded-full bg-brand" />
        <h2 className="text-base font-semibold">{title}</h2>
        {aside}
      </header>
      {children}
    </section>
  );
}

/**
 * What a section needs of the editor. Sections get these instead of the whole of invoicing, so
 * they can read and change the form but not save or leave it.
 */
interface FormProps {
  form: InvoiceForm;
  /** What is wrong with a field. */
  errorOf(field: keyof InvoiceForm): string | false;
  /**
   * Takes just the fields that change; the others keep their values.
   */
  change(changes: Partial<InvoiceForm>): void;
}

/**
 * Email and phone pass through a filter as they are typed, so the form receives the text that the
 * filter leaves. Name and address are taken as they are.
 */
function BillTo({ form, errorOf, change }: FormProps) {
  // Used for two things: as the field that typing may go to, and as the way to the form element
  // around it.
  const name = useRef<HTMLInputElement>(null);
  // An invoice begins with its name. Once there is more, nobody can tell which field a key is meant for.
  const isBeginning = isSameForm({ ...form, to_name: '' }, emptyInvoiceForm());
  // Whoever has been in a field goes on there, though nothing stands in it yet.
  const hasBegun = () => name.current?.form?.contains(leftField() ?? null);
  // The name is blanked before the comparison, so typing it does not end the beginning: a form
  // with just the name "Acme" still counts, one with an address does not. With undefined there is
  // no field to write on in. The check for the heading and for a field left earlier is made when a
  // key is pressed, since neither causes a render.
  useWriteOn(isBeginning ? name : undefined, (pressed) => pressed.matches('h1') && !hasBegun());
  return (
    <div className="grid grid-cols-2 gap-4 max-sm:grid-cols-1">
      <Captioned label="Name *" error={errorOf('to_name')}>
        <Input
          ref={name}
          dense
          placeholder="Company or client name"
          value={form.to_name}
          onChange={(event) => change({ to_name: event.currentTarget.value })}
        />
      </Captioned>
      <Captioned label="Email" error={errorOf('to_email')}>
        <FilteredInput
          dense
          inputMode="email"
          placeholder="accounts@company.com"
          value={form.to_email}
          filter={sanitizeEmailInput}
          onChange={(to_email) => change({ to_email })}
        />
      </Captioned>
      <Captioned label="Address">
        <TextArea
          grows
          rows={1}
          // As high as the fields beside it.
          className="py-1.25"
          placeholder="Street address, city"
          value={form.to_address}
          onChange={(event) => change({ to_address: event.currentTarget.value })}
        />
      </Captioned>
      <Captioned label="Phone" error={errorOf('to_phone')}>
        <FilteredInput
          dense
          type="tel"
          placeholder="+1 234 567 890"
          value={form.to_phone}
          filter={sanitizePhoneInput}
          onChange={(to_phone) => change({ to_phone })}
        />
      </Captioned>
    </div>
  );
}

/** Disabled, the button keeps its colour and pales. */
const DIMMED =
  'disabled:pointer-events-auto disabled:cursor-not-allowed disabled:bg-brand disabled:text-white disabled:opacity-50';

/**
 * The order here is the order of the options. Discount tells "none" and "percentage" apart by name
 * and treats what remains as an amount in dollars, so a further kind would need its own sign
 * there.
 */
const DISCOUNTS: { value: DiscountType; label: string }[] = [
  { value: 'none', label: 'None' },
  { value: 'percentage', label: 'Percentage' },
  { value: 'fixed', label: 'Fixed' },
];

/**
 * The value field is there just while a kind of discount is chosen. Choosing a kind sends the kind
 * alone, while a typed value goes through withDiscountValue, which is given the form as well and
 * returns the changes to make.
 */
function Discount({ form, errorOf, change }: FormProps) {
  return (
    <div className="min-w-0 flex-1">
      <Captioned label="Discount">
        <Select
          value={form.discount_type}
          onChange={(event) => change({ discount_type: event.currentTarget.value as DiscountType })}
          className="max-w-40"
        >
          {DISCOUNTS.map(({ value, label }) => (
            <option key={value} value={value}>
              {label}
            </option>
          ))}
        </Select>
      </Captioned>
      {form.discount_type !== 'none' && (
        <Checked error={errorOf('discount_value')}>
          <span className="relative mt-2 block max-w-40">
            <DecimalInput
              aria-label="Discount value"
              value={form.discount_value}
              onChange={(text) => change(withDiscountValue(form, text))}
              className="pr-8"
            />
            <span className="pointer-events-none absolute top-1.5 right-2.5 text-sm text-faint">
              {form.discount_type === 'percentage' ? '%' : '$'}
            </span>
          </span>
        </Checked>
      )}
    </div>
  );
}

interface EditorProps {
  invoicing: Invoicing;
}

/**
 * The hourly rate goes through withHourlyRate with the whole form, not straight into its field.
 * The project is handed to chooseProject instead of change, and the note about loading tasks is
 * shown while projectTimeLoading is set.
 */
function Details({ invoicing, errorOf }: EditorProps & Pick<FormProps, 'errorOf'>) {
  // A select knows nothing but text, so the project id is turned both ways: null is shown as the
  // empty option, and choosing "12" passes the number 12, while the empty option passes null.
  const { form, projects, projectTimeLoading, changeInvoiceForm: change, chooseProject } = invoicing;
  return (
    <>
      <div className="grid grid-cols-3 gap-4 max-sm:grid-cols-1">
        <DateFields form={form} onChange={change} />
        <Captioned label="Hourly Rate ($) *" error={errorOf('hourly_rate')}>
          <DecimalInput value={form.hourly_rate} onChange={(text) => change(withHourlyRate(form, text))} />
        </Captioned>
      </div>
      <Captioned label="Project">
        <Select
          value={form.project_id ?? ''}
          onChange={({ currentTarget: { value } }) => chooseProject(value ? Number(value) : null)}
        >
          <option value="">Select a project (optional)</option>
          {projects.map(({ id, title }) => (
            <option key={id} value={id}>
              {title}
            </option>
          ))}
        </Select>
      </Captioned>
      {projectTimeLoading && (
        <p className="flex items-center gap-2 text-xs text-quiet" role="status">
          <Dots className="size-3.5 text-brand" />
          Loading tasks...
        </p>
      )}
    </>
  );
}

/** Stays in sight at any length of the invoice. */
function Footer({ invoicing }: EditorProps) {
  // A fault is shown here if it names neither a field nor a line, as it would otherwise have no
  // place. The line is compared with undefined because 0 is a line too, the first one. The button
  // waits for a name that is more than spaces and for at least one item; other faults come to
  // light on submitting. requestSubmit fires the submit event, which a plain submit() would skip,
  // and saveInvoice with it.
  const { form, fault, editingInvoice, saving, leaveEditor } = invoicing;
  const name = editingInvoice ? 'Update Invoice' : 'Submit Invoice';
  return (
    <footer className="sticky -bottom-4 z-sticky -mx-6 -mb-6 flex flex-wrap items-center gap-2 rounded-b-lg border-t border-line bg-surface px-6 py-4">
      {fault && !fault.field && fault.line === undefined && (
        <FieldError className="mt-0 w-full">{fault.text}</FieldError>
      )}
      <p className="mr-auto flex min-w-0 items-baseline gap-2 text-lg">
        <span className="text-sm text-quiet">Total</span>
        <output className="truncate font-semibold">{formatMoney(invoiceTotals(form).invoiceTotal)}</output>
      </p>
      <Button variant="outline" onClick={leaveEditor}>
        Cancel
      </Button>
      <Button
        working={saving}
        disabled={!form.to_name.trim() || form.items.length === 0}
        // A button of its own kind would also send the invoice on Enter.
        onClick={({ currentTarget }) => currentTarget.form?.requestSubmit()}
        className={saving ? 'opacity-50' : DIMMED}
      >
        {saving ? 'Submitting...' : name}
      </Button>
    </footer>
  );
}

/**
 * Brings the sections together and gives them the same form and the same change function. The
 * items, the discount and the footer therefore agree at every key pressed.
 */
export function InvoiceEditorView({ invoicing }: EditorProps) {
  const { form, fault, changeInvoiceForm: change, saveInvoice } = invoicing;
  // There is one fault at a time, so at most one field gets a text; the others get false, which
  // shows nothing.
  const errorOf = (field: keyof InvoiceForm) => fault?.field === field && fault.text;
  // Derived from the form and not stored, so there is no total that could fall behind a changed
  // line.
  const { invoiceSubtotal, invoiceDiscountAmount, invoiceTotal } = invoiceTotals(form);
  const { items, hourly_rate } = form;
  // The new line copies the hourly rate as it stands now and belongs to no task. It must go to the
  // end, as the button looks for it in the last place of the list.
  const addItem = () =>
    change({ items: [...items, { description: '', hours: '0', rate: hourly_rate, task_id: null }] });
  return (
    <Form onSubmit={saveInvoice} className="mx-auto max-w-175 space-y-7 rounded-lg border border-line p-6">
      <Section title="Bill To">
        <BillTo {...{ form, errorOf, change }} />
      </Section>
      <Section title="Details">
        <Details {...{ invoicing, errorOf }} />
      </Section>
      <Section
        title="Line Items"
        aside={
          <>
            {items.length > 0 && (
              <span className="rounded-full bg-ground px-2 text-xs leading-5 text-quiet">{items.length}</span>
            )}
            <Button
              variant="outline"
              size="sm"
              onClick={({ currentTarget }) => {
                // React would otherwise render after the handler, and the last line found below
                // would still be the one before the new line, or none at all in an empty list.
                flushSync(addItem);
                // The new line is what the employee goes on with.
                currentTarget.closest('section')?.querySelector<HTMLElement>('li:last-child input')?.focus();
              }}
              className="ml-auto"
            >
              <Plus />
              Add Item
            </Button>
          </>
        }
      >
        <LineItems form={form} fault={fault} onChange={change} onRemove={invoicing.removeLine} />
      </Section>
      <div className="flex flex-wrap items-start gap-6 rounded-lg bg-ground p-4">
        <Discount {...{ form, errorOf, change }} />
        <InvoiceTotals
          subtotal={invoiceSubtotal}
          discount={invoiceDiscountAmount}
          total={invoiceTotal}
          className="min-w-55"
        />
      </div>
      <Section title="Payment & Notes">
        <Captioned label="Payment Details *" error={errorOf('payment_details')}>
          <TextArea
            rows={3}
            placeholder={'Bank: ABC Bank\nAccount: 1234567890\nIBAN: PK36SCBL...'}
            value={form.payment_details}
            onChange={(event) => change({ payment_details: event.currentTarget.value })}
          />
        </Captioned>
        <Captioned label="Notes">
          <TextArea
            rows={2}
            placeholder="Additional notes for the recipient (optional)"
            value={form.notes}
            onChange={(event) => change({ notes: event.currentTarget.value })}
          />
        </Captioned>
      </Section>
      <Footer invoicing={invoicing} />
    </Form>
  );
}
