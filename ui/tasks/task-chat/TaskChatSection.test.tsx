/*
 * Renders the chat after two ways of coming to it and checks whether its field takes the focus.
 * Both ways begin with `typeAhead`, and they differ in whether `giveTyped` has run before the chat
 * is there.
 */
import { act, render, screen } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { SilentRealtime } from '../../core/realtime/fixtures';
import type { AuthContextValue } from '../../core/session';
import { AuthContext } from '../../core/session/context';
import { serve, signedIn } from '../../core/session/fixtures';
import { forgetTyped, giveTyped, typeAhead } from '../../core/window/typed-ahead';
import { TaskChatSection } from './TaskChatSection';

// The lead is kept outside the component, so it could reach into the next case.
afterEach(() => {
  forgetTyped();
  vi.unstubAllGlobals();
});

function lookAtChats(): void {
  typeAhead();
  giveTyped();
}

it.each([
  { from: 'a notice', lead: typeAhead, isLed: true },
  { from: 'a screen whose field was not there yet', lead: lookAtChats, isLed: false },
])('whoever comes to a task from $from has the caret in its chat: $isLed', async ({ lead, isLed }) => {
  serve({});
  act(lead);
  render(
    <AuthContext value={signedIn(1) as AuthContextValue}>
      <SilentRealtime>
        <TaskChatSection task={{ id: 1, title: 'Gauge', chat_group_id: 7 }} />
      </SilentRealtime>
    </AuthContext>,
  );
  // The field needs no details from the server, as the task itself names group 7.
  const field = await screen.findByRole('textbox', { name: 'Message' });
  expect(document.activeElement === field).toBe(isLed);
});
