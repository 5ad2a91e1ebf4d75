/*
 * Lays out samples of badges and avatars for a gallery, from fixed data and without state or
 * events. One exported component shows labels, states, counts and icons, the other shows people at
 * different sizes and in stacks. The small label components serve the first one and leave colours
 * or measures to their caller, so that variants can stand side by side.
 */
import { Calendar } from 'lucide-react';
import { Fragment, type ReactNode } from 'react';
import { Avatar, AvatarStack } from '../Avatar';
import { UnreadCount } from '../UnreadCount';
import { PRIORITY, STATUS } from './glyphs';
import * as people from './people';

/**
 * Class names are written out in full because Tailwind finds them by scanning the source text; a
 * name put together from parts would get no styles. The labels double as React keys and must stay
 * distinct.
 */
const INVOICES = [
  ['Draft', 'bg-draft-tint text-draft'],
  ['Sent', 'bg-sent-tint text-sent'],
  ['Approved', 'bg-approved-tint text-approved'],
  ['Paid', 'bg-paid-tint text-paid'],
  ['Rejected', 'bg-rejected-tint text-rejected'],
  ['Overdue', 'bg-sent-tint text-sent'],
] as const;

/**
 * The second value colours both the dot and the ring that spreads from it. Badges picks the ring
 * by the name Working; as const keeps the names as literal types, so renaming that entry makes the
 * compiler reject the comparison.
 */
const DAY = [
  ['Working', 'bg-working'],
  ['On break', 'bg-break'],
  ['Late', 'bg-late'],
  ['Absent', 'bg-absent'],
] as const;

export function Badges() {
  // PRIORITY and STATUS are spread into one object for the icons: a name found in both would
  // appear once, with the icon from STATUS.
  return (
    <div className="space-y-5">
      <div className="flex flex-wrap items-center gap-2">
        {INVOICES.map(([name, colours]) => (
          <span key={name} className={`rounded-sm px-2 text-xs leading-5.5 font-medium ${colours}`}>
            {name}
          </span>
        ))}
      </div>
      <div className="flex flex-wrap items-center gap-6">
        {DAY.map(([name, ground]) => (
          <span key={name} className="flex items-center gap-2 text-sm">
            <span className={`relative size-2 rounded-full ${ground}`}>
              {name === 'Working' && (
                <span className={`absolute inset-0 animate-ring rounded-full ${ground}`} />
              )}
            </span>
            {name}
          </span>
        ))}
      </div>
      <div className="flex flex-wrap items-center gap-3">
        <UnreadCount count={3} />
        <UnreadCount count={120} />
        <span className="rounded-sm bg-brand-tint px-1.5 text-2xs font-medium text-brand">New</span>
        <TaskLabel color="#3B82F6" className="h-5.5 px-2 text-xs">
          Firmware
        </TaskLabel>
        <TaskLabel color="#EF4444" className="h-6.5 px-2.5 text-sm">
          Bug
        </TaskLabel>
        <DueDate className="border-danger-line bg-danger-tint text-danger-ink">Mar 11</DueDate>
        <DueDate className="border-warning-line bg-warning-tint text-warning-ink">Mar 12</DueDate>
        {Object.entries({ ...PRIORITY, ...STATUS }).map(([name, icon]) => (
          <Fragment key={name}>{icon}</Fragment>
        ))}
      </div>
    </div>
  );
}

interface BadgeProps {
  className?: string;
  children: ReactNode;
}

/**
 * The colour is data rather than a class, hence the inline style. The caller's classes are
 * appended without merging, so they should set only what is missing here, such as height, padding
 * and text size. Long names are cut off at max-w-40, and shrink-0 keeps the dot round beside them.
 */
const TaskLabel = ({ color, className, children }: BadgeProps & { color: string }) => (
  <span
    className={`inline-flex max-w-40 min-w-0 items-center gap-1.5 rounded-full border border-line bg-surface text-quiet ${className}`}
  >
    <span className="size-2 shrink-0 rounded-full" style={{ background: color }} />
    <span className="truncate">{children}</span>
  </span>
);

/**
 * Does not look at the date: the caller chooses the colours that tell how urgent it is.
 */
const DueDate = ({ className, children }: BadgeProps) => (
  <span className={`inline-flex h-5.5 items-center gap-1 rounded-full border px-2 text-xs ${className}`}>
    <Calendar className="size-3" />
    {children}
  </span>
);

export function People() {
  // In the list of everybody the title comes after the spread, so it wins over one in the person's
  // own data. Names serve as keys there and must not repeat.
  return (
    <div className="space-y-5">
      <div className="flex items-end gap-4">
        <Avatar {...people.LEILA} className="size-16 rounded-xl" />
        <Avatar {...people.OWEN} className="size-12 rounded-xl" />
        <Avatar {...people.KONSTANTINOS} className="size-10" />
        <Avatar {...people.HANA} className="size-8.75 rounded-sm" />
        <Avatar {...people.TOMASZ} className="size-8.75 rounded-sm" />
        <Avatar {...people.CHIDI} className="size-6.5" />
        <Avatar {...people.ROSALIND} className="size-5.5" />
        <Avatar {...people.GRETA} className="size-5 rounded-xs" />
        <Avatar {...people.JOOST} className="size-4.5" />
      </div>
      <div className="flex flex-wrap items-center gap-4">
        {people.EVERYBODY.map((person) => (
          <Avatar key={person.name} {...person} title={person.name} />
        ))}
      </div>
      <div className="flex items-center gap-8">
        <AvatarStack people={[people.TOMASZ, people.INES, people.HANA]} />
        <AvatarStack people={[people.INES, people.JOOST, people.ROSALIND, people.HANA, people.YUSUF]} />
        <span className="size-5.5 rounded-full border border-dashed border-mute" title="Unassigned" />
      </div>
    </div>
  );
}
