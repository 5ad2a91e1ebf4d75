import { fireEvent, render, screen } from '@testing-library/react';
import { type ReactNode, useState } from 'react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { JumpToDateModal } from '../../../page/panels/JumpToDateModal';
import { ViewerFrame } from './ViewerFrame';

function Chat({ shown }: { shown(onClose: () => void): ReactNode }) {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <textarea aria-label="Message" data-chat-input />
      <button type="button" onClick={() => setOpen(true)}>
        Open
      </button>
      {isOpen && shown(() => setOpen(false))}
    </>
  );
}

test.each([
  [
    'a picture',
    (onClose: () => void) => (
      <ViewerFrame label="Left ear" onClose={onClose}>
        <img alt="Left ear" />
      </ViewerFrame>
    ),
  ],
  ['a calendar', (onClose: () => void) => <JumpToDateModal onSelect={() => {}} onClose={onClose} />],
])('whoever writes on while they look at %s goes on in their message', async (_, shown) => {
  document.execCommand = (_, __, text = '') => {
    (document.activeElement as HTMLTextAreaElement).value += text;
    return true;
  };
  onTestFinished(() => void Reflect.deleteProperty(document, 'execCommand'));
  render(<Chat shown={shown} />);
  const message = screen.getByLabelText<HTMLTextAreaElement>('Message');
  message.focus();
  fireEvent.input(message, { target: { value: 'Ter' } });
  fireEvent.click(screen.getByText('Open'));
  for (const key of ['ArrowRight', 'm', 'i', 't', 'e'])
    fireEvent.keyDown(document.activeElement ?? document.body, { key });
  await vi.waitFor(() => expect(message.value).toBe('Termite'));
  expect(screen.queryByRole('dialog')).toBeNull();
});
