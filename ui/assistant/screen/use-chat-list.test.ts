import { renderHook, waitFor } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { fire } from '../../core/events';
import { Refused, serve } from '../../core/session/fixtures';
import { isServerMode } from '../backend/client';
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
  serve({ '/ai/bootstrap': new Refused(503, { message: 'upstream: ECONNREFUSED' }) });
  const { result } = renderHook(() => useChatList());
  await waitFor(() => expect(result.current.error).toBe("Couldn't reach Rivive AI. Try again."));
  serve({ '/ai/conversations': { data: [] } });
  await isServerMode();
  await waitFor(() => expect(result.current).toMatchObject({ state: 'ready', error: '' }));
});
