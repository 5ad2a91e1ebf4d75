/*
 * Lays an item out as text, leaving out the rows that have nothing to show. It takes no callbacks,
 * so nothing done here can change the item. An item that lasts all day is shown by its dates
 * alone, any other by its start and, where there is one, its end.
 */
import { ArrowRight, Bell, MapPin, TextAlignStart, Video } from 'lucide-react';
import { CalendarDay, toTimeLabel } from '../../../core/time';
import { providerName } from './CallProvider';
import type { PlannerCard } from './card';
import { JoinLink } from './JoinLink';
import { ParticipantNames } from './Participants';

/** An item as those see it who may not change it. */
export function CardReading({ card }: { card: PlannerCard }) {
  const { item, title, start, end, participants, location, description, callProvider } = card;
  // Those who only read learn how many reminders there are, not when they come.
  const reminders = card.reminders.length;
  // A whole day ends with the midnight after it.
  const lastDay = end.clock === '00:00' ? CalendarDay.addDays(end.day, -1) : end.day;
  // An all-day item from 3 May to 5 May at 00:00 has 4 May as `lastDay` and reads as 3 to 4 May.
  // One that ends on 4 May at 00:00 has 3 May, which is not after the start, so a single date is
  // left. Timed items do not use `lastDay`: they show the real end, with its date when that
  // differs from the first.
  return (
    <>
      <h2 className="mt-1 px-2 text-lg font-semibold wrap-anywhere">{title}</h2>
      <p className="mt-2 flex min-h-7 flex-wrap items-center px-2 text-sm">
        {CalendarDay.format(start.day)}
        {item?.isAllDay && lastDay > start.day && ` – ${CalendarDay.format(lastDay)}`}
        <span className="ml-4">{item?.isAllDay ? 'All day' : toTimeLabel(start.clock)}</span>
        {end.clock && !item?.isAllDay && (
          <>
            <ArrowRight className="mx-2.5 size-3.5 text-faint" />
            {end.day !== start.day && `${CalendarDay.format(end.day)} `}
            {toTimeLabel(end.clock)}
          </>
        )}
        {callProvider && (
          <>
            <span className="mx-4 h-4 w-px bg-line" />
            <Video className="mr-2 text-faint" />
            {providerName(callProvider)}
          </>
        )}
      </p>
      <div className="mt-2 border-t border-line pt-2 [&_svg]:shrink-0 [&>*>svg]:text-faint">
        {item?.meetingLink && <JoinLink address={item.meetingLink} />}
        {participants.length > 0 && <ParticipantNames people={participants} />}
        {location && (
          <div className="flex min-h-9 items-center gap-3 px-2 text-sm">
            <MapPin />
            <span className="wrap-anywhere">{location}</span>
          </div>
        )}
        {description && (
          <div className="flex gap-3 px-2 py-2 text-sm">
            <TextAlignStart className="mt-0.5" />
            <p className="min-w-0 flex-1 whitespace-pre-wrap wrap-anywhere">{description}</p>
          </div>
        )}
        {reminders > 0 && (
          <div className="flex h-9 items-center gap-3 px-2 text-sm text-quiet">
            <Bell />
            {reminders} Reminder{reminders > 1 && 's'}
          </div>
        )}
      </div>
    </>
  );
}
