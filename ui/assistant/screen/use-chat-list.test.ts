/*
 * Runs the chat list hook against a stubbed server, for a failed start that recovers and for a
 * chat that grew on another device. Both tests store a token first and answer requests by path
 * through serve. The open chat lives in conversation, outside the hook, so it lasts from one mount
 * to the next.
 */
import { renderHook, waitFor } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { fire } from '../../core/events';
import { Refused, serve } from '../../core/session/fixtures';
import { isServerMode } from '../backend/client';
import { conversation } from './conversation';
import { useChatList } from './use-chat-list';

afterEach(() => {
  fire('workspace:changed');
  localStorage.clear();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

test('the chats come as soon as anything reaches the server again, and until then it says why in plain words', async () => {
  for (const level of ['warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
  localStorage.setItem('authToken', '1|first');
  // The 503 carries a technical message, and the assertion below expects a plain sentence in its
  // place.
  serve({ '/ai/bootstrap': new Refused(503, { message: 'upstream: ECONNREFUSED' }) });
  const { result } = renderHook(() => useChatList());
  await waitFor(() => expect(result.current.error).toBe("Couldn't reach Rivive AI. Try again."));
  serve({ '/ai/conversations': { data: [] } });
  // Nobody presses retry here. This call reaches the server, and the hook retries by itself
  // because its state is 'error'.
  await isServerMode();
  await waitFor(() => expect(result.current).toMatchObject({ state: 'ready', error: '' }));
});

test('what was said on another device is there when the screen opens again', async () => {
  localStorage.setItem('authToken', '1|first');
  // The answer below is a function that returns this same array, so a later push changes what the
  // next request gets.
  const said: object[] = [{ id: 1, client_id: 'u-1', role: 'user', content: 'Which gauges drift?' }];
  serve({
    '/ai/conversations': { data: [{ id: 7, client_id: 'c-7', title: 'Gauges' }] },
    '/ai/conversations/c-7/messages?limit=50': () => ({ data: said }),
  });
  const shown = () => conversation.state.getState().messages.map(({ content }) => content);
  const { result, unmount } = renderHook(() => useChatList());
  await waitFor(() => expect(result.current.state).toBe('ready'));
  await conversation.open('c-7');
  expect(shown()).toEqual(['Which gauges drift?']);
  unmount();
  said.push({ id: 2, client_id: 'a-1', role: 'assistant', content: 'Two.' });
  // Server mode is already on at this second mount, so after the bootstrap the hook also catches
  // up the open chat.
  renderHook(() => useChatList());
  await waitFor(() => expect(shown()).toEqual(['Which gauges drift?', 'Two.']));
});
