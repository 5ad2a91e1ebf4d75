import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { AssistantScreen } from './AssistantScreen';
import { conversation } from './conversation';

vi.mock('../core/settings', async (load) => ({ ...(await load<object>()), isDailyBriefingDue: () => false }));

test('Escape stops the answer, but not where it belongs to a field', () => {
  const stop = vi.spyOn(conversation, 'stop');
  const messages = [{ id: 'u-1', role: 'user' as const, content: 'Which gauges drift?' }];
  conversation.state.setState({ isRunning: true, messages });
  render(<AssistantScreen />);
  const message = screen.getByRole('textbox', { name: 'Message' });
  fireEvent.keyDown(screen.getByRole('searchbox', { name: 'Search chats' }), { key: 'Escape' });
  fireEvent.keyDown(message, { key: 'Escape', isComposing: true });
  expect(stop).not.toHaveBeenCalled();
  fireEvent.keyDown(message, { key: 'Escape' });
  expect(stop).toHaveBeenCalledOnce();
});
