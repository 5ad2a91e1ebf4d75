/** The values that projects have and tasks do not. */
import { ArrowRight, Calendar, KeyRound, UserRound } from 'lucide-react';
import type { ComponentProps } from 'react';
import type { Pill } from '../../core/controls';
import { AvatarWithFallback } from '../../core/images';
import type { PersonOption } from '../../core/people';
import { PillText, ValuePill } from '../composer/pills';
import { shortTaskDate } from '../data/times';
import type { TaskDates } from '../pickers';

type PillProps = ComponentProps<typeof Pill>;

/**
 * The value is the lead's id, so two people of the same name still give different values.
 */
export const LeadPill = ({ lead, ...rest }: PillProps & { lead: PersonOption | undefined }) => (
  <ValuePill {...rest} value={lead?.id} empty={!lead}>
    {lead ? (
      <AvatarWithFallback src={lead.image} name={lead.name} size={18} radius={9} />
    ) : (
      <UserRound className="size-3.5" />
    )}
    <PillText>{lead?.name ?? 'Lead'}</PillText>
  </ValuePill>
);

/**
 * The value joins both dates, so a change to either one changes it. With one date set, the other
 * side shows a faint "Start" or "Target". Only the day is formatted: "2026-03-12T18:00" is cut to
 * "2026-03-12".
 */
export const DaysPill = ({ start, due, ...rest }: PillProps & TaskDates) => (
  <ValuePill {...rest} value={`${start} ${due}`} empty={!start && !due}>
    <Calendar className="size-3.5 text-faint" />
    {start || due ? (
      <>
        {start ? shortTaskDate(start.slice(0, 10)) : <span className="text-faint">Start</span>}
        <ArrowRight className="size-3.5 text-faint" aria-label="to" />
        {due ? shortTaskDate(due.slice(0, 10)) : <span className="text-faint">Target</span>}
      </>
    ) : (
      'Target date'
    )}
  </ValuePill>
);

/**
 * The prop can't be called key, since React keeps that name for itself and doesn't pass it on. An
 * empty key counts as none, hence || and not ??.
 */
export const KeyPill = ({ projectKey, ...rest }: PillProps & { projectKey: string | undefined }) => (
  <ValuePill {...rest} value={projectKey} empty={!projectKey}>
    <KeyRound className="size-3.5 text-faint" />
    {projectKey || 'Key'}
  </ValuePill>
);
