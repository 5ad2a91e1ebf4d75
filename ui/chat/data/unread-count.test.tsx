/*
 * Checks that the total of unread messages is announced as a window event even when the contacts
 * were loaded before the handler is there. The server's answer and the session have to be set
 * first, then the contacts are loaded, and the handler comes last.
 */
import { act, render } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { listen } from '../../core/events';
import { SilentRealtime } from '../../core/realtime/fixtures';
import { AuthProvider } from '../../core/session';
import { INES, serve, signedIn } from '../../core/session/fixtures';
import { createSession } from '../../core/session/session';
import { loadContacts } from './contacts';
import { GlobalIncomingMessageHandler } from './GlobalIncomingMessageHandler';

test('the unread messages are counted for everybody, also when the lists were there before', async () => {
  serve({
    '/chat/contacts': () => ({ data: { contacts: [{ id: 7, name: 'Owen', unread_count: 3 }], groups: [] } }),
  });
  vi.spyOn(console, 'error').mockReturnValue();
  createSession().setAuth(signedIn(1, { employee: { ...INES, company_id: 1 } }));
  await loadContacts();
  const heard = vi.fn();
  // Added after the loading, so only what is announced from here on counts as heard.
  listen('chat:unread-count-update', heard);
  const handler = (
    <AuthProvider>
      <GlobalIncomingMessageHandler />
    </AuthProvider>
  );
  await act(async () => render(handler, { wrapper: SilentRealtime }));
  expect(heard).toHaveBeenCalledWith({ count: 3 });
});
