/*
 * Draws a day as one thin track with a heading and a colour legend: either the shares of lateness,
 * work and break, or a single colour for a requested day off. The shares all start at the left
 * edge and overlap, so their drawing order decides what shows. Screen readers get the label of the
 * track in place of the colours.
 */
import { cn, Tooltip } from '../../core/controls';

/** Its colours are what it says, also where the system puts its own in the place of others. */
const TRACK = 'relative mt-2 h-1.5 overflow-hidden rounded-full forced-color-adjust-none';

function Legend({ entries }: { entries: { name: string; color: string }[] }) {
  return (
    // Read out for each of thirty days, the colours would be all that is heard.
    <p aria-hidden className="mt-1.5 flex gap-3.5 text-2xs text-faint max-xl:gap-2.5">
      {entries.map(({ name, color }) => (
        <span key={name} className="flex items-center gap-1.5">
          <span className={cn('size-1.5 rounded-full forced-color-adjust-none', color)} />
          {name}
        </span>
      ))}
    </p>
  );
}

interface DayTimelineBarProps {
  date: string;
  /**
   * Percent of the whole track, measured from its left edge, as are the two below. The three need
   * not add up to 100, and the track clips what runs past its end.
   */
  workingPercent: number;
  breakPercent: number;
  latePercent: number;
  workTime: string;
  breakTime: string;
}

/** The shares of a day, one over the other. */
export function DayTimelineBar({ date, workTime, breakTime, ...shares }: DayTimelineBarProps) {
  // Later bars cover earlier ones. With break 17, working 81 and late 90, break shows up to 17,
  // working from there to 81, and late only from 81 to 90.
  const bars = [
    { name: 'Late', percent: shares.latePercent, color: 'bg-bar-late' },
    { name: 'Working', percent: shares.workingPercent, color: 'bg-bar-work' },
    { name: 'Break', percent: shares.breakPercent, color: 'rounded-r-none bg-bar-break' },
  ];
  return (
    <>
      <h3 className="text-base font-medium">{date}</h3>
      <Tooltip text={`Working: ${workTime} | Break: ${breakTime}`}>
        <div
          role="img"
          aria-label={`Working: ${workTime}, break: ${breakTime}`}
          className={cn(TRACK, 'bg-track')}
        >
          {bars.map(({ name, percent, color }) => (
            <span
              key={name}
              className={cn('absolute inset-y-0 left-0 rounded-full', color)}
              style={{ width: `${percent}%` }}
            />
          ))}
        </div>
      </Tooltip>
      <Legend
        entries={[
          { name: 'Working', color: 'bg-bar-work' },
          { name: 'Break', color: 'bg-bar-break' },
          { name: 'Late', color: 'bg-bar-late' },
        ]}
      />
    </>
  );
}

export function DayOffBar({ date }: { date: string }) {
  return (
    <>
      <h3 className="text-base font-medium">{date}</h3>
      <div role="img" aria-label="Requested day off" className={cn(TRACK, 'bg-bar-off')} />
      <Legend entries={[{ name: 'Requested day off', color: 'bg-bar-off' }]} />
    </>
  );
}
