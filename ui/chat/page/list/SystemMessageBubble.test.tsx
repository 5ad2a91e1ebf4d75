/*
 * Renders a line about the channel under a fake clock and checks that its time moves on by itself.
 */
import { act, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { SystemMessageBubble } from './SystemMessageBubble';

afterEach(() => {
  vi.useRealTimers();
});

test('how long ago something was stays true while the chat is open', () => {
  // Months count from 0, so this is noon on 2 March, the very moment of the timestamp.
  vi.useFakeTimers({ now: Date.UTC(2026, 2, 2, 12) });
  render(<SystemMessageBubble message="Owen created this channel" timestamp="2026-03-02 12:00:00" />);
  expect(screen.getByText('Just now')).toBeTruthy();
  act(() => vi.advanceTimersByTime(5 * 60_000));
  expect(screen.getByText('5m ago')).toBeTruthy();
});
