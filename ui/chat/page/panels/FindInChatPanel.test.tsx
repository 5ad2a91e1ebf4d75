/*
 * Drives the find panel through a stubbed fetch and fake timers, so that each test decides when
 * time passes and in which order the answers arrive. Typing goes through the real field and is
 * followed by 300 ms, after which a question may be waiting in the shared array. The tests then
 * answer it by its index and look at what is drawn. The last two tests open the panel through the
 * view state, by button and by event, and check where the focus and the selection end up.
 */
import { act, fireEvent, render, renderHook, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { fire } from '../../../core/events';
import { useChatKeys } from '../use-chat-keys';
import { openChat, useView } from '../view';
import { FindInChatPanel } from './FindInChatPanel';
import { FindButton } from './PanelButtons';

/** The questions to the server, in their order. Each is answered by hand. */
let asked: { query: string | null; answer(response: Response): void }[] = [];

beforeEach(() => {
  vi.useFakeTimers();
  asked = [];
  vi.stubGlobal(
    'fetch',
    (address: string) =>
      new Promise<Response>((answer) => {
        // The resolver itself is kept, so the request stays pending until a test calls it with a
        // response.
        asked.push({ query: new URL(address).searchParams.get('query'), answer });
      }),
  );
});
// Without this the fake clock and the stubbed fetch would reach into whatever runs next.
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * Even with 0 milliseconds the async form lets settled promises run on, and act has React draw the
 * outcome before the next expectation.
 */
const pass = (milliseconds = 0) => act(() => vi.advanceTimersByTimeAsync(milliseconds));

async function type(value: string): Promise<void> {
  fireEvent.change(screen.getByRole('textbox', { name: 'Search messages...' }), { target: { value } });
  await pass(300);
}

/**
 * An index that was not asked answers nothing, so it is the expectation afterwards that fails.
 */
async function answer(index: number, response: Response): Promise<void> {
  asked[index]?.answer(response);
  await pass();
}

/**
 * Ids are the positions, starting at 0, and the total is just the number of messages given.
 */
const found = (...messages: string[]) =>
  Response.json({
    data: { messages: messages.map((message, id) => ({ id, message })), total_results: messages.length },
  });

it('shows what the text of the moment finds, whichever answer comes last', async () => {
  const onGoToMessage = vi.fn();
  render(<FindInChatPanel chat={{ groupId: 501 }} onClose={() => {}} onGoToMessage={onGoToMessage} />);
  for (const text of ['w', 'we', 'weir']) await type(text);
  // Three texts were typed but only two were asked for: a single letter is too short.
  expect(asked.map(({ query }) => query)).toEqual(['we', 'weir']);
  // The newer question is answered first. If the late answer to "we" still counted, the panel
  // would say "2 results found".
  await answer(1, found('The weir stands.'));
  await answer(0, found('We are late.', 'We are early.'));
  expect(screen.getByText('1 result found')).toBeTruthy();
  expect(screen.getByText('weir').closest('p')?.textContent).toBe('The weir stands.');
  fireEvent.click(screen.getByRole('button', { name: /Show the message/ }));
  expect(onGoToMessage).toHaveBeenCalledWith('0');
});

it('tells a refusal from an empty result, and asks again', async () => {
  render(<FindInChatPanel chat={{ groupId: 501 }} onClose={() => {}} onGoToMessage={() => {}} />);
  await type('weir');
  await answer(0, Response.json({ message: 'No.' }, { status: 403 }));
  expect(screen.getByRole('alert').textContent).toContain('Access denied');
  expect(screen.queryByText('No results found')).toBeNull();
  fireEvent.click(screen.getByRole('button', { name: 'Retry' }));
  await pass();
  await answer(1, found());
  // Once in the count under the field, once as the title of the empty state.
  expect(screen.getAllByText('No results found')).toHaveLength(2);
});

it('goes on in another chat with the same words, and leaves the focus to whoever came to write', async () => {
  const panel = (groupId: number) => (
    <>
      <input aria-label="Message" />
      <FindInChatPanel chat={{ groupId }} onClose={() => {}} onGoToMessage={() => {}} />
    </>
  );
  const { rerender } = render(panel(501));
  const search = screen.getByRole<HTMLInputElement>('textbox', { name: 'Search messages...' });
  expect(document.activeElement).toBe(search);
  await type('weir');
  await answer(0, found('The weir stands.'));
  const message = screen.getByRole('textbox', { name: 'Message' });
  message.focus();
  rerender(panel(502));
  // The old count must be gone at once, before the second chat has answered.
  expect(screen.queryByText('1 result found')).toBeNull();
  await pass(300);
  await answer(1, found('A weir.', 'Another weir.'));
  expect(screen.getByText('2 results found')).toBeTruthy();
  expect(document.activeElement).toBe(message);
});

const Panel = () =>
  useView(({ side }) => side?.kind === 'find') && (
    <FindInChatPanel chat={{ groupId: 501 }} onClose={() => {}} onGoToMessage={() => {}} />
  );

it('opens again for whoever writes a message beside it, and closes for whoever is in it', async () => {
  render(
    <>
      <textarea aria-label="Message" />
      <FindButton />
      <Panel />
    </>,
  );
  const button = screen.getByRole('button', { name: 'Find in chat' });
  const search = () => screen.queryByRole('textbox', { name: 'Search messages...' });
  fireEvent.click(button);
  await type('weir');
  screen.getByRole('textbox', { name: 'Message' }).focus();
  // Otherwise the button would have the focus by then.
  expect(fireEvent.mouseDown(button)).toBe(false);
  // With the focus in the message the click leads back to the field and selects from its start;
  // the next click, made with the focus in the field, closes the panel.
  fireEvent.click(button);
  expect(document.activeElement).toBe(search());
  expect((search() as HTMLInputElement).selectionStart).toBe(0);
  fireEvent.click(button);
  expect(search()).toBeNull();
});

it('stays open for whoever presses its key again, to look for another word', async () => {
  openChat({ groupId: 501 });
  renderHook(() => useChatKeys(() => 'online'));
  render(<Panel />);
  act(() => fire('keyboard-search'));
  await type('weir');
  act(() => fire('keyboard-search'));
  const search = screen.getByRole<HTMLInputElement>('textbox', { name: 'Search messages...' });
  // All four letters of "weir" are selected, so the next word typed replaces them.
  expect([search.selectionStart, search.selectionEnd]).toEqual([0, 4]);
});
