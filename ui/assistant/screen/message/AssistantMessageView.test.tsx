import { render } from '@testing-library/react';
import { expect, test } from 'vitest';
import type { AssistantMessage } from '../../core/types';
import { AssistantMessageView } from './AssistantMessageView';

const nothing = () => {};
const draw = (content: string, isStreaming?: true) => {
  const message: AssistantMessage = { id: 'a-1', role: 'assistant', content, isStreaming };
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
  for (const [text, last] of growing) {
    rerender(draw(text, true));
    expect(blocks(), text).toEqual([last]);
  }
  rerender(draw('First\n\nsecond'));
  expect(blocks()).toEqual([]);
});
