import { cleanup, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, test } from 'vitest';
import { WalkthroughProvider } from './WalkthroughProvider';
// Loaded on demand; here they are ready, so that no test races their first load on a busy machine.
import './WalkthroughOverlay';
import './WelcomeWalkthroughDialog';

const press = async (name: string) => userEvent.click(await screen.findByRole('button', { name }));

const shown = () => screen.queryByRole('dialog')?.querySelector('h2')?.textContent;

afterEach(() => localStorage.clear());

test('the tour shows what is on the page, in order, and is offered once', async () => {
  render(
    <>
      <nav data-walkthrough="navigation" />
      <section data-walkthrough="work-time-section" />
      <div data-walkthrough="search" style={{ display: 'none' }} />
      <WalkthroughProvider />
    </>,
  );
  await press('Show Me Around');
  await screen.findByText('Your Attendance');
  await press('Next');
  expect(shown()).toBe('Your Screens');
  await press('Back');
  expect(shown()).toBe('Your Attendance');
  await press('Next');
  await press('Done');
  expect(shown()).toBeUndefined();

  cleanup();
  render(<WalkthroughProvider />);
  expect(screen.queryByText('Welcome to Rivive')).toBeNull();
});
