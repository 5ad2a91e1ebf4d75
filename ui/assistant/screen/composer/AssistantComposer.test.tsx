/*
 * Renders the composer with a mocked `useDictation`, whose state the test changes by hand between
 * rerenders. Keys pressed while it says "transcribing" must be written once it is idle and the
 * dictated words stand in the draft.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { createRef } from 'react';
import { expect, test, vi } from 'vitest';
import { AssistantComposer } from './AssistantComposer';
import { NO_DRAFT } from './draft';

const dictation = vi.hoisted(() => ({ state: 'recording', seconds: 4 }));
vi.mock('./use-dictation', () => ({ useDictation: () => dictation }));

test('what is typed until a recording is understood follows its words', async () => {
  const field = createRef<HTMLTextAreaElement>();
  const composer = (text: string) => (
    <AssistantComposer
      field={field}
      draft={{ ...NO_DRAFT, text }}
      onWrite={() => {}}
      onSay={() => {}}
      mode="auto"
      onChooseMode={() => {}}
      isRunning={false}
      placeholder="Ask anything"
      onSend={() => {}}
    />
  );
  const written: string[] = [];
  // Collects what is inserted and answers true, as `push` returns the new length.
  document.execCommand = (_, __, text) => written.push(text ?? '') > 0;
  const { rerender } = render(composer(''));
  dictation.state = 'transcribing';
  rerender(composer(''));
  const message = screen.getByRole('textbox', { name: 'Message' });
  for (const key of 'At six') fireEvent.keyDown(message, { key });
  dictation.state = 'idle';
  rerender(composer('Call the harbour.'));
  // The typed words start on a line of their own. The pieces are joined, so the number of
  // insertions doesn't matter.
  await vi.waitFor(() => expect(written.join('')).toBe('\nAt six'));
});
