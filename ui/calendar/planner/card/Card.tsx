/*
 * Shows one planner item in a floating panel with two pages: the item itself, as a form or for
 * reading only, and its description alone. The item is not stored here: `card` comes from the
 * parent, and edits go back through `onChange` as partial changes. Local state covers just which
 * page is shown and whether it slides in. The parent has to keep the panel rendered with
 * `isClosing` set for a moment, because that is when the focus is handed back and the fade runs.
 */
import { ArrowLeft, Trash2, X } from 'lucide-react';
import { type KeyboardEvent, useLayoutEffect, useRef, useState } from 'react';
import { cn, Dots, IconButton, Tabs } from '../../../core/controls';
import { pasteWithMarks } from '../../../core/rich-text';
import { watchSight } from '../../../core/window/in-sight';
import { isHalfWritten } from '../../../core/window/in-use';
import { halfWrittenField } from '../../../core/window/written';
import { CardForm } from './CardForm';
import { CardReading } from './CardReading';
import { chooseType, type PlannerCard } from './card';

/**
 * Serves twice: as the tabs of a new item, and as the source of the plain name that an existing
 * item shows in their place.
 */
const TYPES = [
  { value: 'meeting', label: 'Meeting' },
  { value: 'event', label: 'Event' },
] as const;

interface CardProps {
  card: PlannerCard;
  /** Only its host may change an item. */
  mayChange: boolean;
  /** It is on its way out. */
  isClosing: boolean;
  /**
   * At most one of the two runs at a time: `save` marks the button of the form, `delete` puts dots
   * in place of the bin.
   */
  working?: 'save' | 'delete';
  onChange(changes: Partial<PlannerCard>): void;
  onSave(): void;
  onDelete(): void;
  onClose(): void;
}

/** An item that was moved stands in another day by now, and one that was deleted in none. */
const standInFor = (itemId: number | undefined) =>
  document.querySelector(`[data-meeting-indicator="${itemId}"]`) ??
  document.querySelector('[data-cell][tabindex="0"]');

/** Takes the focus, where somebody was writing if they come back to it, and gives it back to where it came from. */
function useOwnFocus(isClosing: boolean, itemId: number | undefined) {
  const panel = useRef<HTMLElement>(null);
  // Before the title takes it.
  const [opener] = useState(() => document.activeElement);
  // Runs once the elements are in the page, when a field with `autoFocus` already has the focus.
  // On opening, a half-written field comes first, then whatever inside holds the focus, and the
  // panel itself is the last resort, so that Escape is heard in each case.
  useLayoutEffect(() => {
    const holdsFocus = panel.current?.contains(document.activeElement);
    const begun = panel.current && halfWrittenField(panel.current);
    if (!isClosing && begun) begun.focus();
    else if (!isClosing && !holdsFocus) panel.current?.focus({ preventScroll: true });
    // The opener may have been drawn anew or removed while the card was open. If item 7 was opened
    // from its mark and then moved, the old mark is no longer connected, and the search goes to
    // the mark of item 7 where it stands now, then to the calendar cell that Tab reaches.
    const back = opener?.isConnected ? opener : standInFor(itemId);
    if (isClosing && back instanceof HTMLElement) back.focus({ preventScroll: true });
  }, [isClosing, opener, itemId]);
  return panel;
}

/** One item of the planner, to read, write and delete. It floats over the calendar, which stays in use. */
export function Card({
  card,
  mayChange,
  isClosing,
  working,
  onChange,
  onSave,
  onDelete,
  onClose,
}: CardProps) {
  const { item, type, description } = card;
  const name = TYPES.find(({ value }) => value === type)?.label;
  const panel = useOwnFocus(isClosing, item?.id);
  // Read once, when the card appears. If the description counts as half written, its page is shown
  // from the start, so the text field already exists when `useOwnFocus` looks for one to return
  // to.
  const [isDescribing, setDescribing] = useState(() => isHalfWritten(description));
  // False at first, so the main page does not slide in together with the opening panel. It does so
  // only on the way back from the description.
  const [wasDescribing, setWasDescribing] = useState(false);

  function turnPage(toDescription: boolean): void {
    setWasDescribing(!toDescription);
    setDescribing(toDescription);
  }
  function onKeyDown(event: KeyboardEvent): void {
    if (event.key !== 'Escape') return;
    // Keeps the key from handlers further up, which could act on the same press. From the
    // description it takes two presses to close the card: the first goes back a page.
    event.stopPropagation();
    if (isDescribing) turnPage(false);
    else onClose();
  }

  // Shared by both pages. On the description page it closes the whole card, where Escape would
  // only turn back.
  const closeButton = (
    <IconButton label="Close" onClick={onClose}>
      <X className="size-4.5" />
    </IconButton>
  );
  // `tabIndex` of -1 lets the panel be focused by script without becoming a stop for Tab. `inert`
  // shuts out clicks and keys during the fade, so nothing can be saved or deleted twice on the way
  // out.
  return (
    <section
      ref={panel}
      tabIndex={-1}
      inert={isClosing}
      aria-label={item ? name : `New ${type}`}
      onKeyDown={onKeyDown}
      className={cn(
        'absolute bottom-7.5 left-1/2 z-panel max-h-[calc(100%-60px)] w-125 max-w-[95%] origin-bottom -translate-x-1/2 overflow-x-hidden overflow-y-auto rounded-xl bg-surface p-4 shadow-lg outline-none transition-[scale,opacity] duration-250 ease-out starting:scale-90 starting:opacity-0',
        isClosing && 'scale-90 opacity-0 duration-200',
      )}
    >
      {isDescribing ? (
        <div className="transition-[translate,opacity] duration-base starting:translate-x-7.5 starting:opacity-0">
          <div className="flex items-center justify-between">
            <IconButton label="Back" onClick={() => turnPage(false)}>
              <ArrowLeft />
            </IconButton>
            {closeButton}
          </div>
          <textarea
            // biome-ignore lint/a11y/noAutofocus: the page is for this text alone
            autoFocus
            aria-label="Description"
            placeholder="Add description"
            value={description}
            onChange={(event) => onChange({ description: event.currentTarget.value })}
            onPaste={pasteWithMarks}
            className="mt-2 block field-sizing-content max-h-110 min-h-60 w-full resize-none rounded-md px-2 text-base outline-none"
          />
        </div>
      ) : (
        <div
          ref={watchSight}
          data-subject={item && `event_${item.id}`}
          className={cn(
            'transition-[translate,opacity] duration-base',
            wasDescribing && 'starting:-translate-x-7.5 starting:opacity-0',
          )}
        >
          <div className="flex items-center gap-1">
            {item ? (
              <span className="px-2 text-sm text-quiet">{name}</span>
            ) : (
              <Tabs
                look="filter"
                label="Kind of item"
                tabs={TYPES}
                value={type}
                onChange={(chosen) => onChange(chooseType(card, chosen))}
              />
            )}
            <span className="flex-1" />
            {item && mayChange && (
              <IconButton
                label="Delete"
                aria-disabled={working === 'delete'}
                onClick={onDelete}
                className="hover:text-danger-ink"
              >
                {working === 'delete' ? <Dots className="size-4" /> : <Trash2 />}
              </IconButton>
            )}
            {closeButton}
          </div>
          {mayChange ? (
            <CardForm
              card={card}
              onChange={onChange}
              onDescribe={() => turnPage(true)}
              isSaving={working === 'save'}
              onSave={onSave}
            />
          ) : (
            <CardReading card={card} />
          )}
        </div>
      )}
    </section>
  );
}
