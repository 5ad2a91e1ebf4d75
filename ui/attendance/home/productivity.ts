import type { ProductivityStatus } from '../state/records';

export interface ChartPoint {
  day: string;
  label: string;
  /** Percent, or nothing for a day without a value. */
  thisWeek?: number;
  lastWeek?: number;
}

export const chartPoints = ({ chart_data }: ProductivityStatus): ChartPoint[] =>
  chart_data.map(({ day = '', day_short = day.slice(0, 3), current_week, last_week }) => ({
    day,
    label: day_short,
    thisWeek: current_week,
    lastWeek: last_week,
  }));

/** The lowest and highest percent of the chart, or nothing when no day has a value. */
export function chartRange(points: ChartPoint[]): [low: number, high: number] | null {
  const values = points
    .flatMap(({ thisWeek, lastWeek }) => [thisWeek, lastWeek])
    .filter((value) => value !== undefined);
  if (values.length === 0) return null;
  return [Math.max(0, Math.floor(Math.min(...values) - 8)), Math.ceil(Math.max(...values) + 6)];
}

export const percent = (value?: number): string =>
  typeof value === 'number' ? `${Math.round(value)}%` : '—';

/** The chart in words. */
export function chartText(points: ChartPoint[]): string {
  const week = (name: string, of: (point: ChartPoint) => number | undefined) => {
    const days = points.filter((point) => of(point) !== undefined);
    return days.length > 0 && `${name}: ${days.map((p) => `${p.day} ${percent(of(p))}`).join(', ')}.`;
  };
  return [week('This week', (p) => p.thisWeek), week('Last week', (p) => p.lastWeek)]
    .filter(Boolean)
    .join(' ');
}

type Place = [x: number, y: number];

/** A smooth line through places from left to right, which rises and falls only as they do. */
export function curveThrough(places: Place[]): string | undefined {
  const steps = places.slice(1).map(([x, y], at) => {
    const [fromX, fromY] = places[at] as Place;
    const width = x - fromX;
    return { fromX, fromY, x, y, width, slope: (y - fromY) / width };
  });
  /** How steep the line is between two steps. */
  const bends = steps.slice(1).map((next, at) => {
    const last = steps[at] as typeof next;
    const mean = (last.slope * next.width + next.slope * last.width) / (last.width + next.width);
    const least = Math.min(Math.abs(last.slope), Math.abs(next.slope), Math.abs(mean) / 2);
    return (Math.sign(last.slope) + Math.sign(next.slope)) * least;
  });
  const curves = steps.map(({ fromX, fromY, x, y, width, slope }, at) => {
    const [begin, end] = [bends[at - 1], bends[at]];
    const third = width / 3;
    const from = fromY + third * (begin ?? (3 * slope - (end ?? slope)) / 2);
    const to = y - third * (end ?? (3 * slope - (begin ?? slope)) / 2);
    return `C${fromX + third},${from},${x - third},${to},${x},${y}`;
  });
  // A single place is a dot.
  return places[0] && `M${places[0]}${curves.join('') || 'Z'}`;
}
