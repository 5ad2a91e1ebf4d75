import { fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { ViewerFrame } from './ViewerFrame';

function Chat() {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <textarea aria-label="Message" data-chat-input />
      <button type="button" onClick={() => setOpen(true)}>
        Open
      </button>
      {isOpen && (
        <ViewerFrame label="Left ear" onClose={() => setOpen(false)}>
          <img alt="Left ear" />
        </ViewerFrame>
      )}
    </>
  );
}

test('whoever answers while they look at a picture goes on in their message', async () => {
  document.execCommand = (_, __, text = '') => {
    (document.activeElement as HTMLTextAreaElement).value += text;
    return true;
  };
  onTestFinished(() => void Reflect.deleteProperty(document, 'execCommand'));
  render(<Chat />);
  const message = screen.getByLabelText<HTMLTextAreaElement>('Message');
  message.focus();
  fireEvent.click(screen.getByText('Open'));
  for (const key of ['ArrowRight', 'm', 'i', 't', 'e'])
    fireEvent.keyDown(document.activeElement ?? document.body, { key });
  await vi.waitFor(() => expect(message.value).toBe('mite'));
  expect(screen.queryByRole('dialog')).toBeNull();
});
