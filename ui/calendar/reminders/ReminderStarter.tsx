/*
 * Tells the employee of calendar events when a reminder's moment comes, while somebody is signed
 * in. The events from yesterday to 32 days ahead become reminders, and an effect tells those that
 * are due and sets a timer for the next moment. That timer moves `wokenAt`, which runs the effect
 * again and also moves `today`, so the range of days follows the clock.
 */
import { useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { fire } from '../../core/events';
import { notificationService } from '../../core/notifications';
import { useAuthContext } from '../../core/session';
import { CalendarDay } from '../../core/time';
import { navigate } from '../../core/window/navigation';
import { onReturn } from '../../core/window/returns';
import { useCalendarEvents } from '../data/events';
import { openPlannerEvent } from '../data/open-event';
import { isDue, momentOf, type Reminder, remindersOf, timingText } from './reminders';

const RELOAD_MS = 600_000;
/** A toast in a window that nobody looks at stays a little longer. */
const TOAST_MS = 8000;
/**
 * One shared array, since a new one at each drawing would change `events` and restart the timer
 * while nothing is loaded.
 */
const NOTHING: never[] = [];

function remind({ key, eventId, title, start }: Reminder): void {
  const kind = 'meeting_reminder';
  if (!notificationService.isWanted(kind)) return;
  // One that comes late says how much time is really left.
  const body = `${title} — ${timingText(Math.round((start - Date.now()) / 60_000))}`;
  const notice = { title: '📅 Reminder', onClick: () => openPlannerEvent(navigate, eventId) };
  const isSeen = notificationService.showsInApp(kind);
  notificationService.show({ ...notice, kind, body, tag: key });
  if (!isSeen) fire('show-toast', { ...notice, type: 'info', message: body, duration: TOAST_MS });
}

function Reminders() {
  const [wokenAt, setWokenAt] = useState(Date.now);
  const today = CalendarDay.at(wokenAt);
  const { value: events = NOTHING, reload } = useCalendarEvents(
    CalendarDay.addDays(today, -1),
    CalendarDay.addDays(today, 32),
  );
  const reminders = useMemo(() => remindersOf(events), [events]);
  // Outlives reloads of the calendar, so a reminder that is found again stays silent. A moved
  // event has another key and is told anew.
  const done = useRef(new Set<string>());

  // biome-ignore lint/correctness/useExhaustiveDependencies: looks again whenever the time has come
  useEffect(() => {
    const now = Date.now();
    for (const reminder of reminders) {
      if (done.current.has(reminder.key) || !isDue(reminder, now)) continue;
      // Noted before it is told, and even where `remind` returns early because the kind is not
      // wanted.
      done.current.add(reminder.key);
      remind(reminder);
    }
    const next = reminders.map(momentOf).filter((moment) => moment > now);
    // With the next moment 4 minutes away it waits 240,000 ms, with none 600,000. The limit also
    // keeps the delay below what `setTimeout` can hold, about 24.8 days.
    const timer = setTimeout(
      () => setWokenAt(Date.now()),
      Math.min(RELOAD_MS, ...next.map((one) => one - now)),
    );
    return () => clearTimeout(timer);
  }, [reminders, wokenAt]);

  const again = useEffectEvent(() => void reload());
  useEffect(() => {
    const timer = setInterval(() => again(), RELOAD_MS);
    const stop = onReturn(() => setWokenAt(Date.now()));
    return () => {
      clearInterval(timer);
      stop();
    };
  }, []);
  return null;
}

/** Reminds of what is in the calendar, whichever screen is open. */
export function ReminderStarter() {
  const { employee } = useAuthContext();
  // Another employee gets a new component, and with it an empty `done`.
  return employee && <Reminders key={employee.id} />;
}
