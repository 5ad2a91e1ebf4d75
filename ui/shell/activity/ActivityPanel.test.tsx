/*
 * Puts the panel over a real feed whose requests are refused, and checks that the focus is not
 * lost when `Retry` is pressed.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { MemoryRouter } from 'react-router';
import { expect, test, vi } from 'vitest';
import { activityRequests } from '../../chat';
import { ActivityPanel } from './ActivityPanel';
import { ActivityFeed } from './feed';

test('the list takes the focus from the button that goes with a failure', async () => {
  vi.spyOn(activityRequests, 'getActivities').mockRejectedValue(new Error('Refused'));
  vi.spyOn(activityRequests, 'getUnreadActivityCount').mockRejectedValue(new Error('Refused'));
  const feed = new ActivityFeed(12);
  // Has to settle before the render, so that the panel opens with the failure on show.
  await feed.refresh();
  render(<ActivityPanel feed={feed} unread={0} onClose={() => {}} />, { wrapper: MemoryRouter });
  // The panel focuses its list on mounting, so this is the list.
  const list = document.activeElement;
  await userEvent.click(screen.getByRole('button', { name: 'Retry' }));
  expect(document.activeElement).toBe(list);
});
