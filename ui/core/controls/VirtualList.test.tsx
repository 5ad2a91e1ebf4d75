/*
 * Lists of numbered messages are drawn over faked measurements, then scrolled and given other
 * entries, and the tests check at which pixel a message stands. With rows of 50 px, message n of a
 * list from 0 starts at n × 50, so each expected place can be worked out by hand. Every change
 * goes through `show`, whose helpers send the scroll event on which the list depends.
 */
import { act, cleanup, render, screen } from '@testing-library/react';
import { createRef } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { VirtualList, type VirtualListHandle, type VirtualListProps } from './VirtualList';

const ROW = 50;
const VIEWPORT = 400;

// There is no layout here: every row is 50 px high, the viewport 400, and the content as high as it says.
beforeEach(() => {
  const isRow = (element: HTMLElement) => element.hasAttribute('data-index');
  // All but the rows are 0 high, so nothing stands above the first entry or below the last one to
  // shift the sums.
  vi.spyOn(HTMLElement.prototype, 'offsetHeight', 'get').mockImplementation(function (this: HTMLElement) {
    return isRow(this) ? ROW : 0;
  });
  vi.spyOn(HTMLElement.prototype, 'offsetWidth', 'get').mockReturnValue(300);
  vi.spyOn(HTMLElement.prototype, 'clientHeight', 'get').mockReturnValue(VIEWPORT);
  // The first child carries the total height of the list in its style, so the end moves as entries
  // join.
  vi.spyOn(HTMLElement.prototype, 'scrollHeight', 'get').mockImplementation(function (this: HTMLElement) {
    return Number.parseFloat((this.firstElementChild as HTMLElement).style.height);
  });
});
afterEach(() => {
  cleanup();
  vi.restoreAllMocks();
});

/**
 * From `from` up to but without `to`. Plain numbers also leave nothing in `heights`, so each list
 * starts from its estimate.
 */
const messages = (from: number, to: number) => Array.from({ length: to - from }, (_, n) => from + n);

function show(
  more: Partial<VirtualListProps<number>> = {},
  first = messages(0, 1000),
  estimatedHeight = ROW,
) {
  const list = createRef<VirtualListHandle>();
  const view = (items: number[]) => (
    <VirtualList ref={list} keyOf={(item) => item} {...{ items, estimatedHeight, ...more }}>
      {(item) => `message ${item}`}
    </VirtualList>
  );
  const { rerender } = render(view(first));
  const viewport = () => (list.current as VirtualListHandle).viewport;
  // A browser tells of every scrolling, also of the list's own.
  const settle = () => act(() => viewport().dispatchEvent(new Event('scroll')));
  settle();
  return {
    list,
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
      // Fails when the message is not drawn, so a place also proves that the row is there.
      // Negative means it starts above the top edge.
      const row = screen.getByText(`message ${item}`);
      return Number.parseFloat(row.style.top) - viewport().scrollTop;
    },
  };
}

it('draws only what is seen, and keeps it in place when others join above', () => {
  const list = show();
  // Message 401 starts at 20,050, thus 40 px below the edge. With 50 more above it starts at
  // 22,550, and the list has to scroll to 22,510 to keep it there.
  list.scrollTo(20_010);
  expect(screen.getAllByText(/^message/).length).toBeLessThan(30);
  expect(list.place(401)).toBe(40);
  list.update(messages(-50, 1000));
  expect(list.place(401)).toBe(40);
});

it.each([
  ['has the focus', () => {}],
  ['is being written in, also after a press elsewhere', (field: HTMLElement) => field.blur()],
])('keeps the entry that %s, however far the reader scrolls', (_, leave) => {
  const list = show();
  const written = screen.getByText('message 2');
  written.tabIndex = -1;
  written.setAttribute('contenteditable', 'true');
  written.focus();
  // After the blur the document's active element no longer tells of the field; only `leftField`
  // can keep it drawn.
  leave(written);
  list.scrollTo(20_000);
  list.update(messages(-50, 1000));
  // The same element, not just the same text: a row drawn anew would have lost what was being
  // written.
  expect(screen.getByText('message 2')).toBe(written);
  expect(screen.queryByText('message 1')).toBeNull();
});

it('follows new entries while the reader is at the end, and leaves a reader of older ones alone', () => {
  const list = show({ startAt: 'end' });
  expect(list.place(999)).toBe(VIEWPORT - ROW);
  list.update(messages(0, 1001));
  expect(list.place(1000)).toBe(VIEWPORT - ROW);
  // The last key stays the same while 2000 slips in before it, so this is not an append: the end
  // has moved 50 px away, and `stayAtEnd` brings the reader back.
  list.update([...messages(0, 1000), 2000, 1000]);
  expect(list.place(1000)).toBe(VIEWPORT - ROW);
  list.scrollTo(20_000);
  list.update(messages(0, 1002));
  expect(list.place(400)).toBe(0);
});

it('opens at the first entry, also when all were thought to fit and do not', () => {
  // Estimated at 10 px, 20 entries take 200 of the 400; measured, they take 1000.
  expect(show({}, messages(0, 20), 10).place(0)).toBe(0);
});

it('asks for more while the reader is near the first or the last entry, also after a page that was short', () => {
  const near = { onNearStart: vi.fn(), onNearEnd: vi.fn() };
  const calls = () => {
    const counts = [near.onNearStart.mock.calls.length > 0, near.onNearEnd.mock.calls.length > 0];
    // Clears the counts, so each call tells only of what happened since the one before.
    vi.clearAllMocks();
    return counts;
  };
  const list = show({ ...near, startAt: 'end' });
  expect(calls()).toEqual([false, true]);
  // What joins there is the next page, and no reason to leave what is being read.
  list.update(messages(0, 1005));
  // With `onNearEnd` the list follows nothing: five entries join below, and the end is now 250 px
  // away, still less than a screenful.
  expect(list.place(999)).toBe(VIEWPORT - ROW);
  expect(calls()).toEqual([false, true]);
  list.scrollTo(20_000);
  expect(calls()).toEqual([false, false]);
  list.scrollTo(300);
  expect(calls()).toEqual([true, false]);
  // A page of a single entry moves the reader from 300 to 350, still under 400, so the list has to
  // ask again.
  list.update(messages(-1, 1005));
  expect(calls()).toEqual([true, false]);
});

it('opens where a reader left it, or at the end when that entry is gone', () => {
  const left = show({ startAt: 'end' });
  left.scrollTo(20_010);
  const startAt = left.list.current?.computeScrollAnchor();
  // At 20,010 the first entry in sight is 400, which starts at 20,000. The key comes back as a
  // string, though the items are numbers.
  expect(startAt).toEqual({ anchorId: '400', anchorOffset: -10 });
  cleanup();
  expect(show({ startAt }, messages(100, 1100)).place(400)).toBe(-10);
  cleanup();
  expect(show({ startAt }, messages(500, 1500)).place(1499)).toBe(VIEWPORT - ROW);
});

it('stays at the entry to which it was told to go while others join above', () => {
  const list = show({ startAt: 'end' });
  const goTo = (item: number) => act(() => void list.list.current?.scrollToKey(item, 120));
  // Scrolls to 19,880. Each update puts 50 entries above, so the goal has to be found anew by its
  // key, at 22,380 and then 24,880.
  goTo(400);
  list.update(messages(-50, 1000));
  list.update(messages(-100, 1000));
  expect(list.place(400)).toBe(120);
});

it('arrives also when something stops the glide there, unless the reader has moved on', () => {
  vi.useFakeTimers();
  const list = show();
  const { viewport, scrollToKey } = list.list.current as VirtualListHandle;
  const glide = vi.fn();
  Object.assign(viewport, {
    scrollTo({ top = 0, behavior }: ScrollToOptions) {
      // A smooth scroll is only counted and moves nothing, like a glide that was stopped at once;
      // others arrive directly.
      if (behavior === 'smooth') glide();
      else list.scrollTo(top);
    },
  });
  const glideTo = (item: number) => act(() => void scrollToKey(item, 100, { smooth: true }));
  const wait = () => act(() => void vi.advanceTimersByTime(1000));
  // The way is 20 × 50 − 100 = 900 px, within the three screenfuls of 1200 over which the list
  // glides.
  glideTo(20);
  expect([glide.mock.calls.length, viewport.scrollTop]).toEqual([1, 0]);
  wait();
  expect(list.place(20)).toBe(100);
  glideTo(10);
  // The wheel clears the goal, so the timer of this glide finds nothing to finish and message 20
  // stays where it was.
  act(() => void viewport.dispatchEvent(new Event('wheel', { bubbles: true })));
  wait();
  expect(list.place(20)).toBe(100);
  vi.useRealTimers();
});
