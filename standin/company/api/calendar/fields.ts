/** Reads what a request says about an event or a meeting. */
import type { CalendarItem, Platform } from '../../demo/calendar';
import { type Body, type EmployeeContext, found, invalid, texts } from '../../server/endpoints';
import { instantOf, minutesAfter, minutesBetween, wallClock } from '../../time';
import { colleaguesOf } from '../people';

export type Fields = Omit<CalendarItem, 'id' | 'host' | 'meeting'>;

function zoneOf(value: unknown, otherwise: string): string {
  const zone = `${value || otherwise}`;
  try {
    // The result is dropped; the call serves to find out whether the zone can be used, and
    // anything it throws becomes the refusal below.
    wallClock(new Date(0), zone);
    return zone;
  } catch {
    throw invalid({ timezone: ['The timezone is not valid.'] });
  }
}

/** A text with its own offset is that moment, any other is a wall time of the zone. */
function timeOf(name: string, value: unknown, zone: string): Date {
  const text = `${value}`;
  // Seconds are optional: "2024-05-01T09:30" yields the date, "09:30" and ":00". Text that does
  // not match leaves the date undefined, which makes the string checked below unparseable.
  const [, date, time = '', seconds = ':00'] = /^(\d{4}-\d\d-\d\d)[T ](\d\d:\d\d)(:\d\d)?$/.exec(text) ?? [];
  const isMoment = /T.*(Z|[+-]\d\d:\d\d)$/.test(text);
  const written = isMoment ? text : `${date}T${time}${seconds}Z`;
  // The Z added to a wall time serves this check alone. The real moment comes from instantOf,
  // which gets the zone.
  if (Number.isNaN(Date.parse(written)))
    throw invalid({ [name]: [`The ${name.replace('_', ' ')} is not a valid date.`] });
  return isMoment ? new Date(text) : instantOf(`${date}`, `${time}${seconds}`, zone);
}

function spanOf(body: Body, timezone: string, before?: CalendarItem): Pick<Fields, 'start' | 'end'> {
  // Both names mean the start, and start_time wins when both are there. A new item must have one
  // of them; a change may leave both out.
  const name = 'start_time' in body ? 'start_time' : 'scheduled_at';
  if (!before) texts(body, name);
  const start = before && !(name in body) ? before.start : timeOf(name, body[name], timezone);
  // Moving the start alone keeps the length: an item from 10:00 to 10:45 moved to 14:00 ends at
  // 14:45. A new item without an end or a duration lasts 30 minutes.
  const length = before ? minutesBetween(before.start, before.end) : 30;
  // An end_time goes before a duration. A duration that is zero or not a number falls back to the
  // length above, and a negative one is refused by the next check.
  const end = body.end_time
    ? timeOf('end_time', body.end_time, timezone)
    : minutesAfter(start, Number(body.duration) || length);
  if (end < start) throw invalid({ end_time: ['The end time must be a time after the start time.'] });
  return { start, end };
}

function peopleOf({ records, me }: EmployeeContext, ids: unknown, before?: CalendarItem): Fields['people'] {
  const host = before?.host ?? me.id;
  // One id, a list or nothing at all are accepted alike. Each id is looked up among the sender's
  // colleagues.
  const invited = [ids ?? []].flat().map((id) => found(colleaguesOf(records, me), id).id);
  // The host comes first and is accepted. Guests who stay keep their earlier answer, new ones are
  // pending, and the map folds repeated ids into one entry.
  return new Map(
    [host, ...invited].map((id) => [id, id === host ? 'accepted' : (before?.people.get(id) ?? 'pending')]),
  );
}

function remindersOf(body: Body): number[] {
  // The minutes are checked even when has_reminder is off, so a bad value is refused although it
  // would not be stored.
  const minutes = [body.reminder_minutes_before ?? []].flat().map(Number);
  if (!minutes.every((one) => Number.isInteger(one) && one >= 0))
    throw invalid({ reminder_minutes_before: ['The reminder minutes before must be whole numbers.'] });
  return body.has_reminder ? minutes : [];
}

/** All of a new item; of one that is there, those fields that the body does not speak of stay. */
export function fieldsOf(context: EmployeeContext, before?: CalendarItem): Fields {
  const { body, me } = context;
  // The zone comes first because spanOf reads wall times in it. A change falls back to the zone of
  // the item, a new item to that of the sender's shift.
  const timezone = zoneOf(body.timezone, before?.timezone ?? me.shift.time_zone);
  const title = before && !('title' in body) ? before.title : texts(body, 'title').title.trim();
  if (title.length > 255) throw invalid({ title: ['The title may not be greater than 255 characters.'] });
  // A null in the body empties the text, whereas a missing name keeps what the item had.
  const textOf = (name: 'description' | 'location') =>
    name in body ? `${body[name] ?? ''}` : (before?.[name] ?? '');
  return {
    title,
    timezone,
    ...spanOf(body, timezone, before),
    description: textOf('description'),
    location: textOf('location'),
    people:
      before && !('participant_ids' in body)
        ? before.people
        : peopleOf(context, body.participant_ids, before),
    reminders: before && !('has_reminder' in body) ? before.reminders : remindersOf(body),
  };
}

/**
 * Matches exactly; a missing or unknown platform gives the fallback, which may be undefined.
 */
export const platformOf = (body: Body, otherwise?: Platform): Platform | undefined =>
  (['zoom', 'google_meet', 'manual'] as const).find((known) => known === body.platform) ?? otherwise;
