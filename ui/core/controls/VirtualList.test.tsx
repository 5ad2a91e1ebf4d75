import { act, cleanup, render, screen } from '@testing-library/react';
import { createRef } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { VirtualList, type VirtualListHandle } from './VirtualList';

const ROW = 50;
const VIEWPORT = 400;

// There is no layout here: every row is 50 px high, the viewport 400, and the content as high as it says.
beforeEach(() => {
  const isRow = (element: HTMLElement) => element.hasAttribute('data-index');
  vi.spyOn(HTMLElement.prototype, 'offsetHeight', 'get').mockImplementation(function (this: HTMLElement) {
    return isRow(this) ? ROW : VIEWPORT;
  });
  vi.spyOn(HTMLElement.prototype, 'offsetWidth', 'get').mockReturnValue(300);
  vi.spyOn(HTMLElement.prototype, 'clientHeight', 'get').mockReturnValue(VIEWPORT);
  vi.spyOn(HTMLElement.prototype, 'scrollHeight', 'get').mockImplementation(function (this: HTMLElement) {
    return Number.parseFloat((this.firstElementChild as HTMLElement).style.height);
  });
});
afterEach(() => {
  cleanup();
  vi.restoreAllMocks();
});

const messages = (from: number, to: number) => Array.from({ length: to - from }, (_, n) => from + n);

function show(stayAtEnd: boolean, first = messages(0, 1000), estimatedHeight = ROW) {
  const list = createRef<VirtualListHandle>();
  const view = (items: number[]) => (
    <VirtualList ref={list} keyOf={(item) => item} {...{ items, estimatedHeight, stayAtEnd }}>
      {(item) => `message ${item}`}
    </VirtualList>
  );
  const { rerender } = render(view(first));
  const viewport = () => (list.current as VirtualListHandle).viewport;
  // A browser tells of every scrolling, also of the list's own.
  const settle = () => act(() => viewport().dispatchEvent(new Event('scroll')));
  settle();
  return {
    update(items: number[]) {
      rerender(view(items));
      settle();
    },
    scrollTo(top: number) {
      viewport().scrollTop = top;
      settle();
    },
    /** Where a message stands in the viewport. */
    place: (item: number) => {
      const row = screen.getByText(`message ${item}`);
      return Number.parseFloat(row.style.top) - viewport().scrollTop;
    },
  };
}

it('draws only what is seen, and keeps it in place when others join above', () => {
  const list = show(false);
  list.scrollTo(20_010);
  expect(screen.getAllByText(/^message/).length).toBeLessThan(30);
  expect(list.place(401)).toBe(40);
  list.update(messages(-50, 1000));
  expect(list.place(401)).toBe(40);
});

it('follows new entries while the reader is at the end, and leaves a reader of older ones alone', () => {
  const list = show(true);
  expect(list.place(999)).toBe(VIEWPORT - ROW);
  list.update(messages(0, 1001));
  expect(list.place(1000)).toBe(VIEWPORT - ROW);
  list.scrollTo(20_000);
  list.update(messages(0, 1002));
  expect(list.place(400)).toBe(0);
});

it('opens at the first entry, also when all were thought to fit and do not', () => {
  expect(show(false, messages(0, 20), 10).place(0)).toBe(0);
});
