import { expect, it } from 'vitest';
import { chartPoints, chartRange, chartText } from './productivity';

const points = (...weeks: [current_week: number | null, last_week: number | null][]) =>
  chartPoints({
    chart_data: weeks.map(([current_week, last_week], day) => ({
      day: ['Monday', 'Tuesday'][day] ?? '',
      current_week,
      last_week,
    })),
    current_week: { average: null },
    last_week: { average: null },
  });

it.each([
  [points([78.5, 74], [88.2, null]), [66, 95]],
  [points([5, null]), [0, 11]],
  [points([null, null], [null, null]), null],
  [points(), null],
])('%j fills the range %j', (shown, range) => {
  expect(chartRange(shown)).toEqual(range);
});

it('says in words what the chart shows', () => {
  expect(chartText(points([78.5, 74], [null, 79]))).toBe(
    'This week: Monday 79%. Last week: Monday 74%, Tuesday 79%.',
  );
  expect(chartText(points([null, 74]))).toBe('Last week: Monday 74%.');
});
