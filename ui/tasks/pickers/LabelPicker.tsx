/*
 * Switches the labels of a task on and off and creates new ones, all inside one popover.
 * LabelPicker holds the search text, the name that awaits a colour, the label being created and
 * the error. It shows LabelList until a name is set, then ColourList until a colour is chosen or
 * the popover closes. Choosing a colour starts create, which goes back to the list at once while
 * the request runs. The selection belongs to the caller, who gets a whole new array at each
 * change.
 */
import { Plus } from 'lucide-react';
import { type ReactElement, useLayoutEffect, useRef, useState } from 'react';
import {
  CheckMark,
  Dots,
  keepHeight,
  ListEnd,
  MenuCaption,
  MenuNote,
  MenuRow,
  MenuSearch,
  Popover,
  PopoverContent,
  PopoverTrigger,
  useListCursor,
} from '../../core/controls';
import { apiErrorText } from '../../core/request';
import { plainLetters } from '../../core/text';
import { addTaskLabel, useTaskLabels } from '../data/labels';
import type { TaskLabel } from '../data/records';
import { LabelDot } from './TaskLabelChip';

/**
 * Checked when a row is chosen and again when a new label has been made, as the selection may have
 * filled up in between. The note under the list spells the number out and has to change with it.
 */
const MOST_LABELS = 10;
/**
 * Limits the search field, because the text written there becomes the name of a new label.
 */
const MOST_CHARACTERS = 50;
const SEARCH = 'Change or add labels…';
/** The row that makes a label; labels have numbers. */
const NEW = 'new';

interface NewLabel {
  name: string;
  color: string;
}

interface LabelListProps {
  search: string;
  onSearch(text: string): void;
  selected: readonly number[];
  onChange(labels: number[]): void;
  /** The label that is being made. */
  pending?: NewLabel;
  onCreate(name: string): void;
}

function LabelList({ search, onSearch, selected, onChange, pending, onCreate }: LabelListProps) {
  const { labels, loaded, retry } = useTaskLabels();
  const name = search.trim();
  const wanted = name.toLowerCase();
  const found = labels.filter((label) => plainLetters(label.name).includes(plainLetters(name)));
  // Narrower than the search above: only a label with the same whole name, ignoring case, rules
  // out a new one. With a "Label 2" in the list, "label 2" offers nothing to create, while "lab"
  // finds it and still offers to create "lab".
  const isNew = name !== '' && !labels.some((label) => label.name.toLowerCase() === wanted);
  // Blocks adding only. Labels that are on stay enabled, so a full task can still swap one for
  // another.
  const isFull = selected.length >= MOST_LABELS;
  const isOn = ({ id }: TaskLabel) => selected.includes(id);

  // Checks the limit itself as well as the rows being disabled. A label that is on is tested for
  // first, so that it can be taken off at the limit.
  function choose(row: TaskLabel | typeof NEW): void {
    if (row === NEW) onCreate(name);
    else if (isOn(row)) onChange(selected.filter((id) => id !== row.id));
    else if (!isFull) onChange([...selected, row.id]);
  }
  const { field, list, optionOf } = useListCursor<TaskLabel | typeof NEW>({
    items: isNew ? [...found, NEW] : found,
    // Ids are numbers and NEW is a string, so the two kinds of key can't collide.
    keyOf: (row) => (row === NEW ? NEW : row.id),
    onChoose: choose,
    // Enter means the name that is written, until the arrow keys or the pointer lead to a row.
    startAt: isNew ? NEW : null,
  });

  return (
    <>
      <MenuSearch
        {...field}
        autoFocus
        aria-label={SEARCH}
        placeholder={SEARCH}
        maxLength={MOST_CHARACTERS}
        value={search}
        onChange={onSearch}
      />
      <div
        {...list}
        ref={keepHeight}
        role="listbox"
        aria-multiselectable
        aria-label="Labels"
        className="scroll-bare max-h-68"
      >
        {found.map((label) => (
          <MenuRow
            key={label.id}
            {...optionOf(label)}
            aria-selected={isOn(label)}
            disabled={isFull && !isOn(label)}
            // The keyboard goes on in the search.
            onMouseDown={(event) => event.preventDefault()}
            icon={
              <>
                <CheckMark checked={isOn(label)} />
                <LabelDot color={label.color} />
              </>
            }
          >
            {label.name}
          </MenuRow>
        ))}
        {pending && (
          <MenuRow
            disabled
            icon={
              <>
                <Dots className="size-4" />
                <LabelDot color={pending.color} />
              </>
            }
          >
            {pending.name} <span className="text-xs">Creating…</span>
          </MenuRow>
        )}
        {isNew && (
          <MenuRow {...optionOf(NEW)} icon={<Plus />}>
            Create label "{name}"
          </MenuRow>
        )}
      </div>
      {!loaded && labels.length === 0 && <p className="px-2 py-1.5 text-sm text-faint">Loading labels…</p>}
      {retry && <ListEnd rest="failed" what="labels" onMore={retry} className="px-2" />}
      {isFull && <MenuNote>A task can have up to 10 labels.</MenuNote>}
    </>
  );
}

/**
 * Kept outside the component so that the ref stays the same function. React calls a ref callback
 * again when it changes, so an inline one would pull the focus back at each render.
 */
const takeFocus = (list: HTMLElement | null) => list?.focus();

interface ColourListProps {
  name: string;
  onChoose(color: string): void;
  disabled: boolean;
}

function ColourList({ name, onChoose, disabled }: ColourListProps) {
  const { palette } = useTaskLabels();
  const { field, list, optionOf } = useListCursor({
    items: palette,
    keyOf: ({ key }) => key,
    // Checked here too, so that a choice through the cursor can't start a second request while one
    // is running.
    onChoose: ({ hex }) => !disabled && onChoose(hex),
  });
  return (
    <>
      <MenuCaption>Colour for "{name}"</MenuCaption>
      <div
        {...field}
        {...list}
        ref={takeFocus}
        tabIndex={0}
        role="listbox"
        aria-label="Colour"
        className="outline-none"
      >
        {palette.map((colour) => (
          <MenuRow
            key={colour.key}
            {...optionOf(colour)}
            disabled={disabled}
            icon={<LabelDot color={colour.hex} />}
          >
            {colour.name}
          </MenuRow>
        ))}
      </div>
    </>
  );
}

interface LabelPickerProps {
  /** Ids. */
  selected: readonly number[];
  /** Told of the whole selection at each change. */
  onChange(labels: number[]): void;
  /** Told at the end of each choice: when the picker closes, and when a new label is made only after that. */
  onClose?(): void;
  children: ReactElement;
}

/** Chooses among the labels of the workspace, and makes new ones. */
export function LabelPicker({ selected, onChange, onClose, children }: LabelPickerProps) {
  const [search, setSearch] = useState('');
  /** The name of a label that still needs a colour. */
  const [named, setNamed] = useState<string>();
  // Holds one label at a time. While it is set another name can be written, but its colours stay
  // disabled until the first request has ended.
  const [pending, setPending] = useState<NewLabel>();
  const [error, setError] = useState('');
  // A ref rather than state, because create reads it after waiting and needs the value of that
  // moment.
  const isOpen = useRef(false);
  const latest = useRef({ selected, onChange, onClose });
  // Runs after every render, so that create finds the caller's present selection and callbacks
  // instead of those it started with. If 1 was selected at the start and the user has since added
  // 3 and removed 1, the new label 40 gives 3 and 40.
  useLayoutEffect(() => {
    latest.current = { selected, onChange, onClose };
  });

  // Clears the name and the search before the request, which brings the list back with the pending
  // row in it. Failures end in the error text, so the promise doesn't reject and callers needn't
  // wait for it.
  async function create(label: NewLabel): Promise<void> {
    setPending(label);
    setError('');
    setNamed(undefined);
    setSearch('');
    try {
      const { id } = await addTaskLabel(label.name, label.color);
      // Others may have been chosen meanwhile.
      const { selected, onChange, onClose } = latest.current;
      // With ten labels chosen by now, the new label exists but isn't put on the task. The second
      // test keeps an id from standing in the selection twice.
      if (selected.length < MOST_LABELS && !selected.includes(id)) onChange([...selected, id]);
      // Closing has already called onClose once, before this label was in the selection; the
      // second call lets the caller act on the complete one.
      if (!isOpen.current) onClose?.();
    } catch (failure) {
      setError(apiErrorText(failure, "Couldn't create the label."));
      // To be tried again, unless another one is being written.
      setSearch((written) => written || label.name);
    }
    // Reached after success and failure alike, as the catch doesn't throw again.
    setPending(undefined);
  }

  return (
    <Popover
      onOpenChange={(opens) => {
        // Set before the early return, so that it is right after opening as well as after closing.
        // A pending label is left alone below, since its request goes on without the popover.
        isOpen.current = opens;
        if (opens) return;
        setNamed(undefined);
        setSearch('');
        setError('');
        onClose?.();
      }}
    >
      <PopoverTrigger>{children}</PopoverTrigger>
      <PopoverContent align="start" aria-label="Labels" className="w-60">
        {named ? (
          <ColourList
            name={named}
            disabled={pending !== undefined}
            onChoose={(color) => create({ name: named, color })}
          />
        ) : (
          <LabelList
            search={search}
            onSearch={setSearch}
            selected={selected}
            onChange={onChange}
            pending={pending}
            onCreate={setNamed}
          />
        )}
        {error && (
          <p role="alert" className="px-2 py-1.5 text-xs text-danger-ink">
            {error}
          </p>
        )}
      </PopoverContent>
    </Popover>
  );
}
