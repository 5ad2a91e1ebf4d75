/*
 * Draws the fields of an item that may be changed. Their values come from `card` and edits go up
 * at once through `onChange`, so saving hands over no data: `onSave` merely tells the parent to
 * store the card it already holds. The kind of item decides on the rows: the call provider and the
 * typed address are there for meetings alone. The description is only previewed, and is written on
 * a page of its own.
 */
import { Link, MapPin, TextAlignStart } from 'lucide-react';
import { Button, cn } from '../../../core/controls';
import { CallProvider } from './CallProvider';
import { CardRow } from './CardRow';
import type { PlannerCard } from './card';
import { JoinLink } from './JoinLink';
import { Participants } from './Participants';
import { Reminders } from './Reminders';
import { TextRow } from './TextRow';
import { TimeFields } from './TimeFields';

interface CardFormProps {
  card: PlannerCard;
  onChange(changes: Partial<PlannerCard>): void;
  /**
   * Asks the parent to turn to the description page; the text itself does not pass through here.
   */
  onDescribe(): void;
  isSaving: boolean;
  onSave(): void;
}

export function CardForm({ card, onChange, onDescribe, isSaving, onSave }: CardFormProps) {
  const { item, type, title, description, location, callProvider, meetingLink } = card;
  const isMeeting = type === 'meeting';
  // With another service the stored address leads nowhere.
  const address = callProvider === item?.platform ? item?.meetingLink : undefined;
  // A stored address of the current provider is shown as a link to join, and the field for a typed
  // one is then left out. A new `manual` meeting has no stored address and gets the field. If a
  // stored Zoom meeting is switched to `manual`, `address` becomes undefined and the field
  // appears.
  return (
    <form
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and load the page anew. Enter in a
        // field comes here as well, except while the title is blank: a disabled submit button
        // holds that back too.
        event.preventDefault();
        onSave();
      }}
    >
      <input
        // biome-ignore lint/a11y/noAutofocus: anyone who begins an item names it first
        autoFocus={!item}
        aria-label="Title"
        placeholder="Add title, for People, Meeting..."
        maxLength={255}
        value={title}
        onChange={(event) => onChange({ title: event.currentTarget.value })}
        className={cn(
          'mt-3 w-full truncate rounded-md px-2 text-lg font-semibold outline-none placeholder:font-normal',
          item && 'mt-1',
        )}
      />
      <div className="mt-2 flex items-center">
        <TimeFields card={card} onChange={onChange} />
        {isMeeting && (
          <>
            <span className="mx-2 h-4 w-px shrink-0 bg-line" />
            <CallProvider card={card} onChange={onChange} />
          </>
        )}
      </div>
      <div className="mt-2 border-t border-line pt-2">
        {address && <JoinLink address={address} />}
        {isMeeting && callProvider === 'manual' && !address && (
          <TextRow
            isOpen
            leadsOn={!item}
            icon={<Link />}
            label="Meeting link"
            placeholder="Paste meeting URL (Teams, Webex, etc.)"
            value={meetingLink}
            onChange={(text) => onChange({ meetingLink: text })}
          />
        )}
        <Participants card={card} onChange={onChange} />
        <TextRow
          leadsOn={!item}
          icon={<MapPin />}
          label="Location"
          placeholder="Add location or room"
          value={location}
          onChange={(text) => onChange({ location: text })}
        />
        <CardRow isText icon={<TextAlignStart />} isEmpty={!description} onClick={onDescribe}>
          {description || 'Add description'}
        </CardRow>
      </div>
      <div className="mt-2 flex items-center justify-between border-t border-line pt-3">
        <Reminders reminders={card.reminders} onChange={onChange} />
        <Button type="submit" working={isSaving} disabled={!title.trim()} className="px-5">
          Save
        </Button>
      </div>
    </form>
  );
}
