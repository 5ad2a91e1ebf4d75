/*
 * Shows menus, a people picker, a date picker and tooltips as still panels, with the real floating
 * ones within reach. The contents of each menu are built by one function that is told which row
 * component to use, so the still and the real version have the same entries. They also share their
 * state, so a choice in one shows in the other. The captions of the exhibits serve as triggers,
 * and a right-click menu lies around the panel of actions.
 */
import { BellOff, Copy, Link, MessageSquareReply, Pin, Plus, Trash2 } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { PeoplePicker } from '../../people';
import type { CalendarDay } from '../../time';
import { IconButton } from '../Button';
import { ContextMenu } from '../ContextMenu';
import { cn } from '../cn';
import { DatePicker } from '../DateGrid';
import { FLOATING, TOOLTIP } from '../floating';
import { Menu, MenuCaption, MenuItem, MenuNote, MenuRow, MenuSeparator } from '../Menu';
import { Popover, PopoverContent, PopoverTrigger } from '../Popover';
import { Tooltip, TooltipText } from '../Tooltip';
import { STATUS } from './glyphs';
import * as people from './people';
import { Exhibit } from './Section';

const ACTIONS = [
  { icon: <Copy />, name: 'Copy' },
  { icon: <Link />, name: 'Copy link' },
  { icon: <Pin />, name: 'Pin' },
  { icon: <MessageSquareReply />, name: 'Reply in thread' },
];

/**
 * The position in the list becomes the id. Both id and image stand before the spread, so a person
 * who brings their own keeps it.
 */
const COLLEAGUES = people.EVERYBODY.map((person, id) => ({ id, image: '', ...person }));

/** The look of an open menu, without one that would close. The captions open the real ones. */
const Panel = ({ className, children }: { className: string; children: ReactNode }) => (
  <div className={cn(FLOATING, 'z-auto animate-none', className)}>{children}</div>
);

export function Menus() {
  // Has to be one of the names in STATUS, since the chosen row is found by comparing the two.
  const [status, setStatus] = useState('In progress');
  // Starts with the first two colleagues. Switching one on adds them at the end, so the order is
  // that of choosing; switching one off removes them by id.
  const [chosen, setChosen] = useState(COLLEAGUES.slice(0, 2));
  // The shown month is given as a day in it, apart from the chosen day, so turning the pages does
  // not change the choice. The cast is not checked at run time, so the text has to be written as
  // year, month and day.
  const [month, setMonth] = useState('2026-03-12' as CalendarDay);
  const [day, setDay] = useState('2026-03-18' as CalendarDay);

  // Row is MenuRow in the still panel and MenuItem in the real menu. The number shown beside a
  // status is its place in STATUS plus one, so the first gets 1; the note below says 1–4 in fixed
  // words and has to be changed along with STATUS.
  const statuses = (Row: typeof MenuRow | typeof MenuItem) => (
    <>
      <MenuCaption>Change status…</MenuCaption>
      {Object.entries(STATUS).map(([name, icon], n) => (
        <Row
          key={name}
          icon={icon}
          keys={`${n + 1}`}
          chosen={name === status}
          onSelect={() => setStatus(name)}
        >
          {name}
        </Row>
      ))}
      <MenuNote>Press 1–4 to choose</MenuNote>
    </>
  );
  // The handlers are empty, so choosing an action, even Delete, changes nothing.
  const actions = (Row: typeof MenuRow | typeof MenuItem) => (
    <>
      {ACTIONS.map(({ icon, name }) => (
        <Row key={name} icon={icon} onSelect={() => {}}>
          {name}
        </Row>
      ))}
      <MenuSeparator />
      <Row icon={<Trash2 />} danger onSelect={() => {}}>
        Delete
      </Row>
    </>
  );
  // One element used twice, in the panel and in the popover. React mounts each separately, but
  // month and day come from here, so both show the same. The earliest day equals today, 12 March.
  const calendar = (
    <DatePicker
      month={month}
      onMonthChange={setMonth}
      value={day}
      onSelect={setDay}
      today={'2026-03-12' as CalendarDay}
      min={'2026-03-12' as CalendarDay}
    />
  );

  return (
    <div className="flex flex-wrap items-start gap-6">
      <Exhibit caption={<Menu trigger={<button type="button">Choice</button>}>{statuses(MenuItem)}</Menu>}>
        <Panel className="w-52 p-1">{statuses(MenuRow)}</Panel>
      </Exhibit>
      <Exhibit caption={<Menu trigger={<button type="button">Actions</button>}>{actions(MenuItem)}</Menu>}>
        <ContextMenu menu={actions(MenuItem)}>
          <div>
            <Panel className="w-49 p-1">{actions(MenuRow)}</Panel>
          </div>
        </ContextMenu>
      </Exhibit>
      <Exhibit caption="People">
        <Panel className="w-66 p-1">
          <PeoplePicker
            options={COLLEAGUES}
            selected={chosen}
            onToggle={(person, isOn) =>
              setChosen(isOn ? [...chosen, person] : chosen.filter(({ id }) => id !== person.id))
            }
            tag="Assignee"
            searchLabel="Search employees..."
            note="Only members of this project can be assigned."
          />
        </Panel>
      </Exhibit>
      <Exhibit
        caption={
          <Popover>
            <PopoverTrigger>
              <button type="button">Date</button>
            </PopoverTrigger>
            <PopoverContent align="start" className="p-0">
              {calendar}
            </PopoverContent>
          </Popover>
        }
      >
        <Panel className="w-55">{calendar}</Panel>
      </Exhibit>
    </div>
  );
}

/**
 * Only one tip has keys; for the others it is undefined. The text is the React key as well as the
 * label of the button.
 */
const TIPS = [
  { icon: <MessageSquareReply />, text: 'Reply in thread' },
  { icon: <Plus />, text: 'New task', keys: 'C' },
  { icon: <BellOff />, text: 'Click to unmute' },
];

/**
 * The upper bubble is a plain span with the look of a tooltip, so it stays in view; the real one
 * belongs to the button below and gets the same text and keys.
 */
export function Tooltips() {
  return (
    <div className="flex flex-wrap items-start gap-10">
      {TIPS.map(({ icon, text, keys }) => (
        <span key={text} className="flex flex-col items-center gap-1.5">
          <span className={TOOLTIP}>
            <TooltipText text={text} keys={keys} />
          </span>
          <Tooltip text={text} keys={keys}>
            <IconButton label={text} className="bg-black/5 text-ink">
              {icon}
            </IconButton>
          </Tooltip>
        </span>
      ))}
    </div>
  );
}
