/*
 * Checks the two ways in which a `SidePanel` goes without its button: by Escape from a message
 * that is being edited, and by itself once it covers the field somebody uses. The first test
 * renders the editor and the panel together to see which of them takes the key. The second sets
 * both rectangles by hand, so that overlap, the kind of event and the panel's content decide.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import type { ReactNode } from 'react';
import { expect, test, vi } from 'vitest';
import { MessageEditor } from '../../messages/item/MessageEditor';
import { SidePanel } from './SidePanel';

test('Escape closes what was opened while a message is edited, and leaves the edit', () => {
  const [endEdit, closePanel] = [vi.fn(), vi.fn()];
  render(<MessageEditor place="1" text="Dry" people={{}} onSave={vi.fn()} onClose={endEdit} />);
  const panel = render(
    <SidePanel title="Profile" onClose={closePanel}>
      <input aria-label="Message" />
    </SidePanel>,
  );
  // The counts are totals since the start, so the last [1, 1] says that Escape ended the edit and
  // did not call the panel again.
  const press = (field: string) => {
    screen.getByLabelText(field).focus();
    fireEvent.keyDown(screen.getByLabelText(field), { key: 'Escape' });
    return [endEdit.mock.calls.length, closePanel.mock.calls.length];
  };
  // In other fields the key may be for a list of people, or a search.
  expect(press('Message')).toEqual([0, 0]);
  expect(press('Edit message')).toEqual([0, 1]);
  panel.unmount();
  expect(press('Edit message')).toEqual([1, 1]);
});

test.each<[string, left: number, act: 'focusIn' | 'input', content: ReactNode, isClosed: boolean]>([
  ['goes from over the field of whoever writes on', 0, 'focusIn', 'Owen', true],
  ['stays beside it', 400, 'input', 'Owen', false],
  ['stays for whoever searches in it', 0, 'focusIn', <input key="field" />, false],
  ['goes once they write elsewhere', 0, 'input', <input key="field" />, true],
])('a panel %s', (_, left, act, content, isClosed) => {
  const close = vi.fn();
  render(
    <>
      <textarea aria-label="Message" />
      <SidePanel title="Profile" onClose={close}>
        {content}
      </SidePanel>
    </>,
  );
  const [field, panel] = [screen.getByLabelText('Message'), screen.getByLabelText('Profile')];
  // With `left` 0 both span 0 to 300 and overlap; with 400 the panel begins to the right of the
  // field's edge at 300.
  field.getBoundingClientRect = () => new DOMRect(0, 0, 300, 40);
  panel.getBoundingClientRect = () => new DOMRect(left, 0, 300, 700);
  fireEvent[act](field);
  expect(close.mock.calls.length > 0).toBe(isClosed);
});
