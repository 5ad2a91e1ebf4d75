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
