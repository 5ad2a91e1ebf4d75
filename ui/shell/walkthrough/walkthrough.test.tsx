/*
 * Plays the whole tour through the provider, from the offer to the last stop, and then mounts the
 * provider afresh to see that the offer stays away.
 */
import { cleanup, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { Link, MemoryRouter } from 'react-router';
import { afterEach, expect, test } from 'vitest';
import { WalkthroughProvider } from './WalkthroughProvider';
// Loaded on demand; here they are ready, so that no test races their first load on a busy machine.
import './WalkthroughOverlay';
import './WelcomeWalkthroughDialog';

const press = async (name: string) => userEvent.click(await screen.findByRole('button', { name }));

/**
 * The title of the open dialog, or undefined when there is none, which is how the end of the tour
 * is recognised.
 */
const shown = () => screen.queryByRole('dialog')?.querySelector('h2')?.textContent;

afterEach(() => localStorage.clear());

test('the tour shows what is on the page, in order, and is offered once, on Home', async () => {
  // The markers stand in another order than the steps and the search is hidden, so two stops
  // remain: attendance, then navigation.
  render(
    <MemoryRouter>
      <nav data-walkthrough="navigation">
        <Link to="/">Home</Link>
        <Link to="/tasks">Tasks</Link>
      </nav>
      <section data-walkthrough="work-time-section" />
      <div data-walkthrough="search" style={{ display: 'none' }} />
      <WalkthroughProvider />
    </MemoryRouter>,
  );
  await screen.findByText('Welcome to Rivive');
  // The provider stays mounted across screens and keeps its stage, so the offer returns with Home
  // although it already counts as seen.
  await userEvent.click(screen.getByText('Tasks'));
  expect(screen.queryByText('Welcome to Rivive')).toBeNull();
  await userEvent.click(screen.getByText('Home'));
  await press('Show me around');
  await screen.findByText('Your Attendance');
  await press('Next');
  expect(shown()).toBe('Your Screens');
  await press('Back');
  expect(shown()).toBe('Your Attendance');
  await press('Next');
  await press('Done');
  expect(shown()).toBeUndefined();

  cleanup();
  render(<WalkthroughProvider />, { wrapper: MemoryRouter });
  expect(screen.queryByText('Welcome to Rivive')).toBeNull();
});
