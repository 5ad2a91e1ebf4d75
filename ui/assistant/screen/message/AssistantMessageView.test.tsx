/*
 * Draws single messages and checks three things the employee relies on: where the caret stands
 * while a reply grows, what lands on the clipboard, and that a changed edit is not lost to one
 * key. The messages are built by draw, with callbacks that do nothing.
 */
import { act, fireEvent, render, screen, within } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import type { AssistantMessage } from '../../core/types';
import { AssistantMessageView } from './AssistantMessageView';

const nothing = () => {};
const draw = (content: string, isStreaming?: true, role: AssistantMessage['role'] = 'assistant') => {
  const message: AssistantMessage = { id: 'a-1', role, content, isStreaming };
  return (
    <AssistantMessageView
      message={message}
      mayEdit={async () => true}
      onEdit={nothing}
      onRetry={nothing}
      onDecision={nothing}
      onUndo={nothing}
      onVote={nothing}
    />
  );
};

test('the caret stands behind the last word of a reply, whichever block that is in, until the reply is whole', () => {
  const { container, rerender } = render(draw('First', true));
  // Lists the text of all marked blocks, so comparing it with a list of one also shows that the
  // caret has left the block before.
  const blocks = () =>
    [...container.querySelectorAll('.caret')].map(({ textContent }) => textContent?.trim());
  expect(blocks()).toEqual(['First']);
  const growing = [
    ['First\n\nsecond', 'second'],
    ['First\n\n- one\n- two', 'two'],
    ['First\n\n- one\n- two\n  - inner', 'inner'],
    ['| a | b |\n| - | - |\n| 1 | last |', 'last'],
    ['First\n\n```\ncode\n```', 'code'],
  ] as const;
  // The same view is drawn again with the same message id, as in a growing reply, so the clean-up
  // between two texts is tested too.
  for (const [text, last] of growing) {
    rerender(draw(text, true));
    expect(blocks(), text).toEqual([last]);
  }
  rerender(draw('First\n\nsecond'));
  expect(blocks()).toEqual([]);
});

test('a reply is copied for a mail as it looks, and with its marks for a text', async () => {
  const write = vi.spyOn(navigator.clipboard, 'write').mockResolvedValue();
  render(draw('From **Monday**\nat 9'));
  fireEvent.click(screen.getByRole('button', { name: 'Copy' }));
  const [item] = write.mock.calls[0]?.[0] ?? [];
  const copied = async (type: string) => (await item?.getType(type))?.text();
  expect(await copied('text/html')).toContain('From <strong>Monday</strong><br>at 9');
  expect(await copied('text/plain')).toBe('From **Monday**\nat 9');
  // Waits for the label to change, so that the state set after copying settles within the test.
  await screen.findByRole('button', { name: 'Copied' });
});

test('Escape takes nothing away that was written into an earlier question, unless that is meant', async () => {
  render(draw('Which gauge?', undefined, 'user'));
  fireEvent.click(screen.getByRole('button', { name: 'Edit' }));
  const field = screen.getByLabelText<HTMLTextAreaElement>('Edit message');
  fireEvent.change(field, { target: { value: 'Which gauge is silent, and since when?' } });
  // Cancel comes first and must leave the field standing, or the second round would have nothing
  // to press Escape in. Discard then closes it.
  for (const answer of ['Cancel', 'Discard']) {
    fireEvent.keyDown(field, { key: 'Escape' });
    expect(field.isConnected).toBe(true);
    const question = within(screen.getByRole('alertdialog'));
    // The form closes after a promise is settled, so act is awaited to let that happen before the
    // next check.
    await act(async () => fireEvent.click(question.getByText(answer)));
  }
  expect(field.isConnected).toBe(false);
});
