/*
 * Shows dialogs, a drawer and toasts twice over: as still pictures that are part of the page, and
 * as the real ones that the buttons in those pictures open. The pictures of the dialog and the
 * drawer stand in boxes with their own dark backdrop, and the wording of the leave dialog is
 * shared with the real question. The toast cards are drawn straight from the card component, with
 * a context around each that stands in for a running toast. Nothing is saved: answers lead at most
 * to another message.
 */
import { Calendar, Clock, Download, Mail, MessageSquare, Phone, X } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { toast } from '../../toast';
import { ToastCard, ToastContext } from '../../toast/ToastCard';
import { Avatar } from '../Avatar';
import { alertDialog, confirmDialog, promptDialog } from '../ask';
import { Button, IconButton } from '../Button';
import { cn } from '../cn';
import { DIALOG_PANEL, DialogFooter, DialogText, SideDrawer } from '../Dialog';
import { OfferCard } from '../OfferCard';
import * as people from './people';

/**
 * The name of a fact is also its React key, so no two may be alike. The icons carry no size or
 * colour; the colour comes from the span around them.
 */
const FACTS = [
  { icon: <Mail />, name: 'Email', value: 'owen.treharne@tarnfield.com' },
  { icon: <Clock />, name: 'Local time', value: '11:24 AM' },
  { icon: <Calendar />, name: 'Next meeting', value: 'Spring site visits, 12:00 PM' },
];

/**
 * Drawn in two places at once, in the still panel and in the real drawer. It keeps no state, so
 * the two can't drift apart. Its buttons open the same rename and leave dialogs as the still
 * dialog next to it.
 */
const Profile = () => (
  <>
    <div className="flex items-center gap-4 px-5 pt-5 pb-4">
      <Avatar {...people.OWEN} className="size-16 rounded-xl" />
      <div className="min-w-0">
        <p className="truncate text-lg font-semibold">Owen Treharne</p>
        <p className="text-sm text-quiet">Field crew</p>
        <p className="mt-0.5 flex items-center gap-1.5 text-xs text-faint">
          <span className="size-1.75 shrink-0 rounded-full bg-online" />
          Working since 7:31 AM
        </p>
      </div>
    </div>
    <div className="flex gap-2 px-5">
      <Button className="flex-1" onClick={rename}>
        <MessageSquare />
        Message
      </Button>
      <Button variant="outline" className="flex-1" onClick={leave}>
        <Phone className="text-quiet" />
        Call
      </Button>
    </div>
    <dl className="mt-4 border-t border-line px-5 pt-2">
      {FACTS.map(({ icon, name, value }) => (
        <div key={name} className="flex items-start gap-3 py-2">
          <span className="mt-0.5 text-faint">{icon}</span>
          <div className="min-w-0">
            <dt className="text-xs text-faint">{name}</dt>
            <dd className="truncate text-sm">{value}</dd>
          </div>
        </div>
      ))}
    </dl>
  </>
);

/**
 * One wording for the still dialog and the real one. The still one reads title, text and action
 * but not danger: its red button is set by hand, so a change of danger here has to be made there
 * too.
 */
const LEAVE = {
  title: 'Leave gauge-firmware?',
  text: 'You will no longer see its messages. A member can add you again.',
  action: 'Leave Channel',
  danger: true,
};

/**
 * Asks first and tells afterwards: the second dialog waits until the first has been answered, and
 * any falsy answer ends it there without a word.
 */
async function leave() {
  if (await confirmDialog(LEAVE)) await alertDialog({ title: 'You left gauge-firmware.' });
}

/**
 * The new name is only shown in the toast and stored nowhere, so the next prompt starts from
 * 'gauge-firmware' again.
 */
async function rename() {
  const name = await promptDialog({ title: 'Rename channel', value: 'gauge-firmware', action: 'Rename' });
  // An empty name counts as no answer, just like a dismissed prompt that gives a falsy value, so
  // no toast appears.
  if (name) toast.success('Channel renamed', name);
}

/**
 * The box is relative, so the backdrop and the absolutely placed children measure themselves
 * against it and not the page. The backdrop has to come before the children: neither has a
 * z-index, and the later one is painted on top.
 */
const Stage = ({ children }: { children: ReactNode }) => (
  <div className="relative h-100 overflow-hidden rounded-lg border border-line bg-surface">
    <div className="absolute inset-0 bg-black/50" />
    {children}
  </div>
);

/** The look of an open dialog and drawer; their buttons open real ones. */
export function Dialogs() {
  // Belongs to the real drawer only. The still panel beside it stays whatever this says, and its X
  // sets this to true instead of closing anything.
  const [drawer, setDrawer] = useState(false);
  return (
    <div className="grid grid-cols-2 gap-5 max-xl:grid-cols-1">
      <Stage>
        <div className="absolute inset-0 grid place-items-center p-6">
          <div className={cn(DIALOG_PANEL, 'animate-none')}>
            <h3 className="text-lg font-semibold">{LEAVE.title}</h3>
            <DialogText>{LEAVE.text}</DialogText>
            <DialogFooter>
              <Button variant="outline" onClick={rename}>
                Cancel
              </Button>
              <Button variant="danger" onClick={leave}>
                {LEAVE.action}
              </Button>
            </DialogFooter>
          </div>
        </div>
      </Stage>
      <Stage>
        <aside className="absolute inset-y-0 right-0 flex w-panel max-w-full flex-col bg-surface shadow-lg">
          <header className="flex h-head shrink-0 items-center justify-between border-b border-line pr-3 pl-5">
            <h3 className="text-base font-semibold">Profile</h3>
            <IconButton label="Open as a drawer" onClick={() => setDrawer(true)}>
              <X className="size-4.5" />
            </IconButton>
          </header>
          <Profile />
        </aside>
        <SideDrawer open={drawer} onClose={() => setDrawer(false)} title="Profile">
          <div className="scroll-y h-full">
            <Profile />
          </div>
        </SideDrawer>
      </Stage>
    </div>
  );
}

/**
 * Each entry is type, title and description, in that order. The type is also the React key, so it
 * may occur only once; as const keeps it a literal instead of a plain string.
 */
const TOASTS = [
  ['success', 'Moved to River board', 'It has a new ID in that project.'],
  ['error', 'Couldn’t save', 'Please try again.'],
  ['warning', 'Message too long', 'Reduce by 1 character (limit 5000).'],
  ['info', 'Task deleted', 'GF-97 moved to the trash for 30 days.'],
  ['message', 'Owen Treharne', 'The build is on the gauge. First reading in a minute.'],
  ['mention', 'Hana Sakamoto mentioned you', 'Can we put 4.2.1 on the Ardle gauge?'],
  ['reaction', 'Leila Farrokh reacted', 'To “Amber is right.”'],
  ['notice', 'Spring site visits, route and crew', 'Starts in 5 minutes.'],
] as const;

/**
 * Handed to the info card alone. A click raises a real toast with the same words, whose own undo
 * has an empty callback, so nothing is brought back.
 */
const undo = (
  <button
    type="button"
    onClick={() => toast.undo('Task deleted', 'GF-97 moved to the trash for 30 days.', () => {})}
    className="mt-0.5 h-7 shrink-0 self-center rounded-full border border-brand-line px-3 text-sm font-medium text-brand hover:bg-brand-tint"
  >
    Undo
  </button>
);

/**
 * Every card gets a context of its own because the action differs: info has the undo button, the
 * others undefined. The close function is empty, so a card stays in its place when it asks to be
 * closed.
 */
export function Toasts() {
  return (
    <div className="grid w-fit grid-cols-2 gap-4 max-md:grid-cols-1">
      {TOASTS.map(([type, title, description]) => (
        <div key={type} className="grid w-85 max-w-full">
          <ToastContext value={{ close: () => {}, action: type === 'info' ? undo : undefined }}>
            <ToastCard type={type} title={title} description={description} />
          </ToastContext>
        </div>
      ))}
      <OfferCard
        icon={<Download />}
        title="Update Available"
        text="Version 1.0.1 is ready to install"
        action="Update Now"
        onAccept={() => {}}
        onDecline={() => {}}
      />
    </div>
  );
}
