/** The controls that the forms of a meeting share. */
import { ChevronDown } from 'lucide-react';
import { type ComponentProps, type KeyboardEvent, type ReactNode, useRef, useState } from 'react';
import {
  Checked,
  cn,
  FieldName,
  Input,
  MenuRow,
  openByName,
  Popover,
  PopoverContent,
  PopoverTrigger,
} from '../../core/controls';
import { useValueCursor } from '../../core/controls/value-cursor';
import { PeoplePicker, PersonChip, type PersonOption, useCompanyEmployees } from '../../core/people';

/**
 * `required` only adds the star to the visible name. Enforcing it is left to the controls inside
 * or to the form.
 */
interface FieldGroupProps {
  label: string;
  required?: boolean;
  className?: string;
  children: ReactNode;
}

/** Several controls under one name. */
export function FieldGroup({ label, required, className, children }: FieldGroupProps) {
  // The accessible name is the bare label; the star appears only in the paragraph.
  return (
    <fieldset aria-label={label} className={cn('min-w-0', className)}>
      <p className="mb-1.5 text-sm font-medium">
        <FieldName>{required ? `${label} *` : label}</FieldName>
      </p>
      {children}
    </fieldset>
  );
}

/**
 * V is inferred from the choices and the value. NoInfer keeps the handler from taking part, so a
 * handler that accepts more cannot widen the type.
 */
interface SwitcherProps<V extends string> {
  choices: readonly (readonly [value: V, label: ReactNode])[];
  value: V;
  onChange(value: NoInfer<V>): void;
}

/**
 * Holds no state: the pressed button follows from `value`, and a click on it reports the same
 * value again. The buttons are of type "button" so that they do not submit the form around them.
 */
export function Switcher<V extends string>({ choices, value, onChange }: SwitcherProps<V>) {
  return (
    <div className="flex w-fit rounded-md bg-ground p-0.5 text-sm">
      {choices.map(([choice, label]) => (
        <button
          key={choice}
          type="button"
          aria-pressed={choice === value}
          onClick={() => onChange(choice)}
          className="flex h-7 items-center gap-1.5 rounded-[5px] px-2.5 text-quiet transition-colors hover:text-ink aria-pressed:bg-surface aria-pressed:font-medium aria-pressed:text-ink aria-pressed:shadow-sm"
        >
          {label}
        </button>
      ))}
    </div>
  );
}

const twoDigits = (value: number) => String(value).padStart(2, '0');
/**
 * From 1 to 12, without a zero: midnight and noon are both shown as 12.
 */
const HOURS = Array.from({ length: 12 }, (_, n) => n + 1);
/**
 * From 0 to 55 in steps of five. A minute such as 7 matches no row, so none is marked as selected,
 * yet the button still shows 07.
 */
const MINUTES = Array.from({ length: 12 }, (_, n) => n * 5);

interface ClockPartProps {
  name: string;
  values: readonly number[];
  value: number;
  onChange(value: number): void;
  /** Returns whether the key is no part of a name in the list. */
  onType(event: KeyboardEvent): boolean;
}

/**
 * Draws the open list for one part of the clock. The cursor begins at the current value, and
 * choosing a row reports its number rather than the padded text.
 */
function ClockPartList({ name, values, value, onChange, onType }: ClockPartProps) {
  const { field, list, optionOf } = useValueCursor({
    items: values,
    keyOf: (one) => one,
    // Holds both spellings of a number: 5 is named "5, 05".
    nameOf: (one) => `${one}, ${twoDigits(one)}`,
    startAt: value,
    onChoose: onChange,
  });
  // onKeyDown stands after the spread props and so replaces the cursor's own handler, which is why
  // it has to call that itself. Keys that onType claims never reach the cursor.
  return (
    <div
      role="listbox"
      aria-label={name}
      tabIndex={0}
      {...field}
      {...list}
      onKeyDown={(event) => (onType(event) ? event.preventDefault() : field.onKeyDown(event))}
      className="outline-none"
    >
      {values.map((one) => {
        const option = optionOf(one);
        return (
          <MenuRow
            key={one}
            {...option}
            aria-selected={one === value}
            className={cn(option.className, 'tabular-nums', one === value && 'text-brand font-medium')}
          >
            {twoDigits(one)}
          </MenuRow>
        );
      })}
    </div>
  );
}

/**
 * Takes onChange out of the props so that the list gets a wrapped one, which closes the popover
 * before it reports the choice. A time typed as a whole goes through onType instead and does not
 * close it.
 */
function ClockPart({ onChange, ...part }: ClockPartProps) {
  const [isOpen, setOpen] = useState(false);
  const shown = twoDigits(part.value);
  return (
    <Popover open={isOpen} onOpenChange={setOpen}>
      <PopoverTrigger>
        <button
          type="button"
          aria-label={`${part.name} ${shown}`}
          onKeyDown={openByName}
          className="inline-grid h-8 w-11 place-items-center rounded-md border border-edge text-sm tabular-nums transition-colors hover:border-edge-hover aria-expanded:border-brand"
        >
          {shown}
        </button>
      </PopoverTrigger>
      <PopoverContent align="start" aria-label={part.name} className="h-50 w-14 scroll-bare">
        <ClockPartList
          {...part}
          onChange={(one) => {
            setOpen(false);
            onChange(one);
          }}
        />
      </PopoverContent>
    </Popover>
  );
}

interface TwelveHourTimePickerProps {
  /** "13:07". Minutes between the steps stay until others are chosen. */
  value: string;
  /**
   * Gets the whole clock in 24-hour form with two digits each, whichever part was changed.
   */
  onChange(clock: string): void;
  /** One button that changes between the two halves of the day, in place of one for each. */
  compact?: boolean;
}

/**
 * Splits a 24-hour clock into twelve-hour parts for display. Each control passes its new part with
 * the current others to `change`, which puts a full clock together again, so no part is stored
 * here.
 */
export function TwelveHourTimePicker({ value, onChange, compact }: TwelveHourTimePickerProps) {
  const [hour = 0, minute = 0] = value.split(':').map(Number);
  const half = hour < 12 ? 'AM' : 'PM';
  const other = half === 'AM' ? 'PM' : 'AM';
  // Accepts the hour in either form, because the remainder by 12 comes first: 12 AM gives 0 and
  // "00:..", 12 PM gives 12, and 13 with PM gives 1 + 12 = 13. That is why the callers below may
  // pass `hour` as it is.
  const change = (twelve: number, min: number, mark: string) =>
    onChange(`${twoDigits((twelve % 12) + (mark === 'PM' ? 12 : 0))}:${twoDigits(min)}`);
  // The remainder is 0 at midnight and noon, which has to be shown as 12; 13 becomes 1.
  const twelve = hour % 12 || 12;
  // A ref, since typing alone need not draw anything anew. The hour and minute lists share it.
  const typed = useRef({ text: '', at: 0 });
  /** Takes all of a time that is typed at one go, as "7:30 pm" or "19.30", in the list of its hours or minutes. */
  function type({ key, timeStamp }: KeyboardEvent, before = ''): boolean {
    // A key joins the earlier ones if it comes within a second of the last, otherwise the text
    // begins afresh. Keys with longer names, such as Enter or the arrows, empty it.
    const { text, at } = typed.current;
    const now = key.length === 1 ? (timeStamp - at < 1000 ? text : '') + key.toLowerCase() : '';
    typed.current = { text: now, at: timeStamp };
    // In the minute list `before` supplies the hour, so "30" is read as "7:30". The separator is
    // optional: "730" gives 7 and 30. As each key is tried, "1300" first sets 1:30 at its third
    // digit and then 13:00.
    const [, h, min, mark] = /^(\d\d?)[:.]?([0-5]\d)? ?([ap])?m?$/.exec(before + now) ?? [];
    // A bare hour is not enough, since it may be a search in the list; minutes or an a or p must
    // follow. Hours from 24 on are turned down.
    const isWhole = (min !== undefined || mark !== undefined) && Number(h) < 24;
    // Digits alone are left to the list. Once a separator follows them, as in "7:", the key
    // belongs to a time and is kept from the list.
    if (!isWhole) return /^\d+[:. ]/.test(now);
    // Without a mark, 0 and 13 to 23 can only be 24-hour times and are taken as typed. Other hours
    // keep the half now shown: "7:30" becomes 19:30 while PM is on. No mark also means that the
    // minutes were matched.
    const is24 = !mark && (Number(h) > 12 || Number(h) === 0);
    if (is24) onChange(`${h?.padStart(2, '0')}:${min}`);
    else change(Number(h), Number(min ?? 0), mark ? `${mark.toUpperCase()}M` : half);
    // The hour list gives up every key that completes a time. In the minute list plain digits,
    // such as "30", set the time and still go to the list, so that its cursor can follow.
    return !before || /\D/.test(now);
  }
  return (
    <div className="flex items-center gap-1">
      <ClockPart
        name="Hour"
        values={HOURS}
        value={twelve}
        onType={type}
        onChange={(one) => change(one, minute, half)}
      />
      <span className="text-faint">:</span>
      <ClockPart
        name="Minute"
        values={MINUTES}
        value={minute}
        onType={(event) => type(event, `${twelve}:`)}
        onChange={(one) => change(hour, one, half)}
      />
      {compact ? (
        <button
          type="button"
          title={`Switch to ${other}`}
          onClick={() => change(hour, minute, other)}
          className="ml-1 h-8 rounded-md border border-edge px-2.5 text-sm font-medium transition-colors hover:border-edge-hover hover:bg-sunken"
        >
          {half}
        </button>
      ) : (
        <span className="ml-1">
          <Switcher
            choices={[
              ['AM', 'AM'],
              ['PM', 'PM'],
            ]}
            value={half}
            onChange={(mark) => change(hour, minute, mark)}
          />
        </span>
      )}
    </div>
  );
}

/**
 * Shortcuts only: they write into the same value as the input beside them, which takes other
 * lengths too.
 */
const DURATIONS = [15, 30, 45, 60];

interface DurationFieldProps {
  label: string;
  /** As it was typed. */
  value: string;
  /**
   * Passes on the text of the input, so it can be empty while somebody is typing. Turning it into
   * a number is up to the caller.
   */
  onChange(minutes: string): void;
}

/**
 * The buttons and the input share one text. A button is pressed when its number, written out,
 * equals that text: "45" marks 45 min, while "90" marks none and stands only in the input.
 */
export function DurationField({ label, value, onChange }: DurationFieldProps) {
  return (
    <FieldGroup label={label} required>
      <Checked>
        <div className="flex items-center gap-1.5 max-sm:flex-wrap">
          {DURATIONS.map((minutes) => (
            <button
              key={minutes}
              type="button"
              aria-pressed={String(minutes) === value}
              onClick={() => onChange(String(minutes))}
              className="h-8 rounded-md border border-edge px-2.5 text-sm whitespace-nowrap transition-colors hover:border-edge-hover hover:bg-sunken aria-pressed:border-brand aria-pressed:bg-brand-tint aria-pressed:font-medium aria-pressed:text-brand"
            >
              {minutes} min
            </button>
          ))}
          <Input
            dense
            type="number"
            min={15}
            step={15}
            required
            aria-label="Duration in minutes"
            placeholder="Or enter custom duration..."
            value={value}
            onChange={(event) => onChange(event.currentTarget.value)}
            // Whoever scrolls the page with the pointer there would change the number.
            onWheel={(event) => event.currentTarget.blur()}
            className="w-auto min-w-0 flex-1 max-sm:basis-full"
          />
        </div>
      </Checked>
    </FieldGroup>
  );
}

interface ParticipantPickerProps {
  chosen: readonly number[];
  onChange(ids: number[]): void;
  /** Offers the choice of others; made by the caller when it does not show them as chips. */
  trigger?: ComponentProps<typeof PopoverTrigger>['children'];
}

/** Those of the chosen whom the company knows. Until it is loaded nobody is. */
export function useChosenPeople(chosen: readonly number[]): PersonOption[] {
  // An id without a match yields an empty array, which flatMap drops: of [4, 9] with only 9 known,
  // one person is left. The order is that of the choice, not of the company's list.
  const { people } = useCompanyEmployees(true);
  return chosen.flatMap((id) => people?.find((person) => person.id === id) ?? []);
}

/**
 * Shows people but edits ids. Adding and removing start from `chosen`, so ids whose person is not
 * known stay in the selection although no chip stands for them.
 */
export function ParticipantPicker({ chosen, onChange, trigger }: ParticipantPickerProps) {
  const people = useChosenPeople(chosen);
  const remove = (id: number) => onChange(chosen.filter((one) => one !== id));
  const picker = (
    <Popover>
      <PopoverTrigger>
        {trigger ?? (
          <button
            type="button"
            aria-label="Select participants"
            className="absolute inset-0 rounded-md border border-edge transition-colors hover:border-edge-hover aria-expanded:border-brand"
          >
            <ChevronDown className="absolute top-2.25 right-2.5 size-3.5 text-faint" />
          </button>
        )}
      </PopoverTrigger>
      <PopoverContent align="start" aria-label="Participants" className="w-80">
        <PeoplePicker
          selected={people}
          searchLabel="Search employees..."
          nothing={(search) =>
            search ? `No employees found matching "${search}"` : 'No employees available'
          }
          onToggle={({ id }, isAdded) => (isAdded ? onChange([...chosen, id]) : remove(id))}
        />
      </PopoverContent>
    </Popover>
  );
  // With a trigger of its own, the caller also shows who is chosen, so only the popover is
  // returned.
  if (trigger) return picker;
  // The default trigger fills the box from behind, and the layer of chips lets the pointer through
  // to it. The placeholder goes by the ids and the chips by the people, so the box is blank while
  // ids are chosen but nobody is loaded.
  return (
    <div className="relative">
      {picker}
      <div className="pointer-events-none relative flex min-h-8 flex-wrap items-center gap-1 py-1 pr-8 pl-1">
        {chosen.length === 0 && <span className="px-1.5 text-sm text-faint">Select participants...</span>}
        {people.map((person) => (
          <PersonChip
            key={person.id}
            person={person}
            onRemove={() => remove(person.id)}
            size={16}
            className="h-6 max-w-full rounded-sm bg-ground pl-1"
          />
        ))}
      </div>
    </div>
  );
}
