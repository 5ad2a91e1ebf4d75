/*
 * Edits all that can be changed of an existing meeting, in a draft that `useMeetingForm` holds.
 * The fields write to it through `change`; on submit `toSend` yields the values for the request,
 * or nothing, in which case the form stays as it is. After a successful update the draft is
 * forgotten and the dialog closed, unless `isWrittenOn` says that writing went on. The badge and
 * the notice at the top follow the time in the draft, not the stored one.
 */
import { useState } from 'react';
import { Button, Checkbox, Field, Input, Select, TextArea } from '../../core/controls';
import { leaveForm } from '../../core/controls/leave-form';
import { attempt } from '../../core/request';
import { CalendarDay, useNow } from '../../core/time';
import { toast } from '../../core/toast';
import { meetingsApi } from '../data/client';
import { invalidateCalendar } from '../data/events';
import type { Meeting } from '../data/records';
import { DurationField, FieldGroup, ParticipantPicker, TwelveHourTimePicker } from './fields';
import { MeetingDialog } from './MeetingDialog';
import { deriveMeetingStatus, type MeetingStatus } from './meeting';
import { NO_DAY, useMeetingForm } from './use-meeting-form';

/**
 * A choice of common zones, not a limit: the meeting's own zone is added below when it is not
 * among them.
 */
const MEETING_TIME_ZONES = [
  'America/New_York',
  'America/Chicago',
  'America/Denver',
  'America/Los_Angeles',
  'America/Anchorage',
  'Pacific/Honolulu',
  'Europe/London',
  'Europe/Paris',
  'Europe/Berlin',
  'Europe/Madrid',
  'Europe/Rome',
  'Asia/Dubai',
  'Asia/Karachi',
  'Asia/Kolkata',
  'Asia/Shanghai',
  'Asia/Tokyo',
  'Asia/Singapore',
  'Australia/Sydney',
  'Pacific/Auckland',
];

/**
 * Keyed by every `MeetingStatus`, so a new status does not compile until it has a label and a
 * look. A status without `notice` shows no box above the fields.
 */
const STATUSES: Record<MeetingStatus, { label: string; look: string; notice?: [string, string] }> = {
  scheduled: { label: 'Scheduled', look: 'bg-info-tint text-info-ink' },
  in_progress: {
    label: 'In Progress',
    look: 'bg-brand-tint text-brand',
    notice: [
      'Meeting in progress',
      'This meeting is currently active. You can reschedule it to a future time if needed.',
    ],
  },
  ended: {
    label: 'Ended',
    look: 'bg-ground text-quiet',
    notice: ['Meeting ended', 'This meeting has already ended. Update the date and time to reschedule it.'],
  },
};

interface EditMeetingModalProps {
  meeting: Meeting;
  onClose(): void;
}

export function EditMeetingModal({ meeting, onClose }: EditMeetingModalProps) {
  const { fields, isChanged, change, forget, toSend, isWrittenOn } = useMeetingForm(meeting, 'meeting');
  const [isSaving, setSaving] = useState(false);
  const { title, description, time, duration, timezone, isRecorded, participants, start } = fields;
  // Derived from the draft and the current time: moving an ended meeting to tomorrow turns the
  // badge to "Scheduled" and removes the notice before anything is saved. The form's duration is
  // converted because the calculation takes a number.
  const { label, look, notice } = STATUSES[deriveMeetingStatus(start, Number(duration), useNow())];
  // A select can only show a value it has an option for. A meeting in "Europe/Oslo" gets that zone
  // as the first option; otherwise the list would show a zone that the draft does not hold.
  const zones = MEETING_TIME_ZONES.includes(timezone)
    ? MEETING_TIME_ZONES
    : [timezone, ...MEETING_TIME_ZONES];

  async function save(): Promise<void> {
    // A form can be submitted again while the first request is under way; that second submit is
    // dropped.
    if (isSaving) return;
    setSaving(true);
    const sent = await toSend();
    // Nothing to send means no request, so the busy state has to be lifted here or the form would
    // stay locked.
    if (!sent) return setSaving(false);
    // The request is built from `sent` and not from `fields`, which are those of the render that
    // started the save. The start goes out as a UTC moment with the zone beside it. `toISOString`
    // throws on an invalid date, so `sent.start` must be a real moment.
    const saving = meetingsApi.updateMeeting(meeting.id, {
      title: sent.title,
      description: sent.description,
      scheduled_at: new Date(sent.start).toISOString(),
      duration: Number(sent.duration),
      participant_ids: sent.participants,
      timezone: sent.timezone,
      auto_recording: sent.isRecorded,
    });
    if (await attempt('Failed to update meeting', saving, 'Please try again.')) {
      toast.success('Meeting Updated', 'Meeting updated successfully');
      // Asked only after the server's answer. If the form has been written on, the dialog stays
      // open and its draft is kept, although the update has succeeded.
      if (!isWrittenOn()) leave();
    }
    setSaving(false);
    // Runs after a failed update too, since a failed answer does not prove that the server changed
    // nothing.
    invalidateCalendar();
  }

  // The one way out that drops the draft. A dialog closed because the employee is led elsewhere
  // calls `onClose` alone, so the draft outlives it.
  function leave(): void {
    forget();
    onClose();
  }
  // Used by the Cancel button and by ordinary closing, so both treat unsaved changes alike;
  // `leave` is handed over to be called, not called here.
  const cancel = () => leaveForm(isChanged, leave);

  return (
    <MeetingDialog
      title={
        <>
          Edit Meeting
          <span className={`rounded-sm px-2 text-xs leading-5.5 font-medium tracking-normal ${look}`}>
            {label}
          </span>
        </>
      }
      text="Update meeting details"
      isBusy={isSaving}
      onClose={(isLed) => (isLed ? onClose() : void cancel())}
      onSubmit={save}
      footer={
        <>
          <Button variant="outline" disabled={isSaving} onClick={cancel}>
            Cancel
          </Button>
          <Button type="submit" working={isSaving}>
            {isSaving ? 'Updating...' : 'Update Meeting'}
          </Button>
        </>
      }
    >
      {notice && (
        <div className="rounded-md border border-warning-line bg-warning-tint px-3 py-2 text-sm">
          <p className="font-medium">{notice[0]}</p>
          <p className="text-quiet">{notice[1]}</p>
        </div>
      )}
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
      <div className="flex gap-5">
        <Field label="Date *" className="flex-1">
          <Input
            dense
            required
            type="date"
            value={time.day}
            onChange={(event) =>
              change({ time: { ...time, day: CalendarDay.parse(event.currentTarget.value) ?? NO_DAY } })
            }
          />
        </Field>
        <FieldGroup label="Time" required>
          <TwelveHourTimePicker
            value={time.clock}
            onChange={(clock) => change({ time: { ...time, clock } })}
          />
        </FieldGroup>
      </div>
      <DurationField
        label="Duration (minutes)"
        value={duration}
        onChange={(minutes) => change({ duration: minutes })}
      />
      <Field label="Timezone">
        <Select value={timezone} onChange={(event) => change({ timezone: event.currentTarget.value })}>
          {zones.map((zone) => (
            <option key={zone}>{zone}</option>
          ))}
        </Select>
      </Field>
      <Checkbox
        checked={isRecorded}
        onChange={(event) => change({ isRecorded: event.currentTarget.checked })}
        className="items-start"
      >
        <span>
          Enable automatic recording
          <span className="block text-xs text-faint">
            Meeting will be automatically recorded when started
          </span>
        </span>
      </Checkbox>
      <FieldGroup label="Participants">
        <ParticipantPicker chosen={participants} onChange={(ids) => change({ participants: ids })} />
      </FieldGroup>
    </MeetingDialog>
  );
}
