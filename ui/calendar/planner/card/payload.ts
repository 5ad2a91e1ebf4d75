/** A card as the server takes it, and as the calendar shows it until the server has told. */
import type { CalendarEvent, CalendarEventPayload } from '../../data/records';
import { type PlannerCard, spanOf } from './card';
import { writeSpan } from './times';

/** What is empty is left out of a new item. Of a stored one it is sent, or the server would keep what was there. */
export function payloadOf(card: PlannerCard, shiftZone: string): CalendarEventPayload {
  const { type, item, participants, reminders, callProvider = 'manual' } = card;
  const span = spanOf(card);
  const times = writeSpan(span, shiftZone);
  const [description, location, link] = [card.description, card.location, card.meetingLink].map((text) =>
    text.trim(),
  );
  const participant_ids = participants.map(({ id }) => id);
  return {
    title: card.title.trim(),
    event_type: type,
    ...times,
    ...((description || item) && { description }),
    ...((location || item) && { location }),
    ...((participant_ids.length || item) && { participant_ids }),
    ...(type === 'meeting' && {
      scheduled_at: times.start_time,
      duration: Math.max(1, Math.round((span.end - span.start) / 60_000)),
      platform: callProvider,
      ...(callProvider === 'manual' && link && { meeting_link: link }),
    }),
    has_reminder: reminders.length > 0,
    ...(reminders.length > 0 && { reminder_minutes_before: reminders }),
  };
}

export function eventAsSaved(event: CalendarEvent, card: PlannerCard): CalendarEvent {
  const { title, description, location, participants, reminders, callProvider } = card;
  return {
    ...event,
    ...spanOf(card),
    title: title.trim(),
    description,
    location,
    participants,
    reminders,
    platform: event.platform && callProvider,
  };
}
