/*
 * Lays out one day of the timesheet as a list item: its bar, its figures in columns and a wave
 * filled to the day's progress. A day off gets the plain bar, dashes for the figures and another
 * wave colour.
 */
import { cn } from '../../core/controls';
import { DayOffBar, DayTimelineBar } from './DayTimelineBar';

/**
 * The path spans the 180 by 30 view box from edge to edge and closes along its bottom, so cutting
 * a percentage off its width gives the fill directly.
 */
const WAVE = 'M0 25C22 25 30 17 52 18s30 5 50-1 26-9 44-9 22-4 34-7v29H0z';

function Progress({ percent, color }: { percent: number; color: string }) {
  // The part cut from the right: 81 leaves 19 to cut, and 130 leaves 0. Only the drawing is held
  // between 0 and 100; the printed number is not.
  const rest = 100 - Math.min(100, Math.max(0, percent));
  return (
    <div className="w-45 shrink-0 max-2xl:hidden">
      <p className="flex justify-between text-xs text-faint">
        Progress<span className="font-medium text-ink">{percent}%</span>
      </p>
      <svg className="mt-1 h-7.5 w-full" viewBox="0 0 180 30" fill="currentColor" aria-hidden>
        <path className="text-ground" d={WAVE} />
        <path className={color} d={WAVE} style={{ clipPath: `inset(0 ${rest}% 0 0)` }} />
      </svg>
    </div>
  );
}

export interface TimesheetDayRowProps {
  date: string;
  workingPercent: number;
  breakPercent: number;
  latePercent: number;
  clockIn: string;
  breakTime: string;
  clockOut: string;
  duration: string;
  productivity: string;
  progress: number;
  isApproved: boolean;
  isDayOff: boolean;
  workTime: string;
}

export function TimesheetDayRow({
  clockIn,
  clockOut,
  duration,
  productivity,
  progress,
  isApproved,
  isDayOff,
  ...day
}: TimesheetDayRowProps) {
  // 'Productivity' is also compared by name below to hide that column on narrower screens, where
  // the grid has just four columns, so both spellings must change together.
  const figures = {
    'Clock-in': clockIn,
    'Break Time': day.breakTime,
    'Clock-out': clockOut,
    Duration: duration,
    Productivity: productivity,
  };
  return (
    <li className="relative flex items-center gap-6 px-5 py-4 transition-colors hover:bg-sunken max-xl:gap-4 max-xl:px-4">
      {isApproved && (
        <span className="absolute top-1 right-3 flex items-center gap-1.5 text-2xs text-faint">
          <span className="size-1.5 rounded-full bg-working" />
          Approved
        </span>
      )}
      <div className="min-w-0 flex-1">
        {isDayOff ? <DayOffBar date={day.date} /> : <DayTimelineBar {...day} />}
      </div>
      <dl className="grid grid-cols-[repeat(4,84px)] xl:grid-cols-[repeat(5,100px)]">
        {Object.entries(figures).map(([caption, value]) => (
          <div
            key={caption}
            className={cn(
              'border-l border-line py-0.5 pl-4 max-xl:pl-3',
              caption === 'Productivity' && 'max-xl:hidden',
            )}
          >
            <dt className="text-xs text-faint">{caption}</dt>
            <dd className="text-base font-medium whitespace-nowrap tabular-nums">{isDayOff ? '-' : value}</dd>
          </div>
        ))}
      </dl>
      <Progress percent={progress} color={isDayOff ? 'text-bar-off/20' : 'text-late/20'} />
    </li>
  );
}
