/*
 * Shows the dialog in which a new meeting is written, and sends it. What is typed lives in a form
 * kept under NEW_MEETING, while the platform and the busy flag are state of the component alone.
 * Submitting checks the start, notes the payload in the kept form and then waits for the server;
 * that note is what lets a draft be recognised later as a meeting already made. Success drops the
 * draft and closes the dialog unless something was edited meanwhile, a refusal becomes a toast,
 * and either way the calendar is invalidated at the end.
 */
import { Video } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { Button, Field, Input, TextArea } from '../../core/controls';
import { leaveForm } from '../../core/controls/leave-form';
import { isAsSent, useKeptForm } from '../../core/session/use-kept-form';
import { CalendarDay, getActiveTimezone, getSystemTimezone } from '../../core/time';
import { toast } from '../../core/toast';
import type { Service } from '../data/accounts';
import { refusalOf, statusOf } from '../data/client';
import { invalidateCalendar } from '../data/events';
import { newMeeting } from '../data/new-meeting';
import { momentOf, wallTimeOf } from '../planner/card/times';
import { DurationField, FieldGroup, ParticipantPicker, Switcher, TwelveHourTimePicker } from './fields';
import { NEW_MEETING, type NewMeeting } from './half-written';
import { MeetingDialog } from './MeetingDialog';
import { offeredClock } from './meeting';
import { isMeetingMade } from './use-meetings';

/**
 * Keyed by the error_code of the answer. Each pair is spread into toast.error, so the order has to
 * stay title, then text.
 */
const REFUSALS: Record<string, [title: string, text: string]> = {
  ZOOM_NOT_CONNECTED: ['Zoom not connected', 'Please connect your Zoom account first.'],
  GOOGLE_MEET_NOT_CONNECTED: ['Google Meet not connected', 'Please connect your Google Meet account first.'],
  NO_PLATFORM_CONNECTED: ['No platform connected', 'Please connect Zoom or Google Meet first.'],
};

/**
 * The known codes are looked up before the status, so a 422 that carries one of them gets its own
 * text. Any other 422 shows the server's message, or a general hint when that is empty.
 */
function tellRefusal(error: unknown): void {
  const { error_code = '', message } = refusalOf(error);
  const known = REFUSALS[error_code];
  if (known) toast.error(...known);
  else if (statusOf(error) === 422)
    toast.error('Validation error', message || 'Please check all required fields.');
  else toast.error('Failed to schedule meeting', 'Please try again.');
}

/** Both hold meetings. */
const PLATFORMS: [Service, ReactNode][] = [
  [
    'zoom',
    <>
      <Video className="size-3.5" />
      Zoom
    </>,
  ],
  [
    'google_meet',
    <>
      <Video className="size-3.5" />
      Google Meet
    </>,
  ],
];

/**
 * The clock is the present time in the active zone, rounded to five minutes: 10:58 is offered as
 * 11:00. The duration is text because it is handed to an input as it stands.
 */
const beginMeeting = (day: CalendarDay): NewMeeting => ({
  day,
  title: '',
  description: '',
  participants: [],
  clock: offeredClock(wallTimeOf(Date.now(), getActiveTimezone()).clock),
  duration: '30',
});
/** What may be changed on while it is sent. */
const WRITTEN = ['title', 'description', 'participants', 'clock', 'duration'] as const;
/**
 * Only the two texts count. Chosen participants, a time or a duration do not make a draft by
 * themselves, nor do texts of nothing but spaces.
 */
const isWritten = ({ title, description }: NewMeeting): boolean => (title + description).trim() !== '';
/**
 * Needs all three: something was sent, the texts still match it, and the loaded meetings contain
 * it. Text that was changed after sending therefore keeps the draft from counting as done.
 */
const isDone = ({ title, description, sent }: NewMeeting): boolean =>
  sent !== undefined && isAsSent(sent, { title, description }) && isMeetingMade(sent);

interface ScheduleFormProps {
  day: CalendarDay;
  /** With an account of their own. */
  platforms: readonly Service[];
  /**
   * Called in two situations: after the draft was dropped, and directly by the dialog while the
   * draft stays kept.
   */
  onClose(): void;
}

export function ScheduleForm({ day, platforms, onClose }: ScheduleFormProps) {
  const kept = useKeptForm(NEW_MEETING, () => beginMeeting(day), isWritten, isDone);
  const { form, forget, latest } = kept;
  const { title, description, participants, clock, duration } = form;
  // What was begun for another day is written on for this one.
  const change = (changes: Partial<NewMeeting>) => kept.change({ ...changes, day });
  // Not part of the kept form, so a newly mounted form begins with the first platform again, or
  // with Zoom when the list is empty.
  const [platform, setPlatform] = useState<Service>(platforms[0] ?? 'zoom');
  const [isCreating, setCreating] = useState(false);
  // The initialiser runs once per mount, so repeated attempts go through one and the same
  // function. It starts from what an earlier form had sent, if the draft still holds that.
  const [create] = useState(() => newMeeting(form.sent));

  // `form` is what was on screen at submission, `latest()` what is there after the answer. The
  // fields are compared by identity, so another participants array counts as an edit even with the
  // same ids, and the dialog then stays open.
  async function schedule(): Promise<void> {
    if (isCreating) return;
    // The day and clock are read in the active zone. A start equal to the present moment is
    // refused as well.
    const start = momentOf({ day, clock }, getActiveTimezone());
    if (start <= Date.now())
      return void toast.error('Invalid time', 'Please select a future date and time for the meeting.');
    setCreating(true);
    const meeting = {
      // As the server keeps them, or it could not be asked later whether it has the meeting.
      title: title.trim(),
      description: description.trim(),
      scheduled_at: new Date(start).toISOString(),
      duration: Number(duration),
      participant_ids: participants,
      timezone: getSystemTimezone(),
      platform,
    };
    // Must come before the request is awaited: if the page ends in between, the draft already
    // holds what the server may have received.
    change({ sent: meeting });
    try {
      await create(meeting);
      toast.success('Meeting scheduled successfully!');
      const now = latest();
      if (WRITTEN.every((field) => now[field] === form[field])) leave();
    } catch (error) {
      // leave() is not reached on this path, so the dialog and all that was written remain for
      // another try.
      tellRefusal(error);
    }
    setCreating(false);
    // Also after a failure: the answer alone may have been lost.
    invalidateCalendar();
  }

  // Shared by a successful submission and by cancelling. It drops the draft, so closing without
  // that goes through onClose alone.
  function leave(): void {
    forget();
    onClose();
  }
  const cancel = () => leaveForm(isWritten(form), leave);

  return (
    <MeetingDialog
      title="Schedule Meeting"
      text={CalendarDay.format(day, { weekday: 'short', month: 'short', day: 'numeric', year: 'numeric' })}
      isBusy={isCreating}
      onClose={(isLed) => (isLed ? onClose() : void cancel())}
      onSubmit={schedule}
      footer={
        <>
          <Button variant="outline" disabled={isCreating} onClick={cancel}>
            Cancel
          </Button>
          <Button type="submit" working={isCreating}>
            {isCreating ? 'Creating...' : 'Schedule'}
          </Button>
        </>
      }
    >
      <Field label="Meeting Title *">
        <Input
          dense
          required
          placeholder="e.g., Team Standup"
          value={title}
          onChange={(event) => change({ title: event.currentTarget.value })}
        />
      </Field>
      <Field label="Description">
        <TextArea
          rows={2}
          placeholder="What's this meeting about?"
          value={description}
          onChange={(event) => change({ description: event.currentTarget.value })}
        />
      </Field>
      <FieldGroup label="Participants" required>
        <ParticipantPicker chosen={participants} onChange={(chosen) => change({ participants: chosen })} />
      </FieldGroup>
      <div className="flex flex-wrap gap-x-8 gap-y-4">
        <FieldGroup label="Time" required>
          <TwelveHourTimePicker value={clock} onChange={(time) => change({ clock: time })} />
        </FieldGroup>
        {platforms.length > 1 && (
          <FieldGroup label="Meeting Platform" required>
            <Switcher choices={PLATFORMS} value={platform} onChange={setPlatform} />
          </FieldGroup>
        )}
      </div>
      <DurationField
        label="Duration"
        value={duration}
        onChange={(minutes) => change({ duration: minutes })}
      />
    </MeetingDialog>
  );
}
