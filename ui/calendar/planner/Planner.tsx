/*
 * Draws the calendar page and holds what its parts share: the view and shown day from useView, the
 * events of the period around that day, and one store for the open card. Events pass through
 * eventsByDay to the week or month view, and what is done there comes back as cards.view or
 * cards.begin. When other events arrive, an effect hands them to the store, so that an open card
 * can follow its item. The connect screen or the skeleton takes the place of the whole page when
 * its condition holds.
 */
import { TriangleAlert } from 'lucide-react';
import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import { useStore } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import { Button } from '../../core/controls';
import { invalidate } from '../../core/data/queries';
import { CalendarDay, useNow, useTimezone } from '../../core/time';
import { useConnection } from '../data/accounts';
import { CALENDAR, useCalendarEvents } from '../data/events';
import type { CalendarEvent } from '../data/records';
import { CardPlace } from './CardPlace';
import { ConnectScreen } from './ConnectScreen';
import { newItemAtHour, newItemOnDay } from './card/card';
import { dayOf, eventsByDay, hourOf, loadPeriod, monthOf } from './days';
import { MonthView } from './MonthView';
import { createOpenCard, type OpenCard } from './open-card';
import { PlannerSkeleton } from './PlannerSkeleton';
import { SearchEvents } from './SearchEvents';
import { Toolbar } from './Toolbar';
import { useOpenRequests } from './use-open-requests';
import { type CardMark, useView } from './view';
import { WeekView } from './WeekView';

/** Without the texts: the calendar is not drawn anew for each letter that is typed. */
function markOf({ open }: { open: OpenCard | null }): CardMark | null {
  if (!open) return null;
  const { item, type, zone, start, end } = open.card;
  return { item, type, zone, start, end };
}

/** In a text that another device has changed the caret would go to the end, also for whoever has just put it elsewhere. */
function keepCaret(change: () => void): void {
  const field = document.activeElement;
  change();
  if (!(field instanceof HTMLTextAreaElement || field instanceof HTMLInputElement)) return;
  // The old text and caret, kept to compare with what the field holds in the microtask.
  const { value, selectionEnd: caret } = field;
  // Once the change is drawn.
  queueMicrotask(() => {
    // With the caret at 3 in a text of 10 letters, a changed text gets it back at 3. A caret at
    // the very end, 10 of 10, is left alone. selectionEnd is null for kinds of input that have no
    // selection.
    if (field.value !== value && caret !== null && caret < value.length)
      field.setSelectionRange(caret, caret);
  });
}

function useCard(shown: CalendarDay, zone: string) {
  // Passed uncalled, so React runs it only for the first render and the same store stays while the
  // page does.
  const [cards] = useState(createOpenCard);
  const [from, to] = loadPeriod(monthOf(shown));
  const { value, isFormer, isRequesting, error, reload } = useCalendarEvents(from, to);
  // A fresh empty array in each render would count as new events and run the effect below again.
  const events = useMemo(() => value ?? [], [value]);

  // Nothing counts as covered while a request runs or the value is a former one. Both end days
  // belong to the period; days are compared as text, year first.
  const isCovered = (moment: number) => {
    const day = CalendarDay.at(moment, 'UTC');
    return value !== undefined && !isFormer && !isRequesting && from <= day && day <= to;
  };
  // Sees the isCovered of the latest render, so the effect can depend on events and zone alone.
  const follow = useEffectEvent(() => keepCaret(() => cards.follow(events, zone, isCovered)));
  // biome-ignore lint/correctness/useExhaustiveDependencies: they are what may have changed the item
  useEffect(() => follow(), [events, zone]);
  // letGo is returned, not called: it is the cleanup that runs when the page is left.
  useEffect(() => cards.letGo, [cards]);
  // The next visit asks again.
  useEffect(() => () => invalidate(CALENDAR), []);

  // One day narrower at each end than what is loaded, since isCovered counts in UTC and a day in
  // another zone reaches past the UTC day of the same name.
  const period = [CalendarDay.addDays(from, 1), CalendarDay.addDays(to, -1)] as const;
  return { cards, events, period, isLoaded: value !== undefined, isFormer, error, reload };
}

/** The employee's calendar: a week or a month, and one item at a time to read and write. */
export function Planner() {
  const { timezone: zone } = useTimezone();
  const now = useNow();
  const today = CalendarDay.at(now, zone);
  const { view, shown, jump, go, follow, change } = useView(today);
  const { cards, events, period, isLoaded, isFormer, error, reload } = useCard(shown, zone);
  const byDay = useMemo(() => eventsByDay(events, zone), [events, zone]);
  // markOf builds a new object each time; useShallow compares its fields and gives back the former
  // one if they are equal.
  const card = useStore(cards.store, useShallow(markOf));
  const [hasLeftGoogle, setLeftGoogle] = useState(false);
  const google = useConnection('google_meet').value;

  const onView = (event: CalendarEvent) => cards.view(event, zone);
  const onFind = async (event: CalendarEvent) => {
    if (await onView(event)) go(dayOf(event, zone), event.isAllDay ? undefined : hourOf(event.start, zone));
  };
  // Undefined until a value is there, so that an empty calendar can be told from an unknown one.
  useOpenRequests({ events: isLoaded ? events : undefined, onView, onFind });
  const actions = useMemo(
    () => ({
      // An id that no event has, such as that of an item still being planned, opens nothing.
      onView(id: number): void {
        const event = events.find((one) => one.id === id);
        if (event) void cards.view(event, zone);
      },
      // The time is read at the click; taking now from the render would make these handlers new
      // whenever it moves on.
      onNewOnDay: (day: CalendarDay) => cards.begin(newItemOnDay(day, zone, Date.now())),
    }),
    [cards, events, zone],
  );

  // Both are needed: an account that was never connected does not lead here, and connecting again
  // brings the planner back. The early returns stand below all hooks, which React needs in the
  // same order in each render.
  if (hasLeftGoogle && !google?.connected) return <ConnectScreen />;
  // Nothing that is being written goes from under its writer while the calendar is loaded anew.
  if (!isLoaded && !error && !card) return <PlannerSkeleton view={view} />;
  const props = {
    shown,
    today,
    events: byDay,
    card,
    now,
    zone,
    jump,
    ...actions,
    onShow: follow,
  };
  return (
    <div className="relative flex h-full flex-col">
      <Toolbar
        view={view}
        onView={change}
        shown={shown}
        today={today}
        isLoading={isFormer}
        onGo={go}
        onGoogleLeft={() => setLeftGoogle(true)}
      />
      {error && (
        <p
          role="alert"
          className="flex items-center gap-2 border-b border-line bg-danger-tint px-6 py-1.5 text-sm"
        >
          <TriangleAlert className="text-danger-ink" />
          <span className="flex-1">Your calendar could not be loaded.</span>
          <Button variant="outline" size="sm" onClick={() => reload()}>
            Retry
          </Button>
        </p>
      )}
      {view === 'week' ? (
        <WeekView
          {...props}
          onNewAtHour={(day, hour) => cards.begin(newItemAtHour(day, hour, zone, Date.now()))}
        />
      ) : (
        <MonthView {...props} />
      )}
      <CardPlace cards={cards} zone={zone}>
        <SearchEvents events={events} period={period} now={now} zone={zone} onFind={onFind} />
      </CardPlace>
    </div>
  );
}
