/*
 * Checks the range and the spoken form of the productivity chart on points built by chartPoints
 * itself, so the mapping is covered too.
 */
import { expect, it } from 'vitest';
import { chartPoints, chartRange, chartText } from './productivity';

const points = (...weeks: [current_week: number | undefined, last_week: number | undefined][]) =>
  chartPoints({
    chart_data: weeks.map(([current_week, last_week], day) => ({
      day: ['Monday', 'Tuesday'][day] ?? '',
      current_week,
      last_week,
    })),
    current_week: { average: undefined },
    last_week: { average: undefined },
  });

// First row: the lowest value 74 less 8 gives 66, and 88.2 plus 6 is 94.2, rounded up to 95.
// Second: 5 less 8 is held at 0.
it.each([
  [points([78.5, 74], [88.2, undefined]), [66, 95]],
  [points([5, undefined]), [0, 11]],
  [points([undefined, undefined], [undefined, undefined]), null],
  [points(), null],
])('%j fills the range %j', (shown, range) => {
  expect(chartRange(shown)).toEqual(range);
});

it('says in words what the chart shows', () => {
  expect(chartText(points([78.5, 74], [undefined, 79]))).toBe(
    'This week: Monday 79%. Last week: Monday 74%, Tuesday 79%.',
  );
  expect(chartText(points([undefined, 74]))).toBe('Last week: Monday 74%.');
});
