import { Table, Trash2 } from 'lucide-react';
import { type KeyboardEvent, useState } from 'react';
import { cn, DecimalInput, FieldError, IconButton, Input } from '../../core/controls';
import { formatMoney } from '../../core/text/money';
import { CAPTION } from './controls';
import { type InvoiceFault, type InvoiceForm, type InvoiceFormLine, lineAmount } from './form';

/** In a small window the description has a row of its own. */
const COLUMNS =
  'grid grid-cols-[minmax(0,1fr)_90px_90px_95px_32px] items-center gap-2 max-sm:grid-cols-[repeat(3,minmax(0,1fr))_32px] max-sm:*:first:col-span-full';

/**
 * Enter leads from field to field, as in a table, and from the last one to the button for another line: what is typed next would
 * join the last number. Tab leads from the end of a line to the next one: the button between takes no words, and a blank would
 * press it.
 */
function leadOn(event: KeyboardEvent<HTMLElement>): void {
  const { key, shiftKey, target, currentTarget: list } = event;
  const fields = [...list.querySelectorAll('input')];
  const at = fields.indexOf(target as HTMLInputElement);
  const next = fields[at + 1];
  if (at < 0) return;
  if (key === 'Enter') {
    event.preventDefault();
    (next ?? list.closest('section')?.querySelector('button'))?.focus();
  } else if (key === 'Tab' && !shiftKey && next && next.closest('li') !== fields[at]?.closest('li')) {
    event.preventDefault();
    next.focus();
    next.select();
  }
}

interface LineProps {
  line: InvoiceFormLine;
  /** Its place, from 1. */
  number: number;
  /** What is wrong with it. */
  fault?: InvoiceFault;
  onChange(changes: Partial<InvoiceFormLine>): void;
  onRemove(button: HTMLElement): void;
}

function Line({ line, number, fault, onChange, onRemove }: LineProps) {
  const amount = formatMoney(lineAmount(line));
  const wrong = (part: keyof InvoiceFormLine) => fault?.part === part || undefined;
  return (
    <li className={COLUMNS}>
      <Input
        dense
        aria-invalid={wrong('description')}
        aria-label={`Description of line ${number}`}
        placeholder="Task name"
        value={line.description}
        onChange={(event) => onChange({ description: event.currentTarget.value })}
      />
      <DecimalInput
        aria-label={`Hours of line ${number}`}
        aria-invalid={wrong('hours')}
        value={line.hours}
        onChange={(hours) => onChange({ hours })}
        className="text-right"
      />
      <DecimalInput
        aria-label={`Rate of line ${number}`}
        aria-invalid={wrong('rate')}
        value={line.rate}
        onChange={(rate) => onChange({ rate })}
        className="text-right"
      />
      <span className="truncate text-right text-sm font-semibold tabular-nums" title={amount}>
        {amount}
      </span>
      <IconButton
        label={`Remove line ${number}`}
        onClick={(event) => onRemove(event.currentTarget)}
        className="text-faint hover:text-danger-ink"
      >
        <Trash2 />
      </IconButton>
      {fault && <FieldError className="col-span-full -mt-1 mb-1">{fault.text}</FieldError>}
    </li>
  );
}

interface KeyedLine {
  key: number;
  line: InvoiceFormLine;
}

function keyLines(before: readonly KeyedLine[], lines: readonly InvoiceFormLine[]): KeyedLine[] {
  let last = Math.max(0, ...before.map(({ key }) => key));
  return lines.map((line, index) => {
    const there = before[index];
    // One that was changed is another object in the same place.
    const changed = there && !lines.includes(there.line) ? there : undefined;
    const known = before.find((one) => one.line === line) ?? changed;
    return { line, key: known?.key ?? ++last };
  });
}

/** Each line keeps its fields while others come and go: whoever was writing in one goes on there. */
function useKeyedLines(lines: readonly InvoiceFormLine[]): readonly KeyedLine[] {
  const [keyed, setKeyed] = useState(() => keyLines([], lines));
  const isSame = keyed.length === lines.length && keyed.every(({ line }, index) => line === lines[index]);
  if (isSame) return keyed;
  const now = keyLines(keyed, lines);
  setKeyed(now);
  return now;
}

interface LineItemsProps {
  form: InvoiceForm;
  fault?: InvoiceFault;
  onChange(changes: Pick<InvoiceForm, 'items'>): void;
  onRemove(index: number): void;
}

export function LineItems({ form, fault, onChange, onRemove }: LineItemsProps) {
  const { items, project_id } = form;
  const lines = useKeyedLines(items);

  function remove(index: number, button: HTMLElement): void {
    // The button that was pressed goes as well: the keyboard goes on from that of the next line, or the one that adds a line.
    const next = button.closest('li')?.nextElementSibling ?? button.closest('section');
    next?.querySelector('button')?.focus();
    onRemove(index);
  }

  if (items.length === 0)
    return (
      <div className="flex flex-col items-center gap-2 rounded-lg border border-dashed border-edge px-6 py-7 text-center text-sm text-quiet">
        <Table className="size-5 text-faint" />
        {project_id === null
          ? 'Select a project to auto-fill, or add items manually'
          : 'No tasks found. Add items manually.'}
      </div>
    );
  return (
    <div className="space-y-2">
      <div className={cn(COLUMNS, CAPTION)} aria-hidden>
        <span>Description</span>
        <span className="text-right">Hours</span>
        <span className="text-right">Rate</span>
        <span className="text-right">Amount</span>
      </div>
      <ul className="space-y-2" onKeyDown={leadOn}>
        {lines.map(({ key, line }, index) => (
          <Line
            key={key}
            line={line}
            number={index + 1}
            fault={fault?.line === index ? fault : undefined}
            onChange={(changes) => onChange({ items: items.with(index, { ...line, ...changes }) })}
            onRemove={(button) => remove(index, button)}
          />
        ))}
      </ul>
    </div>
  );
}
