/*
 * Drags made-up data over an area that uses the hook, and reads the notice it draws, the names it
 * is given and the toasts. The events run in one sequence, so each expectation builds on the state
 * that the drags before it have left.
 */
import { createEvent, fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { Toaster } from '../toast';
import { useFileDrop } from './use-file-drop';

const dropped = vi.fn();

function Area() {
  const { isOver, handlers } = useFileDrop((files) => dropped(files.map(({ name }) => name)));
  return (
    <main {...handlers} data-testid="area">
      <p>Inside</p>
      {isOver && 'Drop files here'}
    </main>
  );
}

const drag = (names: string[], folder = '') => ({
  dataTransfer: {
    types: ['Files'],
    items: names.map((name) => ({
      kind: 'file',
      getAsFile: () => new File(name === 'empty.txt' ? [] : ['x'], name),
      webkitGetAsEntry: () => ({ isDirectory: name === folder }),
    })),
  },
});

test('an area shows that it takes files until they are dropped or leave it, and refuses what holds nothing', () => {
  render(
    <>
      <Area />
      <Toaster />
    </>,
  );
  const area = screen.getByTestId('area');
  const inside = screen.getByText('Inside');
  const leaveFor = (relatedTarget: Element) => {
    // The hook tells a move onto a child from a real leave by `relatedTarget`, so the event has to
    // carry one.
    const leave = createEvent.dragLeave(area, drag([]));
    fireEvent(area, Object.defineProperty(leave, 'relatedTarget', { value: relatedTarget }));
  };
  const isOver = () => screen.queryByText('Drop files here') !== null;
  fireEvent.dragEnter(area, { dataTransfer: { types: ['text/plain'] } });
  expect(isOver()).toBe(false);
  fireEvent.dragEnter(area, drag([]));
  leaveFor(inside);
  expect(isOver()).toBe(true);
  leaveFor(document.body);
  expect(isOver()).toBe(false);
  fireEvent.dragOver(area, drag([]));
  // Of the four, `empty.txt` has a size of 0 and `photos` is a folder. The other two arrive in a
  // single call, and each refused one gets its own toast.
  fireEvent.drop(area, drag(['plan.pdf', 'empty.txt', 'photos', 'gauge.png'], 'photos'));
  expect(isOver()).toBe(false);
  expect(dropped.mock.calls).toEqual([[['plan.pdf', 'gauge.png']]]);
  expect(screen.getByText('File "empty.txt" is invalid. Please try again.')).toBeTruthy();
  expect(screen.getByText('File "photos" is invalid. Please try again.')).toBeTruthy();
});
