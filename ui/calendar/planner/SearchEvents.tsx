/*
 * Searches the titles of the events it is given and lists the matches above a search field. The
 * typed text is the only state held here: matches are worked out from it in each render, and the
 * list cursor hands the chosen one to onFind. The list is open while the text holds more than
 * blanks, so closing it means emptying the text.
 */
import { Search } from 'lucide-react';
import { useState } from 'react';
import { ClearButton, MenuNote, MenuRow, useListCursor } from '../../core/controls';
import { holdsWords } from '../../core/text';
import { CalendarDay, formatInZone } from '../../core/time';
import { useLayer } from '../../core/window/layers';
import type { CalendarEvent } from '../data/records';

/**
 * The cut is made after sorting, so it is the farthest matches that fall away.
 */
const MOST = 7;

interface SearchEventsProps {
  events: readonly CalendarEvent[];
  /** The days whose events these are. */
  period: readonly [from: CalendarDay, to: CalendarDay];
  now: number;
  zone: string;
  onFind(event: CalendarEvent): void;
}

/** The nearest first, whether they lie ahead or behind. */
function matching(events: readonly CalendarEvent[], search: string, now: number): CalendarEvent[] {
  if (!search.trim()) return [];
  // Counted from the start of the event: at 12:00 one that began at 11:00 comes before one that
  // begins at 14:00.
  const distance = (event: CalendarEvent) => Math.abs(event.start - now);
  // filter and toSorted both make new arrays, so the caller's events keep their order. Events
  // equally far from now stay in the order in which they came.
  return events
    .filter(({ title }) => holdsWords(title, search))
    .toSorted((a, b) => distance(a) - distance(b))
    .slice(0, MOST);
}

/** Finds an item of the months that are loaded. It stands where the card opens. */
export function SearchEvents({ events, period, now, zone, onFind }: SearchEventsProps) {
  const [search, setSearch] = useState('');
  const found = matching(events, search, now);
  const cursor = useListCursor({
    items: found,
    // Rows are told apart by id, so an event that is loaded anew as another object keeps its row.
    keyOf: ({ id }) => id,
    onChoose: onFind,
  });
  // Trimmed as in matching; otherwise a few blanks would open a list that says nothing was found.
  const isOpen = search.trim() !== '';
  // The layer is closed by emptying the text, which turns isOpen false in the next render.
  useLayer(isOpen, () => setSearch(''));
  return (
    <div className="absolute bottom-7.5 left-1/2 z-panel w-90 max-w-[95%] -translate-x-1/2">
      {isOpen && (
        <div
          {...cursor.list}
          role="listbox"
          aria-label="Events found"
          className="mb-2 animate-rise rounded-lg bg-surface p-1 shadow-md"
        >
          {found.map((event) => (
            <MenuRow key={event.id} {...cursor.optionOf(event)} title={event.title}>
              <span className="flex gap-3">
                <span className="min-w-0 flex-1 truncate">{event.title}</span>
                <span className="text-xs leading-5 text-faint">
                  {formatInZone(event.start, zone, { month: 'short', day: 'numeric' })}
                </span>
              </span>
            </MenuRow>
          ))}
          {found.length === 0 && <p className="px-2 py-1.5 text-sm text-faint">No events found.</p>}
          <MenuNote>
            Looks from {CalendarDay.format(period[0])} to {CalendarDay.format(period[1])}.
          </MenuNote>
        </div>
      )}
      <label className="flex h-11 items-center gap-2.5 rounded-full bg-surface px-4 text-faint shadow-md focus-within:outline-2 focus-within:outline-brand">
        <Search />
        <input
          role="combobox"
          aria-expanded={isOpen}
          aria-label="Search events"
          placeholder="Search events. Meeting..."
          {...cursor.field}
          value={search}
          onChange={(event) => setSearch(event.currentTarget.value)}
          className="min-w-0 flex-1 bg-transparent text-sm text-ink outline-none"
        />
        {search && <ClearButton onClear={() => setSearch('')} />}
      </label>
    </div>
  );
}
