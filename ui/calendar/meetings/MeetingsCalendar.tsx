/*
 * Shows a person's meetings as a list for one day beside a grid for one month, once it is known
 * which accounts can hold a meeting. `MeetingsCalendar` settles the accounts and hands the usable
 * ones to `Calendar`, which owns the selected day, the shown month and the one form that may lie
 * on top. The list and the grid only report what was chosen; changes of that state come back to
 * them as props. What is open is also noted outside the component, so that a reloaded page can
 * show it again.
 */
import { ChevronLeft, ChevronRight, Download, Ellipsis, Plus, Printer, Settings } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { Button, IconButton, Loading, Menu, MenuItem, monthWeeks, Skeleton } from '../../core/controls';
import { renderEmojiGlyphs } from '../../core/emoji';
import { overReload } from '../../core/storage/over-reload';
import { CalendarDay, useNow } from '../../core/time';
import { toast } from '../../core/toast';
import { type Service, useConnection } from '../data/accounts';
import type { Meeting } from '../data/records';
import { monthOf } from '../planner/days';
import { ConnectZoom } from './ConnectZoom';
import { DayList } from './DayList';
import { EditMeetingModal } from './EditMeetingModal';
import { exportAsPdf } from './export-month';
import { halfWrittenDay } from './half-written';
import { MeetingDetailsModal } from './MeetingDetailsModal';
import { MonthGrid } from './MonthGrid';
import { ScheduleForm } from './ScheduleForm';
import { useMeetings } from './use-meetings';

const FIVE = [0, 1, 2, 3, 4];
const SEVEN = [0, 1, 2, 3, 4, 5, 6];

/**
 * Follows the layout of the loaded page, so little moves when the meetings arrive. In the grid
 * `day % 6 > 0` leaves the first and the last column without a bar, as 0 and 6 both give 0.
 */
const MeetingsSkeleton = () => (
  <Loading className="flex h-full">
    <div className="w-list shrink-0 border-r border-line max-xl:w-70">
      <div className="flex h-16 flex-col justify-center gap-2 border-b border-line px-5">
        <Skeleton className="h-2.5 w-28" />
        <Skeleton className="h-3.5 w-50" />
      </div>
      <div className="border-b border-line px-5 py-3">
        <Skeleton className="h-8" />
        <Skeleton className="mt-3 h-8 w-47" />
      </div>
      {['w-50', 'w-64', 'w-36'].map((width) => (
        <div key={width} className="border-b border-line px-5 py-4">
          <Skeleton className="h-2.5 w-24" />
          <Skeleton className={`mt-3 h-3.5 max-w-full ${width}`} />
          <Skeleton className="mt-4 h-3 w-32" />
          <Skeleton className="mt-3 h-3 w-44" />
        </div>
      ))}
    </div>
    <div className="flex min-w-0 flex-1 flex-col">
      <div className="flex h-16 shrink-0 items-center gap-2 border-b border-line px-6">
        <Skeleton className="mr-auto h-4 w-34" />
        <Skeleton className="h-8 w-16" />
        <Skeleton className="h-8 w-31" />
      </div>
      <div className="grid flex-1 grid-cols-7 grid-rows-5 pt-17">
        {FIVE.flatMap((week) =>
          SEVEN.map((day) => (
            <div key={`${week} ${day}`} className="border-t border-l border-line p-1 pt-7">
              {day % 6 > 0 && <Skeleton className="h-5" />}
            </div>
          )),
        )}
      </div>
    </div>
  </Loading>
);

/** What lies over the calendar. */
type Open = { schedule: CalendarDay } | { edit: Meeting } | { view: Meeting } | null;

/**
 * A copy of the `open` state that can be read from outside React, by the callback given to
 * `overReload`.
 */
let openNow: Open = null;
/** On a page that is loaded anew the rest of a sentence would find no form. */
let openLeft = overReload<Open>('meetings.open', () => openNow);

/**
 * Keeps day and month apart: the arrows in the head turn the month and leave the selected day
 * alone, and New Meeting plans on the selected day even when another month is shown.
 */
function Calendar({ platforms }: { platforms: readonly Service[] }) {
  const { value: meetings, error, loading, reload } = useMeetings();
  const now = useNow();
  const today = CalendarDay.at(now);
  // Runs on the first render only. A day from a half-written form is taken up while it is still
  // ahead: with today at 2026-03-12, a draft for 2026-03-20 selects the 20th, and one for
  // 2026-03-10 selects today.
  const [selected, setSelected] = useState(() => {
    const begun = halfWrittenDay();
    return begun && begun > today ? begun : today;
  });
  const [month, setMonth] = useState(monthOf(selected));
  // The form from before the reload is the starting value here, and later renders ignore it.
  const [open, setOpen] = useState<Open>(openLeft ?? null);
  // What was left over is used up once, so a calendar that is mounted later on the same page
  // starts without a form. The cleanup sets the note to null when the calendar goes away; after a
  // mere change of `open` the next run fills it again.
  useEffect(() => {
    openLeft = undefined;
    openNow = open;
    return () => {
      openNow = null;
    };
  }, [open]);
  const panel = useRef<HTMLElement>(null);
  const close = () => setOpen(null);
  // A colleague may change it while it is open.
  const latest = (meeting: Meeting) => meetings?.find(({ id }) => id === meeting.id) ?? meeting;

  // The grid also shows days of the neighbouring months, and selecting one of these leaves the
  // month where it is. Only a day outside the grid, as the keys can reach, turns it.
  function select(day: CalendarDay): void {
    setSelected(day);
    // The days stay under the pointer: a double click has two halves.
    if (!monthWeeks(month).flat().includes(day)) setMonth(monthOf(day));
  }
  // Both the button and the double click come through here, so a past day opens no form from
  // either. Today passes, whatever the hour; only days are compared.
  function schedule(day: CalendarDay): void {
    if (day >= today) setOpen({ schedule: day });
    else
      toast.error(
        'Cannot Create Meeting',
        'You cannot schedule a meeting on a past date. Please select today or a future date.',
      );
  }
  async function exportMonth(): Promise<void> {
    if (!panel.current) return;
    // Gives names such as `calendar-March-2026.pdf`. Only the first space is replaced, and month
    // and year have just the one.
    const name = CalendarDay.format(month, { month: 'long', year: 'numeric' }).replace(' ', '-');
    // The menu does not wait for this function, so a failed export is caught and told here; it
    // would otherwise end as an unhandled rejection.
    try {
      await exportAsPdf(panel.current, `calendar-${name}.pdf`);
    } catch (failure) {
      console.error('[Meetings] The PDF could not be made:', failure);
      toast.error('Failed to generate PDF', 'Please try again.');
    }
  }

  // A form that is being written stays.
  if (loading && !open) return <MeetingsSkeleton />;
  // After an error the list gets no meetings and offers to load again, while the grid shows those
  // it still has or stays empty. The forms get their meeting through `latest`, which finds the
  // current record by id and falls back on the one that was clicked when it is no longer in the
  // list.
  return (
    <div className="flex h-full">
      <DayList
        day={selected}
        today={today}
        meetings={error ? undefined : meetings}
        onRetry={reload}
        onView={(meeting) => setOpen({ view: meeting })}
        onEdit={(meeting) => setOpen({ edit: meeting })}
      />
      <section ref={panel} aria-label="Calendar" className="flex min-w-0 flex-1 flex-col bg-surface">
        <header className="flex h-16 shrink-0 items-center gap-2 border-b border-line px-4">
          <IconButton label="Previous month" onClick={() => setMonth(CalendarDay.addMonths(month, -1))}>
            <ChevronLeft />
          </IconButton>
          <h1 className="w-34 text-center text-lg font-semibold">
            {CalendarDay.format(month, { month: 'long', year: 'numeric' })}
          </h1>
          <IconButton
            label="Next month"
            onClick={() => setMonth(CalendarDay.addMonths(month, 1))}
            className="mr-auto"
          >
            <ChevronRight />
          </IconButton>
          <Button variant="outline" onClick={() => setMonth(monthOf(today))}>
            Today
          </Button>
          <Button onClick={() => schedule(selected)}>
            <Plus />
            New Meeting
          </Button>
          <Menu
            align="end"
            className="w-40"
            trigger={
              <IconButton label="Calendar menu">
                <Ellipsis />
              </IconButton>
            }
          >
            <MenuItem icon={<Printer />} onSelect={() => setTimeout(() => window.print())}>
              Print
            </MenuItem>
            <MenuItem icon={<Download />} onSelect={() => void exportMonth()}>
              Export
            </MenuItem>
            <MenuItem
              icon={<Settings />}
              onSelect={() => toast.info('Calendar settings will be available soon!')}
            >
              Settings
            </MenuItem>
          </Menu>
        </header>
        <p className="flex h-9 shrink-0 items-center gap-1.5 pl-6 text-xs text-faint">
          {renderEmojiGlyphs('💡 Double-click any day to schedule a meeting')}
        </p>
        <MonthGrid
          month={month}
          selected={selected}
          today={today}
          now={now}
          meetings={meetings ?? []}
          onSelect={select}
          onSchedule={schedule}
          onView={(meeting) => setOpen({ view: meeting })}
        />
      </section>
      {open && 'schedule' in open && (
        <ScheduleForm day={open.schedule} platforms={platforms} onClose={close} />
      )}
      {open && 'edit' in open && <EditMeetingModal meeting={latest(open.edit)} onClose={close} />}
      {open && 'view' in open && <MeetingDetailsModal meeting={latest(open.view)} onClose={close} />}
    </div>
  );
}

/** The employee's meetings by month and day. Planning one takes an account that holds it. */
export function MeetingsCalendar() {
  const zoom = useConnection('zoom');
  const google = useConnection('google_meet');
  // One that could not be asked for is asked for again later: a form that is being written stays.
  const [isKnown, setKnown] = useState(false);
  // Waits for both answers, but only the first time. Without `isKnown` a later request would swap
  // the calendar for the skeleton and take an open form down with it.
  if (!isKnown && (zoom.loading || google.loading)) return <MeetingsSkeleton />;
  // Set while rendering, which React answers by rendering again at once; the condition keeps that
  // from repeating.
  if (!isKnown) setKnown(true);
  // Where the server cannot say, the calendar itself tells what is wrong.
  if (zoom.value?.connected === false && !google.value?.connected) return <ConnectZoom />;
  const platforms: Service[] = [];
  // The two accounts are treated differently when there is no answer. Zoom is left out only after
  // a clear no, Google Meet is added only after a clear yes. With Zoom failing and Google Meet
  // connected both are offered; with both failing Zoom alone is, and the calendar still opens.
  if (zoom.value?.connected !== false) platforms.push('zoom');
  if (google.value?.connected) platforms.push('google_meet');
  return <Calendar platforms={platforms} />;
}
