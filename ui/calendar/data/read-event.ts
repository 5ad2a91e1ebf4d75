/** Reads what events say in several ways. */
import { parseServerTimestamp } from '../../core/time';
import type { CalendarEvent, Invited } from './records';

/** Not a number where the event has no such time or none that can be read; nothing compares with that. */
export const startOf = ({ start_time }: Pick<CalendarEvent, 'start_time'>): number =>
  Date.parse(parseServerTimestamp(start_time) ?? '');
export const endOf = ({ end_time }: Pick<CalendarEvent, 'end_time'>): number =>
  Date.parse(parseServerTimestamp(end_time) ?? '');

const WITHOUT_SCHEME = /^[^\s/:@]+\.[a-z]{2,}(:\d+)?([/?#]|$)/i;

/** Where a text leads that other people have typed: only a web address may become a link, also one without "https://". */
export function webAddressOf(typed = ''): string | undefined {
  const text = typed.trim();
  const address = WITHOUT_SCHEME.test(text) ? `https://${text}` : text;
  return URL.canParse(address) && /^https?:/i.test(address) ? address : undefined;
}

/** Where to join. */
export const joinAddress = ({ meeting, meet_url }: CalendarEvent): string | undefined =>
  webAddressOf(meeting?.join_url) ?? webAddressOf(meet_url);

export const isHost = ({ is_organizer, is_host, role }: Invited): boolean =>
  Boolean(is_organizer || is_host || role === 'host' || role === 'organizer');

export function hostOf({ meeting, participants, organizer }: CalendarEvent) {
  const invited = participants?.find(isHost);
  const host = meeting?.host;
  return {
    id: host?.id ?? invited?.id ?? organizer?.id,
    name: host?.name || invited?.name || organizer?.name,
    picture: host?.profile_image_url || host?.profile_image || invited?.profile_image,
  };
}

function numbersIn(value: unknown): number[] {
  if (Array.isArray(value)) return value.flatMap(numbersIn);
  if (typeof value === 'number') return Number.isFinite(value) ? [value] : [];
  if (typeof value !== 'string') return [];
  try {
    return numbersIn(JSON.parse(value));
  } catch {
    return numbersIn(Number.parseInt(value, 10));
  }
}

/** How many minutes before the start the employee wants to be reminded; none unless the event has reminders. */
export function reminderMinutes(event: CalendarEvent): number[] {
  const says = (one: Pick<CalendarEvent, 'has_reminder' | 'reminder_minutes_before'>) =>
    one.has_reminder !== undefined || one.reminder_minutes_before !== undefined;
  const source = says(event) ? event : (event.meeting ?? event);
  return source.has_reminder === false ? [] : numbersIn(source.reminder_minutes_before);
}
