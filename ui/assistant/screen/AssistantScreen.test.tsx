/*
 * Draws the assistant's screen against the real conversation store and checks where the focus
 * goes, which keys act and what is sent on opening. The greeting and the starters are left out,
 * and whether the day's briefing is due is answered by a mock. The conversation is one object
 * shared by these tests, so each sets the state it needs, and what is left in it reaches the next.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { keepWriting } from '../../core/session/kept';
import { openAssistantWithPrompt } from '../../core/window/assistant-hand-over';
import { WriteOn } from '../../core/window/WriteOn';
import { AssistantScreen } from './AssistantScreen';
import { conversation } from './conversation';

/**
 * Mocks are lifted above the imports, so what their factory uses has to be hoisted with them.
 * False by default keeps a briefing out of tests that don't ask for one.
 */
const { isDailyBriefingDue } = vi.hoisted(() => ({ isDailyBriefingDue: vi.fn(() => false) }));
vi.mock('../core/settings', async (load) => ({ ...(await load<object>()), isDailyBriefingDue }));
vi.mock('./Greeting', () => ({ Greeting: () => null, Starters: () => null }));

test('a half-written message is there again before its field takes the focus, and with it the caret its place', () => {
  const kept = keepWriting('assistant');
  kept.write({ text: 'Which gauges', pasted: [] });
  kept.letGo();
  // The listener is there before the screen is drawn and notes what the field holds at the very
  // moment of its first focus. Looking after the drawing would not tell whether the text came
  // before or after it.
  const texts: string[] = [];
  const note = ({ target }: FocusEvent) => texts.push((target as HTMLTextAreaElement).value);
  document.addEventListener('focusin', note, { once: true });
  render(<AssistantScreen />);
  expect(texts).toEqual(['Which gauges']);
  // The draft outlives the screen, so it is emptied for the tests that follow.
  conversation.writing.write({ text: '' });
});

test('what another screen asks comes before the briefing of the day, and waits for no list of chats', () => {
  const send = vi.spyOn(conversation, 'send').mockResolvedValue();
  isDailyBriefingDue.mockReturnValueOnce(true);
  openAssistantWithPrompt(() => {}, 'Sum up the meeting');
  render(<AssistantScreen />);
  // Checked right after drawing, with nothing awaited: the request must go out at once, and be the
  // one message sent.
  expect(send.mock.calls.map(([text]) => text)).toEqual(['Sum up the meeting']);
  send.mockRestore();
});

test.each([
  ['yesterday', 1, 0],
  ['today', 0, 1],
])('a chat of %s that is still open makes way for the briefing of the day: %d', (_, days, left) => {
  // One day is 86,400,000 ms. With 1 the chat was last changed yesterday and its message goes,
  // leaving 0; with 0 it was changed just now and keeps its 1 message.
  const updatedAt = new Date(Date.now() - days * 86_400_000).toISOString();
  const chat = { id: 'c', title: 'Shift plan', preview: '', createdAt: updatedAt, updatedAt };
  vi.spyOn(conversation, 'readChats').mockReturnValue();
  conversation.state.setState({
    chats: [chat],
    chatId: 'c',
    messages: [{ id: 'u', role: 'user', content: 'Hi' }],
  });
  // The old chat is left while the screen mounts, before the account is waited for, so the
  // messages can be counted right after drawing.
  isDailyBriefingDue.mockReturnValueOnce(true);
  render(<AssistantScreen />);
  expect(conversation.state.getState().messages).toHaveLength(left);
});

test('Escape stops the answer, but not where it belongs to a field', () => {
  const stop = vi.spyOn(conversation, 'stop');
  const messages = [{ id: 'u-1', role: 'user' as const, content: 'Which gauges drift?' }];
  conversation.state.setState({ isRunning: true, messages });
  render(<AssistantScreen />);
  const message = screen.getByRole('textbox', { name: 'Message' });
  // Escape clears a search, and during composition it belongs to the input method. Neither may end
  // the answer, though one is running.
  fireEvent.keyDown(screen.getByRole('searchbox', { name: 'Search chats' }), { key: 'Escape' });
  fireEvent.keyDown(message, { key: 'Escape', isComposing: true });
  expect(stop).not.toHaveBeenCalled();
  fireEvent.keyDown(message, { key: 'Escape' });
  expect(stop).toHaveBeenCalledOnce();
});

test('Page Up beside a question turns the conversation, and leaves the caret where it is', () => {
  const scrolled = vi.spyOn(HTMLElement.prototype, 'scrollBy').mockReturnValue();
  const messages = [{ id: 'u-3', role: 'user' as const, content: 'Which gauges drift?' }];
  conversation.state.setState({ isRunning: false, messages });
  render(<AssistantScreen />);
  // fireEvent answers false when the default was prevented, which is what would have moved the
  // caret.
  expect(fireEvent.keyDown(screen.getByRole('textbox', { name: 'Message' }), { key: 'PageUp' })).toBe(false);
  // The contexts are the elements scrollBy was called on: here the box around the log, once.
  expect(scrolled.mock.contexts).toEqual([screen.getByRole('log').parentElement]);
  scrolled.mockRestore();
});

test('whoever edits a message goes on with that after a look at something else', async () => {
  const messages = [{ id: 'u-2', role: 'user' as const, content: 'Which gauges' }];
  conversation.state.setState({ isRunning: false, messages });
  const draw = () =>
    render(
      <>
        <WriteOn />
        <AssistantScreen />
      </>,
    );
  const edit = () => screen.getByRole('textbox', { name: 'Edit message' });
  const { unmount } = draw();
  fireEvent.click(screen.getByRole('button', { name: 'Edit' }));
  fireEvent.change(edit(), { target: { value: 'Which gauges drift' } });

  // With the focus on a button, a typed letter has to lead back to the message being edited rather
  // than to the field for a new one.
  screen.getByRole('button', { name: 'Export chat as Markdown' }).focus();
  fireEvent.keyDown(document.activeElement as Element, { key: 'm' });
  expect(document.activeElement).toBe(edit());
  fireEvent.click(screen.getByRole('button', { name: 'Hide chat history' }));
  expect(document.activeElement).toBe(edit());
  unmount();
  draw();
  expect(document.activeElement).toBe(edit());

  // A chat that loads late takes nobody out of a new message.
  act(() => conversation.state.setState({ messages: [] }));
  const message = screen.getByRole('textbox', { name: 'Message' });
  // The new message is still empty, so the edit that comes back with its chat may take the focus.
  // Further down something has been typed, and the focus stays there while the edit field is
  // merely present.
  act(() => conversation.state.setState({ messages }));
  expect(document.activeElement).toBe(edit());
  act(() => conversation.state.setState({ messages: [] }));
  message.focus();
  fireEvent.input(message, { target: { value: 'And' } });
  act(() => conversation.state.setState({ messages }));
  expect([document.activeElement, edit().isConnected]).toEqual([message, true]);
});
