/*
 * Shows the bar above the calendar, from which the user changes the day and the view, manages
 * accounts and starts a sync. The view and the shown day belong to the caller: a choice goes out
 * through onView or onGo and comes back as new props. The one state held here is the month to
 * which the open picker is turned, so leafing through months leaves the calendar where it is until
 * a day is chosen.
 */
import { CalendarClock, ChevronDown, RefreshCw } from 'lucide-react';
import { useState } from 'react';
import {
  Button,
  DatePicker,
  Dots,
  focusDay,
  IconButton,
  Menu,
  MenuItem,
  Popover,
  PopoverContent,
  PopoverTrigger,
} from '../../core/controls';
import { CalendarDay } from '../../core/time';
import { useConnection } from '../data/accounts';
import { AccountsPopover } from './AccountsPopover';
import { syncPlannerCalendar } from './accounts';
import { dayTitle } from './days';
import type { View } from './view';

/**
 * The label stands on the button for the view in use, the entry in the menu.
 */
const VIEWS = {
  week: { label: 'Week', entry: 'Weekly' },
  month: { label: 'Month', entry: 'Monthly' },
} as const;

interface ToolbarProps {
  view: View;
  onView(view: View): void;
  shown: CalendarDay;
  today: CalendarDay;
  /** The days that are shown may hold more than is known. */
  isLoading: boolean;
  /** Goes to a day that was asked for. */
  onGo(day: CalendarDay): void;
  /**
   * Handed on to AccountsPopover; the planner answers by showing its connect screen once the
   * account is no longer connected.
   */
  onGoogleLeft(): void;
}

/**
 * The picker's month is also its open flag. Opening sets it to the shown day, so a picker that was
 * turned to another month and closed starts from the calendar's own month again.
 */
export function Toolbar({ view, onView, shown, today, isLoading, onGo, onGoogleLeft }: ToolbarProps) {
  /** None while the picker is closed. */
  const [month, setMonth] = useState<CalendarDay | null>(null);
  // While the connection is not known yet, the sync button passes false, as for an account that is
  // not connected.
  const google = useConnection('google_meet').value;
  return (
    <header className="flex h-16 shrink-0 items-center gap-2 border-b border-line px-6 max-xl:px-4">
      <div className="mr-auto min-w-0">
        <p className="truncate text-xs text-faint">{dayTitle(today)}</p>
        <h1 className="text-lg font-semibold">Planner</h1>
      </div>
      {isLoading && (
        <Dots className="mr-1 size-4 text-quiet transition-opacity delay-500 starting:opacity-0" />
      )}
      <Button variant="outline" onClick={() => onGo(today)}>
        Today
      </Button>
      <Popover open={month !== null} onOpenChange={(isOpen) => setMonth(isOpen ? shown : null)}>
        <PopoverTrigger>
          <Button variant="outline">
            <CalendarClock className="text-quiet" />
            {CalendarDay.format(shown, { month: 'long', year: 'numeric' })}
          </Button>
        </PopoverTrigger>
        <PopoverContent
          align="end"
          aria-label="Month and day"
          data-only-read
          className="p-0"
          onOpenAutoFocus={focusDay}
        >
          <DatePicker
            month={month ?? shown}
            onMonthChange={setMonth}
            today={today}
            onSelect={(day) => {
              // The popover is open as long as month is set, so without this it would stay open
              // over the chosen day.
              setMonth(null);
              onGo(day);
            }}
          />
        </PopoverContent>
      </Popover>
      <Menu
        align="end"
        className="min-w-40"
        trigger={
          <Button variant="outline">
            {VIEWS[view].label}
            <ChevronDown className="size-3.5 text-faint" />
          </Button>
        }
      >
        {(['week', 'month'] as const).map((one) => (
          <MenuItem key={one} chosen={one === view} onSelect={() => onView(one)}>
            {VIEWS[one].entry}
          </MenuItem>
        ))}
      </Menu>
      <span className="mx-1 h-4 w-px bg-line" />
      <AccountsPopover onGoogleLeft={onGoogleLeft} />
      <IconButton label="Sync calendar" onClick={() => syncPlannerCalendar(google?.connected === true)}>
        <RefreshCw />
      </IconButton>
    </header>
  );
}
