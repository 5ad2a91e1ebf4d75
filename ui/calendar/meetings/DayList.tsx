/*
 * Shows the meetings of a chosen day and of the following day as two tabs of cards, with a search
 * over the open tab. `DayList` gets the loaded meetings from its parent, sorts them into the two
 * days at each render and hands `onView` and `onEdit` through to every `MeetingCard`. Only the
 * open tab and the search text are state here; deleting goes straight to `deleteMeeting`, which
 * asks first and has the calendar reloaded. Missing meetings mean a failed load, which is shown
 * differently from an empty day.
 */
import { CalendarDays, Copy, Ellipsis, Link2, Pencil, Trash2 } from 'lucide-react';
import { useState } from 'react';
import {
  cn,
  EmptyState,
  FailedState,
  IconButton,
  Menu,
  MenuItem,
  MenuSeparator,
  SearchField,
  Tabs,
  tabPanel,
} from '../../core/controls';
import { AvatarWithFallback } from '../../core/images';
import { holdsWords } from '../../core/text';
import { CalendarDay } from '../../core/time';
import { toast } from '../../core/toast';
import { openClickedLink } from '../../core/window/links';
import { joinAddress } from '../data/links';
import type { Meeting } from '../data/records';
import { dayTitle } from '../planner/days';
import { deleteMeeting } from './MeetingDetailsModal';
import { meetingDay, meetingTime } from './meeting';

interface MeetingCardProps {
  meeting: Meeting;
  onView(meeting: Meeting): void;
  onEdit(meeting: Meeting): void;
}

function MeetingCard({ meeting, onView, onEdit }: MeetingCardProps) {
  const { title, host } = meeting;
  // Without an address that leads somewhere the card says "N/A"; the typed text is not shown in
  // its place.
  const link = joinAddress(meeting);
  // An invisible button covers the whole card, so a click nearly anywhere opens the meeting. The
  // link and the menu's button are positioned and come later in the markup, which puts them above
  // it. Without `relative` on the link, a click on it would open the details instead.
  return (
    <li className="relative border-b border-line px-5 py-4 transition-colors hover:bg-hover">
      <button
        type="button"
        aria-label={title}
        onClick={() => onView(meeting)}
        className="ring-inside absolute inset-0"
      />
      <p className="flex h-5 items-center gap-2 text-xs text-quiet">
        <span className="size-1.75 rounded-full bg-brand" />
        {meetingTime(meeting)}
      </p>
      <p className="mt-1 line-clamp-3 pr-6 text-base font-medium wrap-anywhere">{title}</p>
      {host?.name && (
        <p className="mt-2 flex items-center gap-2 text-sm text-quiet">
          <AvatarWithFallback src={host.image} name={host.name} size={20} radius={3} />
          <span className="truncate">{host.name}</span>
        </p>
      )}
      <p className={cn('mt-1 flex h-6 items-center gap-2 text-sm', link ? 'text-quiet' : 'text-faint')}>
        <Link2 className="size-4 shrink-0" />
        {link ? (
          <a
            href={link}
            title={link}
            onClick={openClickedLink}
            className="relative truncate leading-6 hover:text-brand hover:underline"
          >
            {link}
          </a>
        ) : (
          'N/A'
        )}
      </p>
      <Menu
        align="end"
        className="w-40"
        trigger={
          <IconButton size="sm" label={`Actions for ${title}`} className="absolute top-3 right-3 text-faint">
            <Ellipsis className="size-4" />
          </IconButton>
        }
      >
        <MenuItem icon={<Pencil />} onSelect={() => onEdit(meeting)}>
          Edit
        </MenuItem>
        <MenuItem
          icon={<Copy />}
          onSelect={() =>
            toast.info(`Duplicate meeting: ${title}`, 'This feature will create a copy of this meeting.')
          }
        >
          Duplicate
        </MenuItem>
        <MenuSeparator />
        <MenuItem danger icon={<Trash2 />} onSelect={() => void deleteMeeting(meeting)}>
          Delete
        </MenuItem>
      </Menu>
    </li>
  );
}

/** A tab is only called "Today" while it is. */
function tabName(day: CalendarDay, today: CalendarDay): string {
  // Days are compared with `===`, here and in `DayList`, so equal days have to be the same
  // primitive value. If today is 5 March and 4 March is chosen, the first tab bears its date and
  // the second is "Today".
  if (day === today) return 'Today';
  if (day === CalendarDay.addDays(today, 1)) return 'Tomorrow';
  return CalendarDay.format(day, { month: 'short', day: 'numeric' });
}

/**
 * `meeting` is left out because each card gets its own; the remaining card props travel as
 * `actions`.
 */
interface DayListProps extends Omit<MeetingCardProps, 'meeting'> {
  day: CalendarDay;
  today: CalendarDay;
  /** Nothing when they could not be loaded. */
  meetings?: readonly Meeting[];
  onRetry(): void;
}

/** The meetings of the chosen day and of the one after it. */
export function DayList({ day, today, meetings, onRetry, ...actions }: DayListProps) {
  // Holds the role of the tab and not a date, so the same tab stays open when another day is
  // chosen, with the meetings of the new day.
  const [tab, setTab] = useState<'chosen' | 'next'>('chosen');
  const [search, setSearch] = useState('');
  // A failed load gives empty lists here, and both tabs count 0. The panel therefore asks
  // `meetings` itself whether to show the failure or an empty day.
  const on = (one: CalendarDay) => meetings?.filter((meeting) => meetingDay(meeting) === one) ?? [];
  const next = CalendarDay.addDays(day, 1);
  const lists = { chosen: on(day), next: on(next) };
  // Counted before the search and for the chosen day even while the other tab is open. With three
  // meetings of which one matches, the heading and the tab still say 3.
  const count = lists.chosen.length;
  // The title and the host's name are searched as one text; the fallback keeps a missing host from
  // adding the word "undefined".
  const shown = lists[tab].filter(({ title, host }) => holdsWords(`${title} ${host?.name ?? ''}`, search));
  return (
    <section
      aria-label="Meetings of the day"
      className="flex w-list shrink-0 flex-col border-r border-line max-xl:w-70"
    >
      <header className="flex h-16 shrink-0 flex-col justify-center border-b border-line px-5">
        <p className="text-xs text-faint">{dayTitle(day)}</p>
        <h2 className="truncate text-lg font-semibold">
          {meetings
            ? `You Have ${count} Meeting${count === 1 ? '' : 's'} ${day === today ? 'Today' : 'This Day'}`
            : 'Meetings'}
        </h2>
      </header>
      <div className="shrink-0 border-b border-line px-5 py-3">
        <SearchField
          aria-label="Search the day"
          placeholder="Search event, meetings..."
          value={search}
          onChange={setSearch}
        />
        <Tabs
          label="Day"
          look="filter"
          panel="meetings-of-day"
          className="mt-3"
          tabs={[
            { value: 'chosen', label: `${tabName(day, today)} (${count})` },
            { value: 'next', label: `${tabName(next, today)} (${lists.next.length})` },
          ]}
          value={tab}
          onChange={setTab}
        />
      </div>
      <div {...tabPanel('meetings-of-day', tab)} className="scroll-bare min-h-0 flex-1">
        {!meetings && (
          <FailedState
            title="Couldn’t load your meetings"
            text="Check your connection and try again."
            onRetry={onRetry}
            className="py-16"
          />
        )}
        {meetings && shown.length === 0 && (
          <EmptyState
            icon={<CalendarDays className="size-4.5" />}
            title={search ? 'No meetings found' : 'No meetings scheduled'}
            text={search ? `Nothing holds "${search}".` : 'You have no meetings for this day'}
            className="py-16"
          />
        )}
        <ul>
          {shown.map((meeting) => (
            <MeetingCard key={meeting.id} meeting={meeting} {...actions} />
          ))}
        </ul>
      </div>
    </section>
  );
}
