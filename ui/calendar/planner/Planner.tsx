import { TriangleAlert } from 'lucide-react';
import { useEffect, useMemo, useState } from 'react';
import { Button } from '../../core/controls';
import { useAuthContext } from '../../core/session';
import { local } from '../../core/storage/local';
import { CalendarDay, isKnownZone, useNow, useTimezone } from '../../core/time';
import { useConnection } from '../data/accounts';
import { useCalendarEvents } from '../data/events';
import { ConnectScreen } from './ConnectScreen';
import { Card } from './card/Card';
import { mayChange, newItemAtHour, newItemOnDay } from './card/card';
import { eventsByDay, loadPeriod, monthOf } from './days';
import { MonthView } from './MonthView';
import { PlannerSkeleton } from './PlannerSkeleton';
import { SearchEvents } from './SearchEvents';
import { Toolbar, type View } from './Toolbar';
import { useOpenRequests } from './use-open-requests';
import { usePlannerCard } from './use-planner-card';
import { WeekView } from './WeekView';

const VIEW_KEY = 'planner_view';
const CLOSING_MS = 200;

/** Keeps what is gone for as long as it takes to leave. */
function useLeaving<T>(value: T | null): T | null {
  const [last, setLast] = useState(value);
  useEffect(() => {
    if (value) return setLast(value);
    const timer = setTimeout(() => setLast(null), CLOSING_MS);
    return () => clearTimeout(timer);
  }, [value]);
  return value ?? last;
}

/** Which week or month is shown, and the way to others. */
function useView(today: CalendarDay) {
  const [view, setView] = useState<View>(() => (local.get(VIEW_KEY) === 'week' ? 'week' : 'month'));
  const [shown, setShown] = useState(today);
  const [jump, setJump] = useState(0);
  function go(day: CalendarDay): void {
    setShown(day);
    setJump(jump + 1);
  }
  return {
    view,
    shown,
    jump,
    go,
    /** The employee has moved there by themselves. */
    follow: setShown,
    change(next: View): void {
      local.set(VIEW_KEY, next);
      setView(next);
      // The week of today, or one that lies wholly in the month.
      const day = monthOf(shown) === monthOf(today) ? today : CalendarDay.addDays(monthOf(shown), 6);
      if (view === 'month' && next === 'week') setShown(day);
    },
  };
}

/** The employee's calendar: a week or a month, and one item at a time to read and write. */
export function Planner() {
  const { employee, profileData } = useAuthContext();
  const { timezone: zone } = useTimezone();
  const shiftZone = profileData?.shifts?.[0]?.time_zone;
  const now = useNow();
  const today = CalendarDay.at(now, zone);
  const { view, shown, jump, go, follow, change } = useView(today);
  const [from, to] = loadPeriod(monthOf(shown));
  const { value, isFormer, error, reload } = useCalendarEvents(from, to);
  const events = useMemo(() => value ?? [], [value]);
  const byDay = useMemo(() => eventsByDay(events, zone), [events, zone]);
  const [hasLeftGoogle, setLeftGoogle] = useState(false);
  const google = useConnection('google_meet').value;

  const cards = usePlannerCard({
    events,
    isCovered(moment) {
      const day = CalendarDay.at(moment, 'UTC');
      return value !== undefined && !isFormer && from <= day && day <= to;
    },
    zone,
    shiftZone: isKnownZone(shiftZone) ? shiftZone : zone,
  });
  useOpenRequests({ events: value, view: cards.view, onShow: go });
  const drawn = useLeaving(cards.open);

  if (hasLeftGoogle && !google?.connected) return <ConnectScreen />;
  if (!value && !error) return <PlannerSkeleton view={view} />;
  const props = {
    shown,
    today,
    events: byDay,
    card: cards.open?.card ?? null,
    now,
    zone,
    jump,
    onView: cards.view,
    onNewOnDay: (day: CalendarDay) => cards.begin(newItemOnDay(day, zone, Date.now())),
    onShow: follow,
  };
  return (
    <div className="relative flex h-full flex-col">
      <Toolbar
        view={view}
        onView={change}
        shown={shown}
        today={today}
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
      {drawn ? (
        <Card
          key={drawn.key}
          card={drawn.card}
          mayChange={mayChange(drawn.card, employee?.id)}
          isClosing={!cards.open}
          working={drawn.working}
          onChange={cards.change}
          onSave={cards.save}
          onDelete={cards.remove}
          onClose={cards.close}
        />
      ) : (
        <SearchEvents events={events} now={now} zone={zone} onView={cards.view} />
      )}
    </div>
  );
}
