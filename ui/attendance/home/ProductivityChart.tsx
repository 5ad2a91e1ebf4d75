/*
 * Draws two weeks as curves over the same weekdays, this week solid and the last one dashed.
 * Positions are percentages of the drawing, used both in the stretched 100 by 100 view box of the
 * curves and in the styles of the dots, hover fields and labels, so that these meet at any size.
 * The strokes do not scale, or the stretching would distort their width.
 */
import { curveMonotoneX, line } from 'd3-shape';
import { cn, Tooltip } from '../../core/controls';
import { type ChartPoint, chartText, percent } from './productivity';

interface ProductivityChartProps {
  /**
   * In the order in which they are drawn. The day serves as key, so it must not occur twice.
   */
  points: ChartPoint[];
  /**
   * High has to lie above low, as the heights are divided by their difference.
   */
  range: [low: number, high: number];
  /** The name of the present weekday. */
  today: string;
}

/**
 * Five points stand at 0, 25, 50, 75 and 100 percent, a single one in the middle. Each hover field
 * is 100 / 5 = 20 percent wide there, less than the distance between two centres, so neighbours do
 * not overlap.
 */
export function ProductivityChart({ points, range: [low, high], today }: ProductivityChartProps) {
  // Both in percent of the drawing, whose width is the window's.
  const across = (index: number) => (points.length > 1 ? (100 * index) / (points.length - 1) : 50);
  // Counts from the top, as SVG and CSS do: in a range from 40 to 90, the value 90 gives 0, 65
  // gives 50 and 40 gives 100.
  const down = (value: number) => (100 * (high - value)) / (high - low);

  /** Days without a value are bridged. */
  const curve = (of: (point: ChartPoint) => number | undefined) => {
    // The index is that of the full list, so a gap does not shift the days after it: without the
    // third of five, the curve runs from 25 straight on to 75.
    const drawn = points.flatMap((point, index): [number, number][] => {
      const value = of(point);
      // Only a missing value is left out; 0 is a value and is drawn.
      return value === undefined ? [] : [[across(index), down(value)]];
    });
    // The line is null when no day has a value, and undefined then leaves the path without its
    // attribute d.
    return line().curve(curveMonotoneX)(drawn) ?? undefined;
  };

  return (
    <div role="img" aria-label={chartText(points)} className="mt-4 flex min-h-30 flex-1 flex-col px-3.5">
      <div className="relative min-h-24 flex-1">
        <svg
          className="absolute inset-0 size-full overflow-visible"
          viewBox="0 0 100 100"
          preserveAspectRatio="none"
          fill="none"
          stroke="currentColor"
          strokeLinecap="round"
          aria-hidden
        >
          <path
            className="text-mute"
            strokeWidth="1.5"
            strokeDasharray="3 4"
            vectorEffect="non-scaling-stroke"
            d={curve(({ lastWeek }) => lastWeek)}
          />
          <path
            className="text-brand"
            strokeWidth="2"
            vectorEffect="non-scaling-stroke"
            d={curve(({ thisWeek }) => thisWeek)}
          />
        </svg>
        {points.map(({ day, thisWeek, lastWeek }, index) => (
          <Tooltip
            key={day}
            text={
              <span className="grid grid-cols-[auto_auto] gap-x-3">
                <span>This week</span>
                <span className="text-right">{percent(thisWeek)}</span>
                <span>Last week</span>
                <span className="text-right">{percent(lastWeek)}</span>
              </span>
            }
          >
            <span
              className="group absolute inset-y-0 -translate-x-1/2"
              style={{ left: `${across(index)}%`, width: `${100 / points.length}%` }}
            >
              {thisWeek !== undefined && (
                <span
                  className="absolute left-1/2 size-1.5 -translate-1/2 rounded-full bg-brand ring-2 ring-surface transition-[width,height] group-hover:size-2"
                  style={{ top: `${down(thisWeek)}%` }}
                />
              )}
            </span>
          </Tooltip>
        ))}
      </div>
      <div className="relative mt-3 h-4 text-xs text-faint">
        {points.map(({ day, label }, index) => (
          <span
            key={day}
            className={cn('absolute -translate-x-1/2', day === today && 'font-medium text-ink')}
            style={{ left: `${across(index)}%` }}
          >
            {label}
          </span>
        ))}
      </div>
    </div>
  );
}
