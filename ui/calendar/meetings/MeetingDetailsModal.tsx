/*
 * Shows one meeting and lets its title, time and people be changed in place, or the meeting be
 * deleted. The inputs write to the draft of `useMeetingForm`; `save` sends three of its values,
 * and `remove` goes through `deleteMeeting`, which the list of the day uses as well. A single
 * `busy` state keeps saving, deleting and ordinary closing from overlapping. Both a finished save
 * and a deletion end in `leave`, which forgets the draft before closing.
 */
import { Link2, Trash2, User, Users, Video } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import {
  Button,
  confirmDialog,
  Dialog,
  DialogClose,
  DialogTitle,
  Form,
  IconButton,
  Input,
} from '../../core/controls';
import { leaveForm } from '../../core/controls/leave-form';
import { attempt } from '../../core/request';
import { CalendarDay } from '../../core/time';
import { toast } from '../../core/toast';
import { openClickedLink } from '../../core/window/links';
import { serviceName } from '../data/accounts';
import { meetingsApi } from '../data/client';
import { invalidateCalendar } from '../data/events';
import { joinAddress } from '../data/links';
import type { Meeting } from '../data/records';
import { ParticipantPicker, TwelveHourTimePicker, useChosenPeople } from './fields';
import { NO_DAY, useMeetingForm } from './use-meeting-form';

/** Asks first. Returns whether the meeting is gone. */
export async function deleteMeeting({ id, title }: Meeting): Promise<boolean> {
  const isMeant = await confirmDialog({
    title: `Are you sure you want to delete "${title}"?`,
    action: 'Delete',
    danger: true,
  });
  // A declined question returns the same false as a failed deletion, so callers treat both as
  // "still there". Nothing has been sent at this point, and the calendar is not reloaded.
  if (!isMeant) return false;
  const deletion = meetingsApi.cancelMeeting(id);
  const isDeleted = await attempt('Failed to delete meeting', deletion, 'Please try again.');
  // Comes before the result is looked at, so the calendar is reloaded after a failure too: the
  // server may have deleted the meeting although its answer was lost.
  invalidateCalendar();
  if (isDeleted) toast.success('Meeting Deleted', `Meeting "${title}" deleted successfully`);
  return isDeleted;
}

const Line = ({ icon, children }: { icon: ReactNode; children: ReactNode }) => (
  <div className="flex h-9 items-center gap-3 px-2 text-sm [&>svg]:size-4 [&>svg]:shrink-0 [&>svg]:text-quiet">
    {icon}
    {children}
  </div>
);

/**
 * The count is passed apart from the names, so it stays right when fewer names than participants
 * are known. A count of 3 with "Hana Berg" and "Owen" gives "3 participants (Hana, Owen)".
 */
function countText(count: number, names: readonly string[]): string {
  const firstNames = names.map((name) => name.trim().split(/\s+/)[0]).join(', ');
  // Without names `firstNames` is empty and `&&` yields that empty text, so no bare brackets
  // appear.
  return `${count} participant${count === 1 ? '' : 's'}${firstNames && ` (${firstNames})`}`;
}

interface MeetingDetailsModalProps {
  meeting: Meeting;
  onClose(): void;
}

/** One meeting, where its title, time and people are changed at once. */
export function MeetingDetailsModal({ meeting, onClose }: MeetingDetailsModalProps) {
  const { fields, isChanged, change, forget, toSend, isWrittenOn } = useMeetingForm(
    meeting,
    'meeting_details',
  );
  const { title, time, participants } = fields;
  // One value instead of two flags, so saving and deleting cannot both be under way, and the
  // buttons can tell which of them is.
  const [busy, setBusy] = useState<'saving' | 'deleting' | null>(null);
  const people = useChosenPeople(participants);
  const link = joinAddress(meeting);
  // "manual" stands for a meeting without a service. It is labelled "Event", and the line naming
  // the service is left out.
  const isEvent = meeting.platform === 'manual';

  async function save(): Promise<void> {
    // The same conditions that disable the submit button, held here as well for a submit that
    // comes another way. A title of blanks counts as none.
    if (busy || !title.trim()) return;
    setBusy('saving');
    const sent = await toSend();
    // Without values to send, the dialog is released and stays open with its draft.
    if (!sent) return setBusy(null);
    // Only what this dialog can change is sent. Description, duration, zone and recording are left
    // out of the request, whatever the draft holds for them. As in the full form, the start must
    // be a valid moment, or `toISOString` throws.
    const saving = meetingsApi.updateMeeting(meeting.id, {
      title: sent.title,
      scheduled_at: new Date(sent.start).toISOString(),
      participant_ids: sent.participants,
    });
    if (await attempt('Failed to update meeting', saving, 'Please try again.')) {
      toast.success('Meeting Updated', 'Meeting updated successfully');
      // Leaving would forget the draft, so the dialog stays if `isWrittenOn` reports writing by
      // the time the answer is there.
      if (!isWrittenOn()) leave();
    }
    setBusy(null);
    invalidateCalendar();
  }

  async function remove(): Promise<void> {
    // Set before the question is asked, so the dialog can neither save nor be closed in the
    // ordinary way while the confirmation is open.
    setBusy('deleting');
    const isGone = await deleteMeeting(meeting);
    setBusy(null);
    // Goes without `leaveForm`, because unsaved changes to a deleted meeting are not worth asking
    // about. After a "no" or a failure the dialog and its draft remain.
    if (isGone) leave();
  }

  function leave(): void {
    forget();
    onClose();
  }

  // Ordinary closing is ignored while `busy` is set and otherwise goes through `leaveForm`. Being
  // led elsewhere closes even then, and without `leave`, which would forget the draft.
  return (
    <Dialog
      open
      // Whoever is led elsewhere finds what is written at the next opening.
      onClose={(isLed) => (isLed ? onClose() : !busy && void leaveForm(isChanged, leave))}
      className="max-w-125 p-0"
    >
      <Form onSubmit={save}>
        <header className="flex items-center px-4 pt-4 pr-12">
          <DialogTitle className="mr-auto flex items-center gap-2 px-2 text-sm font-normal text-quiet">
            Event
            <span className="rounded-sm bg-brand-tint px-1.5 text-2xs font-medium text-brand">
              {isEvent ? 'Event' : 'Meeting'}
            </span>
          </DialogTitle>
          <IconButton
            label="Delete meeting"
            disabled={busy !== null}
            onClick={remove}
            className="hover:text-danger-ink"
          >
            <Trash2 className="size-4" />
          </IconButton>
        </header>
        <div className="px-4">
          <input
            // Else "Delete meeting" would have the focus, and take the first blank for a press.
            autoFocus
            aria-label="Title"
            placeholder="Add a title"
            value={title}
            onChange={(event) => change({ title: event.currentTarget.value })}
            className="mt-1 w-full px-2 text-lg font-semibold outline-none placeholder:font-normal"
          />
          <div className="mt-3 flex items-center gap-2 px-2">
            <Input
              dense
              type="date"
              aria-label="Date"
              value={time.day}
              onChange={(event) =>
                change({
                  time: { ...time, day: CalendarDay.parse(event.currentTarget.value) ?? NO_DAY },
                })
              }
              className="w-35"
            />
            <TwelveHourTimePicker
              compact
              value={time.clock}
              onChange={(clock) => change({ time: { ...time, clock } })}
            />
          </div>
          <div className="mt-4 border-t border-line pt-2">
            {meeting.platform && !isEvent && <Line icon={<Video />}>{serviceName(meeting.platform)}</Line>}
            <ParticipantPicker
              chosen={participants}
              onChange={(chosen) => change({ participants: chosen })}
              trigger={
                <button
                  type="button"
                  className="flex h-9 w-full items-center gap-3 rounded-md px-2 text-sm transition-colors hover:bg-hover"
                >
                  <Users className="size-4 shrink-0 text-quiet" />
                  <span className="truncate">
                    {participants.length === 0
                      ? 'Add participants...'
                      : countText(
                          participants.length,
                          people.map(({ name }) => name),
                        )}
                  </span>
                </button>
              }
            />
            <Line icon={<User />}>
              <span className="truncate">{meeting.host?.name || 'No host'}</span>
            </Line>
            <Line icon={<Link2 />}>
              {link ? (
                <a href={link} onClick={openClickedLink} className="truncate text-brand hover:underline">
                  {link}
                </a>
              ) : (
                <span className="text-faint">No meeting link</span>
              )}
            </Line>
          </div>
        </div>
        <footer className="mx-4 mt-2 flex justify-end border-t border-line pt-3 pb-4">
          <Button type="submit" working={busy === 'saving'} disabled={busy === 'deleting' || !title.trim()}>
            {busy === 'saving' ? 'Saving...' : 'Save Changes'}
          </Button>
        </footer>
      </Form>
      <DialogClose className="absolute top-4 right-4" />
    </Dialog>
  );
}
