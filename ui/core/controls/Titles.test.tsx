/*
 * Pointer events sent to real elements go through the document listeners of `Titles`, and the
 * tests read back the one tooltip it draws. Fake timers stand in for the rest of the pointer, so a
 * tooltip appears only after `wait`.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Titles } from './Titles';
import { Tooltip } from './Tooltip';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

/**
 * Longer than the 400 ms of `PATIENCE`; `act` lets React draw the tooltip before it is read.
 */
const wait = () => act(() => vi.advanceTimersByTime(500));
const shown = () => document.querySelector('.z-tooltip')?.textContent;

it('shows a title in the way of the house, and gives it back when the pointer leaves', () => {
  const { rerender } = render(<button type="button" title="Copy link" />);
  render(<Titles />);
  const button = screen.getByRole('button');
  fireEvent.pointerOver(button);
  expect(shown()).toBeUndefined();
  wait();
  expect(shown()).toBe('Copy link');
  // The browser has nothing to show, and a screen reader still knows the name.
  expect([button.title, button.getAttribute('aria-label')]).toEqual(['', 'Copy link']);

  rerender(<button type="button" title="Link copied" />);
  // The test never yields, so the observer has not run yet: the new title is picked up by the last
  // `take` when the pointer leaves.
  fireEvent.pointerDown(button);
  expect(shown()).toBeUndefined();
  fireEvent.pointerOver(document.body);
  expect([button.title, button.getAttribute('aria-label')]).toEqual(['Link copied', null]);
});

it('names a button that is only an icon, and repeats no text that can be read', () => {
  render(
    <>
      <Titles />
      <button type="button" aria-label="Delete task" />
      <button type="button" title="Owen Treharne">
        Owen Treharne
      </button>
    </>,
  );
  const [icon, text] = screen.getAllByRole('button') as [HTMLElement, HTMLElement];
  fireEvent.pointerOver(icon);
  wait();
  expect(shown()).toBe('Delete task');
  // Without layout all widths are 0, so the text counts as not cut off and is not repeated.
  fireEvent.pointerOver(text);
  wait();
  expect(shown()).toBeUndefined();
});

it('shows what explains a part of a drawing', () => {
  render(
    <>
      <Titles />
      <svg aria-hidden>
        <Tooltip text="Present: 85%">
          <g>
            <circle />
          </g>
        </Tooltip>
      </svg>
    </>,
  );
  // The circle has no title; `closest` finds the group, whose empty one `Tooltip` set.
  fireEvent.pointerOver(document.querySelector('circle') as Element);
  wait();
  expect(shown()).toBe('Present: 85%');
  fireEvent.pointerOver(document.body);
  expect(shown()).toBeUndefined();
});
