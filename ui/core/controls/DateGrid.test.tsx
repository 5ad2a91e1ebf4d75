/*
 * Checks how a month is laid out in weeks, and how days are reached and chosen by key and by
 * mouse. The picker is driven through an owner that keeps the month, as the component leaves that
 * to whoever uses it.
 */
import { cleanup, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { afterEach, expect, it, vi } from 'vitest';
import type { CalendarDay } from '../time';
import { DatePicker, monthWeeks } from './DateGrid';

afterEach(cleanup);
const day = (text: string) => text as CalendarDay;

// February 2026 begins on a Sunday and has 28 days, so four weeks hold it. March 2025 begins on a
// Saturday and needs six.
it.each([
  { month: '2026-02-14', weeks: 4, from: '2026-02-01', to: '2026-02-28' },
  { month: '2025-03-31', weeks: 6, from: '2025-02-23', to: '2025-04-05' },
  { month: '2024-12-01', weeks: 5, from: '2024-12-01', to: '2025-01-04' },
])('lays $month out in $weeks whole weeks', ({ month, weeks, from, to }) => {
  const grid = monthWeeks(day(month));
  expect([grid.length, grid[0]?.[0], grid.at(-1)?.[6]]).toEqual([weeks, from, to]);
});

/**
 * The earliest day lies two days before today, so that both limits fall into the same week.
 */
function Picker({ value, onSelect }: { value?: CalendarDay; onSelect(day: CalendarDay): void }) {
  const [month, setMonth] = useState(value ?? day('2026-03-12'));
  return (
    <DatePicker
      month={month}
      onMonthChange={setMonth}
      value={value}
      onSelect={onSelect}
      today={day('2026-03-12')}
      min={day('2026-03-10')}
    />
  );
}

const focused = () => (document.activeElement as HTMLElement).dataset.day;

it('leads from day to day with the keys, across months and never past the earliest day', async () => {
  const user = userEvent.setup();
  const onSelect = vi.fn();
  render(<Picker value={day('2026-03-31')} onSelect={onSelect} />);
  // The ways to the neighbouring months, then the chosen day: the grid is one stop.
  await user.tab();
  await user.tab();
  await user.tab();
  expect(focused()).toBe('2026-03-31');
  // Each key starts from the day that the one before has reached. From March 11, ArrowUp asks for
  // March 4 and is held at March 10, where ArrowLeft stays as well.
  for (const [key, reached] of [
    ['ArrowRight', '2026-04-01'],
    ['ArrowDown', '2026-04-08'],
    ['Home', '2026-04-05'],
    ['End', '2026-04-11'],
    ['PageUp', '2026-03-11'],
    ['ArrowUp', '2026-03-10'],
    ['ArrowLeft', '2026-03-10'],
  ]) {
    await user.keyboard(`{${key}}`);
    expect(focused(), key).toBe(reached);
  }
  expect(screen.getByText('March 2026')).toBeTruthy();
  // No day can be typed, and none is taken in place of one that is.
  await user.keyboard('31 March{Enter}');
  expect(onSelect).not.toHaveBeenCalled();
  // The arrow cannot lead further back, but it ends the typing that began with the 3, so Enter
  // presses the day again.
  await user.keyboard('{ArrowLeft}{Enter}');
  expect(onSelect).toHaveBeenCalledExactlyOnceWith('2026-03-10');
});

it('refuses the days before the earliest and takes those of a neighbouring month', async () => {
  const user = userEvent.setup();
  const onSelect = vi.fn();
  render(<Picker onSelect={onSelect} />);
  await user.click(screen.getByLabelText('Monday, March 9, 2026'));
  expect(onSelect).not.toHaveBeenCalled();
  // April 3 stands in the last week of March's grid. Choosing it reports the day and leaves the
  // month as it is.
  await user.click(screen.getByLabelText('Friday, April 3, 2026'));
  expect(onSelect).toHaveBeenCalledExactlyOnceWith('2026-04-03');
  expect(screen.getByText('March 2026')).toBeTruthy();
});
