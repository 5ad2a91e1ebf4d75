/*
 * Renders the background handlers from a mocked list of four and checks when each appears. The
 * mocked at-rest module keeps the callback it receives, so a test decides when the page comes to
 * rest. Each working handler draws its own name, which `running` looks for in the document.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { MemoryRouter } from 'react-router';
import { expect, test, vi } from 'vitest';
import { AuthContext } from '../core/session/context';
import type { AuthContextValue } from '../core/session/types';
import { Toaster } from '../core/toast';
import { BackgroundHandlers } from './BackgroundHandlers';

/**
 * Hoisted because `vi.mock` is moved above the imports, where an ordinary constant would not be
 * initialised yet.
 */
const rest = vi.hoisted(() => ({ begin: () => {} }));
vi.mock('../core/window/at-rest', () => ({
  whenAtRest(begin: () => void) {
    rest.begin = begin;
    return () => {};
  },
}));
vi.mock('./background', () => {
  const handler = (name: string, settings: object) => ({
    load: async () => () => <p>{name}</p>,
    windows: 'every',
    ...settings,
  });
  // Loading succeeds and only drawing throws, so the failure reaches the error boundary. Without
  // `signedOut` it mounts only after the sign-in.
  const load = async () => () => {
    throw new Error('out of order');
  };
  return {
    BACKGROUND: [
      { load, windows: 'every', atOnce: true },
      handler('toasts', { atOnce: true, signedOut: true }),
      handler('shortcuts', { atOnce: true }),
      handler('reminders', {}),
    ],
  };
});

const page = (loginCompleted: boolean) => (
  <MemoryRouter>
    <AuthContext value={{ loginCompleted } as AuthContextValue}>
      <Toaster />
      <BackgroundHandlers />
    </AuthContext>
  </MemoryRouter>
);

const running = () =>
  ['toasts', 'shortcuts', 'reminders'].filter((name) => screen.queryByText(name)).join(', ');

test('what can wait starts once the page is at rest, and what fails stops alone', async () => {
  // React writes every failure that a boundary caught.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const { rerender } = render(page(false));
  await screen.findByText('toasts');
  // At rest but signed out, `reminders` still stays away. The sign-in below runs the effect's
  // cleanup, which sets the page back to not at rest.
  act(() => rest.begin());
  expect(running()).toBe('toasts');

  rerender(page(true));
  await screen.findByText('Something went wrong');
  await screen.findByText('shortcuts');
  expect(running()).toBe('toasts, shortcuts');
  await act(async () => rest.begin());
  expect(running()).toBe('toasts, shortcuts, reminders');
});

test('whoever begins to mention somebody has what can wait at once', async () => {
  render(page(true));
  await screen.findByText('shortcuts');
  // Here `rest.begin` is not called: the key alone, bubbling from the body to the window, brings
  // `reminders`.
  fireEvent.keyDown(document.body, { key: '@' });
  await screen.findByText('reminders');
});
