import { attempt, beforeReplacing } from '../../core/request';
import { useKeptForm } from '../../core/session/use-kept-form';
import { differingPart } from '../../core/text';
import { type CalendarDay, getActiveTimezone } from '../../core/time';
import { toast } from '../../core/toast';
import { meetingsApi } from '../data/client';
import type { Meeting } from '../data/records';
import { isSameTime, momentOf, type WallTime, wallTimeOf } from '../planner/card/times';

/** Until one is chosen. */
export const NO_DAY = '' as CalendarDay;
const NO_TIME: WallTime = { day: NO_DAY, clock: '09:00' };

/** On the employee's own clocks, as all other places show it. The field for the zone says so. */
function fieldsOf({ title, description, start, minutes, isRecorded, participantIds }: Meeting) {
  const timezone = getActiveTimezone();
  return {
    title,
    description,
    isRecorded,
    timezone,
    duration: String(minutes || 30),
    time: Number.isNaN(start) ? NO_TIME : wallTimeOf(start, timezone),
    participants: participantIds,
  };
}

type Fields = ReturnType<typeof fieldsOf>;

interface Changes extends Partial<Fields> {
  /** The texts in whose place others are written, and those that were sent. */
  known?: string[];
}

const TEXTS = ['title', 'description'] as const;

const isWritten = ({ known: _, ...changes }: Changes): boolean => Object.keys(changes).length > 0;

/**
 * What the employee has not touched stays as the meeting has it, also when a colleague changes that meanwhile. Each form keeps
 * its own changes: the short one saves and drops only what it shows.
 */
export function useMeetingForm(meeting: Meeting, name: 'meeting' | 'meeting_details') {
  const {
    form: changes,
    change,
    forget,
    latest,
  } = useKeptForm<Changes>(`${name}_${meeting.id}`, () => ({}), isWritten);

  function changed(stored: Meeting) {
    const before = fieldsOf(stored);
    const fields = { ...before, ...changes };
    // The time is meant on the clocks of the zone that stands below it. One that was put back is as it was, to the second.
    const isMoved = !isSameTime(fields.time, before.time) || changes.timezone;
    return { ...fields, start: isMoved ? momentOf(fields.time, fields.timezone) : stored.start };
  }
  const know = (texts: readonly string[]) => [
    ...new Set([...(latest().known ?? []), ...texts.map((text) => text.trim())]),
  ];
  return {
    fields: changed(meeting),
    isChanged: isWritten(changes),
    change(next: Partial<Fields>): void {
      const shown = TEXTS.filter((text) => changes[text] === undefined).map((text) => meeting[text]);
      change({ ...next, known: know(shown) });
    },
    forget,
    /**
     * Nobody tells of what the employee has changed on another device: it is asked for before it would be replaced. Where both
     * have written in one text, they hear of it first, and nothing is to be sent.
     */
    async toSend() {
      // A year that was typed with two digits is one of antiquity.
      if (Number.isNaN(changed(meeting).start)) {
        toast.error('Failed to update meeting', 'Please choose a date.');
        return undefined;
      }
      const asked = beforeReplacing(meetingsApi.getMeetings());
      if (!(await attempt('Failed to update meeting', asked, 'Please try again.'))) return undefined;
      const there = (await asked)?.find(({ id }) => id === meeting.id) ?? meeting;
      const sent = changed(there);
      const isReplaced = (text: (typeof TEXTS)[number]) =>
        sent[text] !== there[text] && there[text].trim() && !changes.known?.includes(there[text].trim());
      const fields = TEXTS.filter(isReplaced);
      change({ known: know([...fields.map((text) => there[text]), sent.title, sent.description]) });
      if (fields.length === 0) return sent;
      const replaced = fields.map((text) => differingPart(there[text].trim(), sent[text]));
      toast.error('Changed elsewhere meanwhile', `Save again to replace “${replaced.join('”, “')}”.`);
      return undefined;
    },
    /** Whether somebody has written on while it was saved. */
    isWrittenOn: () =>
      Object.entries({ ...latest(), known: changes.known }).some(
        ([field, value]) => value !== Reflect.get(changes, field),
      ),
  };
}
